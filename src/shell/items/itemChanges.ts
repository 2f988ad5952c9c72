import { shallowReactive, toRaw } from 'vue'
import { rootBus } from '@/lib/rootBus'
import { isRecord } from '@/lib/wire'

/** What has become of an item, with the times in milliseconds. */
interface ItemChange {
  removedAt?: number
  updatedAt?: number
  /** As it was then. */
  item?: object
}

/** More than anybody changes before the lists are read anew. */
const MOST_ITEMS = 200

/** The latest last. */
const changes = shallowReactive(new Map<string, ItemChange>())

/** IDs repeat from one type of item to the next. Those of the task family, whose records name no `itemType`, do not. */
function nameOf(item: unknown): string | undefined {
  if (!isRecord(item)) return undefined
  const { itemType, taskID, dayID, ID } = item
  const key = taskID ? [itemType, taskID, dayID] : [itemType, ID]
  return key.at(1) ? key.map(String).join() : undefined
}

function note(item: object, change: ItemChange): void {
  const name = nameOf(item)
  if (!name) return
  const known = changes.get(name)
  changes.delete(name)
  changes.set(name, { ...known, ...change })
  const [oldest] = changes.keys()
  if (oldest !== undefined && changes.size > MOST_ITEMS) changes.delete(oldest)
}

rootBus.on('itemUpdated', (item) => note(item, { updatedAt: Date.now(), item: { ...toRaw(item) } }))
rootBus.on('itemRemoved', (item) => note(item, { removedAt: Date.now() }))

/**
 * The entry as it is by now, if the server was asked for it at `askedAt`: what has happened since is newer than its answer.
 * Nothing for one whose item has gone. `item` is what the entry tells of; one that is the item itself takes over its fields.
 * Reactive.
 */
export function upToDate<Entry>(entry: Entry, askedAt: number, item: object | undefined): Entry | undefined {
  const change = changes.get(nameOf(item) ?? '')
  if (!change) return entry
  const { removedAt = -1, updatedAt = -1 } = change
  if (removedAt >= askedAt) return undefined
  return item === entry && updatedAt >= askedAt ? { ...entry, ...change.item } : entry
}

/** The same for the items in an answer. */
export const allUpToDate = <Item extends object>(items: readonly Item[], askedAt: number): Item[] =>
  items.flatMap((item) => upToDate(item, askedAt, item) ?? [])
