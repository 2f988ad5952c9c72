/*
 * Holds the frame back by hand and fakes only timers, so each part shows which of frame and timer
 * ends the wait.
 */
import { expect, it, vi } from 'vitest'
import { afterPaint } from './afterPaint'

it('waits for the frame of a busy phone, and for none while the page is hidden', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  let draw: FrameRequestCallback | undefined
  vi.stubGlobal('requestAnimationFrame', (frame: FrameRequestCallback) => (draw = frame))
  const done = vi.fn()

  void afterPaint().then(done)
  // 400 ms stays under the 1000 ms fallback, so only the missing frame can explain the wait.
  await vi.advanceTimersByTimeAsync(400)
  expect(done).not.toHaveBeenCalled()
  draw?.(400)
  await vi.advanceTimersByTimeAsync(0)
  expect(done).toHaveBeenCalledOnce()

  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  void afterPaint().then(done)
  await vi.advanceTimersByTimeAsync(0)
  expect(done).toHaveBeenCalledTimes(2)
  vi.useRealTimers()
})
