/*
 * Checks when callers share a request and when a new one goes out, by counting the calls of a
 * mocked `fetch`. The handler's cache holds promises rather than lists, so even calls made before
 * an answer arrives can share it.
 */
import { expect, test, vi } from 'vitest'
import { resourceHandlerFactory } from './resourceHandlerFactory'

const routines = [
  { ID: 1, group: 'A' },
  { ID: 2, group: 'B' },
]

function setUp(options?: { noCache: boolean }) {
  const fetch = vi.fn((_params: { zubID: number | string; day?: number }) => Promise.resolve(routines))
  return { fetch, handler: resourceHandlerFactory(fetch, ['zubID', 'day'], options) }
}

// Key values are compared as text, and a missing one differs from any given one: `{ zubID: 5 }`
// has the key ["5",null], not ["5","3"].
test.each([
  ['the same values', { zubID: 5, day: 3 }, 1],
  ['the same values as text', { zubID: '5', day: 3 }, 1],
  ['another value', { zubID: 5, day: 4 }, 2],
  ['a missing value', { zubID: 5 }, 2],
])('a second call with %s', (_case, params, requests) => {
  const { fetch, handler } = setUp()
  handler.get({ zubID: 5, day: 3 })
  handler.get(params)
  expect(fetch).toHaveBeenCalledTimes(requests)
})

test('without a cache every call asks', () => {
  const { fetch, handler } = setUp({ noCache: true })
  handler.get({ zubID: 5 })
  handler.get({ zubID: 5 })
  expect(fetch).toHaveBeenCalledTimes(2)
})

// The rejected promise must leave the cache, or the second call would get the same error back.
test('a failed request is not kept', async () => {
  const { fetch, handler } = setUp()
  fetch.mockRejectedValueOnce(new Error('offline'))
  await expect(handler.get({ zubID: 5 }).result).rejects.toThrow('offline')
  await expect(handler.get({ zubID: 5 }).result).resolves.toEqual(routines)
})

test('a refresh reaches derived results and later calls', async () => {
  const { fetch, handler } = setUp()
  const groupA = handler
    .get({ zubID: 5 })
    .filter((routine) => routine.group === 'A')
    .mapBy('ID')
  expect(await groupA.result).toEqual({ 1: { ID: 1, group: 'A' } })

  // The new list is served just once, so the last check passes only if `get` takes it from the
  // cache; a further request would return `routines`.
  fetch.mockResolvedValueOnce([{ ID: 3, group: 'A' }])
  expect(await groupA.refresh().result).toEqual({ 3: { ID: 3, group: 'A' } })
  expect(await handler.get({ zubID: 5 }).result).toEqual([{ ID: 3, group: 'A' }])
})
