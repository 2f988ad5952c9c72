import { beforeEach, expect, test, vi } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { usePagedList, type PageAnswer } from './usePagedList'

const settled = () => new Promise((resolve) => setTimeout(resolve, 5))
const page = (entries: string[], next?: number) => ({ entries, next, showMore: next !== undefined })

/** A list whose requests stay open until the test answers them, oldest first. */
function setUp(onMistake?: (error: unknown) => void) {
  const open: ((answer: unknown) => void)[] = []
  const requests = fakeServer(() => new Promise((resolve) => open.push(resolve)))
  const query = { sort: 'a' }
  const list = usePagedList({
    request: () => ({ url: 'list', query: { ...query } }),
    entries: (answer: PageAnswer & { entries?: string[] }) => answer.entries,
    keyOf: (entry) => entry,
    onMistake,
  })
  async function answer(body: unknown) {
    await vi.waitFor(() => expect(open).not.toHaveLength(0))
    open.shift()?.(body)
    await settled()
  }
  const loaded = (body: unknown) => Promise.all([list.reload(), answer(body)])
  return { list, query, requests, answer, loaded }
}

/** Each test has a place of its own: an answer is stored a moment after it has been shown. */
let places = 0

/** Opens the list again, which shows the page that an earlier visit has stored. The fresh one is still to come. */
async function openAgain(stored: unknown, onMistake?: (error: unknown) => void) {
  const name = `list${++places}`
  const fromStore = { useStore: true, place: { name, of: 'usual' } }
  const earlier = setUp()
  await Promise.all([earlier.list.reload(fromStore), earlier.answer(stored)])
  await vi.waitUntil(() => localStorage.getItem(name))
  const again = setUp(onMistake)
  const opened = again.list.reload(fromStore)
  await settled()
  return { ...again, opened }
}

beforeEach(() => localStorage.clear())

test('pages are appended one at a time, without repeats, until the server has no more', async () => {
  const { list, requests, answer, loaded } = setUp()
  await loaded(page(['a', 'b'], 2))
  await Promise.all([list.loadMore(), list.loadMore(), answer(page(['b', 'c']))])
  await list.loadMore()

  expect(list.items.value).toEqual(['a', 'b', 'c'])
  expect(['a', 'c'].map(list.listPosOf)).toEqual([undefined, 2])
  expect(requests.map(({ body }) => body)).toEqual([{ sort: 'a' }, { sort: 'a', first: 2 }])
})

test('a reload asked for during a request runs even when that request fails', async () => {
  const { list, query, requests, answer } = setUp()
  void list.reload()
  query.sort = 'b'
  const reloaded = list.reload({ discard: true })
  await settled()
  expect(requests).toHaveLength(1)

  await answer(new Response('', { status: 500 }))
  await Promise.all([reloaded, answer(page(['b']))])
  expect(requests[1]?.body).toEqual({ sort: 'b' })
  expect([list.items.value, list.failed.value, list.loading.value]).toEqual([['b'], null, null])
})

test('the fresh answer replaces the stored page, and only that', async () => {
  const { list, answer } = await openAgain(page(['stored'], 1))
  expect([list.items.value, list.isFromStore.value]).toEqual([['stored'], true])

  const second = list.loadMore()
  await answer(page(['fresh', 'newer'], 1))
  await Promise.all([second, answer(page(['z']))])
  expect([list.items.value, list.isFromStore.value]).toEqual([['fresh', 'newer', 'z'], false])
})

test('a refresh reads all pages held, shows them together, and again after a change meanwhile', async () => {
  const { list, requests, answer, loaded } = setUp()
  await loaded(page(['a', 'b'], 2))
  await Promise.all([list.loadMore(), answer(page(['c', 'd']))])

  const refreshed = list.refresh()
  await answer(page(['new', 'a'], 2))
  expect(list.items.value).toEqual(['a', 'b', 'c', 'd'])
  list.remove('b')
  await answer(page(['b', 'c'], 4))
  await answer(page(['new', 'a'], 2))
  await Promise.all([refreshed, answer(page(['c', 'd'], 4))])

  expect(list.items.value).toEqual(['new', 'a', 'c', 'd'])
  expect(requests.slice(2).map(({ body }) => body)).toEqual([
    { sort: 'a' },
    { sort: 'a', first: 2 },
    { sort: 'a' },
    { sort: 'a', first: 2 },
  ])
})

test('a fresh answer from before a reload is dropped', async () => {
  const { list, answer } = await openAgain(page(['stored'], 1))
  const reloaded = list.reload()

  await answer(page(['late'], 1))
  expect(list.items.value).toEqual(['stored'])
  await Promise.all([reloaded, answer(page(['new']))])
  expect(list.items.value).toEqual(['new'])
})

test('without the fresh answer the stored page stays and is said to be old', async () => {
  const onMistake = vi.fn()
  const { list, answer } = await openAgain(page(['stored']), onMistake)
  await answer(new Response('', { status: 500 }))
  expect([list.items.value, list.failed.value, onMistake.mock.calls.length]).toEqual([
    ['stored'],
    'reload',
    1,
  ])
})

test('a stored list without entries is not taken for an empty one', async () => {
  const { list, opened, answer } = await openAgain(page([]))
  expect(list.isLoaded.value).toBe(false)
  await Promise.all([expect(opened).rejects.toThrow(), answer(new Response('', { status: 500 }))])
  expect([list.isLoaded.value, list.failed.value]).toEqual([false, 'reload'])
})

test.each([{ success: false }, { success: true }])(
  'the answer %o fails a reload and keeps the list',
  async (body) => {
    const { list, loaded } = setUp()
    await loaded(page(['a']))
    await expect(loaded(body)).rejects.toThrow()
    expect([list.items.value, list.failed.value, list.loading.value]).toEqual([['a'], 'reload', null])
  },
)

test.each([
  ['goes on from the last page', 1, { first: 1 }, ['a', 'b']],
  ['starts over where there is nothing to go on from', null, {}, ['b']],
])('extending %s, with the new query', async (_, next, from, items) => {
  const { list, query, requests, answer, loaded } = setUp()
  await loaded({ entries: ['a'], next, showMore: 0 })
  query.sort = 'unlimited'
  await Promise.all([list.extend(), answer(page(['b']))])
  expect(requests[1]?.body).toEqual({ sort: 'unlimited', ...from })
  expect([list.items.value, list.hasMore.value]).toEqual([items, false])
})
