/*
 * Checks that kept records come back under the same app version, and that a value with another
 * version, or a bare list without one, reads as undefined.
 */
import { expect, test } from 'vitest'
import { localStorageCache } from './localStorageCache'
import { recordCache } from './recordCache'

test('records are there for the next start, but not those that another version of the app has made', async () => {
  const cache = recordCache<object[]>('chats')
  cache.keep([{ ID: 1 }])
  expect(await cache.read()).toEqual([{ ID: 1 }])

  for (const other of [{ version: '1.0.0', records: [{ id: 1 }] }, [{ id: 1 }]]) {
    await localStorageCache('0').setItem('chats', other)
    expect(await cache.read()).toBeUndefined()
  }
})
