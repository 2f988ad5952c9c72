import { holdsText } from '@/lib/collections/foldText'
import { toNumber, type WireNumber } from '@/lib/wire'
import type { ItemInfo } from '../items/itemRef'

/** The watch list ("Memorized") or the bookmarks. */
export type ListType = 'watchList' | 'favList'

export interface WireWatchListEntry {
  itemType: string
  itemID: WireNumber
  eventID?: WireNumber | null
  zubID: WireNumber
  headline?: string | null
  objectCreateTime?: { int: WireNumber } | null
  remindTime?: WireNumber | null
  notes?: string | null
  /** Joined by commas. */
  tags?: string | null
  info?: ItemInfo | null
}

/** Headline, notes and tags are plain text. */
export interface WatchListEntryRecord {
  itemType: string
  itemID: number
  eventID?: number
  zubID: number
  headline: string
  createTime: number
  /** 0 without a reminder. */
  remindTime: number
  notes: string
  tags: string[]
  info?: ItemInfo
}

/** What the lists need to know of an item. Task-like items go by `taskID` and `dayID`, all others by their ID. */
export interface WatchedItem {
  ID?: WireNumber
  itemID?: WireNumber
  eventID?: WireNumber
  taskID?: WireNumber
  dayID?: WireNumber
  info?: ItemInfo | null
}

export interface TagCount {
  name: string
  count: number
}

export function toEntry(wire: WireWatchListEntry): WatchListEntryRecord {
  return {
    itemType: wire.itemType,
    itemID: toNumber(wire.itemID),
    eventID: toNumber(wire.eventID) || undefined,
    zubID: toNumber(wire.zubID),
    headline: wire.headline ?? '',
    createTime: toNumber(wire.objectCreateTime?.int),
    remindTime: toNumber(wire.remindTime),
    notes: wire.notes ?? '',
    tags: (wire.tags ?? '').split(',').filter(Boolean),
    info: wire.info ?? undefined,
  }
}

/** The next reminder first; entries without one keep their order after them. */
export function byReminder(entries: readonly WatchListEntryRecord[]): WatchListEntryRecord[] {
  const dueAt = (entry: WatchListEntryRecord) => entry.remindTime || Number.MAX_SAFE_INTEGER
  return entries.toSorted((a, b) => dueAt(a) - dueAt(b))
}

export function countTags(entries: readonly WatchListEntryRecord[]): TagCount[] {
  const counts = new Map<string, number>()
  for (const name of entries.flatMap((entry) => entry.tags)) counts.set(name, (counts.get(name) ?? 0) + 1)
  return [...counts].map(([name, count]) => ({ name, count }))
}

/** A part of a tag matches, in any case. */
export function filterByTag(entries: readonly WatchListEntryRecord[], text: string): WatchListEntryRecord[] {
  return entries.filter((entry) => holdsText(entry.tags.join(','), text))
}

/** Walks and inspections are opened as tasks, so "task" stands for them too. */
export function isOfType(entry: WatchListEntryRecord, itemType: string): boolean {
  return (
    entry.itemType === itemType || (itemType === 'task' && ['walk', 'inspection'].includes(entry.itemType))
  )
}
