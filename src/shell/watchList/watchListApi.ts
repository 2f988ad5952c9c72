/*
 * Reads and changes the two lists on the server and translates between wire format and records.
 * Reads pass through `toLists`, whether they may start from a stored answer (`get`) or ask anew
 * (`fetch`). Writes name their item through `addressOf` and reject if the server refuses them.
 */
import { ajax } from '@/core/http/ajax'
import { ensureHolds, ensureNotRefused, ensureSuccess, RefusedError } from '@/core/http/answers'
import { zubs } from '@/core/zubs/zubs'
import { path } from '@/lib/path'
import { readEach, toFlag, type WireFlag, type WireList } from '@/lib/wire'
import {
  byReminder,
  toEntry,
  type ListType,
  type WatchedItem,
  type WatchListEntryRecord,
  type WireWatchListEntry,
} from './watchListEntry'

export interface EntryOptions {
  tags?: readonly string[]
  notes?: string
  /** Unix seconds. */
  remindTime?: number
}

interface ListsAnswer {
  items?: WireList<WireWatchListEntry>
  favList?: WireList<WireWatchListEntry>
  showOptions?: Partial<Record<ListType, WireFlag>> | null
}

const TASK_LIKE_TYPES = [
  'todo',
  'task2',
  'repair',
  'task',
  'calendarEntry',
  'guestRequest',
  'walk',
  'inspection',
]

/**
 * Decides more than the endpoint: `memorized` also looks up entries of these types by `eventID`
 * before `itemID`.
 */
export function isTmItem(itemType: string): boolean {
  return TASK_LIKE_TYPES.includes(itemType) || zubs.getTmToolV2TasksType().includes(itemType)
}

/** The last segment of the endpoint, and the fields that name the item there. */
function addressOf(itemType: string, item: WatchedItem) {
  // A "walk" goes to `watchList/add/tm2` with `taskID` and `dayID`, taken from `info` first. A
  // type that is not task-like keeps its own name as the segment and sends a single `id`.
  if (!isTmItem(itemType)) return { segment: itemType, key: { id: item.itemID ?? item.ID } }
  const key = { taskID: item.info?.taskID ?? item.taskID, dayID: item.info?.dayID ?? item.dayID }
  return { segment: 'tm2', key }
}

export type Lists = ReturnType<typeof toLists>

/**
 * Only the watch list is sorted by reminder; bookmarks keep the server's order. Without
 * `showOptions` in the answer, the flags held in `memorized` stay as they are, and a missing watch
 * list flag counts as true.
 */
function toLists(answer: ListsAnswer) {
  const { items, favList, showOptions } = ensureHolds(answer, 'items')
  return {
    watchList: byReminder(readEach(items, toEntry)),
    favList: readEach(favList, toEntry),
    showOptions: showOptions && {
      watchList: toFlag(showOptions.watchList ?? true),
      favList: toFlag(showOptions.favList),
    },
  }
}

export const watchListApi = {
  get: () => ajax<ListsAnswer>('watchList/get').getc().map(toLists),
  /** As the server has them now. */
  fetch: () => ajax<ListsAnswer>('watchList/get').recache().then(toLists),

  async add(
    itemType: string,
    item: WatchedItem,
    { tags = [], notes, remindTime }: EntryOptions,
    listType?: ListType,
  ): Promise<WatchListEntryRecord> {
    // Tags travel as one string, which `toEntry` splits at the commas again: `['a', '', 'b']` is
    // sent as "a,b".
    const { segment, key } = addressOf(itemType, item)
    const request = ajax<{ item?: WireWatchListEntry }>(path`watchList/add/${segment}`)
    const answer = await request.post({
      ...key,
      listType,
      tags: tags.filter(Boolean).join(',') || undefined,
      notes,
      remindTime,
    })
    const stored = ensureSuccess(answer).item
    // Callers put the returned entry into their list, so a success without one is treated as a
    // refusal.
    if (!stored) throw new RefusedError(answer)
    return toEntry(stored)
  },

  async remove(itemType: string, item: WatchedItem, listType?: ListType): Promise<void> {
    const { segment, key } = addressOf(itemType, item)
    ensureNotRefused(await ajax(path`watchList/remove/${segment}`).post({ ...key, listType }))
  },

  async setShowOptions(type: ListType, showOptions: boolean): Promise<void> {
    ensureNotRefused(await ajax('watchList/showOptions').post({ type, showOptions }))
  },
}
