import { toNumber, type WireNumber } from '@/lib/wire'
import type { ItemRef } from '@/shell/items/itemRef'
import type { OriginalPostID } from '../../templates/templateRecord'

/** What names an item to its form: its ID, in the task family with the day of its occurrence. */
export interface ItemKey {
  ID: number
  dayID?: number
}

/** As drafts name the item that they edit. */
export const toOriginal = ({ ID, dayID }: ItemKey): OriginalPostID =>
  dayID === undefined ? ID : { taskID: ID, dayID }

export const toItemKey = (item: WireNumber | ItemRef): ItemKey =>
  typeof item === 'object'
    ? { ID: toNumber(item.ID ?? item.taskID), dayID: toNumber(item.dayID) }
    : { ID: toNumber(item) }
