/*
 * Runs the retries on a fake clock and a switchable network, with a retry that fails each time and
 * so keeps the cycle going.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { useRetries } from './useRetries'

let isOnline = true
const scope = effectScope()

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(navigator, 'onLine', 'get').mockImplementation(() => isOnline)
})
afterEach(() => vi.useRealTimers())

test('a failed read is tried again with growing pauses, at once when the network is back, and never after its screen', () => {
  const times: number[] = []
  const start = Date.now()
  const retries = scope.run(() =>
    useRetries(() => {
      times.push((Date.now() - start) / 1000)
      retries?.hasFailed()
    }),
  )
  retries?.hasFailed()
  vi.advanceTimersByTime(40_000)
  // Pauses double: 5, then 10, then 20 seconds.
  expect(times).toEqual([5, 15, 35])

  isOnline = false
  vi.advanceTimersByTime(200_000)
  // The timer set before the loss still fires at 35 + 40 = 75; that failure then sets none.
  expect(times).toEqual([5, 15, 35, 75])
  isOnline = true
  window.dispatchEvent(new Event('online'))
  vi.advanceTimersByTime(3000)
  // The event retries at 240 and resets the pause to 1 second, then 2.
  expect(times.slice(4)).toEqual([240, 241, 243])

  scope.stop()
  window.dispatchEvent(new Event('online'))
  vi.advanceTimersByTime(200_000)
  expect(times).toHaveLength(7)
})
