/*
 * Checks the guard that all callers of `openOnce` share, through a normal opening, one that never
 * settles and one that fails.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { openOnce } from './openOnce'

afterEach(() => void vi.useRealTimers())

it('opens nothing else until what is opening has closed, or never came', async () => {
  vi.useFakeTimers()
  const open = vi.fn(() => Promise.resolve('picture'))

  const first = openOnce(open, null)
  expect(await openOnce(open, null)).toBeNull()
  expect(await first).toBe('picture')
  expect(open).toHaveBeenCalledTimes(1)

  void openOnce(() => new Promise(() => undefined), null)
  // Beyond the 5000 ms limit, so the promise that never settles no longer blocks the next opening.
  await vi.advanceTimersByTimeAsync(6000)
  expect(await openOnce(open, null)).toBe('picture')
  await expect(openOnce(() => Promise.reject(new Error('no camera')), null)).rejects.toThrow('no camera')
  expect(await openOnce(open, null)).toBe('picture')
})
