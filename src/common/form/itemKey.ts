import { toNumber } from '@/lib/wire'
import type { OriginalPostID } from '../templates/templateRecord'

/** What names an item to its form: its ID, in the task family with the day of its occurrence. */
export interface ItemKey {
  ID: number
  dayID?: number
}

/** As drafts name the item that they edit. */
export const toOriginal = ({ ID, dayID }: ItemKey): OriginalPostID =>
  dayID === undefined ? ID : { taskID: ID, dayID }

export const toItemKey = (original: OriginalPostID): ItemKey =>
  typeof original === 'object'
    ? { ID: toNumber(original.taskID), dayID: toNumber(original.dayID) }
    : { ID: toNumber(original) }
