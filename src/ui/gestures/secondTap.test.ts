import { afterEach, expect, it, vi } from 'vitest'
import { secondTap } from './secondTap'

afterEach(() => vi.useRealTimers())

const tap = (clientY: number) => new MouseEvent('click', { detail: 1, clientY })

it('keeps the second tap out for a full second from when the change shows, and no other tap', async () => {
  vi.useFakeTimers()
  dispatchEvent(tap(700))
  void secondTap.keepOut()
  const second = tap(710)
  dispatchEvent(second)
  expect([secondTap.isSecond(second), secondTap.isSecond(tap(400))]).toEqual([true, false])
  // The frame on which the change shows comes first.
  await vi.advanceTimersToNextTimerAsync()
  await vi.advanceTimersByTimeAsync(999)
  expect(secondTap.isSecond(second)).toBe(true)
  await vi.advanceTimersByTimeAsync(20)
  expect(secondTap.isSecond(second)).toBe(false)
})
