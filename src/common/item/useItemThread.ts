import { onScopeDispose, watch } from 'vue'
import { meansNotFound } from '@/core/http/meansNotFound'
import { rootBus } from '@/lib/rootBus'
import type { ItemRef } from '@/shell/items/itemRef'
import type { NotificationRecord } from '@/shell/notifications/notificationRecord'
import { notifications } from '@/shell/notifications/notifications'
import { checkOpenedActivityIfNewCommentAndScroll } from '@/shell/notifications/openNotification'
import { useItemComments, type CommentedItem } from '../comments/useItemComments'
import type { ItemRead } from './useItemRead'

const HIGHLIGHT_MS = 5000

/**
 * The comments of a detail. `commentsOf` gives nothing for an item that has none. `lastActivity` is the notification
 * that last brought news to the open screen.
 */
export function useItemThread<Detail>(
  { data, failure, isFromBackground, reload }: ItemRead<Detail>,
  commentsOf: (detail: Detail) => CommentedItem | undefined,
  lastActivity: () => NotificationRecord | undefined,
) {
  const { commentApi, show, offerWritten } = useItemComments(() => reload())
  let timer: ReturnType<typeof setTimeout> | undefined
  onScopeDispose(() => clearTimeout(timer))

  watch(data, (detail) => {
    const commented = detail && commentsOf(detail)
    if (commented) show(commented, { background: isFromBackground.value })
  })

  const isGone = () => meansNotFound(failure.value)
  watch(commentApi, (api) => api && (api.options.isGone = isGone))
  watch(failure, () => isGone() && offerWritten())

  rootBus.on('commentRead', ({ api, allRead }) => {
    const notification = lastActivity()
    // One that cannot be hidden simply stays in the list.
    if (allRead && notification && api === commentApi.value)
      notifications.hideNotification(notification).catch(() => undefined)
  })

  /** Leads the eye to the comment that an opened notification told of. */
  function pointOutNewComment(activity: ItemRef): void {
    if (!checkOpenedActivityIfNewCommentAndScroll(activity)) return
    clearTimeout(timer)
    timer = setTimeout(() => commentApi.value?.removeHighlighting(), HIGHLIGHT_MS)
  }

  return { commentApi, pointOutNewComment }
}
