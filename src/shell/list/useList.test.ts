/*
 * Runs the list controller with the router, the history and a faked server, and checks what ends
 * up in the address, the entries and the requests. `openList` first feeds the settings, then
 * installs a recording server and calls `enter`, which navigates from `/home` and creates the
 * controller in `scope`. A test then changes something, waits with `settled` where needed, and
 * compares. Router, history and dialogs are shared, so `afterEach` stops the scope and closes the
 * dialogs, and a test that opens the list twice stops the first scope itself.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, type EffectScope } from 'vue'
import { ajax } from '@/core/http/ajax'
import { fakeServer } from '@/core/http/fakeServer'
import { appHistory } from '@/core/navigation/appHistory'
import { router } from '@/core/navigation/router'
import { userSettings } from '@/core/settings/userSettings'
import { zubs } from '@/core/zubs/zubs'
import { startDays } from '@/lib/dates/currentTime'
import { afterPaint } from '@/lib/dom/afterPaint'
import { rootBus } from '@/lib/rootBus'
import { isRecord } from '@/lib/wire'
import { dialogs } from '@/ui/dialogs/dialogs'
import type { ListConfig } from './listConfig'
import type { PageAnswer } from './paging/pages'
import { useList } from './useList'

interface Entry {
  ID: number
  itemType?: string
  title?: string
}
type Answer = PageAnswer & { entries?: Entry[] }

/**
 * The timers stay real, since only `Date` is faked, so this lets requests and navigation finish.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve, 10))
const address = () => router.currentRoute.value.fullPath
let scope: EffectScope

// A catch-all route, so that `/home` and `/detail/4` resolve as well without screens of their own.
router.addRoute({ path: '/:any(.*)', component: {} })
appHistory.start(() => undefined)

/** Each test begins after the changes of the one before. */
let minutes = 0

beforeEach(() => {
  localStorage.clear()
  ajax.setUID()
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 2, 20, 9, ++minutes) })
})
afterEach(() => {
  scope.stop()
  dialogs.dismissAll()
  vi.useRealTimers()
})

/** Comes to the list from the home screen. */
async function enter(query: string, config: Partial<ListConfig<Entry, Answer>> = {}) {
  await router.push('/home')
  await router.push(`/list${query}`)
  scope = effectScope()
  const list = scope.run(() =>
    useList<Entry, Answer>({
      path: '/list',
      url: 'list.json',
      entries: (answer) => answer.entries?.map((entry) => ({ ...entry, itemType: 'news' })),
      itemOf: (entry) => entry,
      defaults: { filter: 'my', sort: 'new' },
      search: { type: 9, listingObj: true },
      savedFilters: { module: 'tasks', flags: ['showDone'], withPeriod: true },
      ...config,
    }),
  )
  if (!list) throw new Error('No list')
  await settled()
  return { list, IDs: () => list.items.map(({ ID }) => ID) }
}

/** Opens the list from the home screen. Its server has the entries 1 to 4: two on the first page, and three on a further one. */
async function openList(query: string, config: Partial<ListConfig<Entry, Answer>> = {}, settings = {}) {
  fakeServer(() => ({ success: true, settings }))
  await userSettings.refresh()
  const requests = fakeServer(({ body }) => {
    // Without `first` the answer is `slice(0, 2)`, entries 1 and 2. The further page begins at 1,
    // so `slice(1, 4)` brings 2, 3 and 4: entry 2 comes twice and must show once. A start of 2
    // gives 3 and 4.
    const first = Number(isRecord(body) && body.first) || 0
    const next = first ? 4 : 2
    return {
      success: true,
      entries: [1, 2, 3, 4].slice(first, next).map((ID) => ({ ID })),
      next,
      showMore: !first,
    }
  })
  const listRequests = () => requests.filter(({ path }) => !path.startsWith('user/'))
  return { requests, listRequests, ...(await enter(query, config)) }
}

test('filters live in the address without their defaults, and changing them is no step in the history', async () => {
  const { list, listRequests } = await openList('/?sort=new&state=open')
  expect(address()).toBe('/list?state=open')

  // Both changes start before either is in the address. The second must build on the first one's
  // pending result, or `sort=old` would be lost, and the two together cost one request.
  await Promise.all([list.setFilters({ sort: 'old' }), list.setFilters({ state: undefined, locationID: 7 })])
  await settled()
  expect(address()).toBe('/list?sort=old&locationID=7')
  expect(listRequests().map(({ body }) => body)).toEqual([
    { filter: 'my', sort: 'new', state: 'open' },
    { filter: 'my', sort: 'old', locationID: '7' },
  ])
  expect(appHistory.get(-2)).toBe('/home')
})

