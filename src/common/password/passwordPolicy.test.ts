/*
 * Checks how rules are merged into a policy, how a merged policy is read, which errors a password
 * raises and what the generator yields. Errors are compared by their keys, so their texts are free
 * to change, but the order of the checks is not.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { generatePassword } from './generatePassword'
import { passwordPolicy } from './passwordPolicy'

/**
 * Flags may come as 1, '1' or true. As no `charCount` is given, the length required is the minimum
 * of 8.
 */
const strict = passwordPolicy.get([
  { generalSettings: 1, atLeastOneCapitalLetter: 1, atLeastOneNumber: '1', atLeastOneSpecialCharacter: true },
])

test("the strictest of the general rules and of those for the member's groups wins", () => {
  const rules = [
    { generalSettings: true, charCount: 6, expiresAfterDays: 0 },
    { affectedGroups: ['3'], charCount: '12', expiresAfterDays: 90 },
    { affectedGroups: [3, 4], charCount: 10, expiresAfterDays: 30, atLeastOneNumber: 1 },
    { generalSettings: '0', affectedGroups: [9], charCount: 20, atLeastOneCapitalLetter: 1 },
  ]
  // For group 3 the first three rules apply. The length is the largest of 6, 12 and 10, and the
  // expiry the smaller of 90 and 30, as 0 sets none. The rule for group 9 adds neither its 20 nor
  // its capital letter.
  expect(passwordPolicy.get(rules, [3]).getPolicy()).toEqual({
    maxMinPswdLength: 12,
    pwdCapitalLetter: false,
    pwdNumber: true,
    pwdSpecialCharacter: false,
    minExpiration: 30,
  })
  // Without groups only the first rule is left: its 6 is raised to 8, and its 0 days become false.
  expect(passwordPolicy.get(rules).getPolicy()).toMatchObject({ maxMinPswdLength: 8, minExpiration: false })
})

test('a policy that the server has merged comes with its flags as text', () => {
  const merged = passwordPolicy.get({ maxMinPswdLength: '9', pwdNumber: '0', pwdCapitalLetter: '1' })
  expect(Object.keys(merged.hasErrors('lobby', 'lobby'))).toEqual([
    'pwdLength$error',
    'pwdCapitalLetter$error',
  ])
})

test.each([
  ['', '', ['pwdConfirm$error']],
  ['Lobby 2-east', 'Lobby 2-east', ['pwdSpecialCharacter$error']],
  ['Lobby_2-east', 'Lobby_2-east', []],
  ['lobby!', 'Lobby!', ['pwdConfirm$error', 'pwdLength$error', 'pwdCapitalLetter$error', 'pwdNumber$error']],
])('"%s" confirmed as "%s" breaks %j', (password, confirmation, broken) => {
  // An acceptable password gives false, which has to become an empty object before its keys are
  // taken.
  expect(Object.keys(strict.hasErrors(password, confirmation) || {})).toEqual(broken)
})

test.each([
  [5, 8],
  [12, 12],
])('a password generated for length %i has %i characters and passes the usual rules', (asked, length) => {
  // The passwords are random, so a single one would prove little.
  for (const password of Array.from({ length: 50 }, () => generatePassword(asked))) {
    expect(password).toHaveLength(length)
    expect(strict.hasErrors(password, password)).toBe(false)
  }
})

test('a generated password is drawn from the cryptographic source alone', () => {
  // Eight characters, the place to replace, and the special character. 250 would favour the first letters.
  const bytes = [26, 1, 250, 2, 3, 4, 53, 64, 72, 2, 1]
  // Hands out one byte for each call, in the order of the list.
  const source = vi
    .spyOn(crypto, 'getRandomValues')
    .mockImplementation(() => Uint8Array.from(bytes.splice(0, 1)))
  onTestFinished(() => source.mockRestore())
  // The draw gives "Abcde12a": 26 is the A, 53 the 1, and 72 starts the alphabet of 72 characters
  // again at a. Then 2 picks the c as the place, and 1 the @.
  expect(generatePassword()).toBe('Ab@de12a')
})
