import { beforeEach, expect, test, vi } from 'vitest'
import { compression } from './compression'
import { localStorageCache } from './localStorageCache'

const store = localStorageCache('7')

beforeEach(() => localStorage.clear())

test.each([
  [{}, null],
  ['', ''],
  [null, null],
  [{ rooms: [101] }, { rooms: [101] }],
])('%j reads back as %j', async (value, expected) => {
  await store.setItem('key', value)
  expect(await store.getItem('key')).toEqual(expected)
})

test.each([
  { length: 998, mode: 'auto', isPlain: true },
  { length: 999, mode: 'auto', isPlain: false },
  { length: 5000, mode: 'never', isPlain: true },
  { length: 3, mode: 'always', isPlain: false },
] as const)('$length characters in mode $mode', async ({ length, mode, isPlain }) => {
  const text = 'x'.repeat(length)
  await store.setItem('key', text, false, mode)
  expect(localStorage.getItem('7key') === `"${text}"`).toBe(isPlain)
  expect(await store.getItem('key')).toBe(text)
})

test('writes land in call order, compressed or not', async () => {
  await Promise.all([store.setItem('key', 'old'.repeat(1000)), store.setItem('key', 'new')])
  expect(await store.getItem('key')).toBe('new')
})

test('a value that comes back unchanged is stored without being compressed again', async () => {
  const [before, after] = ['old'.repeat(1000), 'new'.repeat(1000)]
  await store.setItem('key', before)
  await store.getItem('key')
  localStorage.clear()
  const compress = vi.spyOn(compression, 'compress')

  await store.setItem('key', before)
  expect(await store.getItem('key')).toBe(before)
  expect(compress).not.toHaveBeenCalled()

  await store.setItem('key', after)
  expect(await store.getItem('key')).toBe(after)
})

test('a corrupt value counts as missing', async () => {
  localStorage.setItem('7key', '{"half":')
  expect(await store.getItem('key')).toBeNull()
})

test('a full store gives up its caches, but not protected keys or unsent chat messages', async () => {
  await localStorageCache('login').setItem('name', 'Ana', true)
  await store.setItem('messageQueue', ['hello'])
  await store.setItem('zub.json', { cached: true })
  vi.spyOn(Storage.prototype, 'setItem').mockImplementationOnce(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })

  await store.setItem('comment_task_1', 'draft', true)

  expect(Object.keys(localStorage).sort()).toEqual([
    '7comment_task_1',
    '7messageQueue',
    'loginname',
    'protect',
  ])
  expect(store.isProtected('7comment_task_1')).toBe(true)
})