test("the list's own rule holds for links and for changes", async () => {
  // `groupID=3` in the link forces `all`. Once it is dropped, `previous` still has it, which gives
  // `byMe`; the default `my` would have left the address bare.
  const { list } = await openList('?groupID=3', {
    adjust: (next, previous) =>
      next.groupID ? { filter: 'all' } : previous.groupID ? { filter: 'byMe' } : undefined,
  })
  expect(address()).toBe('/list?groupID=3&filter=all')
  await list.setFilters({ groupID: undefined })
  expect(address()).toBe('/list?filter=byMe')
})

test('the way back from a hit leads to the search', async () => {
  // `lastEntry` tells that the member comes back from an entry, so the search stays; the next test
  // enters without it and loses the search.
  await openList('?search=tap&lastEntry=4')
  expect(address()).toContain('search=tap')
})

test('a search lasts until another filter changes, and does not survive entering the list', async () => {
  const { list, listRequests } = await openList('?search=old&listPos=2')
  expect(address()).toBe('/list')

  await list.setFilters({ search: 'R&D' })
  await settled()
  expect(listRequests()[1]).toMatchObject({
    path: 'sphinxSearch.json',
    body: { q: 'R&D', type: 9, listingObj: true },
  })
  await list.setFilters({ sort: 'old' })
  expect(address()).toBe('/list?sort=old')
})

test('a step back from an entry returns to it and what is around it, or to its page after the end of the app', async () => {
  const first = await openList('', { open: ({ ID }) => router.push(`/detail/${ID}`) })
  await first.list.pullUpAction()
  await first.list.showItem({ ID: 4 })
  scope.stop()
  // The list's own step is rewritten before the detail opens: entry 4 came with the page that
  // starts at 1, hence `listPos=1`.
  expect([appHistory.get(-3), appHistory.get(-2), address()]).toEqual([
    '/home',
    '/list?listPos=1&lastEntry=4',
    '/detail/4',
  ])
  const back = await openList('?listPos=1&lastEntry=4')
  expect([back.IDs(), back.list.entriesSkipped, back.list.returnTo]).toEqual([
    [1, 2, 3, 4],
    false,
    { anchor: '4' },
  ])
  scope.stop()

  // From here the pages read before are no longer at hand, so the list starts at `listPos=1` with
  // 2, 3 and 4. Entry 1 is skipped until `pullDownAction` reads from the top and clears the
  // position from the address.
  ajax.setUID()
  const { list, IDs } = await openList('?listPos=1&lastEntry=4')
  expect([IDs(), list.entriesSkipped, list.returnTo]).toEqual([[2, 3, 4], true, { anchor: '4' }])
  await list.pullDownAction()
  expect([IDs(), list.entriesSkipped, address()]).toEqual([[1, 2], false, '/list'])
})

test.each([
  ['The first page', ''],
  ['A filtered list', '?state=open'],
  ['A further page', '?listPos=2&lastEntry=4'],
])('%s is there at once when the member comes back', async (_, query) => {
  const seen = (await openList(query)).IDs()
  // That is when an answer is kept.
  await afterPaint()
  scope.stop()
  fakeServer(() => new Promise(() => undefined))
  expect((await enter(query)).IDs()).toEqual(seen)
})

test('of the lists for each of many members, the phone keeps the latest', async () => {
  await openList('', { storedAs: '/member' })
  const kept = () => Object.keys(localStorage).filter((key) => key.startsWith('list'))
  await vi.waitFor(() => expect(kept()).toEqual(['list/member']))
})

test('an entry named by the address shows alone; the list loads once it is closed', async () => {
  const { list, listRequests, IDs } = await openList('?ID=5')
  // Without the split style `singleItem=1` marks the entry as standing alone, and no list request
  // goes out. The ID is a string, as it comes from the address.
  expect([address(), list.shownItem, listRequests()]).toEqual(['/list?ID=5&singleItem=1', { ID: '5' }, []])
  await list.closeDetails()
  await settled()
  expect([address(), IDs()]).toEqual(['/list', [1, 2]])
})

test('in the split style an entry opens in place, and follows its updates and its removal', async () => {
  const open = vi.fn()
  const { list, listRequests, IDs } = await openList('?state=open', {
    open,
    listStyle: { module: 'style', fallback: 'split' },
  })
  const { filters } = list
  await list.showItem({ ID: 2 })
  await settled()
  // Two writes: the list's step gets `lastEntry=2` in place, then `ID=2` is a new step on top, so
  // that a step back closes the entry and still knows where it was.
  expect([address(), appHistory.get(-2)]).toEqual([
    '/list?state=open&lastEntry=2&ID=2',
    '/list?state=open&lastEntry=2',
  ])
  // The list behind the entry is neither drawn anew nor scrolled.
  expect(list.filters).toBe(filters)
  expect(list.returnTo).toBeUndefined()

  rootBus.emit('itemUpdated', { ID: 2, itemType: 'news', title: 'Edited' })
  expect(list.items[1]?.title).toBe('Edited')
  rootBus.emit('itemRemoved', { ID: 2, itemType: 'news' })
  await settled()
  // The list is read anew on the way back, since others may have changed it.
  expect([IDs(), list.shownItem, listRequests().length]).toEqual([[1], undefined, 2])
  // Entry 2 was the last one, so the anchor falls to the nearest shown one before it. The server
  // still lists 2 on the second read, and its removal keeps it out.
  expect(list.returnTo).toEqual({ anchor: '1' })
  expect(open).not.toHaveBeenCalled()
})

