import { rootBus } from '@/lib/rootBus'
import type { WireNumber } from '@/lib/wire'

/** One day of a task-like item. */
interface TaskOccurrence {
  taskID: WireNumber
  dayID: WireNumber
  eventID?: WireNumber
}

export interface ReadItem {
  itemType: string
  /** An occurrence for "taskEvent", "todoEvent", "repairEvent", "guestEvent", "tmEvent" and "tmTool1Event". */
  itemID: WireNumber | TaskOccurrence
}

declare module '@/lib/rootBus' {
  interface AppEvents {
    itemRead: [item: ReadItem]
  }
}

/** Says that the member has read the item, so that its notifications go. */
export function disableNotifications(itemType: string, itemID: ReadItem['itemID']): void {
  rootBus.emit('itemRead', { itemType, itemID })
}
