/*
 * Checks that calendar days are counted, not spans of 24 hours: two minutes across midnight make
 * 1.
 */
import { expect, test } from 'vitest'
import { dateDiffInDays } from './dateDiffInDays'

test.each([
  ['2024-05-01T23:59', '2024-05-02T00:01', 1],
  ['2024-05-01T00:00', '2024-05-01T23:59', 0],
  ['2024-04-01T00:00', '2024-03-01T12:00', -31],
])('from %s to %s', (a, b, days) => {
  expect(dateDiffInDays(new Date(a), new Date(b))).toBe(days)
})
