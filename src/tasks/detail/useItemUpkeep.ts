/*
 * Listens on rootBus for events that may leave the shown item out of date, and has it read again:
 * in the background for notifications, through reloadItem for the rest. Notifications and opened
 * activities are first compared with the item as it is at that moment, so none matches before it
 * has loaded.
 */
import { shallowRef, watch, type Ref } from 'vue'
import { rootBus } from '@/lib/rootBus'
import type { ItemRef } from '@/shell/items/itemRef'
import { lastOpenedAcivity } from '@/shell/items/openActivity'
import type { NotificationRecord } from '@/shell/notifications/notificationRecord'
import type { DetailKind } from './detailKind'
import { namesItem } from './itemFacts'
import type { TaskItem } from './useTaskItem'

const STALE_AFTER_MS = 300_000

interface Upkeep {
  reloadItem: () => Promise<void>
  /** The item was opened through this activity, notification or save. */
  onOpened: (activity: ItemRef) => void
}

/** Keeps the shown item current while notifications, pushes and resumes arrive. */
export function useItemUpkeep(source: TaskItem, kind: Ref<DetailKind>, { reloadItem, onOpened }: Upkeep) {
  const { item } = source
  /** The notification that caused the last background reload. */
  const lastActivity = shallowRef<NotificationRecord>()
  // Moved on only by a resume that reloads. A resume 4 minutes after the mark does nothing, one
  // after 6 minutes reloads, and a forced one reloads regardless.
  let loadMark = Date.now()

  const isAboutItem = (entry: ItemRef) =>
    item.value !== undefined && namesItem(entry, item.value, kind.value.tool?.notificationItemType)

  rootBus.on('notificationChange', ({ change, notifications }) => {
    // Only a 'load' counts; with any other change this is false and the handler ends. Of several
    // matches the last in the list is taken.
    const news = change === 'load' && notifications.findLast(isAboutItem)
    if (!news) return
    lastActivity.value = news
    void source.read({ background: true })
  })

  rootBus.on('openingActivity', (event, activity) => {
    if (!isAboutItem(activity)) return
    // The item is already on show, so the usual opening is called off and the item is refreshed in
    // place.
    event.preventDefault()
    void reloadItem()
    onOpened(activity)
  })

  rootBus.on('resumeApp', (reason) => {
    if (reason !== 'forced' && Date.now() - loadMark <= STALE_AFTER_MS) return
    loadMark = Date.now()
    void reloadItem()
  })

  rootBus.on('taskOutdated', (changed) => source.isShown(changed) && void reloadItem())

  // Waits for the item's first change, as there is nothing to compare the activity with before,
  // and runs only once, so that later reloads do not report the same activity again.
  watch(
    item,
    () => {
      const activity = lastOpenedAcivity()
      if (!activity) return
      const { taskID, dayID } = activity
      // An activity may carry just the item's pair, without a type that namesItem accepts; a
      // missing dayID then counts as 0.
      if (isAboutItem(activity) || source.isShown({ taskID: Number(taskID), dayID: Number(dayID ?? 0) }))
        onOpened(activity)
    },
    { once: true },
  )

  return { lastActivity }
}
