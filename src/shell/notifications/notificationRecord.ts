import { toList, toNumber, toText, type WireFlag, type WireNumber } from '@/lib/wire'
import type { ItemInfo, ItemRef } from '../items/itemRef'

/** An entry of the activity stream or of the full notification list, as the server sends it. */
export interface WireActivity extends ItemRef {
  timestamp: WireNumber
  itemType: string
  texts?: string[]
  /** The acting member's picture, relative to the server. */
  userPic?: string
}

/** An unread entry. It may sum up several notifications about the same item. */
export interface WireNotification extends WireActivity {
  /** The entry's identity. */
  hash: string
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

interface Settled {
  timestamp: number
  headline: string
  texts: string[]
  /** The same in two parts, for a row: what it is about, and what happened. */
  subject: string
  sentences: string[]
}

export type ActivityRecord = WireActivity & Settled
export type NotificationRecord = WireNotification & Settled & { notificationIDs: readonly WireNumber[] }

/** A single text continues the headline; several stand below it. Either way the sentence gets its full stop. */
function finishTexts(headline: string, texts: string[]): { headline: string; texts: string[] } {
  const last = texts.at(-1)
  if (last === undefined) return { headline, texts }
  if (texts.length === 1) return { headline: `${headline} ${last}.`, texts: [] }
  return { headline, texts: texts.with(-1, `${last}.`) }
}

export function toActivity<Wire extends WireActivity>(wire: Wire): Wire & Settled {
  const headline = wire.headline ?? ''
  const texts = toList(wire.texts)
  return {
    ...wire,
    ...finishTexts(headline, texts),
    subject: texts.length ? headline.replace(/\s*:\s*$/u, '') : headline,
    sentences: texts.map((text, index) => (index === texts.length - 1 ? `${text}.` : text)),
    timestamp: toNumber(wire.timestamp),
    itemType: toText(wire.itemType),
    actionTypes: toList(wire.actionTypes),
  }
}

export function toNotification(wire: WireNotification): NotificationRecord {
  return {
    ...toActivity(wire),
    actions: toList(wire.actions),
    notificationIDs: toList(wire.notificationIDs),
  }
}
