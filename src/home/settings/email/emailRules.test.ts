/*
 * Checks which field is faulted when an address is changed, from no change through malformed
 * addresses to a missing confirmation.
 */
import { expect, it } from 'vitest'
import { checkAddressChange } from './emailRules'

it.each([
  ['old@hotel.de', '', undefined],
  ['', '', undefined],
  ['new@hotel', 'new@hotel', 'emailNew'],
  ['new@hotel.', 'new@hotel.', 'emailNew'],
  ['new@.de', 'new@.de', 'emailNew'],
  ['@hotel.de', '@hotel.de', 'emailNew'],
  ['first.last@hotel.de', '', 'emailConfirm'],
  ['first.last@hotel.de', 'first.last@hotel.de', undefined],
])('a change to "%s", confirmed with "%s", is faulted at %s', (emailNew, confirm, field) => {
  // A malformed address is faulted first, even when both entries agree.
  expect(checkAddressChange('old@hotel.de', emailNew, confirm)).toBe(field)
})
