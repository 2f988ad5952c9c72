/*
 * Mounts the label under a fixed clock, 20 June 2024 at noon, and checks its text as time passes
 * and under both settings of the member's profile.
 */
import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { user } from '@/core/session/user'
import { startDays } from '@/lib/dates/currentTime'
import TimeAgo from './TimeAgo.vue'

beforeEach(() => void vi.useFakeTimers({ now: new Date(2024, 5, 20, 12) }))
afterEach(() => vi.useRealTimers())

test('moves on with the clock', async () => {
  // The label starts at 5 minutes; one more minute on the fake clock makes it 6.
  startDays()
  const label = mount(TimeAgo, { props: { time: new Date(2024, 5, 20, 11, 55) } })
  await vi.advanceTimersByTimeAsync(60_000)
  expect([label.text(), label.attributes('title')]).toEqual(['6 minutes ago', '20.06.2024 11:55'])
})

// An explicit `show` wins over the profile, as the last row proves against the one before it.
test.each([
  [false, { time: new Date(2024, 4, 31, 9), dateOrTimeAgo: true }, '31.05.2024'],
  [false, { time: '2024-06-20 09:00', inputFormat: 'YYYY-MM-DD HH:mm' }, '3 hours ago'],
  [true, { time: new Date(2024, 5, 20, 9) }, '20.06.2024 09:00'],
  [true, { time: new Date(2024, 5, 20, 9), show: 'relative' }, '3 hours ago'],
] as const)('for a member who wants dates (%s): %o', (forceDateForTimeago, props, text) => {
  user.update({ forceDateForTimeago })
  expect(mount(TimeAgo, { props }).text()).toBe(text)
})
