/*
 * Answers a phone's requests about notifications from the member's own inbox. Notices are summed
 * up to one entry per item before they are paged or counted, so the counts are of entries. Reading
 * works on single notices, and an entry leaves the unread ones when its last unread notice does.
 */
import type { Api } from '../api'
import { itemRef } from '../items/registry'
import { pageOf } from '../paging'
import { badRequest } from '../refusals'
import { toEntries } from './notice'
import { inboxOf } from './notify'

export function notificationRoutes(api: Api): void {
  const { demo } = api

  // Filters before summing up, so an entry tells of nothing already read. An item without `isOver`
  // counts as still running.
  const unreadOf = (userID: number) =>
    toEntries(
      demo,
      inboxOf(demo, userID).filter(({ isRead, item }) => !isRead && !item.isOver?.()),
    )

  function markIDsRead(userID: number, IDs: number[]) {
    if (IDs.length === 0) badRequest('no notification is named')
    // Goes through this member's inbox alone, so an ID from somebody else's has no effect.
    for (const notice of inboxOf(demo, userID)) {
      if (IDs.includes(notice.ID)) notice.isRead = true
    }
    return { success: true }
  }

  api.get('notification/first-page', ({ userID, query }) => {
    const unread = unreadOf(userID)
    return {
      success: true,
      notifications: unread.slice(0, query.number('count')),
      notificationCount: unread.length,
    }
  })

  api.get('notification/changes', ({ userID, query }) => {
    const unread = unreadOf(userID)
    const [newest] = unread
    // With nothing unread there is no newest entry to compare, and the count decides: a phone that
    // still shows 2 is told of a change.
    const isNewestKnown =
      !newest || (newest.hash === query.text('hashIndex') && newest.timestamp === query.number('timeIndex'))
    return { success: true, changed: !isNewestKnown || unread.length !== query.number('notificationCount') }
  })

  api.get('notification/list', ({ userID, query }) => {
    const unread = unreadOf(userID)
    const position = unread.findIndex(({ hash }) => hash === query.text('hashIndex'))
    // The phone's last entry may have been read meanwhile. Its time then stands in for its place,
    // and entries of the same second are included so that none is skipped.
    const older =
      position < 0
        ? unread.filter(({ timestamp }) => timestamp <= query.number('timeIndex'))
        : unread.slice(position + 1)
    return {
      success: true,
      notifications: older.slice(0, query.number('count')),
      notificationCount: unread.length,
    }
  })

  api.post('notificationsCount', ({ userID }) => ({
    success: true,
    notificationCount: unreadOf(userID).length,
  }))

  // "12|13|" gives 12 and 13; the empty piece at the end would otherwise become 0.
  api.post('notification/delete', ({ userID, body }) =>
    markIDsRead(userID, body.text('notificationIDString').split('|').filter(Boolean).map(Number)),
  )

  api.patch('notification/deactivate', ({ userID, body }) => markIDsRead(userID, body.numbers('actionIDs')))

  api.post('notifications/all', ({ userID, body }) => {
    // Includes what has been read. Without a `zubID` in the request, each item is compared with
    // its own and passes.
    const { entries, ...paging } = pageOf(
      toEntries(
        demo,
        inboxOf(demo, userID).filter(({ item }) => item.zubID === body.number('zubID', item.zubID)),
      ),
      body,
    )
    return { success: true, notifications: entries, ...paging }
  })

  api.post('fwd.json', ({ userID, body }) => {
    const notice = inboxOf(demo, userID).find(({ ID }) => ID === body.number('actionID'))
    if (!notice) return { success: true }
    return {
      success: true,
      item: { userID: notice.actorID, ...itemRef(notice.item), actionTypes: [notice.actionType] },
    }
  })
}
