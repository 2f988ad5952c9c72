import { computed, nextTick, onScopeDispose, shallowReactive, shallowRef, watch } from 'vue'
import { meansNotFound } from '@/core/http/meansNotFound'
import { rootBus } from '@/lib/rootBus'
import type { ItemRef } from '@/shell/items/itemRef'
import type { NotificationRecord } from '@/shell/notifications/notificationRecord'
import { notifications } from '@/shell/notifications/notifications'
import { checkOpenedActivityIfNewCommentAndScroll } from '@/shell/notifications/openNotification'
import { scrollToSelector } from '@/shell/screen/scrolling'
import { useItemComments, type CommentedItem } from '../comments/useItemComments'
import type { ItemRead } from './useItemRead'

const HIGHLIGHT_MS = 5000

interface ThreadOptions<Detail> {
  /** Gives nothing for an item that has none. */
  commentsOf: (detail: Detail) => CommentedItem | undefined
  /** The item is read with whatever the member does, so what is new stays marked until they have been led there. */
  everyReadCounts?: true
}

/** The comments of a detail. `lastActivity` is the notification that last brought news to the open screen. */
export function useItemThread<Detail>(
  { data, failure, isFromBackground, reload }: ItemRead<Detail>,
  { commentsOf, everyReadCounts }: ThreadOptions<Detail>,
  lastActivity: () => NotificationRecord | undefined,
) {
  const { commentApi, show, offerWritten } = useItemComments(() => reload())
  /** The newest comment that the member has been led to, or has found when they came. */
  const seenID = shallowRef(0)
  /** Later ones that they have come across. */
  const metIDs = shallowReactive(new Set<number>())
  /** Those that have come with a read for which the member had other reasons. */
  const unseen = computed(() =>
    (commentApi.value?.since(seenID.value) ?? []).filter(({ ID }) => !metIDs.has(ID)),
  )

  /** All of them, unless one is named. */
  function noteSeen(ID?: number): void {
    if (ID === undefined) seenID.value = commentApi.value?.newestID ?? 0
    else metIDs.add(ID)
  }

  let timer: ReturnType<typeof setTimeout> | undefined
  onScopeDispose(() => clearTimeout(timer))

  watch(data, (detail) => {
    const commented = detail && commentsOf(detail)
    const isKnown = everyReadCounts && commentApi.value !== undefined
    if (commented) show(commented, { background: isKnown || isFromBackground.value })
    if (!isKnown) noteSeen()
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

  function endHighlightingSoon(): void {
    clearTimeout(timer)
    timer = setTimeout(() => commentApi.value?.removeHighlighting(), HIGHLIGHT_MS)
  }

  /** Leads the eye to the comment that an opened notification told of. */
  function pointOutNewComment(activity: ItemRef): void {
    if (!checkOpenedActivityIfNewCommentAndScroll(activity)) return
    noteSeen()
    endHighlightingSoon()
  }

  /** The same for the first unseen comment, which is there already. Others may stand elsewhere in the thread. */
  async function showNewComment(): Promise<void> {
    const [first] = unseen.value
    if (!first) return
    const place = `[data-comment="${first.ID}"]`
    // It may answer one that is folded away.
    if (!document.querySelector(place)) commentApi.value?.showMoreComments()
    await nextTick()
    scrollToSelector(place)
    noteSeen(first.ID)
    endHighlightingSoon()
  }

  return {
    commentApi,
    pointOutNewComment,
    showNewComment,
    noteSeen,
    unseen,
  }
}
