/*
 * Pins down how values are encoded, ordered and evicted, by looking at the raw `localStorage`
 * entries as well as at what is read back. The tests share one store whose raw keys begin with
 * `7`. Emptying `localStorage` before each test does not replace that store object, which can
 * answer from memory while nothing has been written yet.
 */
import { flushPromises } from '@vue/test-utils'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { compression } from './compression'
import { localStorageCache } from './localStorageCache'

const store = localStorageCache('7')

beforeEach(() => localStorage.clear())

// An empty object reads back as null, while an empty string survives as itself.
test.each([
  [{}, null],
  ['', ''],
  [null, null],
  [{ rooms: [101] }, { rooms: [101] }],
])('%j reads back as %j', async (value, expected) => {
  await store.setItem('key', value)
  expect(await store.getItem('key')).toEqual(expected)
})

// The quotes count: 998 characters make 1000 of JSON and stay plain in mode auto, 999 make 1001
// and do not.
test.each([
  { length: 998, mode: 'auto', isPlain: true },
  { length: 999, mode: 'auto', isPlain: false },
  { length: 5000, mode: 'never', isPlain: true },
  { length: 3, mode: 'always', isPlain: false },
] as const)('$length characters in mode $mode', async ({ length, mode, isPlain }) => {
  const text = 'x'.repeat(length)
  await store.setItem('key', text, { compress: mode })
  expect(localStorage.getItem('7key') === `"${text}"`).toBe(isPlain)
  expect(await store.getItem('key')).toBe(text)
})

test('writes land in call order, compressed or not', async () => {
  // The first value has 3000 characters and needs compressing, the second does not, yet the later
  // call must win.
  await Promise.all([store.setItem('key', 'old'.repeat(1000)), store.setItem('key', 'new')])
  expect(await store.getItem('key')).toBe('new')
})

test('a value that comes back unchanged is stored without being compressed again', async () => {
  const [before, after] = ['old'.repeat(1000), 'new'.repeat(1000)]
  await store.setItem('key', before)
  await store.getItem('key')
  // Empties the storage but not what the store remembers, so the next write can reuse the
  // compressed form.
  localStorage.clear()
  const compress = vi.spyOn(compression, 'compress')

  await store.setItem('key', before)
  expect(await store.getItem('key')).toBe(before)
  expect(compress).not.toHaveBeenCalled()

  // As long as `before`, so comparing lengths alone would bring back the old value.
  await store.setItem('key', after)
  expect(await store.getItem('key')).toBe(after)
})

describe('a very large cached value', () => {
  const large = 'old'.repeat(40_000)
  const newer = 'new'.repeat(40_000)
  // Reads past the store, so that a value held only in memory shows as null.
  const stored = (): unknown => {
    const text = localStorage.getItem('7key')
    return text && JSON.parse(compression.decompress(text))
  }

  /** Caches `large`, whose compression lasts until the returned function is called. */
  function cacheSlowly() {
    // Replaced once `compressAside` runs; the returned function looks it up when called, and the
    // flush lets the write that follows finish.
    let finish = () => {}
    vi.spyOn(compression, 'compressAside').mockImplementationOnce(
      (text) => new Promise((resolve) => (finish = () => resolve(compression.compress(text)))),
    )
    store.cacheItem('key', large)
    return () => (finish(), flushPromises())
  }

  test('is read back before it is stored, and stored also where there is no worker', async () => {
    store.cacheItem('key', large)
    // Nothing is written yet, so the read below must be answered from memory.
    expect(stored()).toBeNull()
    expect(await store.getItem('key')).toBe(large)
    await vi.waitUntil(stored)
    expect(stored()).toBe(large)
  })

  // Each case acts while the compression is pending. The flush lets it settle first, so the
  // compressed text arrives last and must be discarded.
  test.each([
    ['a write', () => void store.setItem('key', 'new'), 'new'],
    ['another large value', () => store.cacheItem('key', newer), newer],
    ['a removal', () => store.removeItem('key'), null],
    ['clearing', () => void store.clear(), null],
  ])('does not undo %s that overtakes it', async (_, overtake, expected) => {
    const finish = cacheSlowly()
    overtake()
    await flushPromises()
    await finish()
    expect(await store.getItem('key')).toBe(expected)
  })

  test('is stored before the page goes away', async () => {
    const finish = cacheSlowly()
    window.dispatchEvent(new Event('pagehide'))
    // No await comes before this check: a page that is going away cannot wait, so the write must
    // happen within the event.
    expect(stored()).toBe(large)
    await finish()
  })
})

test('a corrupt value counts as missing', async () => {
  localStorage.setItem('7key', '{"half":')
  expect(await store.getItem('key')).toBeNull()
})

test('a full store gives up its caches, but not protected keys or unsent chat messages', async () => {
  await localStorageCache('login').setItem('name', 'Ana', { protect: true })
  await store.setItem('messageQueue', ['hello'])
  await store.setItem('tasks', { cached: true })
  // Only the next raw write fails; the attempt after the eviction reaches the real storage.
  // `7tasks` makes room, while `7messageQueue` stays without having been protected.
  vi.spyOn(Storage.prototype, 'setItem').mockImplementationOnce(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })

  await store.setItem('comment_task_1', 'draft', { protect: true })

  expect(Object.keys(localStorage).sort()).toEqual([
    '7comment_task_1',
    '7messageQueue',
    'loginname',
    'protect',
  ])
})

test('of the caches, a full store keeps what the next start needs, unless there is no other room', async () => {
  store.cacheItem('zub/current.json', { needed: true })
  store.cacheItem('tasks', { cached: true })
  const refuse = () => {
    throw new DOMException('full', 'QuotaExceededError')
  }
  const setItem = vi.spyOn(Storage.prototype, 'setItem').mockImplementationOnce(refuse)
  await store.setItem('news', 1)
  expect(Object.keys(localStorage).sort()).toEqual(['7news', '7zub/current.json'])

  // Two refusals in a row: giving up `7news` is not enough, so `7zub/current.json` has to go as
  // well.
  setItem.mockImplementationOnce(refuse).mockImplementationOnce(refuse)
  await store.setItem('ideas', 1)
  expect(Object.keys(localStorage)).toEqual(['7ideas'])
})

test('what has been removed leaves the list of protected keys', async () => {
  // The first two keys are removed right after being protected, so only the third may remain
  // listed.
  for (const key of ['comment_1', 'comment_2', 'comment_3']) {
    await store.setItem(key, 'draft', { protect: true })
    if (key !== 'comment_3') store.removeItem(key)
  }
  expect(localStorage.getItem('protect')).toBe('["7comment_3"]')
})
