import { now } from '../clock'
import { isSameItem, type DemoItem, type ItemKey } from '../items/registry'
import { defineState, type Demo } from '../state'
import { seedNotices } from './seed'
import type { Happening, Notice } from './notice'

/** More than a member has of notices from before the start, whose IDs are below all others. */
const MOST_SEEDED = 100

const stateOf = defineState(() => ({
  lastID: 10_000_000,
  inboxes: new Map<number, Notice[]>(),
  /** Who has looked into their inbox, which is filled only then: many are told of things and never look. */
  readers: new Set<number>(),
  startedAt: now(),
}))

function toldTo(demo: Demo, userID: number): Notice[] {
  const { inboxes } = stateOf(demo)
  const told = inboxes.get(userID) ?? []
  inboxes.set(userID, told)
  return told
}

/** Everything that anybody has been told of since the start, oldest first. */
export const journalOf = defineState((): (Happening & { item: DemoItem; time: number })[] => [])

/** A member's notices, oldest first. */
export function inboxOf(demo: Demo, userID: number): Notice[] {
  const { readers, startedAt } = stateOf(demo)
  const inbox = toldTo(demo, userID)
  if (readers.has(userID)) return inbox
  readers.add(userID)
  const past = seedNotices(demo, userID, startedAt).sort((a, b) => a.time - b.time)
  inbox.unshift(...past.map((notice, index) => ({ ...notice, ID: userID * MOST_SEEDED + index })))
  return inbox
}

/**
 * Tells members what somebody did to an item. Whoever did it is not told, and has seen what there was to see. Gives the
 * new notices, whose IDs are also the action IDs of pushes and deep links.
 *
 *     notify(demo, recipientIDs, item, { actorID: userID, actionType: 'addComment', text: 'commented' })
 */
export function notify(
  demo: Demo,
  userIDs: Iterable<number>,
  item: DemoItem,
  happening: Happening,
): Notice[] {
  journalOf(demo).push({ ...happening, item, time: now() })
  if (happening.actorID) markRead(demo, happening.actorID, item)
  return [...new Set(userIDs)]
    .filter((userID) => userID !== happening.actorID)
    .map((userID) => {
      const told = toldTo(demo, userID)
      // A phone knows the newest entry by its item and its second, and would miss what follows within that second.
      const latest = told.findLast((notice) => isSameItem(notice.item, item))
      const time = Math.max(now(), (latest?.time ?? 0) + 1)
      const notice = { ...happening, item, ID: ++stateOf(demo).lastID, time, isRead: false }
      told.push(notice)
      return notice
    })
}

/** The member has opened the item, or done something with it of which nobody is told. Its notifications are read. */
export function markRead(demo: Demo, userID: number, item: ItemKey): void {
  for (const notice of inboxOf(demo, userID)) {
    if (isSameItem(notice.item, item)) notice.isRead = true
  }
}
