import { beforeEach, expect, test, vi } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { rootBus } from '@/lib/rootBus'
import { usePagedList, type PageAnswer } from './usePagedList'

interface Entry {
  ID: string
  itemType: string
  state?: string
}

const settled = () => new Promise((resolve) => setTimeout(resolve, 5))
const entry = (ID: string): Entry => ({ ID, itemType: 'news' })
const page = (IDs: string[], next?: number) => ({
  entries: IDs.map(entry),
  next,
  showMore: next !== undefined,
})

/** A list whose requests stay open until the test answers them, oldest first. */
function setUp(onMistake?: (error: unknown) => void) {
  const open: ((answer: unknown) => void)[] = []
  const requests = fakeServer(() => new Promise((resolve) => open.push(resolve)))
  const query = { sort: 'a' }
  const list = usePagedList({
    request: () => ({ url: 'list', query: { ...query } }),
    entries: (answer: PageAnswer & { entries?: Entry[] }) => answer.entries,
    keyOf: ({ ID }) => ID,
    itemOf: (entry) => entry,
    onMistake,
  })
  async function answer(body: unknown) {
    await vi.waitFor(() => expect(open).not.toHaveLength(0))
    open.shift()?.(body)
    await settled()
  }
  const loaded = (body: unknown) => Promise.all([list.reload(), answer(body)])
  const shown = () => list.items.value.map(({ ID, state = '' }) => ID + state)
  return { list, query, requests, answer, loaded, shown }
}

/** Each test has a place of its own: an answer is stored a moment after it has been shown. */
let places = 0

/** Opens the list again, which shows the page that an earlier visit has stored. The fresh one is still to come. */
async function openAgain(stored: unknown, onMistake?: (error: unknown) => void, meanwhile = () => {}) {
  const name = `list${++places}`
  const fromStore = { useStore: true, place: { name, of: 'usual' } }
  const earlier = setUp()
  await Promise.all([earlier.list.reload(fromStore), earlier.answer(stored)])
  await vi.waitUntil(() => localStorage.getItem(name))
  meanwhile()
  const again = setUp(onMistake)
  const opened = again.list.reload(fromStore)
  await settled()
  return { ...again, opened }
}

beforeEach(() => localStorage.clear())

test('pages are appended one at a time, without repeats, until the server has no more', async () => {
  const { list, requests, answer, loaded, shown } = setUp()
  await loaded(page(['a', 'b'], 2))
  await Promise.all([list.loadMore(), list.loadMore(), answer(page(['b', 'c']))])
  await list.loadMore()

  expect(shown()).toEqual(['a', 'b', 'c'])
  expect(['a', 'c'].map(list.listPosOf)).toEqual([undefined, 2])
  expect(requests.map(({ body }) => body)).toEqual([{ sort: 'a' }, { sort: 'a', first: 2 }])
})

test('a reload asked for during a request runs even when that request fails', async () => {
  const { list, query, requests, answer, shown } = setUp()
  void list.reload()
  query.sort = 'b'
  const reloaded = list.reload({ discard: true })
  await settled()
  expect(requests).toHaveLength(1)

  await answer(new Response('', { status: 500 }))
  await Promise.all([reloaded, answer(page(['b']))])
  expect(requests[1]?.body).toEqual({ sort: 'b' })
  expect([shown(), list.failed.value, list.loading.value]).toEqual([['b'], null, null])
})

test('nothing follows a stored page until the fresh one is there', async () => {
  const { list, requests, answer, shown } = await openAgain(page(['stored'], 1))
  expect([shown(), list.isFromStore.value]).toEqual([['stored'], true])
  await list.loadMore()
  await answer(new Response('', { status: 500 }))
  expect([shown(), list.failed.value, requests.length]).toEqual([['stored'], 'reload', 1])

  await Promise.all([list.loadMore(), answer(page(['fresh'], 1))])
  expect([shown(), list.failed.value, list.isFromStore.value]).toEqual([['fresh'], null, false])
  await Promise.all([list.loadMore(), answer(page(['z']))])
  expect(shown()).toEqual(['fresh', 'z'])
})

