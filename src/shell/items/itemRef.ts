import type { WireFlag, WireNumber } from '@/lib/wire'

/** Further facts that an activity or notification carries about its item. */
export interface ItemInfo {
  taskID?: WireNumber
  dayID?: WireNumber
  /** The handover is a conversation with a guest. */
  guestComm?: WireFlag
  /** With `ID`: the object that a moderation notice reports. */
  objectType?: string
  ID?: WireNumber
  blockedUserID?: WireNumber
  /** The key of the task tool. */
  type?: string
}

/**
 * A reference to one item, as activities, notifications, pushes, the watch list and search results name it.
 * Each producer fills only what its item needs.
 */
export interface ItemRef {
  itemType?: string
  /** Read when there is no `itemType`. */
  type?: string
  itemID?: WireNumber
  ID?: WireNumber
  id?: WireNumber
  taskID?: WireNumber
  dayID?: WireNumber
  info?: ItemInfo | null
  zubID?: WireNumber
  headline?: string
  actionTypes?: readonly string[]
  userID?: WireNumber
  chatID?: WireNumber
  workGroupID?: WireNumber
  /** A form has just saved the item. */
  fromCreate?: 'create' | 'edit'

  /** The start of the page that the entry was listed on. */
  listPos?: WireNumber
  notificationIDs?: readonly WireNumber[]
  /** With `commentID` and `created`: a moderation report. */
  reviewReport?: WireFlag
  commentID?: WireNumber
  created?: WireNumber
  sort?: string
  sortFirst?: WireNumber | boolean
}

export function typeOf(item: ItemRef): string {
  return item.itemType ?? item.type ?? ''
}

export function idOf(item: ItemRef): WireNumber | undefined {
  return item.itemID ?? item.ID ?? item.id
}
