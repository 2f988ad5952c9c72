import { shallowReactive, shallowReadonly } from 'vue'
import { RefusedError } from '@/core/http/answers'
import { user } from '@/core/session/user'
import { rootBus } from '@/lib/rootBus'
import type { ReadItem } from '../items/itemRead'
import { news } from './news'
import { countFailure } from './notificationFailures'
import { notificationPanel } from './notificationPanel'
import type { NotificationRecord } from './notificationRecord'
import { badgeNumberOf, isAbout, mergeNotifications } from './notificationRules'
import {
  notificationsApi,
  PAGE_SIZE,
  type NotificationIndex,
  type NotificationPage,
} from './notificationsApi'

interface NotificationChange {
  notifications: readonly NotificationRecord[]
  notificationCount: number
  change: 'load' | 'read' | 'hide'
  /** Those that have just arrived. */
  arrived?: readonly NotificationRecord[]
}

declare module '@/lib/rootBus' {
  interface AppEvents {
    notificationChange: [change: NotificationChange]
  }
}

const RELOAD_INTERVAL_MS = 60_000
/** The least time between two pages. */
export const PAGE_PAUSE_MS = 500

interface NotificationState {
  list: readonly NotificationRecord[]
  /** Of the unread entries on the server; null until it has said. */
  count: number | null
  initialLoaded: boolean
  /** The latest load failed. */
  hasFailed: boolean
  /** An older page came back empty. */
  isAtEnd: boolean
  /** Failed loads in a row. */
  notificationError: number
}

const fresh = (): NotificationState => ({
  list: [],
  count: null,
  initialLoaded: false,
  hasFailed: false,
  isAtEnd: false,
  notificationError: 0,
})

const state = shallowReactive(fresh())
const deleting = shallowReactive(new Set<string>())
type Matcher = (entry: NotificationRecord) => boolean

/** For each page that is on its way, what the member has read or hidden meanwhile. */
const goneMeanwhile = new Set<Matcher[]>()
let currentlyLoading = false
let lastPageTime = 0
/** Rises with each first page and at logout: answers asked for before that are out of date. */
let generation = 0
/** That of the first page on show. On a slow line pushes come faster than answers, of which each is to show. */
let shownGeneration = 0
let timer: ReturnType<typeof setTimeout> | undefined
/** The time of the newest entry that the phone has heard of. Nothing until the first page has come. */
let newestTime: number | undefined

function announce(change: NotificationChange['change'], arrived?: readonly NotificationRecord[]): void {
  rootBus.emit('notificationChange', {
    notifications: state.list,
    notificationCount: state.count ?? 0,
    change,
    arrived,
  })
}

function onSuccess(): void {
  state.hasFailed = false
  state.notificationError = 0
}

function onNotificationError(error: unknown): void {
  state.hasFailed = true
  state.notificationError = countFailure(error, state.notificationError)
}

function indexOf(entry: NotificationRecord | undefined): NotificationIndex {
  return { timeIndex: entry?.timestamp ?? Math.floor(lastPageTime / 1000), hashIndex: entry?.hash ?? '' }
}

/** Entries also come up from below when others are read. Only later ones are news. */
function newsAmong(entries: readonly NotificationRecord[]): NotificationRecord[] {
  const isKnown = ({ hash, timestamp }: NotificationRecord) =>
    state.list.some((known) => known.hash === hash && known.timestamp === timestamp)
  const before = newestTime
  newestTime = Math.max(before ?? 0, ...entries.map(({ timestamp }) => timestamp))
  return entries.filter((entry) => before !== undefined && entry.timestamp >= before && !isKnown(entry))
}

/** New entries take nobody who reads the open panel away from those further down. */
function withOlder(entries: NotificationRecord[]): NotificationRecord[] {
  const isSameAs = (one?: NotificationRecord) => (other: NotificationRecord) => other.hash === one?.hash
  const end = state.list.findIndex(isSameAs(entries.at(-1)))
  if (!notificationPanel.isOpen || end < 0) return entries
  return [...entries, ...state.list.slice(end + 1).filter((known) => !entries.some(isSameAs(known)))]
}

/** The server may have answered before it learnt what has gone, and that must not come back. */
async function withoutGone(request: Promise<NotificationPage>) {
  const gone: Matcher[] = []
  goneMeanwhile.add(gone)
  const page = await request.finally(() => goneMeanwhile.delete(gone))
  const entries = page.entries.filter((entry) => !gone.some((matches) => matches(entry)))
  const count = page.count && page.count - (page.entries.length - entries.length)
  return { entries, count, isEmpty: page.entries.length === 0, isOvertaken: gone.length > 0 }
}

