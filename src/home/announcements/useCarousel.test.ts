/*
 * Checks the automatic turning of useCarousel under fake timers, both by the index it shows and by
 * the number of timers left running.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, nextTick } from 'vue'
import { useCarousel } from './useCarousel'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('slides turn every ten seconds and wrap, until one is turned by hand', async () => {
  const slider = effectScope().run(() => useCarousel(() => 3))
  const after = (ms: number) => (vi.advanceTimersByTime(ms), slider?.index.value)
  // The third turn brings the steps to 3, and 3 % 3 is slide 0 again.
  expect([after(9_999), after(1), after(10_000), after(10_000)]).toEqual([0, 1, 2, 0])

  slider?.turn(-1)
  // The watcher that clears the interval runs with the next flush, not within `turn`.
  await nextTick()
  expect([after(0), after(10_000)]).toEqual([2, 2])
})

test('no timer runs for one slide, in a hidden page, or after the screen has gone', async () => {
  const screen = effectScope()
  // Two carousels, of one slide and of two; just the second may have a timer.
  screen.run(() => [1, 2].map((count) => useCarousel(() => count)))
  expect(vi.getTimerCount()).toBe(1)

  const isHidden = vi.spyOn(document, 'hidden', 'get')
  for (const [hidden, timers] of [
    [true, 0],
    [false, 1],
  ] as const) {
    isHidden.mockReturnValue(hidden)
    document.dispatchEvent(new Event('visibilitychange'))
    await nextTick()
    expect(vi.getTimerCount()).toBe(timers)
  }
  screen.stop()
  expect(vi.getTimerCount()).toBe(0)
})
