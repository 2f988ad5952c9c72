/*
 * Drives `usePagedList` against fake servers and compares the rows shown, the requests sent and
 * the state of `failed` and `loading`. With `setUp` and `openAgain` each request stays open until
 * the test calls `answer`, which fixes the order in which overlapping requests end. `refreshAfter`
 * and the test of page names answer at once from a string in which each letter is an entry, so
 * that a changed string is a changed list. Many expected numbers rest on one habit of the list: it
 * asks for a further page from one entry before the announced `next`, and the repeated entry shows
 * that both pages still join.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { watch } from 'vue'
import { fakeServer } from '@/core/http/fakeServer'
import { rootBus } from '@/lib/rootBus'
import { isRecord } from '@/lib/wire'
import type { PageAnswer } from './pages'
import { usePagedList } from './usePagedList'

interface Entry {
  ID: string
  /**
   * Part of an entry's identity: an event for the same `ID` with another type must leave the entry
   * alone.
   */
  itemType: string
  state?: string
}

/**
 * Real time has to pass here, so this would hang under fake timers unless the test moves them on.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve, 5))
const entry = (ID: string): Entry => ({ ID, itemType: 'news' })
const page = (IDs: string[], next?: number) => ({
  entries: IDs.map(entry),
  next,
  showMore: next !== undefined,
})

/** A list whose requests stay open until the test answers them, oldest first. */
function setUp(onMistake?: (error: unknown) => void) {
  // One resolver for each request that has arrived and is not answered yet.
  const open: ((answer: unknown) => void)[] = []
  const requests = fakeServer(() => new Promise((resolve) => open.push(resolve)))
  const query = { sort: 'a' }
  const list = usePagedList({
    // Copied at each call, so a test that changes `query.sort` changes later requests but not
    // those already recorded.
    request: () => ({ url: 'list', query: { ...query } }),
    entries: (answer: PageAnswer & { entries?: Entry[] }) => answer.entries,
    keyOf: ({ ID }) => ID,
    itemOf: (entry) => entry,
    onMistake,
  })
  async function answer(body: unknown) {
    // The request may not have been sent yet when a test calls this. Without the wait, `shift`
    // would find nothing and the answer would be lost.
    await vi.waitFor(() => expect(open).not.toHaveLength(0))
    open.shift()?.(body)
    await settled()
  }
  // Both run together because the reload settles only after its answer: awaiting it first would
  // never end.
  const loaded = (body: unknown) => Promise.all([list.reload(), answer(body)])
  // The state is joined to the ID, so an updated `a` reads as `a!`.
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
  // The second list may open only once the page is in storage, or it would have nothing to show at
  // first.
  await vi.waitUntil(() => localStorage.getItem(name))
  // Runs while the page lies in storage and the second list does not exist yet.
  meanwhile()
  const again = setUp(onMistake)
  const opened = again.list.reload(fromStore)
  // Time for the stored page to show. The fresh request is left open, for the test to answer.
  await settled()
  return { ...again, opened }
}

beforeEach(() => localStorage.clear())

test('pages are appended one at a time, without repeats, until the server has no more', async () => {
  const { list, requests, answer, loaded, shown } = setUp()
  await loaded(page(['a', 'b'], 2))
  // The second `loadMore` finds the first one loading and sends nothing. The answer begins with
  // `b` again, which must not show twice.
  await Promise.all([list.loadMore(), list.loadMore(), answer(page(['b', 'c']))])
  await list.loadMore()

  expect(shown()).toEqual(['a', 'b', 'c'])
  expect(['a', 'c'].map(list.listPosOf)).toEqual([undefined, 1])
  // `next` was 2, yet the page is asked for from 1, to overlap by one entry. The third `loadMore`
  // has left no request, since the last answer named no next page.
  expect(requests.map(({ body }) => body)).toEqual([{ sort: 'a' }, { sort: 'a', first: 1 }])
})

