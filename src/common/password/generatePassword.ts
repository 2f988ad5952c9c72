import { randomBelow, randomText } from '@/lib/random'
import { hasCapitalLetter, hasNumber, hasSpecialCharacter } from './passwordPolicy'

// The digits stand twice, so that a short password is likely to get one.
const ALPHABET = 'abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ01234567890123456789'
const SPECIAL_CHARACTERS = '!@#$%&()+?><-='

/** A random password of at least 8 characters with a capital letter, a digit and one special character. */
export function generatePassword(length = 8): string {
  const drawn = randomText(ALPHABET, length > 8 ? length : 8)
  const password = drawn.replace(drawn.charAt(randomBelow(drawn.length)), () =>
    randomText(SPECIAL_CHARACTERS, 1),
  )
  const isAcceptable = [hasCapitalLetter, hasNumber, hasSpecialCharacter].every((has) => has(password))
  return isAcceptable ? password : generatePassword(length)
}
