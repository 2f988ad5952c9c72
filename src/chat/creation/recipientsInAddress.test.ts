/*
 * Checks that chosen people survive the way through the address, and that broken text gives
 * nobody, not an error.
 */
import { expect, it } from 'vitest'
import { readRecipients, writeRecipients } from './recipientsInAddress'

const nobody = { userIDs: [], groupIDs: [] }

it('brings the chosen people to the next page', () => {
  const chosen = { userIDs: [3, 8], groupIDs: [5] }
  expect(readRecipients(writeRecipients(chosen))).toEqual(chosen)
})

// In the last case "4" becomes 4, and each bad entry is skipped alone.
it.each([
  [undefined, nobody],
  ['{"userIDs":[1', nobody],
  ['null', nobody],
  ['{"userIDs":"1,2","groupIDs":{"a":1}}', nobody],
  ['{"userIDs":["4","../5",null,-6,7.5]}', { userIDs: [4], groupIDs: [] }],
])('reads %s as far as it is a list of IDs', (text, recipients) => {
  expect(readRecipients(text)).toEqual(recipients)
})
