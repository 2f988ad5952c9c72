/*
 * Checks the limits at which relative texts change their wording or give way to the date, with the
 * clock held at one moment.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { timeToGo } from './durations'
import { timeAgo } from './relativeTime'

const now = new Date(2024, 5, 20, 12).getTime() / 1000

beforeAll(() => vi.setSystemTime(now * 1000))
afterAll(() => vi.useRealTimers())

// 5399 seconds are 1.4997 hours and round to one. The last row yields the stamp 0, which counts as
// no time.
test.each([
  [-121, '20.06.2024 12:02'],
  [-120, 'just now'],
  [119, 'just now'],
  [120, '2 minutes ago'],
  [5399, 'One hour ago'],
  [172_799, '48 hours ago'],
  [172_800, '2 days ago'],
  [1_209_600, '06.06.2024 12:00'],
  [now, ''],
])('%i seconds ago', (age, text) => {
  expect(timeAgo(String(now - age))).toBe(text)
})

test.each([
  [3661, 'in 1 hour 2 minutes'],
  [0, 'just now'],
  [-121, '20.06.2024 11:57'],
])('%i seconds to go', (left, text) => {
  expect(timeToGo(now + left, { unit: 'minute' })).toBe(text)
})
