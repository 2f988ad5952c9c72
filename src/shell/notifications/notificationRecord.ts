import { toNumber, type WireFlag, type WireNumber } from '@/lib/wire'
import type { ItemInfo, ItemRef } from '../items/itemRef'

/** One entry as the server sends it. It may sum up several notifications about the same item. */
export interface WireNotification extends ItemRef {
  /** The entry's identity. */
  hash: string
  timestamp: WireNumber
  itemType: string
  texts?: string[]
  actions?: { isSystem?: WireFlag }[]
  info?:
    | (ItemInfo & {
        /** Opening the entry also hides it. */
        deactivateOnClick?: WireFlag
        /** A selector of the element to scroll to after opening. */
        scrollTo?: string
      })
    | null
}

export interface NotificationRecord extends WireNotification {
  timestamp: number
  headline: string
  texts: string[]
  notificationIDs: readonly WireNumber[]
}

/** A single text continues the headline; several stand below it. Either way the sentence gets its full stop. */
function finishTexts(headline: string, texts: string[]): { headline: string; texts: string[] } {
  const last = texts.at(-1)
  if (last === undefined) return { headline, texts }
  if (texts.length === 1) return { headline: `${headline} ${last}.`, texts: [] }
  return { headline, texts: texts.with(-1, `${last}.`) }
}

export function toNotification(wire: WireNotification): NotificationRecord {
  return {
    ...wire,
    ...finishTexts(wire.headline ?? '', wire.texts ?? []),
    timestamp: toNumber(wire.timestamp),
    notificationIDs: wire.notificationIDs ?? [],
  }
}
