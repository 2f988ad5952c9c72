import { toNumber, type WireNumber } from '@/lib/wire'
import type { ReadItem } from '../items/itemRead'
import type { NotificationRecord } from './notificationRecord'

const LARGEST_SHOWN_COUNT = 99

export function badgeNumberOf(count: number): number {
  return Math.min(count, LARGEST_SHOWN_COUNT)
}

/** The size class of a count bubble, for the zubs' own style sheets. */
export function bubbleClassOf(count: number): string {
  if (count > LARGEST_SHOWN_COUNT) return 'notification-bubble-eternal'
  return count >= 10 ? 'notification-bubble-long' : 'notification-bubble-default'
}

/** A known entry with a newer event moves to the front; an unknown one is older than all and goes last. */
export function mergeNotifications(
  list: readonly NotificationRecord[],
  incoming: readonly NotificationRecord[],
): NotificationRecord[] {
  return incoming.reduce(
    (merged, entry) => {
      const known = merged.find(({ hash }) => hash === entry.hash)
      if (!known) return [...merged, entry]
      return entry.timestamp > known.timestamp
        ? [entry, ...merged.filter((other) => other !== known)]
        : merged
    },
    [...list],
  )
}

const same = (a?: WireNumber, b?: WireNumber) => a != null && b != null && String(a) === String(b)

export function isAbout(entry: NotificationRecord, { itemType, itemID }: ReadItem): boolean {
  if (typeof itemID !== 'object') return entry.itemType === itemType && same(entry.itemID, itemID)
  // The occurrence may have been moved to another day since.
  if (same(entry.itemID, itemID.eventID)) return true
  // Without a day, the entry has led to the occurrence that the server thinks best.
  const dayID = toNumber(entry.info?.dayID)
  return same(entry.info?.taskID, itemID.taskID) && (!dayID || same(dayID, itemID.dayID))
}

/** Whether the entry reports nothing but a comment, a mention, or one of each. */
export function isAboutNewComment({ actionTypes = [] }: { actionTypes?: readonly string[] }): boolean {
  const kinds = actionTypes.map((type) => {
    if (/mention/i.test(type)) return 'mention'
    return /comment/i.test(type) ? 'comment' : 'other'
  })
  return kinds.length > 0 && !kinds.includes('other') && new Set(kinds).size === kinds.length
}
