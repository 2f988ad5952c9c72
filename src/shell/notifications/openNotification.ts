import { toFlag } from '@/lib/wire'
import type { ItemRef } from '../items/itemRef'
import { openActivity } from '../items/openActivity'
import { scrollToSelector } from '../screen/scrolling'
import type { NotificationRecord } from './notificationRecord'
import { isAboutNewComment } from './notificationRules'
import { notifications } from './notifications'
import { notificationsApi } from './notificationsApi'

/** Time for the opened screen to load what is to be scrolled to. */
const SCROLL_DELAY_MS = 1000
const COMMENT_SCROLL_DELAY_MS = 2000

/** The item is open either way; an entry that could not be cleared simply stays in the list. */
const logFailure = (error: unknown) => console.warn('The notification could not be cleared', error)

export function openNotification(entry: NotificationRecord): void {
  const { actions, info, notificationIDs } = entry
  void openActivity(entry)
  if (toFlag(actions?.[0]?.isSystem)) {
    notificationsApi.deactivateNotifications(notificationIDs).then(notifications.reload, logFailure)
  }
  if (toFlag(info?.deactivateOnClick)) notifications.hideNotification(entry).catch(logFailure)
  const selector = info?.scrollTo
  if (selector) setTimeout(() => scrollToSelector(selector), SCROLL_DELAY_MS)
}

/** For a detail screen that was just opened: scrolls to the first ".newComment" if that is what the entry told of. */
export function checkOpenedActivityIfNewCommentAndScroll(entry: ItemRef): boolean {
  const isComment = isAboutNewComment(entry)
  if (isComment) setTimeout(() => scrollToSelector('.newComment'), COMMENT_SCROLL_DELAY_MS)
  return isComment
}
