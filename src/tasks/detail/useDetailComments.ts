/*
 * Shows the comments of the open item, and hides the notification that brought news of it once
 * they have all been read. Each new value of the item passes its pool and rights on to the comment
 * area. A comment that an opened notification told of is highlighted for a while.
 */
import { onScopeDispose, watch } from 'vue'
import { useItemComments } from '@/common/comments/useItemComments'
import { rootBus } from '@/lib/rootBus'
import type { ItemRef } from '@/shell/items/itemRef'
import type { NotificationRecord } from '@/shell/notifications/notificationRecord'
import { notifications } from '@/shell/notifications/notifications'
import { checkOpenedActivityIfNewCommentAndScroll } from '@/shell/notifications/openNotification'
import { getCommentApiSubject } from '../item/involvement'
import { exclusionCriterionOf } from '../item/kinds'
import type { TaskItem } from './useTaskItem'

const HIGHLIGHT_MS = 5000

/** The item's comments. `lastActivity` is the notification that last brought news to the open screen. */
export function useDetailComments(
  { item, isFromBackground }: TaskItem,
  reloadItem: () => Promise<void>,
  lastActivity: () => NotificationRecord | undefined,
) {
  const { commentApi, show } = useItemComments(reloadItem)
  let timer: ReturnType<typeof setTimeout> | undefined

  watch(item, (current) => {
    // Without rights it is not known whether commenting is allowed, so the comment area stays as
    // it was.
    if (!current?.rights) return
    const commented = {
      base: 'tasks2/comments',
      subject: getCommentApiSubject(current),
      pool: current.commentPool,
      allowComment: current.rights.comment,
      exclusionCriteria: [exclusionCriterionOf(current.type)],
    }
    show(commented, { background: isFromBackground.value })
  })

  rootBus.on('commentRead', ({ api, allRead }) => {
    // Asked for only now, because the last activity changes while the screen is open.
    const notification = lastActivity()
    // One that cannot be hidden simply stays in the list.
    if (allRead && notification && api === commentApi.value)
      notifications.hideNotification(notification).catch(() => undefined)
  })

  /** Leads the eye to the comment that an opened notification told of. */
  function pointOutNewComment(activity: ItemRef): void {
    if (!checkOpenedActivityIfNewCommentAndScroll(activity)) return
    // A second notification starts the time anew. If it came after 3 seconds, the first timer
    // would end its highlighting after only 2.
    clearTimeout(timer)
    timer = setTimeout(() => commentApi.value?.removeHighlighting(), HIGHLIGHT_MS)
  }
  // Otherwise the timer could still fire after the screen is gone.
  onScopeDispose(() => clearTimeout(timer))

  return { commentApi, pointOutNewComment }
}