test('the bare path first closes an open entry, then drops the filters, then reloads', async () => {
  const { listRequests } = await openList('?state=open&ID=5')
  const seen = []
  for (let tap = 0; tap < 3; tap++) {
    await router.push('/list')
    await settled()
    seen.push([address(), listRequests().length])
  }
  // Nothing is read while the entry stands alone. Tap 1 removes the entry's keys and starts the
  // first read, tap 2 drops `state`, and tap 3 meets an unchanged address, which counts as a
  // repeat and calls `pullDownAction`.
  expect(seen).toEqual([
    ['/list?state=open', 1],
    ['/list', 2],
    ['/list', 3],
  ])
})

test('a change that a guard refuses leaves filters, address and entries alone', async () => {
  const { list, listRequests } = await openList('')
  const removeGuard = router.beforeEach(() => false)
  expect(await list.setFilters({ sort: 'old' })).toBe(false)
  removeGuard()
  await settled()
  expect([list.filters.sort, address(), listRequests().length]).toEqual(['new', '/list', 1])
})

/**
 * `default: 1` makes the first record apply by itself. In the address `showDone: true` becomes 1
 * and `timespanEnd: 0` becomes `0d`, counted in days from today; the `listStyle` among the filters
 * does not get there.
 */
const saved = {
  tasks: [
    {
      ID: 1,
      default: 1,
      settings: {
        filters: { showDone: true, listStyle: 'compact' },
        timespanEnd: 0,
        sectionsHidden: ['Later'],
      },
    },
    { ID: 2, default: 0, settings: { filters: { locationID: 7 } } },
  ],
}

test.each([
  ['', '/list?showDone=1&periodEnd=0d', 1, ['Later']],
  ['?state=open', '/list?state=open', null, []],
])('entering with "%s" and a default saved filter', async (query, expected, selectedID, hidden) => {
  const { list, listRequests } = await openList(query, {}, saved)
  expect([address(), list.savedFilters?.selectedFilterId, list.sectionsHidden]).toEqual([
    expected,
    selectedID,
    hidden,
  ])
  // The default applies before the first read and within the same step, so there is neither a
  // second request nor an extra entry in the history.
  expect([listRequests().length, appHistory.get(-2)]).toEqual([1, '/home'])
})

test.each([
  ['', 'the default'],
  ['?showDone=1&periodEnd=20.03.2026', 'made of what is on show'],
])('a saved filter that ends today does so tomorrow as well: "%s", %s', async (query) => {
  const { list, listRequests } = await openList(query, {}, saved)
  const [filter] = list.savedFilters?.records ?? []
  if (filter) await list.savedFilters?.loadSavedFilter(filter)
  startDays()
  // The end is kept relative to the day, so a request sent after the clock has moved from 20 to 21
  // March carries 21.03.2026, even where the address had begun with the plain date.
  vi.setSystemTime(new Date(2026, 2, 21, 8))
  rootBus.emit('readAnew')
  await settled()
  expect(listRequests().at(-1)?.body).toMatchObject({ periodEnd: '21.03.2026' })
  expect(list.savedFilters?.selectedFilterId).toBe(1)
})

test('several default saved filters all apply in their order, and what they name without being there is dropped', async () => {
  const record = (ID: number, filters: object, rest = {}) => ({
    ID,
    default: 1,
    settings: { filters, ...rest },
  })
  const tasks = [
    record(1, { filter: 'all', state: 'open' }, { sectionsHidden: ['Later'] }),
    record(2, { filter: 'my', state: 'done', zubID: 9, userID: 8 }, { sectionsHidden: ['Today'] }),
  ]
  // Zub 5 is the only one there, so `zubID: 9` goes. `done` of the later record wins over `open`,
  // but its `my` is the list's default and leaves `all` standing. The hidden sections add up.
  zubs.set({ 5: { ID: 5, name: '', products: [], users: {}, groups: {} } })
  const { list } = await openList('', {}, { tasks })
  expect([address(), list.savedFilters?.selectedFilterId, list.sectionsHidden]).toEqual([
    '/list?filter=all&state=done',
    2,
    ['Later', 'Today'],
  ])
  zubs.set(null)
})

