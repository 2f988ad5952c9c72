import { memberOf, zubIDsOf } from '../hotel/hotel'
import { defineState, type Demo } from '../state'

/** What notifications, the watch list, the search and the stream know of an item of any area. */
export interface DemoItem {
  /** As activities name it: "news", "task", "repair" ... */
  itemType: string
  /** What notifications call it, if that differs: "repairEvent". */
  noticeType?: string
  /** For a task-like item, the ID of its occurrence. */
  itemID: number
  zubID: number
  title: string
  /** Under which the stream tells of it, if that differs. */
  headline?: string
  /** Plain text. */
  text?: string
  authorID: number
  /** Unix seconds. */
  createTime: number
  /** What the item's route needs besides the ID: `taskID` and `dayID` of a task-like item. */
  info?: { taskID?: number; dayID?: number } & Record<string, unknown>
  /** Route fields that the client reads outside `info`: `userID`, `chatID`, `workGroupID`. */
  routeFields?: Record<string, number>
  /** Who may see it; everybody in its zub when missing. */
  isVisibleTo?: (userID: number) => boolean
  /** Whether it has ended, and with it all that anybody has been told of it. */
  isOver?: () => boolean
}

const sourcesOf = defineState((): (() => DemoItem[])[] => [])

/**
 * Makes an area's items known. `list` is asked each time, so it shows what has been saved since:
 *
 *     registerItems(api.demo, () => newsOf(api.demo).map(toDemoItem))
 */
export function registerItems(demo: Demo, list: () => DemoItem[]): void {
  sourcesOf(demo).push(list)
}

function allItems(demo: Demo): DemoItem[] {
  return sourcesOf(demo).flatMap((list) => list())
}

/** The items that a member may see, newest first. */
export function itemsFor(demo: Demo, userID: number): DemoItem[] {
  const zubIDs = zubIDsOf(memberOf(demo, userID))
  return allItems(demo)
    .filter((item) => zubIDs.includes(item.zubID) && (item.isVisibleTo?.(userID) ?? true))
    .sort((a, b) => b.createTime - a.createTime)
}

export function findItem(demo: Demo, itemType: string, itemID: number): DemoItem | undefined {
  return allItems(demo).find((item) => isSameItem(item, { itemType, itemID }))
}

export function findOccurrence(demo: Demo, taskID: number, dayID: number): DemoItem | undefined {
  return allItems(demo).find(({ info }) => info?.taskID === taskID && (info.dayID ?? 0) === dayID)
}

export type ItemKey = Pick<DemoItem, 'itemType' | 'itemID'>

/** By what an item is known again. A to-do that gets a day is a task from then on, and still the same item. */
export const keyOf = ({ itemType, itemID }: ItemKey) => `${itemType === 'todo' ? 'task' : itemType}-${itemID}`

export const isSameItem = (a: ItemKey, b: ItemKey) => keyOf(a) === keyOf(b)

/** The fields by which the client finds the item's screen. */
export function itemRef({ itemType, itemID, zubID, info, routeFields }: DemoItem) {
  return { itemType, itemID, zubID, info, ...routeFields }
}
