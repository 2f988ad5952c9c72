/*
 * Checks the guard that `opensOnce` keeps for one wrapped function, through an opening that
 * succeeds, one that fails and one that never settles.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { opensOnce } from './opensOnce'

afterEach(() => void vi.useRealTimers())

it('opens nothing else until what is opening has closed, or never came', async () => {
  vi.useFakeTimers()
  const camera = vi.fn(() => Promise.resolve('picture'))
  const open = opensOnce(camera, null)

  const first = open()
  expect(await open()).toBeNull()
  expect(await first).toBe('picture')
  expect(camera).toHaveBeenCalledTimes(1)

  camera.mockRejectedValueOnce(new Error('no camera'))
  await expect(open()).rejects.toThrow('no camera')
  camera.mockReturnValueOnce(new Promise(() => undefined))
  void open()
  // Passes the 5000 ms limit, after which the hanging call stops blocking.
  await vi.advanceTimersByTimeAsync(6000)
  expect(await open()).toBe('picture')
})
