import { toNumber } from '@/lib/wire'
import type { NotificationRecord } from '@/shell/notifications/notificationRecord'
import { notifications } from '@/shell/notifications/notifications'

const tellsOf = ({ actionTypes = [] }: NotificationRecord, ...kinds: string[]) =>
  actionTypes.some((type) => kinds.some((kind) => type.includes(kind)))

/** For a member who has seen the latest moments: all of them, or only those of one zub or of one colleague. */
export function hideNewMomentNotices({ zubID, userID }: { zubID?: number; userID?: number }): void {
  notifications.hideWhere(
    (notice) =>
      tellsOf(notice, 'addMoment') &&
      (!zubID || toNumber(notice.zubID) === zubID) &&
      // A summary tells of several colleagues.
      (!userID || (toNumber(notice.userID) === userID && !tellsOf(notice, 'addMomentLoginSummary'))),
  )
}

/** For a member who has seen that moment. */
export const hideNoticesOf = (momentID: number) =>
  notifications.hideWhere(({ itemType, itemID }) => itemType === 'moment' && toNumber(itemID) === momentID)

/** For a member who has opened or closed the moment's comments, or read the last new one. */
export function hideCommentNotices(momentID: number): void {
  notifications.hideWhere(
    (notice) => toNumber(notice.itemID) === momentID && tellsOf(notice, 'momentMentionUser', 'commentMoment'),
  )
}
