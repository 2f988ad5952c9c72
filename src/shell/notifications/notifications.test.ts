/*
 * Runs the notification store against a fake server and a fake clock. Each test starts logged in,
 * with entries 9 and 8 loaded and a count of 30. It then changes the answers by path, triggers
 * loads and looks at the list, the count, the requests or the events sent. The store lives at
 * module level, so it has to be cleared after each test.
 */
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import { ajax } from '@/core/http/ajax'
import { fakeServer } from '@/core/http/fakeServer'
import { userCore } from '@/core/session/userCore'
import { rootBus } from '@/lib/rootBus'
import { notificationPanel } from './notificationPanel'
import { notifications } from './notifications'

/**
 * Hash, time and item ID all follow from one number, so a higher number means a newer entry.
 */
const entry = (ID: number) => ({
  hash: `h${ID}`,
  timestamp: ID,
  itemType: 'news',
  itemID: ID,
  notificationIDs: [ID, 0],
})
/**
 * The count stays 30 however many entries the page holds, as it stands for all unread ones on the
 * server.
 */
const page = (...IDs: number[]) => ({ success: true, notifications: IDs.map(entry), notificationCount: 30 })
const shown = () => notifications.get().map(({ itemID }) => itemID)

/**
 * Looked up by path without the query when a request comes in, so a test can swap answers between
 * loads. A promise as the answer keeps the request open until the test resolves it.
 */
let answers: Record<string, unknown>
let requests: ReturnType<typeof fakeServer>
const paths = () => requests.map(({ path }) => path)

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout'] })
  answers = { 'notification/first-page': page(9, 8) }
  requests = fakeServer(({ path }) => answers[path.replace(/\?.*/, '')])
  // Must precede the reload, which does nothing while nobody is logged in.
  userCore.setLoggedIn()
  await notifications.reload()
})

// The poll's timer belongs to the fake clock, so it is cleared before the real one returns.
afterEach(() => {
  notifications.clear()
  vi.useRealTimers()
})

it('asks for changes every minute, loads only when there are some, and stops at logout', async () => {
  answers['notification/changes'] = { changed: false }
  await vi.advanceTimersByTimeAsync(60_000)
  expect(paths()).toEqual([
    'notification/first-page?count=10',
    'notification/changes?timeIndex=9&hashIndex=h9&notificationCount=30',
  ])

  answers = { 'notification/changes': { changed: true }, 'notification/first-page': page(10, 9) }
  await vi.advanceTimersByTimeAsync(60_000)
  await vi.waitFor(() => expect(shown()).toEqual([10, 9]))

  notifications.clear()
  await vi.advanceTimersByTimeAsync(120_000)
  // Two first pages and two checks for changes make four; the two minutes after logout add none.
  expect([requests.length, notifications.getCount()]).toEqual([4, 0])
})

it('pages no faster than twice a second, keeps the list when a page is refused, and ends at an empty one', async () => {
  async function nextPage(answer: object) {
    answers['notification/list'] = answer
    // Steps over the pause that must lie between two pages; without it the call would return
    // without a request.
    vi.advanceTimersByTime(500)
    await notifications.loadNextPage()
  }

  // The first page has only just been asked for, so this call falls within the pause.
  await notifications.loadNextPage()
  expect(requests).toHaveLength(1)
  await nextPage({ success: false })
  expect([shown(), notifications.state.notificationError]).toEqual([[9, 8], 1])
  await nextPage(page(7))
  await nextPage(page())
  await nextPage(page(6))
  expect(shown()).toEqual([9, 8, 7])
  // The empty page was the answer to this request. It marked the end, so page 6 was never asked
  // for.
  expect(paths().at(-1)).toBe('notification/list?timeIndex=7&hashIndex=h7&count=10')
})

it('counts nothing new before the list has it, too', async () => {
  answers['notification/list'] = { ...page(7), notificationCount: 31 }
  vi.advanceTimersByTime(500)
  await notifications.loadNextPage()
  // An older page only fills in a count that is still unknown. Taking 31 here would announce an
  // entry that the list lacks.
  expect([shown(), notifications.getCount()]).toEqual([[9, 8, 7], 30])

  answers['notification/changes'] = { changed: true }
  answers['notification/first-page'] = { ...page(10, 9, 8), notificationCount: 31 }
  await notifications.reload()
  expect([shown(), notifications.getCount()]).toEqual([[10, 9, 8], 31])
})

it('hides an entry only once the server has, and lets a failed attempt be repeated', async () => {
  const [first] = notifications.get()
  if (!first) throw new Error('The list is empty')

  answers['notification/delete'] = new Response(null, { status: 500 })
  await expect(notifications.hideNotification(first)).rejects.toThrow('500')
  expect([shown(), notifications.isDeleting(first)]).toEqual([[9, 8], false])

  answers['notification/delete'] = { success: true }
  await notifications.hideNotification(first)
  // All of the entry's notification IDs go out in one string, joined by "|".
  expect(requests.at(-1)?.body).toEqual({ notificationIDString: '9|0' })
  expect([shown(), notifications.getCount()]).toEqual([[8], 29])
})