test('a refresh reads all pages held, and shows them together', async () => {
  const { list, requests, answer, loaded, shown } = setUp()
  await loaded(page(['a', 'b'], 2))
  await Promise.all([list.loadMore(), answer(page(['c', 'd']))])

  const refreshed = list.refresh()
  await answer(page(['new', 'a'], 2))
  expect(shown()).toEqual(['a', 'b', 'c', 'd'])
  await Promise.all([refreshed, answer(page(['b', 'c'], 4))])
  expect(shown()).toEqual(['new', 'a', 'b', 'c'])
  expect(requests.slice(2).map(({ body }) => body)).toEqual([{ sort: 'a' }, { sort: 'a', first: 2 }])
})

/** What a member does while an answer is on its way. */
function acceptAndDelete() {
  rootBus.emit('itemUpdated', { ...entry('a'), state: '!' })
  rootBus.emit('itemRemoved', entry('b'))
  // Of the same ID, but of another type.
  rootBus.emit('itemRemoved', { ID: 'a', itemType: 'idea' })
}

test.each([
  ['The stored page', () => openAgain(page(['a', 'b']), undefined, acceptAndDelete)],
  [
    'The fresh page after a stored one',
    async () => {
      const list = await openAgain(page(['a', 'b']))
      acceptAndDelete()
      await list.answer(page(['a', 'b']))
      return list
    },
  ],
  [
    'A further page',
    async () => {
      const list = setUp()
      await list.loaded(page([], 1))
      const more = list.list.loadMore()
      acceptAndDelete()
      await Promise.all([more, list.answer(page(['a', 'b']))])
      return list
    },
  ],
  [
    'A refresh',
    async () => {
      const list = setUp()
      await list.loaded(page(['a', 'b']))
      const refreshed = list.list.refresh()
      acceptAndDelete()
      await Promise.all([refreshed, list.answer(page(['a', 'b']))])
      return list
    },
  ],
])('%s does not undo what has happened since it was asked for', async (_, open) => {
  const { shown } = await open()
  expect(shown()).toEqual(['a!'])
})

test('what the server says since then is newer', async () => {
  const { loaded, shown } = setUp()
  acceptAndDelete()
  await settled()
  await loaded(page(['a', 'b']))
  expect(shown()).toEqual(['a', 'b'])
})

test('a fresh answer from before a reload is dropped', async () => {
  const { list, answer, shown } = await openAgain(page(['stored'], 1))
  const reloaded = list.reload()

  await answer(page(['late'], 1))
  expect(shown()).toEqual(['stored'])
  await Promise.all([reloaded, answer(page(['new']))])
  expect(shown()).toEqual(['new'])
})

test('without the fresh answer the stored page stays and is said to be old', async () => {
  const onMistake = vi.fn()
  const { list, answer, shown } = await openAgain(page(['stored']), onMistake)
  await answer(new Response('', { status: 500 }))
  expect([shown(), list.failed.value, onMistake.mock.calls.length]).toEqual([['stored'], 'reload', 1])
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
    const { list, loaded, shown } = setUp()
    await loaded(page(['a']))
    await expect(loaded(body)).rejects.toThrow()
    expect([shown(), list.failed.value, list.loading.value]).toEqual([['a'], 'reload', null])
  },
)

test.each([
  ['goes on from the last page', 1, { first: 1 }, ['a', 'b']],
  ['starts over where there is nothing to go on from', null, {}, ['b']],
])('extending %s, with the new query', async (_, next, from, items) => {
  const { list, query, requests, answer, loaded, shown } = setUp()
  await loaded({ ...page(['a']), next, showMore: 0 })
  query.sort = 'unlimited'
  await Promise.all([list.extend(), answer(page(['b']))])
  expect(requests[1]?.body).toEqual({ sort: 'unlimited', ...from })
  expect([shown(), list.hasMore.value]).toEqual([items, false])
})
