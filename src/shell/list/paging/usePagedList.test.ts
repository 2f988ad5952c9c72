import { beforeEach, expect, test, vi } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { usePagedList, type PageAnswer } from './usePagedList'

const settled = () => new Promise((resolve) => setTimeout(resolve, 5))
const page = (entries: string[], next?: number) => ({ entries, next, showMore: next !== undefined })

/** A list whose requests stay open until the test answers them, oldest first. */
function setUp() {
  const open: ((answer: unknown) => void)[] = []
  const requests = fakeServer(() => new Promise((resolve) => open.push(resolve)))
  const query = { sort: 'a' }
  const list = usePagedList({
    request: () => ({ url: 'list', query: { ...query } }),
    entries: (answer: PageAnswer & { entries?: string[] }) => answer.entries,
    keyOf: (entry) => entry,
  })
  async function answer(body: unknown) {
    await vi.waitFor(() => expect(open).not.toHaveLength(0))
    open.shift()?.(body)
    await settled()
  }
  const loaded = (body: unknown) => Promise.all([list.reload(), answer(body)])
  return { list, query, requests, answer, loaded }
}

/** Leaves a second page in the store. */
async function storeSecondPage() {
  const { list, answer, loaded } = setUp()
  await loaded(page(['a'], 1))
  await Promise.all([list.loadMore(), answer(page(['stored'], 2))])
  await vi.waitUntil(() => Object.values(localStorage).some((text) => String(text).includes('stored')))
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

test('a fresh answer replaces only its own page', async () => {
  await storeSecondPage()
  const { list, answer, loaded } = setUp()
  await loaded(page(['a'], 1))
  await list.loadMore()
  expect(list.items.value).toEqual(['a', 'stored'])

  const third = list.loadMore()
  await answer(page(['fresh', 'newer'], 2))
  await Promise.all([third, answer(page(['z']))])
  expect(list.items.value).toEqual(['a', 'fresh', 'newer', 'z'])
})

test('a fresh answer from before a reload is dropped', async () => {
  await storeSecondPage()
  const { list, answer, loaded } = setUp()
  await loaded(page(['a'], 1))
  await list.loadMore()
  const reloaded = list.reload()

  await answer(page(['late'], 2))
  expect(list.items.value).toEqual(['a', 'stored'])
  await Promise.all([reloaded, answer(page(['new']))])
  expect(list.items.value).toEqual(['new'])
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
