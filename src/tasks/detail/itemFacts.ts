import { roomLocations } from '@/core/reference/roomLocations'
import type { TreeOperations } from '@/core/reference/tree'
import { t } from '@/i18n/lang'
import { DAY, HOUR } from '@/lib/dates/units'
import { toNumber } from '@/lib/wire'
import type { ItemRef } from '@/shell/items/itemRef'
import { isSameTask, type TaskKey, type TaskRecord } from '../item/taskRecord'
import type { DetailKind } from './detailKind'

const UNIT_SECONDS = new Map([
  ['hours', HOUR],
  ['days', DAY],
  ['weeks', 604_800],
  ['months', 2_592_000],
])

type Restricted = Pick<TaskRecord, 'deadline' | 'completeEarly' | 'completeEarlyStep' | 'completeEarlyType'>

/** From when the item may be completed; 0 when that is not restricted. */
export function taskOpensFrom(item: Restricted): number {
  if (!item.completeEarly) return 0
  return item.deadline - item.completeEarlyStep * (UNIT_SECONDS.get(item.completeEarlyType) ?? 0)
}

type Shared = Pick<TaskRecord, 'totalRecipients' | 'options'>

/** Who has to do the work, for an item with several recipients. */
export function todoInfo({ totalRecipients, options }: Shared, kind: DetailKind): string {
  if (totalRecipients <= 1) return ''
  if (options.finishType === 'coop') return t('The recipients can complete the task cooperatively.', 'tasks')
  return options.finishType === 'one' ? kind.oneMustFinish(totalRecipients) : kind.allMustFinish
}

/** Whether the member may change the states of single recipients. */
export function showsChangeStatus(item: TaskRecord, memberID: number, isAdmin: boolean): boolean {
  if (item.totalRecipients === 1 || item.options.finishType === 'coop') return false
  return isAdmin || item.createrID === memberID || item.rights?.edit === true
}

export function isInvolved({ roles, createrID, recipients }: TaskRecord, memberID: number): boolean {
  return (
    memberID in roles || createrID === memberID || recipients.some((entry) => entry.recipientID === memberID)
  )
}

/** Where something belongs: the node and the free text, and the way to the node. */
export interface NodeTexts {
  names: string[]
  way: string[]
}

/** The stored name stands until the tree is there. Reactive. */
function nodeTexts(
  tree: TreeOperations | undefined,
  ID: number,
  freeText: string,
  storedName = '',
): NodeTexts {
  const nodes = (ID && tree?.getPath(ID)) || []
  const way = nodes.flatMap(({ name, level }) => (level > 1 && name ? name : []))
  const names = new Set([way.pop() ?? storedName, freeText])
  return { names: [...names].filter(Boolean), way }
}

type Placed = Pick<TaskRecord, 'locationID' | 'locExtra'> & { location?: string }

export const locationTexts = ({ locationID, locExtra, location }: Placed): NodeTexts =>
  nodeTexts(roomLocations, locationID, locExtra, location)

export const categoryTexts = (item: TaskRecord, { categories }: DetailKind): NodeTexts =>
  nodeTexts(categories, item.categoryID, item.catExtra, item.category)

/** The same in a line with a note. `inWords` may translate it. */
export const inOneLine = ({ names, way }: NodeTexts, inWords: (text: string) => string) => ({
  name: names.map(inWords).join(', '),
  note: way.map(inWords).join(' > '),
})

const NOTIFICATION_TYPES = [
  'task',
  'taskEvent',
  'repairEvent',
  'todoEvent',
  'guestEvent',
  'taskIDMatchDbObject',
]

/** Whether a notification or an activity is about the item, which it names by its pair or by its event. */
export function namesItem(
  { itemType = '', itemID, info }: ItemRef,
  item: TaskKey & { eventID?: number },
  toolType?: string,
): boolean {
  if (![...NOTIFICATION_TYPES, toolType].includes(itemType)) return false
  if (isSameTask({ taskID: toNumber(info?.taskID), dayID: toNumber(info?.dayID) }, item)) return true
  return Boolean(item.eventID) && toNumber(itemID) === item.eventID
}
