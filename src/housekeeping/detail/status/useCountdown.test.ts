/*
 * Drives the countdown with fake timers and checks both the warning's text and that no timer is
 * left at the end.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { effectScope } from 'vue'
import { useCountdown } from './useCountdown'

it('warns until the work may be completed, also across a time with the screen off', () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const countdown = effectScope().run(useCountdown)

  countdown?.restart(90)
  vi.advanceTimersByTime(45_000)
  expect(countdown?.progressWarning.value).toBe('You can set this task complete in 45 seconds')

  // The clock jumps without a tick; the one after it completes 45 + 44 + 1 = 90 seconds.
  vi.setSystemTime(Date.now() + 44_000)
  vi.advanceTimersByTime(1000)
  expect(countdown?.progressWarning.value).toBeUndefined()
  expect(vi.getTimerCount()).toBe(0)
})
