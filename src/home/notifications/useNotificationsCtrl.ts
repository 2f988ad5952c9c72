/*
 * Configures the shared list for notifications: wire entries become records, the records fall into
 * sections by day, and a chosen entry is opened by the common activity handler.
 */
import { readEach } from '@/lib/wire'
import { openActivity } from '@/shell/items/openActivity'
import type { PageAnswer } from '@/shell/list/paging/pages'
import { useList } from '@/shell/list/useList'
import { toActivity, type ActivityRecord, type WireActivity } from '@/shell/notifications/notificationRecord'
import { activitySections } from './activitySections'

interface NotificationsAnswer extends PageAnswer {
  notifications?: WireActivity[]
}

/** All of the member's notifications, read and unread. */
export function useNotificationsCtrl() {
  return useList<ActivityRecord, NotificationsAnswer>({
    path: '/notifications',
    url: 'notifications/all',
    // Without `notifications` in the answer this gives undefined, which is not the same as an
    // empty list.
    entries: ({ notifications }) => notifications && readEach(notifications, toActivity),
    sections: activitySections,
    noSingleItem: true,
    // The list has noted its position itself.
    open: (entry) => openActivity(entry, { keepListPosition: true }),
  })
}