test('a reload asked for during a request runs even when that request fails', async () => {
  const { list, query, requests, answer, shown } = setUp()
  void list.reload()
  query.sort = 'b'
  const reloaded = list.reload({ discard: true })
  await settled()
  // The second reload waits for its turn behind the open request.
  expect(requests).toHaveLength(1)

  await answer(new Response('', { status: 500 }))
  await Promise.all([reloaded, answer(page(['b']))])
  expect(requests[1]?.body).toEqual({ sort: 'b' })
  // The failure belongs to a reload that a newer one has replaced, so it leaves no trace in
  // `failed`.
  expect([shown(), list.failed.value, list.loading.value]).toEqual([['b'], null, null])
})

test('a request that never ends does not hold up the next reload for ever', async () => {
  vi.useFakeTimers()
  // Real timers come back even if an expectation throws; the tests after this one wait with
  // `setTimeout`.
  onTestFinished(() => void vi.useRealTimers())
  const { list, requests } = setUp()
  void list.reload()
  void list.reload()
  await vi.advanceTimersByTimeAsync(10_000)
  // The first request was never answered, yet the second has been sent within ten seconds.
  expect(requests).toHaveLength(2)
})

test('whoever asks again on a slow line gets the first answer, unless it is to something else', async () => {
  const { list, query, requests, answer, shown } = setUp()
  const reload = () => void list.reload({ discard: true })
  reload()
  await settled()
  // Asks for the same while nothing is on show, so the answer to the first request counts for both
  // and no second one is sent.
  reload()
  await answer(page(['a']))
  expect([shown(), requests.length, list.loading.value]).toEqual([['a'], 1, null])

  reload()
  await settled()
  // From here the two reloads differ in their query. The open answer no longer fits what is wanted
  // and is dropped, while `loading` stays on for the second.
  query.sort = 'b'
  reload()
  await answer(page(['of the former filter']))
  expect([shown(), list.loading.value]).toEqual([[], 'reload'])
  await answer(page(['b']))
  expect(shown()).toEqual(['b'])
})

test('nothing follows a stored page until the fresh one is there', async () => {
  const { list, requests, answer, shown } = await openAgain(page(['stored'], 1))
  expect([shown(), list.isFromStore.value]).toEqual([['stored'], true])
  // Does nothing: the end of a stored page is no place to go on from. The request count below
  // shows that only the fresh page was asked for.
  await list.loadMore()
  await answer(new Response('', { status: 500 }))
  expect([shown(), list.failed.value, requests.length]).toEqual([['stored'], 'reload', 1])

  // After a failed reload `loadMore` reads the first page anew instead of appending, which
  // replaces the stored one. Only the call after that appends.
  await Promise.all([list.loadMore(), answer(page(['fresh'], 1))])
  expect([shown(), list.failed.value, list.isFromStore.value]).toEqual([['fresh'], null, false])
  await Promise.all([list.loadMore(), answer(page(['z']))])
  expect(shown()).toEqual(['fresh', 'z'])
})

/** How servers name the page that begins at an entry. */
const counted = (index: number) => index
/**
 * A string, so the list cannot work out the name of the entry before it.
 */
const named = (index: number) => `page${index}`
const timed = (index: number) => 1_800_000_000 - 10 * index
/** The same, where any other number is refused, or more than the server can take. */
const strict = (index: number) => timed(index)
/**
 * Computes the same as `timed` and `strict`, but the server below compares the functions
 * themselves to choose its reply. They have to stay three separate functions.
 */
const frail = (index: number) => timed(index)

