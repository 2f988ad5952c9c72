import { shallowRef, watch, type Ref } from 'vue'
import { isSame } from '@/lib/collections/keepSame'
import { meansNotFound } from '@/core/http/meansNotFound'
import { rootBus } from '@/lib/rootBus'
import type { ItemRef } from '@/shell/items/itemRef'
import { lastOpenedAcivity } from '@/shell/items/openActivity'
import type { NotificationRecord } from '@/shell/notifications/notificationRecord'
import { isAboutNewComment } from '@/shell/notifications/notificationRules'
import { notifications } from '@/shell/notifications/notifications'
import { scrollIntoView } from '@/shell/screen/scrolling'
import type { ItemRead } from './useItemRead'

export interface ItemNewsOptions<Detail> {
  /** Whether a notification, an opened activity or a change is about the item. Without it none is. */
  isAbout?: (reference: ItemRef) => boolean
  /** Whether the page of `detail` also shows how that other item stands. */
  showsStateOf?: (detail: Detail, reference: ItemRef) => boolean
}

/**
 * Keeps the shown item current while notifications, pushes and changes arrive. `onOpened` is told when the member
 * opens the item through an activity, also if it is the one that has led to this screen.
 */
export function useItemNews<Detail>(
  { data, failure, reload, reloadInBackground }: ItemRead<Detail>,
  { isAbout = () => false, showsStateOf = () => false }: ItemNewsOptions<Detail>,
  onOpened: (activity: ItemRef) => void,
): { lastActivity: Readonly<Ref<NotificationRecord | undefined>> } {
  const lastActivity = shallowRef<NotificationRecord>()

  rootBus.on('notificationChange', ({ change, notifications, arrived = [] }) => {
    const detail = data.value
    if (change !== 'load' || !detail) return
    const news = notifications.findLast(isAbout)
    // Until the member has read it, it stands among all that arrives after it.
    const isNew = news && !isSame(news, lastActivity.value)
    if (isNew) lastActivity.value = news
    const hasChanged = arrived.some((entry) => !isAboutNewComment(entry) && showsStateOf(detail, entry))
    if (isNew || hasChanged) void reloadInBackground()
  })

  rootBus.on('openingActivity', (event, activity) => {
    // What could not be read may be theirs again, and its address is open already.
    if (!(data.value ?? failure.value) || !isAbout(activity)) return
    event.preventDefault()
    void reload().then(() => onOpened(activity))
    scrollIntoView()
  })

  rootBus.on('itemChanged', (item) => isAbout(item) && void reload())

  // The server counts only what it has shown as read. Being told that there is nothing is reading it, too.
  watch(
    () => meansNotFound(failure.value) && notifications.state.initialLoaded,
    (isTold) => isTold && notifications.hideWhere(isAbout),
    { flush: 'sync' },
  )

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
