/*
 * Maps action names to their icon and danger mark, and picks from an item's actions the one to
 * offer first. A name that is not in the map gets an empty look, so callers can read its fields
 * without a check.
 */
import {
  Ban,
  BellRing,
  Check,
  CheckCheck,
  Forward,
  Pause,
  PencilLine,
  Play,
  RotateCcw,
  ThumbsUp,
  Undo2,
  type IconNode,
} from 'lucide'
import type { TaskActionRecord } from '../item/taskRecord'

export interface ActionLook {
  icon?: IconNode
  danger?: boolean
}

const looks = new Map<string, ActionLook>([
  ['accept', { icon: ThumbsUp }],
  ['process', { icon: Play }],
  ['cancel', { icon: Pause }],
  ['do', { icon: Check }],
  ['finish', { icon: CheckCheck }],
  ['regress', { icon: Undo2 }],
  ['reopen', { icon: RotateCcw }],
  ['dispatch', { icon: Forward }],
  ['dispatchWithChanges', { icon: PencilLine }],
  ['remind', { icon: BellRing }],
  ['remindAll', { icon: BellRing }],
  ['discard', { icon: Ban, danger: true }],
])

export const lookOf = ({ action }: Pick<TaskActionRecord, 'action'>): ActionLook => looks.get(action) ?? {}

/**
 * Only membership counts here, not the order: of `regress`, `finish`, `do`, `nextActionOf` picks
 * `finish`, because it comes first among the item's own actions.
 */
const FORWARD = ['dispatch', 'accept', 'do', 'finish']

/** The action that takes the item a step towards being done, which screens offer first. */
export const nextActionOf = (actions: readonly TaskActionRecord[]): TaskActionRecord | undefined =>
  actions.find(({ action }) => FORWARD.includes(action))
