import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, nextTick } from 'vue'
import { useCarousel } from './useCarousel'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('slides turn every ten seconds and wrap, until one is turned by hand', async () => {
  const { index, turn } = useCarousel(() => 3)
  const after = (ms: number) => (vi.advanceTimersByTime(ms), index.value)
  expect([after(9_999), after(1), after(10_000), after(10_000)]).toEqual([0, 1, 2, 0])

  turn(-1)
  await nextTick()
  expect([after(0), after(10_000)]).toEqual([2, 2])
})

test('no timer runs for one slide, or after the screen has gone', () => {
  useCarousel(() => 1)
  const screen = effectScope()
  screen.run(() => useCarousel(() => 2))
  expect(vi.getTimerCount()).toBe(1)
  screen.stop()
  expect(vi.getTimerCount()).toBe(0)
})
