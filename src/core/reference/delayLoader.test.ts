/*
 * Checks with a faked clock that `delayLoader` holds back just the calls made before the first
 * load, and that a later value of the source reaches early and late callers alike.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { DeferredWithUpdate } from '@/lib/DeferredWithUpdate'
import { delayLoader } from './delayLoader'

afterEach(() => vi.useRealTimers())

it('waits only until the first load has started, and passes updates on', async () => {
  vi.useFakeTimers()
  const source = new DeferredWithUpdate<string>()
  const service = { load: () => source.promise }
  const seen: string[] = []
  const ask = (name: string) =>
    void delayLoader(service, 4000).each((value) => seen.push(`${name} ${value}`), vi.fn())
  source.resolve('cached')

  ask('early')
  await vi.advanceTimersByTimeAsync(3999)
  expect(seen).toEqual([])
  await vi.advanceTimersByTimeAsync(1)
  // The load began at 4000 ms, so this call gets a delay of 0 and still receives the value
  // resolved before it.
  ask('late')
  await vi.advanceTimersByTimeAsync(0)
  source.resolve('fresh')
  await vi.advanceTimersByTimeAsync(0)
  expect(seen).toEqual(['early cached', 'late cached', 'early fresh', 'late fresh'])
})