it('fills the list up again when reading an item has shortened it, but not with that item', async () => {
  answers['notification/list'] = page(9, 7)
  // Removing an entry leaves fewer than a full page and asks for an older one at once, which the
  // pause would otherwise prevent.
  vi.advanceTimersByTime(500)
  notifications.removeRead({ itemType: 'news', itemID: '9' })
  // The server still sends 9, but the removal is also noted for the page on its way, which filters
  // it out. The ID given as text matches the number.
  await vi.waitFor(() => expect(shown()).toEqual([8, 7]))
  expect(notifications.getCount()).toBe(29)
})

it('leaves out of a first page what was read or hidden while it was on its way', async () => {
  let arrive: (answer: object) => void = () => undefined
  answers['notification/first-page'] = new Promise((resolve) => (arrive = resolve))
  answers['notification/delete'] = { success: true }
  const loading = notifications.loadFirstPage()
  const [first] = notifications.get()
  notifications.removeRead({ itemType: 'news', itemID: 8 })
  if (first) await notifications.hideNotification(first)
  arrive(page(10, 9, 8))
  await loading
  // Both 8 and 9 are taken out of the late page, and its count falls with them: 30 - 2 = 28.
  expect([shown(), notifications.getCount()]).toEqual([[10], 28])
})

it('drops a first page that a later one has overtaken', async () => {
  let arrive: (answer: object) => void = () => undefined
  answers['notification/first-page'] = new Promise((resolve) => (arrive = resolve))
  const slow = notifications.loadFirstPage()
  // The setup made the first request, so the second shows that the slow one is out before its
  // answer is swapped.
  await vi.waitFor(() => expect(requests).toHaveLength(2))
  answers['notification/first-page'] = page(11)
  await notifications.loadFirstPage()
  arrive(page(10))
  await slow
  expect(shown()).toEqual([11])
})

it('tells lists once of what has arrived, but not of what comes up from below', async () => {
  const told = vi.fn()
  onTestFinished(rootBus.on('newsArrived', told))
  // 8 is already known and 7 is older than the newest time heard of, 9, so neither is news.
  answers['notification/first-page'] = page(8, 7)
  await notifications.loadFirstPage()
  await vi.advanceTimersByTimeAsync(5000)
  expect(told).not.toHaveBeenCalled()

  const askedAt = Date.now()
  for (const ID of [10, 11]) {
    answers['notification/first-page'] = page(ID, 8)
    await notifications.loadFirstPage()
  }
  await vi.advanceTimersByTimeAsync(5000)
  // The clock stands still between the two loads, so both share this time, and both fall within
  // one pause of a second.
  expect(told).toHaveBeenCalledExactlyOnceWith(askedAt)
})

it('tells nobody while something is on its way, and in a busy hotel not with each push', async () => {
  const told = vi.fn()
  onTestFinished(rootBus.on('newsArrived', told))
  let arrive: (answer: object) => void = () => undefined
  answers['tasks'] = new Promise((resolve) => (arrive = resolve))
  const reading = ajax('tasks').get()
  async function push(times: number): Promise<void> {
    for (let count = 0; count < times; count++) {
      // One later than the newest entry shown, so that each push brings real news.
      answers['notification/first-page'] = page((notifications.get()[0]?.timestamp ?? 0) + 1, 8)
      await notifications.loadFirstPage()
      await vi.advanceTimersByTimeAsync(3000)
    }
  }
  // Five pushes take 15 seconds, well below the minute after which news is told despite an open
  // request.
  await push(5)
  expect(told).not.toHaveBeenCalled()
  arrive({})
  await reading
  await push(20)
  // Counted from the first push, news is told at 16, 31, 46 and 61 seconds. The next telling would
  // come at 76, but the pushes end at 75.
  expect(told).toHaveBeenCalledTimes(4)
})

it('shows what each push brings, however fast they follow each other', async () => {
  const arrive: ((answer: object) => void)[] = []
  const load = () => {
    answers['notification/first-page'] = new Promise((resolve) => arrive.push(resolve))
    return notifications.loadFirstPage()
  }
  const slow = load()
  await vi.waitFor(() => expect(requests).toHaveLength(2))
  // A later request that is still open does not make the earlier answer out of date; only a later
  // page already shown does.
  void load()
  arrive[0]?.(page(10))
  await slow
  expect(shown()).toEqual([10])
})

it('leaves those further down in the open panel when a new entry comes in above', async () => {
  notificationPanel.toggle()
  onTestFinished(() => notificationPanel.close())
  answers['notification/list'] = page(7, 6)
  vi.advanceTimersByTime(500)
  await notifications.loadNextPage()
  answers['notification/first-page'] = page(10, 9)
  await notifications.loadFirstPage()
  // The new page ends at 9, which the list knows, so what stood below 9 is kept. With the panel
  // closed, only 10 and 9 would remain.
  expect(shown()).toEqual([10, 9, 8, 7, 6])
})
