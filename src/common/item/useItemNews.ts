import { shallowRef, watch, type Ref } from 'vue'
import { rootBus } from '@/lib/rootBus'
import type { ItemRef } from '@/shell/items/itemRef'
import { lastOpenedAcivity } from '@/shell/items/openActivity'
import type { NotificationRecord } from '@/shell/notifications/notificationRecord'
import { scrollIntoView } from '@/shell/screen/scrolling'
import type { ItemRead } from './useItemRead'

export interface ItemNewsOptions {
  /** Whether a notification, an opened activity or a change is about the item. Without it none is. */
  isAbout?: (reference: ItemRef) => boolean
}

/**
 * Keeps the shown item current while notifications, pushes and changes arrive. `onOpened` is told when the member
 * opens the item through an activity, also if it is the one that has led to this screen.
 */
export function useItemNews<Detail>(
  { data, reload, reloadInBackground }: ItemRead<Detail>,
  { isAbout = () => false }: ItemNewsOptions,
  onOpened: (activity: ItemRef) => void,
): { lastActivity: Readonly<Ref<NotificationRecord | undefined>> } {
  const lastActivity = shallowRef<NotificationRecord>()

  rootBus.on('notificationChange', ({ change, notifications }) => {
    const news = change === 'load' && data.value && notifications.findLast(isAbout)
    if (!news) return
    lastActivity.value = news
    void reloadInBackground()
  })

  rootBus.on('openingActivity', (event, activity) => {
    if (!data.value || !isAbout(activity)) return
    event.preventDefault()
    void reload()
    scrollIntoView()
    onOpened(activity)
  })

  rootBus.on('itemChanged', (item) => isAbout(item) && void reload())

  watch(
    data,
    () => {
      const activity = lastOpenedAcivity()
      if (activity && isAbout(activity)) onOpened(activity)
    },
    { once: true },
  )

  return { lastActivity }
}
