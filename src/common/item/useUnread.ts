import { nextTick, proxyRefs, shallowRef, watch } from 'vue'
import { rootBus } from '@/lib/rootBus'
import type { ItemRef } from '@/shell/items/itemRef'
import type { NotificationRecord } from '@/shell/notifications/notificationRecord'
import { isAboutNewComment, tellsOfComment } from '@/shell/notifications/notificationRules'
import { scrollIntoView } from '@/shell/screen/scrolling'
import type { ItemNewsOptions } from './useItemNews'
import type { ItemRead, ItemReadOptions } from './useItemRead'

export interface UnreadOptions<Detail> {
  /** Whether the page of `detail` also shows how that other item stands. */
  showsStateOf?: (detail: Detail, reference: ItemRef) => boolean
}

type Options<Detail> = UnreadOptions<Detail> &
  ItemNewsOptions &
  Pick<ItemReadOptions<Detail>, 'everyReadCounts'>

/**
 * What has come while an item lies open that must not be read unasked. `UnreadNotice` tells it, and reads it for the member.
 * `showComments` leads to the new ones.
 */
export function useUnread<Detail>(
  { data, failure, isLoading, reload }: ItemRead<Detail>,
  { everyReadCounts, isAbout = () => false, showsStateOf }: Options<Detail>,
  showComments: () => void,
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
    // Whatever the member does reads the item, too. How it stands is on show by then; a comment may be far down the page.
    watch(data, () => (entries.value = entries.value.filter(tellsOfComment)))
  }

  return proxyRefs({
    entries,
    isLoading,
    async show(): Promise<void> {
      await reload()
      await nextTick()
      if (failure.value === undefined && entries.value.some(tellsOfComment)) showComments()
      else scrollIntoView()
      if (failure.value === undefined) entries.value = []
    },
    dismiss: (): void => void (entries.value = []),
  })
}

export type Unread = ReturnType<typeof useUnread>