test.each([
  ['nothing', 'abcdefgh', 'abcdefgh'],
  ['some of its entries', 'adefgh', 'abcdefgh'],
  ['all of its entries', 'defgh', 'abcdefgh'],
  ['its last entry', 'abdefgh', 'abcdefgh'],
  ['so many that no page follows', 'ad', 'abcd'],
  // A server that does not count its entries has the first page read anew, which shows the new one.
  ['nothing, and got a new one', 'nabcdefgh', 'abcdefgh', 'nabcdefgh'],
  ['some of its entries, and got a new one', 'nadefgh', 'nadefgh'],
])('what follows joins on after the list has lost %s', async (_, now, expected, ofOthers = expected) => {
  for (const nameOf of [counted, named, timed, strict, frail]) {
    let names = 'abcdefgh'
    const requests = fakeServer(({ body }) => {
      const first = isRecord(body) && body.first
      // The added dot gives the place just past the last entry a name too. A name that is not
      // found yields -1 and becomes 0, which `isKnown` then tells from a real first page.
      const start = Math.max(
        0,
        Array.from(`${names}.`).findIndex((_name, index) => nameOf(index) === first),
      )
      const isKnown = first === undefined || nameOf(start) === first
      if (!isKnown && nameOf === strict) return { success: false }
      if (!isKnown && nameOf === frail) return new Response('', { status: 500 })
      const end = start + 3
      const more = end < names.length ? nameOf(end) : undefined
      return { ...page(isKnown ? Array.from(names.slice(start, end)) : []), next: more, showMore: !!more }
    })
    const list = usePagedList({
      request: () => ({ url: 'list', query: {} }),
      entries: (answer: PageAnswer & { entries?: Entry[] }) => answer.entries,
      keyOf: ({ ID }) => ID,
    })
    await list.reload()
    names = now
    // The limit of 30 requests turns a list that never ends into a failed expectation instead of a
    // hanging test.
    while (list.hasMore.value && requests.length < 30) await list.loadMore()
    // A page read anew can leave others out of date, so this goes on until none is.
    while (list.outdatedKeys().size) await list.renew([...list.outdatedKeys()])
    // Only the counting server has its own expectation: with `n` added on top its pages still
    // join, so `n` stays unseen, while the other servers lead to a new first page.
    expect(list.items.value.map(({ ID }) => ID).join('')).toBe(nameOf === counted ? expected : ofOthers)
  }
})

/** A list of four pages ("abc", "de", "fg", "h") that is refreshed after the server's list has changed from "abcdefgh" to `now`. */
async function refreshAfter(now: string) {
  const server = { names: 'abcdefgh', failsFrom: Infinity }
  const asked: number[] = []
  fakeServer(({ body }) => {
    const first = isRecord(body) ? Number(body.first ?? 0) : 0
    // Noted before the failure below, so `asked` holds failed requests as well.
    asked.push(first)
    if (first >= server.failsFrom) return new Response('', { status: 500 })
    const next = first + 3
    return page(Array.from(server.names.slice(first, next)), next < server.names.length ? next : undefined)
  })
  const list = usePagedList({
    request: () => ({ url: 'list', query: {} }),
    entries: (answer: PageAnswer & { entries?: Entry[] }) => answer.entries,
    keyOf: ({ ID }) => ID,
  })
  // Page by page: 0 gives "abc", 2 gives "cde", 4 gives "efg" and 6 gives "gh". Without the
  // repeated entry these are the four pages named above.
  await list.reload()
  while (list.hasMore.value) await list.loadMore()
  server.names = now
  // Emptied in place, because the server and the caller hold this same array. It then starts with
  // the refresh.
  asked.length = 0
  await list.refresh()
  const shown = () => list.items.value.map(({ ID }) => ID).join('')
  /** Does what the view does while these are in sight. */
  async function see(sight: string) {
    // Pages out of date are renewed before anything is appended, and appending needs the last
    // entry in sight. A failure ends the loop, which would otherwise ask for ever.
    for (;;) {
      const due = Array.from(sight).filter((key) => shown().includes(key) && list.outdatedKeys().has(key))
      const isAtEnd = sight.includes(shown().slice(-1))
      if (list.failed.value || !(due.length || (isAtEnd && list.hasMore.value))) return shown()
      await (due.length ? list.renew(due) : list.loadMore())
    }
  }
  return { list, server, asked, shown, see }
}

