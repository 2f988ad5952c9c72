/*
 * Drives the slideshow with a fake clock, inside an effect scope because it registers a clean-up
 * there.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { useSlideshow } from './useSlideshow'

afterEach(() => vi.useRealTimers())

test('turns after 5 s, then every 10 s, and never again once the member has turned', () => {
  vi.useFakeTimers()
  const show = effectScope().run(() => useSlideshow(() => 3))
  const positionAfter = (ms: number) => (vi.advanceTimersByTime(ms), show?.position.value)

  // Each step adds to the time before it. The third turn wraps round to 0, and `prev` then leads
  // back to 2.
  expect([4999, 1, 9999, 1, 10_000].map(positionAfter)).toEqual([0, 1, 1, 2, 0])
  show?.prev()
  expect(positionAfter(50_000)).toBe(2)
})
