/*
 * Serves five IDs two at a time, newest first, and checks how far `readBack` reads for each
 * `newestID`.
 */
import { expect, test } from 'vitest'
import { readBack } from './readBack'

test.each([
  ['nothing is known: the first page', undefined, [9, 8]],
  ['all on the first page are new: on to the next', 6, [9, 8, 7, 6]],
  ['nothing known is among them: to the end', 0, [9, 8, 7, 6, 5]],
])('a listing is read back to what was known before; %s', async (_name, newestID, expected) => {
  const IDs = [9, 8, 7, 6, 5]
  const read = (first: unknown) => {
    // `next` is an index into `IDs`: with 6 known, index 0 gives [9, 8] and index 2 gives [7, 6],
    // which ends it.
    const start = Number(first ?? 0)
    const next = Math.min(start + 2, IDs.length)
    return Promise.resolve({ IDs: IDs.slice(start, next), next, showMore: next < IDs.length })
  }
  const found = await readBack(
    read,
    (answer) => answer.IDs,
    (ID) => ID,
    newestID,
  )
  expect(found).toEqual(expected)
})