test.each([
  [
    'seconds',
    '?periodStart=01.03.2026&periodEnd=@1772319600',
    '/list?periodStart=@1772319600&periodEnd=@1772319600',
  ],
  ['date', '?periodStart=@1772319600&periodEnd=soon', '/list?periodStart=01.03.2026'],
] as const)('a period is written as %s, whatever the link says', async (periodForm, query, expected) => {
  await openList(query, { periodForm })
  expect(decodeURIComponent(address())).toBe(expected)
})

test('a saved filter replaces the filters, keeps those with a default, and is marked until a change', async () => {
  const { list } = await openList('?state=open&sort=old&periodStart=01.03.2026', {}, saved)
  const record = list.savedFilters?.records[1]
  if (record) await list.savedFilters?.loadSavedFilter(record)
  expect([address(), list.savedFilters?.selectedFilterId]).toEqual(['/list?sort=old&locationID=7', 2])
  await list.setFilters({ sort: 'new' })
  expect(list.savedFilters?.selectedFilterId).toBeNull()
})

test('the list style is read from the settings, and a new one is saved as their default', async () => {
  const settings = { style: [{ ID: 1, default: 1, settings: { listStyle: 'compact' } }] }
  const { list, requests } = await openList(
    '',
    { listStyle: { module: 'style', fallback: 'split' } },
    settings,
  )
  expect(list.listStyle).toBe('compact')
  await list.setListStyle('normal')
  expect(requests.find(({ path }) => path === 'user/saveUserSettings')?.body).toMatchObject({
    module: 'style',
    title: 'Default setting for listStyle',
    settings: { listStyle: 'normal' },
    default: 2,
  })
})

test('a new list style leaves the default filter in the same module alone', async () => {
  const tool = [
    { ID: 1, default: 1, settings: { filters: {} } },
    { ID: 2, default: 0, settings: { listStyle: 'compact' } },
  ]
  const shared = {
    listStyle: { module: 'tool', fallback: 'normal' },
    savedFilters: { module: 'tool' },
  } as const
  const { list, requests } = await openList('', shared, { tool })
  await list.setListStyle('normal')
  // The style goes into record 2, which already holds one, with `default: 0`, so record 1 stays
  // the default filter. In a module that holds the style alone, as in the test before, it is saved
  // as a default.
  expect(requests.find(({ path }) => path === 'user/saveUserSettings')?.body).toMatchObject({
    settingID: 2,
    default: 0,
  })
})

test('a failed load shows no entries of the old filters, and one dialog until errors are ignored', async () => {
  const { list } = await openList('')
  fakeServer(() => new Response('', { status: 500 }))
  const failTo = async (sort: string) => {
    await list.setFilters({ sort })
    await settled()
    return dialogs.stack.length
  }
  expect([await failTo('a'), await failTo('b'), list.items, list.failed]).toEqual([1, 1, [], 'reload'])
  dialogs.top?.close({ id: 'ignore' })
  expect(await failTo('c')).toBe(0)
})

test('an entry that changes in its place leaves its section whole until the list has been read anew', async () => {
  const { list, listRequests } = await openList('', {
    sections: { of: ({ title = 'To distribute' }) => title, label: (name) => name },
  })
  const sections = () => list.sections.map(({ name, items }) => [name, items.length])
  const [first = { ID: 0 }] = list.items
  rootBus.emit('itemUpdated', { ...first, title: 'Open' })
  rootBus.emit('itemUpdated', { ...first, title: 'Done' })
  // Sections are formed from what the server sent, so entry 1 stays under `To distribute`. Both
  // updates come in one tick and the entry counts as misplaced once, which makes one refresh, the
  // second request.
  expect([list.items[0]?.title, sections()]).toEqual(['Done', [['To distribute', 2]]])
  await settled()
  expect(listRequests()).toHaveLength(2)
})

test('a resume and a retry leave the list where it was, and only a refresh that was asked for leads to its top', async () => {
  const { list, listRequests, IDs } = await openList('')
  await list.pullUpAction()
  vi.setSystemTime(Date.now() + 1000)
  rootBus.emit('readAnew')
  await settled()
  // Two pages are on show, yet bringing them up to date costs one request, the third. `reloads`
  // stays 0 until the forced refresh, which also cuts the list back to its first page.
  expect([IDs(), list.reloads, listRequests().length]).toEqual([[1, 2, 3, 4], 0, 3])
  await list.refresh()
  expect([IDs(), list.reloads, listRequests().length]).toEqual([[1, 2, 3, 4], 0, 4])
  rootBus.emit('readAnew', 'forced')
  await settled()
  expect([IDs(), list.reloads, listRequests().length]).toEqual([[1, 2], 1, 5])
})
