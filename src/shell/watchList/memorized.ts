import { ref, shallowReactive } from 'vue'
import { LostAnswer, sendWatched, type Sender } from '@/core/errors/lostAnswer'
import { rootBus } from '@/lib/rootBus'
import { toNumber } from '@/lib/wire'
import { isTmItem, watchListApi, type EntryOptions, type Lists } from './watchListApi'
import {
  countTags,
  isOfType,
  type ListType,
  type WatchedItem,
  type WatchListEntryRecord,
} from './watchListEntry'

type MemorizedChange =
  { type: 'load' } | { type: 'add' | 'remove'; item: WatchListEntryRecord; listType: ListType }

declare module '@/lib/rootBus' {
  interface AppEvents {
    memorizedChange: [change: MemorizedChange]
  }
}

const lists = shallowReactive<Record<ListType, readonly WatchListEntryRecord[]>>({
  watchList: [],
  favList: [],
})
const showOptions = shallowReactive<Record<ListType, boolean>>({ watchList: true, favList: false })
const hasFailed = ref(false)
let latestLoad = 0
let shownLoad = 0
/** When the member last changed a list. What was asked for before that is older. */
let changedAt = 0

function getID(itemType: string, item: WatchedItem): number {
  const [first, second] = isTmItem(itemType) ? [item.eventID, item.itemID] : [item.itemID, item.ID]
  return toNumber(first) || toNumber(second)
}

function getSingle(
  itemType: string,
  item: WatchedItem,
  listType: ListType = 'watchList',
): WatchListEntryRecord | null {
  const key = getID(itemType, item)
  const matches = (entry: WatchListEntryRecord) =>
    isOfType(entry, itemType) && (entry.itemID === key || entry.eventID === key)
  return lists[listType].find(matches) ?? null
}

/** Replaces the item's entry where it stands; a new one goes to `position`. */
function put(entry: WatchListEntryRecord, listType: ListType, position: number): void {
  changedAt = Date.now()
  const list = lists[listType]
  const known = getSingle(entry.itemType, entry, listType)
  lists[listType] = known ? list.with(list.indexOf(known), entry) : list.toSpliced(position, 0, entry)
  rootBus.emit('memorizedChange', { type: 'add', item: entry, listType })
}

function takeOut(itemType: string, item: WatchedItem, listType: ListType) {
  const entry = getSingle(itemType, item, listType)
  if (!entry) return undefined
  const position = lists[listType].indexOf(entry)
  lists[listType] = lists[listType].toSpliced(position, 1)
  rootBus.emit('memorizedChange', { type: 'remove', item: entry, listType })
  return { entry, position }
}

function take(answer: Lists): void {
  lists.watchList = answer.watchList
  lists.favList = answer.favList
  Object.assign(showOptions, answer.showOptions)
  rootBus.emit('memorizedChange', { type: 'load' })
}

/** After a lost answer the lists are read anew: the server may have followed. */
async function send<Answer>(write: () => Promise<Answer>, sender: Sender = 'action'): Promise<Answer> {
  try {
    return await sendWatched(write, sender)
  } catch (failure) {
    if (failure instanceof LostAnswer) void memorized.load(true)
    throw failure
  }
}

/** The member's watch list and bookmarks. Reads are reactive; writes reject when they fail. */
export const memorized = {
  getSingle,

  get: (listType: ListType = 'watchList') => lists[listType],
  size: (listType: ListType = 'watchList') => lists[listType].length,
  getTags: (listType: ListType = 'watchList') => countTags(lists[listType]),
  getTagArray: (listType?: ListType): string[] => memorized.getTags(listType).map(({ name }) => name),
  /** The latest read failed, also where a stored answer stood in for it. */
  hasFailed: () => hasFailed.value,
  getShowOptions: (listType: ListType = 'watchList') => showOptions[listType],

  isMemorized: (itemType: string, item: WatchedItem, listType?: ListType) =>
    getSingle(itemType, item, listType) !== null,

  /**
   * Ends with the first answer, which may be the stored one; the fresh answer follows by itself. Never rejects: a failure shows
   * in `hasFailed`.
   */
  async load(force = false): Promise<void> {
    if (!force && !hasFailed.value && lists.watchList.length + lists.favList.length > 0) return
    const thisLoad = ++latestLoad
    const answers = watchListApi.get()
    void answers.each(
      (answer) => {
        if (thisLoad < shownLoad) return
        if (!answers.isProvisional()) {
          shownLoad = thisLoad
          hasFailed.value = false
        }
        if (answers.askedAt() >= changedAt) take(answer)
        else if (!answers.isProvisional()) void memorized.load(true)
      },
      (error) => {
        console.warn('The watch list could not be read', error)
        if (thisLoad === latestLoad) hasFailed.value = true
      },
    )
    await answers.catch(() => undefined)
  },

  /** Puts the item on the list or, with `options`, changes those of its entry. */
  async add(itemType: string, item: WatchedItem, options?: EntryOptions, listType?: ListType): Promise<void> {
    // An entry from another phone of the member's keeps its note, of which this one may not know.
    if (!options) {
      take(await watchListApi.fetch())
      if (getSingle(itemType, item, listType)) return
    }
    const entry = await send(
      () => watchListApi.add(itemType, item, options ?? {}, listType),
      options && 'form',
    )
    put(entry, listType ?? 'watchList', 0)
  },

  /** The entry goes at once, and comes back to its place if the server does not follow. */
  async remove(itemType: string, item: WatchedItem, listType?: ListType): Promise<void> {
    const type = listType ?? 'watchList'
    const taken = takeOut(itemType, item, type)
    try {
      await send(() => watchListApi.remove(itemType, item, listType))
    } catch (error) {
      if (taken) put(taken.entry, type, taken.position)
      throw error
    }
    changedAt = Date.now()
    // Lists that were read meanwhile may have brought it back.
    takeOut(itemType, item, type)
  },

  /** Whether the options dialog opens by itself after an item was added to this list. */
  async setShowOptions(listType: ListType, flag: boolean): Promise<void> {
    const before = showOptions[listType]
    showOptions[listType] = flag
    try {
      await watchListApi.setShowOptions(listType, flag)
    } catch (error) {
      showOptions[listType] = before
      throw error
    }
  },
}
