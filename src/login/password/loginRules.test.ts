/*
 * Pins down which input is refused before sending and when the single sign-on screen is preferred.
 */
import { expect, test } from 'vitest'
import { findInputFault, prefersSso } from './loginRules'

// Four digits are taken for a PIN, while eight digits or a single letter make it a password.
test.each([
  ['ana', '', 'Enter name and password'],
  ['ana', '4711', 'Please make sure you are entering your password, not your pin code!'],
  ['ana', '47114711', undefined],
  ['ana', '47a', undefined],
])('%s with the password "%s"', (name, password, fault) => {
  expect(findInputFault(name, password)).toBe(fault)
})

// An explicit "password" view outweighs existing `ssoOptions`, and `noSSO` in the address
// outweighs an "sso" view.
test.each([
  [{ ssoOptions: {} }, '/home', true],
  [{ preferredLoginView: 'sso' }, '/home', true],
  [{ preferredLoginView: 'password', ssoOptions: {} }, '/home', false],
  [{ preferredLoginView: 'sso' }, '/home?a=1&noSSO', false],
  [undefined, '/home', false],
])('%j started on %s prefers single sign-on: %s', (zub, startupUrl, expected) => {
  expect(prefersSso(zub, startupUrl)).toBe(expected)
})
