import { now } from '../clock'
import { isSameItem, type DemoItem, type ItemKey } from '../items/registry'
import { defineState, type Demo } from '../state'
import { seedNotices } from './seed'
import type { Happening, Notice } from './notice'

const stateOf = defineState(() => ({ lastID: 0, inboxes: new Map<number, Notice[]>(), startedAt: now() }))

/** Everything that anybody has been told of since the start, oldest first. */
export const journalOf = defineState((): (Happening & { item: DemoItem; time: number })[] => [])

/** A member's notices, oldest first. */
export function inboxOf(demo: Demo, userID: number): Notice[] {
  const state = stateOf(demo)
  const inbox =
    state.inboxes.get(userID) ??
    seedNotices(demo, userID, state.startedAt)
      .sort((a, b) => a.time - b.time)
      .map((notice) => ({ ...notice, ID: ++state.lastID }))
  state.inboxes.set(userID, inbox)
  return inbox
}

/**
 * Tells members what somebody did to an item. Whoever did it is not told. Gives the new notices, whose IDs are
 * also the action IDs of pushes and deep links.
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
  return [...new Set(userIDs)]
    .filter((userID) => userID !== happening.actorID)
    .map((userID) => {
      const inbox = inboxOf(demo, userID)
      const notice = { ...happening, item, ID: ++stateOf(demo).lastID, time: now(), isRead: false }
      inbox.push(notice)
      return notice
    })
}

/** For an area's detail endpoint: the member has seen the item, so its notifications are read. */
export function markRead(demo: Demo, userID: number, item: ItemKey): void {
  for (const notice of inboxOf(demo, userID)) {
    if (isSameItem(notice.item, item)) notice.isRead = true
  }
}
