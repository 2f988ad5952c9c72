import type { EscalationSettingRecord } from '@/common/escalation/escalationSetting'
import type { Recipient } from '@/common/pickers/recipients/recipientRef'
import type { ProposedBy } from '@/common/templates/templateRecord'
import { getTodayPlusDays } from '@/lib/dates/calendar'
import { toStamp } from '@/lib/dates/stamps'
import { recordOf } from '@/lib/collections/recordOf'
import type { CustomFormField } from '../../fields/dataTypes/customFields'
import type { GenericFieldRecord } from '../../fields/fieldRecord'
import type { EditMode, FinishType, RepeatType } from '../../item/taskRecord'
import type { Entry } from './entries'
import { beginOn, type CompletionWindow, type Schedule } from './schedule'

/** Not chosen yet, for those involved only, public, or with every member of the zub as a recipient. */
export const VISIBILITY = { unset: -1, private: 0, public: 1, everyone: 2 } as const

export const NOTIFICATION_FLAGS = [
  ...['commentCreater', 'commentSubscriber', 'commentRecipient'],
  ...['stateChangeCreater', 'stateChangeSubscriber', 'stateChangeRecipient'],
  ...['createCreater', 'createSubscriber', 'createRecipient'],
] as const

export type NotificationConfig = Record<(typeof NOTIFICATION_FLAGS)[number], boolean>

export interface StateOptions {
  taskType: FinishType | 'none'
  needsAcception: boolean
  recipientEdit: boolean
  recipientDiscard: boolean
  needsEval: boolean
  needsResult: boolean
  privateResult: boolean
  /** "C" for the creator, "CR" for the recipients too. */
  allowReopen?: string
}

/** Everything that the member can say about an item. */
export interface TaskFormRecord extends Schedule, CompletionWindow, StateOptions {
  zubID: number
  type: string
  headline: string
  /** Markup. */
  body: string
  public: number
  priority: string
  category: Entry[]
  location: Entry[]
  tags: { text: string }[]
  /** `placeID` is the location that it has proposed, which goes with it. */
  asset: { ID: number; name: string; placeID?: number } | null
  includeInAnalytics: boolean
  /** The fields of a task tool. */
  additionalFields: GenericFieldRecord[]
  /** The fields of a repair type's data type. */
  customFields: CustomFormField[]

  recipientList: Recipient[]
  observers: Recipient[]

  /** Minutes before the deadline, or "no". */
  remindRecipients: string
  remindCreater: string
  sendCreateNotification: boolean
  notificationConfig: NotificationConfig
  escalationSettings: EscalationSettingRecord[]
  originalEscalationSettings?: EscalationSettingRecord[]
  notOverwriteEscalation: boolean

  /** "publication" for an item that is published already. */
  publishTime: 'now' | 'datetime' | 'publication'
  newCreateTime: number | null

  /** False for a new item, even when `taskID` names the template that filled the form. */
  editMode: EditMode | false
  taskID?: number
  dayID?: number
  orgRepeatType?: RepeatType
  /** By what the form itself proposes its times. Missing where they were chosen or are stored. */
  proposedBy?: ProposedBy
  selectCreater: boolean
  newCreaterMode: 'self' | 'select'
  newCreater: Recipient[]
}

/** What is said in the form alone, and is stored with no item. */
export type Unstored = 'proposedBy' | 'selectCreater' | 'newCreaterMode' | 'newCreater'

export const defaultNotifications = (): NotificationConfig =>
  recordOf(NOTIFICATION_FLAGS, (flag) => flag !== 'createCreater')

/** Tomorrow at nine. */
export const defaultDeadline = (): number => toStamp(new Date(getTodayPlusDays(1).setHours(9)))

export const isWalkKind = (type: string): boolean => type === 'WALK' || type === 'INSPECTION'

export function newForm(type: string, zubID: number): TaskFormRecord {
  // For a walk or an inspection the member has to decide on visibility and finish type.
  const mustChoose = isWalkKind(type) || type === 'TODO'
  return {
    zubID,
    type,
    headline: '',
    body: '',
    public: mustChoose ? VISIBILITY.unset : VISIBILITY.public,
    priority: 'normal',
    category: [],
    location: [],
    tags: [],
    asset: null,
    includeInAnalytics: false,
    additionalFields: [],
    customFields: [],

    ...beginOn(defaultDeadline()),
    deadlineOption: type === 'REPAIR' || type === 'GUEST' ? 'none' : 'select',
    useRepeats: undefined,
    repeatType: 'weekly',
    repeatRate: 1,
    repeatEnd: null,
    monthType: 'monthlyFix',
    completeEarly: false,
    completeEarlyStep: 2,
    completeEarlyType: 'weeks',
    completeSubsequently: false,
    completeSubsequentlyStep: 2,
    completeSubsequentlyType: 'weeks',

    recipientList: [],
    observers: [],
    taskType: mustChoose ? 'none' : 'one',
    needsAcception: false,
    recipientEdit: false,
    recipientDiscard: false,
    needsEval: false,
    needsResult: false,
    privateResult: false,

    remindRecipients: '0',
    remindCreater: '0',
    sendCreateNotification: true,
    notificationConfig: defaultNotifications(),
    escalationSettings: [],
    notOverwriteEscalation: false,
    publishTime: 'now',
    newCreateTime: null,

    editMode: false,
    proposedBy: {},
    selectCreater: false,
    newCreaterMode: 'self',
    newCreater: [],
  }
}
