import type { WireCommentPool } from '@/common/comments/commentRecord'
import type { AttachmentPool, AttachmentRecord } from '@/common/attachments/attachmentRecord'
import type { RoomStatuses } from '@/common/housekeeping/status/statuses'
import type { StoredEscalation } from '@/core/reference/typeNode'
import type { WireFlag, WireList, WireNumber } from '@/lib/wire'
import type { RecipientSet } from '@/shell/recipients/recipientSet'
import type { WireChecklist, WireResponse } from '../checklist/wire'
import type { FlagField, NumberField, TextField } from './taskFields'

/** One occurrence of an item. `dayID` is 0 for a to-do, and leaves it to the server which one in a request. */
export interface TaskKey {
  taskID: number
  dayID: number
}

export const keyOf = ({ taskID, dayID }: TaskKey): TaskKey => ({ taskID, dayID })
export const isSameTask = (a: TaskKey, b: TaskKey): boolean =>
  a.taskID === b.taskID && (a.dayID === b.dayID || !a.dayID || !b.dayID)

/** This occurrence, or this and the following ones. */
export type EditMode = 'onlyMe' | 'future'
/** Each recipient finishes for themselves, one finishes for all, or they work together. */
export type FinishType = 'all' | 'one' | 'coop'
export type RepeatType = 'noRepeat' | 'daily' | 'weekly' | 'monthly' | 'monthCount' | 'annual'
export type WindowUnit = 'hours' | 'days' | 'weeks' | 'months'

export interface TaskRepeat {
  type: RepeatType
  rate: number
  /** The last day, as the start of that day in UTC; 0 for none. */
  end: number
  isAllDay: boolean
  /** Monday is 1, Sunday 7. */
  dayOfWeek: number[]
}

export interface TaskOptions {
  finishType: FinishType
  needsAcception: boolean
  needsEvaluation: boolean
  needsResult: boolean
  recipientEdit: boolean
  recipientDiscard: boolean
  privateResult: boolean
  /** "C" for the creator, "CR" for the recipients too, "" for nobody. */
  allowReopen: string
  notificationType?: string | null
}

export type TaskRights = Record<'edit' | 'comment' | 'extract' | 'ignore' | 'delete' | 'close', boolean>

/** The counters of the checklist's answers. */
export type ChecklistMeta = Record<'questCount' | 'done' | 'problem' | 'skipped' | 'recipients', number>

/** A typed field that the member fills in for an action. */
export interface ActionField {
  name: string
  type: string
  label?: string
  value?: unknown
  defaultValue?: unknown
  optional?: WireFlag
  meta?: Record<string, unknown>
}

export interface TaskActionRecord {
  action: string
  /** The button's label, as the server words it. */
  text: string
  needsResult: boolean
  additionalFields: ActionField[]
  /** The list that offers it. An action that the client or a box makes up has none. */
  userID?: number | 'global'
}

/** The offered actions by member ID, and under "global" those that concern the item as a whole. */
export interface TaskActions {
  elements: Partial<Record<string, TaskActionRecord[]>>
}

export interface TaskRecipient {
  recipientID: number
  /** "inactive" for a deactivated member. */
  stateString: string
  since: number
  /** Markup. */
  result: string
  actions?: TaskActionRecord[]
}

export interface StateChange {
  /** Whose state changed; 0 for a change for all. */
  userID: number
  /** Who changed it. */
  createrID: number
  createTime: number
  stateString: string
  /** Markup. */
  result: string
}

export interface TaskAttachment extends AttachmentRecord {
  /** The checklist for the role "checklist"; for the role "template" the template, whose type ends in "_TEMPLATE". */
  item?: (WireChecklist & { itemType?: string; title?: string }) | null
}

/** By member ID; `roles` holds words such as "recipient", "creater" and "ignorer". */
export type TaskRoles = Record<string, { userID: WireNumber; roles: string }>

interface TaskLink extends TaskKey {
  type: string
  title: string
  stateString: string
}

export interface WireBoxButton {
  text?: string
  /** The name of one of the item's actions, or an action of the button's own. */
  action?: string | { action: string; needsResult?: WireFlag; additionalFields?: ActionField[] }
  options?: WireList<WireBoxButton>
}

export interface WireBoxValue {
  label?: string
  type: string
  /** An item for the type "tmEvent", JSON for "tree". */
  value?: string | number | boolean | object | null
}

export interface WireBox {
  title?: string
  buttons?: WireList<WireBoxButton>
  values?: WireList<WireBoxValue>
}

/** What reaches the screens as the server sends it; whoever shows such a field settles it. */
export interface PassedFields {
  attachementPool?: AttachmentPool | null
  clResponses?: WireResponse[]
  commentPool?: WireCommentPool | null
  escalationSettings?: StoredEscalation[]
  escalationTimes?: Record<string, WireNumber>
  escalationTime?: WireNumber | null
  notificationConfig?: Record<string, WireFlag> | string[] | null
  /** Minutes before the deadline, or "no". */
  reminder?: Partial<Record<'CREATER' | 'RECIPIENTS' | 'SUBSCRIBER', WireNumber | null>>
  /** The stored values of a tool's fields by name. */
  additionalFields?: Record<string, unknown>
  boxes?: WireList<WireBox>
  detailMeta?: { parkingReason?: string | null }
  /** The state of the room, when the item's location is one that housekeeping looks after. */
  housekeeping?: RoomStatuses | null
  /** The subject of the follow-ups that are made from this item. */
  shouldbe?: unknown
}

/**
 * A task, to-do, walk, inspection, repair order, guest request or item of a task tool. A number that the server
 * leaves out is 0 and a text ""; the optional parts are those that a listing may leave out.
 */
export interface TaskRecord
  extends PassedFields, Record<NumberField, number>, Record<FlagField, boolean>, Record<TextField, string> {
  options: TaskOptions
  /** 1, or 0 for an item that only those see whom it concerns; -1 when nobody has chosen. */
  isPublic: number
  attachements: TaskAttachment[]
  roles: TaskRoles
  repeat?: TaskRepeat
  /** The other occurrences of a repeating item. */
  repeats: (TaskKey & { deadline: number; stateString: string })[]
  tags: string[]
  clMeta?: ChecklistMeta
  rights?: TaskRights
  actions?: TaskActions
  recipients: TaskRecipient[]
  /** The recipients as they were chosen, before groups were expanded. */
  realRecipients?: Required<RecipientSet>
  observers?: Required<RecipientSet>
  dispatcher?: Required<RecipientSet>
  /** How many recipients are in each state. */
  stateDistribution?: Record<string, number>
  /** Oldest first. */
  history?: StateChange[]
  links: { origin: TaskLink[]; followUp: TaskLink[] }
}

export const isRepeating = ({ repeat }: { repeat?: { type: string } }): boolean =>
  repeat !== undefined && repeat.type !== 'noRepeat'
