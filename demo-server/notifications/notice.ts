import type { WireNotification } from '@/shell/notifications/notificationRecord'
import { memberOf } from '../hotel/hotel'
import { itemRef, keyOf, type DemoItem } from '../items/registry'
import type { Demo } from '../state'

export interface Happening {
  /** Who did it; nobody for a notice from the system. */
  actorID?: number
  /** Such as "addComment". */
  actionType: string
  /** Follows the actor's name, and has no full stop: "commented". */
  text: string
  /** What they wrote, in plain text. */
  quote?: string
}

/** One happening, as one member is told of it. */
export interface Notice extends Happening {
  ID: number
  item: DemoItem
  time: number
  isRead: boolean
}

export type Entry = WireNotification & { timestamp: number }

const SHOWN_TEXTS = 3

function toEntry(demo: Demo, hash: string, latest: Notice, notices: Notice[]): Entry {
  const actorOf = ({ actorID }: Notice) => (actorID ? memberOf(demo, actorID).record : undefined)
  const { item } = latest
  // A notice about a member, such as their joining, needs no second mention of their name.
  const isAboutActor = item.itemType === 'user'
  const textOf = (notice: Notice) =>
    [!isAboutActor && actorOf(notice)?.name, notice.text].filter(Boolean).join(' ')
  return {
    userID: latest.actorID,
    ...itemRef(item),
    itemType: item.noticeType ?? item.itemType,
    ID: latest.ID,
    hash,
    timestamp: latest.time,
    userPic: actorOf(latest)?.image,
    headline: isAboutActor ? item.title : `${item.title}:`,
    texts: [...new Set(notices.map(textOf))].slice(-SHOWN_TEXTS),
    actions: notices.map(({ actorID }) => ({ isSystem: !actorID || isAboutActor })),
    actionTypes: [...new Set(notices.map(({ actionType }) => actionType))],
    notificationIDs: notices.map(({ ID }) => ID),
  }
}

/** Sums up the notices, which come oldest first, to one entry per item, newest first. */
export function toEntries(demo: Demo, notices: Notice[]): Entry[] {
  const byItem = new Map<string, { latest: Notice; all: Notice[] }>()
  for (const notice of notices) {
    const hash = keyOf(notice.item)
    byItem.set(hash, { latest: notice, all: [...(byItem.get(hash)?.all ?? []), notice] })
  }
  return [...byItem]
    .sort(([, a], [, b]) => b.latest.ID - a.latest.ID)
    .map(([hash, { latest, all }]) => toEntry(demo, hash, latest, all))
}