test.each([
  // What the server has by now, and what shows after the first page, after "f" or another has come into sight, and after all has.
  ['nothing new', 'abcdefgh', 'abcdefgh', 'abcdefgh'],
  ['a new entry', 'nabcdefgh', 'nabcdefgh', 'nabcdefgh'],
  ['more new entries than a page has', 'nopqabcdefgh', 'nopabcdefgh', 'nopabcdefgh'],
  ['an entry gone from a further page', 'abcdegh', 'abcdefgh', 'abcdegh'],
  ['the first page gone', 'defgh', 'defgh', 'defgh'],
  ['what is out of sight gone', 'aefgh', 'aefdgh', 'aefdgh', 'h'],
  ['an entry that has moved up', 'gabcdefh', 'gabdefh', 'gabdefh'],
  ['a list that ends sooner', 'abcd', 'abcdefgh', 'abcde'],
])(
  'after %s, a refresh reads the first page and what comes into sight',
  async (_, now, first, further, sight = 'f') => {
    const { asked, shown, see } = await refreshAfter(now)
    // The refresh itself reads just the first page; the rows below it stay as they were, marked as
    // out of date.
    expect([shown(), asked]).toEqual([first, [0]])
    expect(await see(sight)).toBe(further)
    // With `q` among the new entries, "nopabcdefgh" lacks it until the rest has been in sight, and
    // then becomes "nopqabcdefgh".
    expect(await see('abcdefghnop')).toBe(now)
  },
)

test.each([
  ['nothing', 'abcdefgh', 'def'],
  ['some', 'bdefgh', 'def'],
  ['more than a page has', 'fgh', 'fgh'],
])('a list that begins further down stays there after it has lost %s', async (_, now, expected) => {
  const { list, server, shown } = await refreshAfter('abcdefgh')
  // Begins at index 3 with "def". Once `a` and `c` are gone, index 3 of "bdefgh" would give "fgh",
  // so the refresh has to follow `d` up to index 1.
  await list.reload({ first: 3, discard: true })
  server.names = now
  await list.refresh()
  expect(shown()).toBe(expected)
})

test.each([
  [
    'loses no row while there is no connection',
    () => Promise.reject(new TypeError('Failed to fetch')),
    'def',
  ],
  ['shows the first answer if the server has a fault', () => new Response('', { status: 500 }), 'fgh'],
])('a list that begins further down, and is to follow it upwards, %s', async (_, fail, expected) => {
  const { list, shown } = await refreshAfter('abcdefgh')
  await list.reload({ first: 3, discard: true })
  // The refresh needs two answers here: the page at the old place, which has lost `d` and `e`, and
  // a second one that fails. The count of 0 below proves that both were asked for.
  const answers = [() => page(['f', 'g', 'h']), fail]
  fakeServer(() => answers.shift()?.())
  await list.refresh().catch(() => undefined)
  expect([shown(), answers.length]).toEqual([expected, 0])
})

test('a page that is read anew misses nothing that has moved up since the one above it was read', async () => {
  const { server, see } = await refreshAfter('abcdefgh')
  // With `b` gone, `d` moves from index 3 to 2. Reading at the old `next` of 3 would give "efg"
  // and lose `d`. `b` still shows because the first page is not read again.
  server.names = 'acdefgh'
  expect(await see('e')).toBe('abcdefgh')
})

