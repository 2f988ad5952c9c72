import type { RecipientSet } from '@/shell/recipients/recipientSet'
import type {
  PassedFields,
  StateChange,
  TaskKey,
  TaskOptions,
  TaskRepeat,
  WindowUnit,
} from '@/tasks/item/taskRecord'
import { DAY, dayOfTime, now } from '../clock'

export type Audience = Required<RecipientSet>

/** A recipient's own state. "expired" is never stored: it follows from the clock. */
export type WorkState = 'pending' | 'inProgress' | 'inProcess' | 'inEvaluation' | 'done' | 'discarded'
export type TaskState = WorkState | 'inDispatch' | 'expired'

export interface DemoRecipient {
  userID: number
  state: WorkState
  since: number
}

export interface CompletionWindow {
  step: number
  type: WindowUnit
}

/** What an item has as an appointment. It begins at its `deadline`. */
interface Appointment {
  calendarID: number
  /** In seconds; whole days, the last one left out, for one that lasts all day. */
  duration: number
  isAllDay: boolean
  /** Its recipients say whether they come. */
  hasParticipation: boolean
}

/** What the creator decides. The occurrences of a series start out with the same. */
export interface TaskContent {
  zubID: number
  /** "TASK", "TODO", "WALK", "INSPECTION", "REPAIR", "GUEST" or a tool's kind; with "_TEMPLATE" for a template. */
  type: string
  title: string
  /** Markup. */
  text: string
  createrID: number
  /** In the future for an item that is yet to be published. */
  createTime: number
  /** 0 for none, like the IDs below. */
  deadline: number
  repeat?: TaskRepeat
  priority: string
  categoryID: number
  catExtra: string
  locationID: number
  locExtra: string
  isPublic: boolean
  isDraft: boolean
  realRecipients: Audience
  observers: Audience
  /** With one, a new item waits until it is dispatched. */
  dispatcher?: Audience
  options: TaskOptions
  completeEarly?: CompletionWindow
  completeSubsequently?: CompletionWindow
  tags: string[]
  includeInAnalytics: boolean
  additionalFields: Record<string, unknown>
  assetID?: number
  checklistID?: number
  appointment?: Appointment
  attachementPoolID?: number
  /** Stored for the client, and sent with the detail as it is. */
  passed: Pick<PassedFields, 'escalationSettings' | 'escalationTime' | 'notificationConfig' | 'reminder'> & {
    templateID?: number
    dataTypeID?: number
    /** Of a draft in which nobody has decided that. */
    isPublic?: -1
  }
}

/** One occurrence of an item. Comments, attachments and checklists are kept by their own areas. */
export interface DemoTask extends TaskContent, TaskKey {
  /** Unique among all occurrences; also the ID of its pools. */
  eventID: number
  /** The running number of a repair order in its zub. */
  ticket?: number
  isInDispatch: boolean
  recipients: DemoRecipient[]
  history: StateChange[]
  updateHistory: { userID: number; createTime: number }[]
  parking?: { state: string; reason: string }
  ignorerIDs: number[]
  /** What those invited to an appointment have said, by member ID. */
  answers?: Partial<Record<number, { state: string; since: number }>>
  /** When each member last opened it. */
  readTimes: Record<number, number>
  /** The item that this one follows up. */
  origin?: TaskKey
}

export const audience = (user: number[] = [], group: number[] = []): Audience => ({ user, group, all: false })

export const TASK_KINDS = ['TASK', 'TODO', 'WALK', 'INSPECTION']

export const isToolItem = ({ type }: TaskContent): boolean => type.startsWith('TOOL')

/** Templates and drafts are stored as items, but show in no list. */
export const isHidden = ({ type, isDraft }: Pick<TaskContent, 'type' | 'isDraft'>): boolean =>
  isDraft || type.endsWith('_TEMPLATE')

/** Its first moment and its last. */
export function spanOf({
  deadline,
  appointment,
}: Pick<DemoTask, 'deadline' | 'appointment'>): [start: number, end: number] {
  const { duration = 0, isAllDay = false } = appointment ?? {}
  const end = isAllDay ? dayOfTime(deadline, Math.round(duration / DAY) + 1) - 1 : deadline + duration
  return [deadline, end]
}

export const DEFAULT_OPTIONS: TaskOptions = {
  finishType: 'one',
  needsAcception: false,
  needsEvaluation: false,
  needsResult: false,
  recipientEdit: false,
  recipientDiscard: false,
  privateResult: false,
  allowReopen: 'CR',
}

export type NewTask = Pick<TaskContent, 'zubID' | 'type' | 'title' | 'createrID'> & Partial<TaskContent>

export function withDefaults(task: NewTask): TaskContent {
  return {
    text: '',
    createTime: now(),
    deadline: 0,
    priority: 'normal',
    isPublic: true,
    isDraft: false,
    categoryID: 0,
    catExtra: '',
    locationID: 0,
    locExtra: '',
    realRecipients: audience(),
    observers: audience(),
    options: DEFAULT_OPTIONS,
    tags: [],
    includeInAnalytics: false,
    additionalFields: {},
    passed: {},
    ...task,
  }
}
