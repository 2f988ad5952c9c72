/*
 * Sends four reads through the queue on a faked clock and checks when each begins.
 */
import { expect, it, vi } from 'vitest'
import { behindFirstScreen } from './firstScreen'

it('reads one after the other, past what fails or never answers', async () => {
  vi.useFakeTimers()
  const begun: string[] = []
  const ends: Record<string, () => void> = {}
  const read = (name: string) =>
    behindFirstScreen(() => {
      begun.push(name)
      return new Promise<void>((resolve, reject) => (ends[name] = name === 'fails' ? reject : resolve))
    })
  ;['first', 'fails', 'hangs', 'last'].forEach(read)

  // All four timers fire at 2000 ms, but the later reads wait in the chain.
  await vi.advanceTimersByTimeAsync(2000)
  expect(begun).toEqual(['first'])
  ends.first?.()
  await vi.advanceTimersByTimeAsync(0)
  ends.fails?.()
  await vi.advanceTimersByTimeAsync(0)
  expect(begun).toEqual(['first', 'fails', 'hangs'])
  // `hangs` never settles; its turn ends after 10 seconds.
  await vi.advanceTimersByTimeAsync(10_000)
  expect(begun).toEqual(['first', 'fails', 'hangs', 'last'])
  vi.useRealTimers()
})