test('a further page that fails is told of, and read with the next refresh', async () => {
  const { list, server, asked, see } = await refreshAfter('abcdxfgh')
  // The first page, at 0, still gets through; further pages do not.
  server.failsFrom = 2
  expect([await see('e'), list.failed.value]).toEqual(['abcdefgh', 'reload'])
  // The first page arrives, but the page of `e` still counts as in sight after its failure. It is
  // tried again within the refresh, fails, and so rejects the whole.
  await expect(list.refresh()).rejects.toThrow()
  server.failsFrom = Infinity
  await list.refresh()
  expect([await see('e'), list.failed.value]).toEqual(['abcdxfgh', null])
  // What "3" names comes only after all else has failed to lead there.
  expect(asked).toEqual([0, 2, 0, 3, 0, 2, 0, 3, 0, 2, 4])
})

test('a refresh takes over what another has begun, and a reload ends it', async () => {
  const { list, asked, shown, see } = await refreshAfter('abcdxfgh')
  // Not awaited: its request for 2 is cut short by the refresh, which reads 0 and then asks for 2
  // itself, as `e` is still waiting.
  void list.renew(['e'])
  await list.refresh()
  expect([await see('e'), asked]).toEqual(['abcdxfgh', [0, 2, 0, 2, 4]])
  // The reload empties the list while this is under way, and its late page must not come back into
  // "abc".
  void list.renew(['h'])
  await list.reload({ discard: true })
  expect([shown(), list.loading.value]).toEqual(['abc', null])
})

/** What a member does while an answer is on its way. */
function acceptAndDelete() {
  // Turns `a` into `a!` and takes `b` away, while the answers in these tests still carry both as
  // they were.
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
      // An empty first page, so that `a` and `b` are not in the list yet when the events arrive.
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
  // Puts the events clearly before the request. An answer asked for later wins, so `a` loses its
  // mark and `b` is back.
  await settled()
  await loaded(page(['a', 'b']))
  expect(shown()).toEqual(['a', 'b'])
})

test('a fresh answer from before a reload is dropped', async () => {
  const { list, answer, shown } = await openAgain(page(['stored'], 1))
  // Asks for the same as the open request. The late answer is dropped all the same, because the
  // stored page is already on show and the member waits for nothing.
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

test('a failure stays on show while the list is tried again, and is not told anew', async () => {
  const { list, answer, loaded } = setUp()
  await loaded(page(['a']))
  await expect(loaded({ success: false })).rejects.toThrow()
  const told = vi.fn()
  // Without `sync` the watcher would miss a change to null and back within one tick, which is what
  // this test is after.
  watch(list.failed, told, { flush: 'sync' })
  await Promise.all([
    expect(list.refresh({ background: true })).rejects.toThrow(),
    answer({ success: false }),
  ])
  expect([list.failed.value, told.mock.calls]).toEqual(['reload', []])
})

test('a stored list without entries is not taken for an empty one', async () => {
  const { list, opened, answer } = await openAgain(page([]))
  // The empty stored page is passed over, so `opened` is still pending and takes its outcome from
  // the fresh answer.
  expect(list.isLoaded.value).toBe(false)
  await Promise.all([expect(opened).rejects.toThrow(), answer(new Response('', { status: 500 }))])
  expect([list.isLoaded.value, list.failed.value]).toEqual([false, 'reload'])
})

// Even `success: true` fails when the answer has no entries, or it would pass for an empty list.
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
  ['goes on from the last entry', 2, { first: 1 }, ['a', 'b', 'c']],
  ['starts over where there is nothing to go on from', null, {}, ['b', 'c']],
])('extending %s, with the new query', async (_, next, from, items) => {
  const { list, query, requests, answer, loaded, shown } = setUp()
  // `showMore` is 0, so `loadMore` alone would stop here. `extend` goes by `next` instead: 2 leads
  // on from the overlap at 1, and null makes it reload.
  await loaded({ ...page(['a', 'b']), next, showMore: 0 })
  query.sort = 'unlimited'
  await Promise.all([list.extend(), answer(page(['b', 'c']))])
  expect(requests[1]?.body).toEqual({ sort: 'unlimited', ...from })
  expect([shown(), list.hasMore.value]).toEqual([items, false])
})
