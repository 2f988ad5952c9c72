/*
 * Tries addresses against the pattern: quoted names and bracketed numbers pass, while empty words
 * and one-letter endings do not.
 */
import { expect, it } from 'vitest'
import { emailIsValid } from './emailIsValid'

it.each([
  ['anna.berg+desk@sea-view.hotel.test', true],
  ['"Anna Berg"@[10.0.0.1]', true],
  ['anna..berg@hotel.test', false],
  ['anna berg@hotel.test', false],
  ['anna@hotel', false],
  ['anna@hotel.t', false],
])('%s is valid: %s', (address, isValid) => {
  expect(emailIsValid(address)).toBe(isValid)
})
