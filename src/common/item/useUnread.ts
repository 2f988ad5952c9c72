import { nextTick, onWatcherCleanup, proxyRefs, shallowRef, watch, type Ref } from 'vue'
import { rootBus } from '@/lib/rootBus'
import type { NotificationRecord } from '@/shell/notifications/notificationRecord'
import { isAboutNewComment } from '@/shell/notifications/notificationRules'
import { scrollIntoView } from '@/shell/screen/scrolling'
import type { CommentRecord } from '../comments/commentRecord'
import type { ItemNewsOptions } from './useItemNews'
import type { ItemRead, ItemReadOptions } from './useItemRead'

type Options<Detail> = ItemNewsOptions<Detail> & Pick<ItemReadOptions<Detail>, 'everyReadCounts'>

interface NewComments {
  unseen: Ref<readonly CommentRecord[]>
  /** All of them, unless one is named. */
  noteSeen: (ID?: number) => void
  /** Leads to the first of them. */
  showNewComment: () => Promise<void>
}

/** Tells which of the comments come into sight, to their last line. Returns what ends that. */
function whenInSight(comments: readonly CommentRecord[], tell: (ID: number) => void): () => void {
  const ends = new Map(
    comments.map(({ ID }) => [document.querySelector(`[data-comment="${ID}"] footer`), ID] as const),
  )
  const observer = new IntersectionObserver((changes) => {
    for (const { isIntersecting, target } of changes) {
      const ID = ends.get(target)
      if (isIntersecting && ID !== undefined) tell(ID)
    }
  })
  for (const end of ends.keys()) if (end) observer.observe(end)
  return () => observer.disconnect()
}

/** What has come while an item lies open that must not be read unasked. `UnreadNotice` tells it, and reads it for the member. */
export function useUnread<Detail>(
  { data, failure, isLoading, reload }: ItemRead<Detail>,
  { everyReadCounts, isAbout = () => false, showsStateOf }: Options<Detail>,
  { unseen, noteSeen, showNewComment }: NewComments,
) {
  const entries = shallowRef<readonly NotificationRecord[]>([])
  const concerns = (entry: NotificationRecord) =>
    isAbout(entry) || (data.value && !isAboutNewComment(entry) && showsStateOf?.(data.value, entry))

  if (everyReadCounts) {
    rootBus.on('notificationChange', ({ arrived = [] }) => {
      /** The bell sums up what has not been read. */
      const isIn = ({ notificationIDs }: NotificationRecord) =>
        arrived.some((entry) => notificationIDs.every((ID) => entry.notificationIDs.includes(ID)))
      entries.value = [...arrived.filter(concerns), ...entries.value.filter((entry) => !isIn(entry))]
    })
    rootBus.on('openingActivity', (_, activity) => {
      if (isAbout(activity)) entries.value = []
    })
    // Whatever the member does reads the item, too, and so does taking up the phone. How it stands is on show by then; a comment
    // may be far down the page, and the bell never tells of it.
    watch(data, () => (entries.value = []))
    // Whoever comes across them, as when answering, needs no notice.
    watch(
      unseen,
      (comments) => {
        if (comments.length) onWatcherCleanup(whenInSight(comments, noteSeen))
      },
      { flush: 'post' },
    )
  }

  return proxyRefs({
    entries,
    comments: unseen,
    isLoading,
    async show(): Promise<void> {
      await reload()
      await nextTick()
      if (unseen.value.length) await showNewComment()
      else scrollIntoView()
      if (failure.value === undefined) entries.value = []
    },
    dismiss(): void {
      entries.value = []
      noteSeen()
    },
  })
}

export type Unread = ReturnType<typeof useUnread>
