/*
 * Holds back the answers of a fake fetch to see how single loads are gathered into batches.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { createBatchLoader } from './batchLoader'

afterEach(() => vi.useRealTimers())

it('sends five batches of a hundred at a time, each ID once, and fails only the batch that failed', async () => {
  vi.useFakeTimers()
  const batches: { ids: number[]; resolve(values: Map<number, string>): void; reject(error: Error): void }[] =
    []
  const load = createBatchLoader<string>(
    (ids) => new Promise((resolve, reject) => batches.push({ ids, resolve, reject })),
  )
  const outcomes = Array.from({ length: 550 }, (_, id) => load(id).catch(() => 'failed'))
  expect(load(0)).toBe(load(0))

  await vi.advanceTimersByTimeAsync(20)
  // Already asked for, so it must not add to a batch.
  void load(549)
  await vi.advanceTimersByTimeAsync(20)
  expect(batches.map(({ ids }) => ids.length)).toEqual([100, 100, 100, 100, 100])

  batches[0]?.resolve(new Map([[0, 'found']]))
  batches[1]?.reject(new Error('no network'))
  // ID 1 is missing from its batch's answer and gives undefined; ID 100 opens the batch that was
  // rejected.
  expect([await outcomes[0], await outcomes[1], await outcomes[100]]).toEqual(['found', undefined, 'failed'])
  // The last 50 IDs had to wait until one of the five batches was settled.
  expect(batches[5]?.ids).toHaveLength(50)
})