/** `askedAt` is when the server was first asked for what is new. */
async function loadFirstPage(askedAt = Date.now()): Promise<void> {
  if (currentlyLoading) return
  lastPageTime = Date.now()
  const asked = ++generation
  try {
    const { entries, count } = await withoutGone(notificationsApi.getFirstPage())
    if (asked < shownGeneration) return
    shownGeneration = asked
    const arrived = newsAmong(entries)
    if (arrived.length) news.arrived(askedAt)
    Object.assign(state, { list: withOlder(entries), count, isAtEnd: false, initialLoaded: true })
    onSuccess()
    announce('load', arrived)
  } catch (error) {
    if (asked !== generation) return
    state.initialLoaded = error instanceof RefusedError
    if (error instanceof RefusedError) state.list = []
    onNotificationError(error)
  }
}

async function checkNewNotifications(): Promise<void> {
  let hasChanged = false
  const askedAt = Date.now()
  currentlyLoading = true
  try {
    hasChanged = await notificationsApi.hasChanged(indexOf(state.list[0]), state.count ?? 0)
    onSuccess()
  } catch (error) {
    onNotificationError(error)
  }
  currentlyLoading = false
  if (hasChanged) await loadFirstPage(askedAt)
}

async function loadNextPage(): Promise<void> {
  if (state.isAtEnd || currentlyLoading || Date.now() - lastPageTime < PAGE_PAUSE_MS) return
  lastPageTime = Date.now()
  const asked = generation
  currentlyLoading = true
  try {
    const request = notificationsApi.getOlderPage(indexOf(state.list.at(-1)))
    const { entries, count, isEmpty, isOvertaken } = await withoutGone(request)
    if (asked !== generation) return
    // It also counts what has come since the first page, which the list lacks. The next poll finds that.
    if (count && !isOvertaken) state.count ??= count
    state.list = mergeNotifications(state.list, entries)
    state.isAtEnd = isEmpty
    onSuccess()
    announce('load')
  } catch (error) {
    onNotificationError(error)
  } finally {
    currentlyLoading = false
  }
}

async function recount(): Promise<void> {
  try {
    state.count = await notificationsApi.getCount()
    onSuccess()
  } catch (error) {
    onNotificationError(error)
  }
}

function removeWhere(matches: Matcher): void {
  const kept = state.list.filter((entry) => !matches(entry))
  const removed = state.list.length - kept.length
  if (removed > 0) {
    state.list = kept
    if (state.count === null) void recount()
    else state.count = Math.max(0, state.count - removed)
    if (kept.length < PAGE_SIZE) void loadNextPage()
  }
  for (const gone of goneMeanwhile) gone.push(matches)
}

function clearReload(): void {
  clearTimeout(timer)
}

/** One step of the poll at once, and the next in a minute. */
async function reload(): Promise<void> {
  if (!user.isLoggedIn()) return
  clearReload()
  timer = setTimeout(() => void reload(), RELOAD_INTERVAL_MS)
  await (state.initialLoaded ? checkNewNotifications() : loadFirstPage())
}

/** The member's unread notifications, newest first. Reads are reactive; loads never reject. */
export const notifications = {
  state: shallowReadonly(state),
  get: () => state.list,
  getCount: () => state.count ?? 0,
  getBadgeNumber: () => badgeNumberOf(state.count ?? 0),
  isDeleting: (entry: NotificationRecord) => deleting.has(entry.hash),
  reload,
  loadFirstPage: () => loadFirstPage(),
  loadNextPage,

  /** Hides the entry for good. Rejects, with the entry still there, when the server does not follow. */
  async hideNotification({ hash, notificationIDs }: NotificationRecord): Promise<void> {
    if (deleting.has(hash) || !state.list.some((entry) => entry.hash === hash)) return
    deleting.add(hash)
    try {
      await notificationsApi.deleteNotifications(notificationIDs)
      removeWhere((entry) => entry.hash === hash)
      announce('hide')
    } finally {
      deleting.delete(hash)
    }
  },

  /** For what was seen without the server's knowing. One that cannot be hidden simply stays. */
  hideWhere(isMeant: Matcher): void {
    for (const entry of notifications.get().filter(isMeant))
      notifications.hideNotification(entry).catch(() => undefined)
  },

  removeRead(item: ReadItem): void {
    removeWhere((entry) => isAbout(entry, item))
    announce('read')
  },

  clear(): void {
    clearReload()
    news.clear()
    newestTime = undefined
    shownGeneration = ++generation
    Object.assign(state, fresh())
  },
}
