/*
 * Checks how spans are split into units and rounded, and how minutes are shortened.
 */
import { expect, test } from 'vitest'
import { minutesToString, timeDiff, type DurationFormat } from './durations'

// With minutes as the smallest unit, 3661 leaves 61 seconds after the hour, rounded up to 2
// minutes. 12.5 seconds fill no minute, so seconds appear after all, rounded up to the next
// multiple of 5: 15.
test.each<[number, DurationFormat, string]>([
  [90_061, {}, 'in 1 day 1 hour 1 minute 1 seconds'],
  [90_061, { unit: 'day', step: 5 }, 'in 2 days'],
  [3601, { unit: 'minute' }, 'in 1 hour'],
  [3661, { unit: 'minute', separator: ', ' }, 'in 1 hour, 2 minutes'],
  [3601, { unit: 'hour', step: 2 }, 'in 2 hours'],
  [172_805, { unit: 'hour' }, 'in 2 days'],
  [150, { unit: 'day', prefix: '' }, '2 minutes'],
  [12.5, { unit: 'minute', step: 5 }, 'in 15 seconds'],
  [0, {}, ''],
  [-5, {}, 'just now'],
])('%d seconds with %o', (seconds, format, expected) => {
  expect(timeDiff(seconds, format)).toBe(expected)
})

test.each([
  [60, '60 min'],
  ['125', '2 h, 5 min'],
  [1440, '24 h, 0 min'],
  [1441, '1 d, 0 h, 1 min'],
  ['n/a', 'n/a'],
])('%s minutes', (minutes, expected) => {
  expect(minutesToString(minutes)).toBe(expected)
})
