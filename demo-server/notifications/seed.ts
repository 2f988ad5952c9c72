/*
 * Makes up the notices that a member has from before the start, out of past happenings, colleagues
 * who joined and, for admins, two system notices. Times count back from `startedAt`. The result
 * has neither IDs nor a common order, as `inboxOf` sorts and numbers it when the member first
 * looks.
 */
import { DAY, HOUR } from '../clock'
import { membersOfZub, memberOf, zubIDsOf } from '../hotel/hotel'
import type { DemoItem } from '../items/registry'
import type { Demo } from '../state'
import type { Notice } from './notice'
import { pastOf } from './past'

type SeededNotice = Omit<Notice, 'ID'>

/**
 * With 24 joins and 2 admin notices this makes 66 at most. The sum has to stay within
 * `MOST_SEEDED` in `notify.ts`, or one member's IDs would run into the next one's.
 */
const ITEM_NOTICES = 40
const UNREAD_ITEM_NOTICES = 8
const JOIN_NOTICES = 24
const UNREAD_JOINS = 1

/** What colleagues have lately done to the items that concern the member. */
function itemNotices(demo: Demo, userID: number, startedAt: number): SeededNotice[] {
  // Sorted newest first before the cut, so the latest 40 remain and the first 8 of them are
  // unread. An item without `isVisibleTo` is left out.
  return pastOf(demo)
    .filter(
      ({ actorID, toldIDs, time }) => actorID !== userID && toldIDs.includes(userID) && time < startedAt,
    )
    .filter(({ item }) => zubIDsOf(memberOf(demo, userID)).includes(item.zubID) && item.isVisibleTo?.(userID))
    .sort((a, b) => b.time - a.time)
    .slice(0, ITEM_NOTICES)
    .map((happening, position) => ({ ...happening, isRead: position >= UNREAD_ITEM_NOTICES }))
}

function joinNotices(demo: Demo, userID: number, zubID: number, startedAt: number): SeededNotice[] {
  return membersOfZub(demo, zubID)
    .filter(({ ID }) => ID !== userID)
    .slice(-JOIN_NOTICES)
    .map(({ ID, record }, position) => {
      // The gaps widen: 0, 2, 6 and 12 days, each plus five hours.
      const time = startedAt - 5 * HOUR - position * (position + 1) * DAY
      return {
        item: { itemType: 'user', itemID: ID, zubID, title: record.name, authorID: ID, createTime: time },
        actorID: ID,
        actionType: 'join',
        text: `joined the team as ${record.position ?? 'a colleague'}`,
        time,
        isRead: position >= UNREAD_JOINS,
      }
    })
}

function adminNotices(zubID: number, startedAt: number): SeededNotice[] {
  const notice = (itemType: string, title: string, actionType: string, text: string, age: number) => {
    const time = startedAt - age
    const item: DemoItem = { itemType, itemID: zubID, zubID, title, authorID: 0, createTime: time }
    // Without an `actorID`, the entry is shown as one from the system.
    return { item, actionType, text, time, isRead: false }
  }
  return [
    notice(
      'zub',
      'New device',
      'deviceApproval',
      'the tablet at the front desk is waiting for approval',
      HOUR / 3,
    ),
    notice('backup', 'Weekly backup', 'backupReady', 'ready for download', DAY + 2 * HOUR),
  ]
}

export function seedNotices(demo: Demo, userID: number, startedAt: number): SeededNotice[] {
  const { homezubID, isAdmin } = memberOf(demo, userID).record
  return [
    ...itemNotices(demo, userID, startedAt),
    ...joinNotices(demo, userID, homezubID, startedAt),
    ...(isAdmin ? adminNotices(homezubID, startedAt) : []),
  ]
}
