/*
 * Types the raw form of a task, with its actions, recipients, rights and links, as it is before
 * `toTask` makes a record of it. Nothing here exists at run time, so the types check no data: they
 * make the reading code allow for what may be absent, null or still in wire form. Many keys are
 * taken from the record's own types, so a key added there turns up here too.
 */
import type { WireFields, WireFlag, WireList, WireNumber } from '@/lib/wire'
import type { WireRecipientSet } from '@/shell/recipients/recipientSet'
import type { FlagField, NumberField, TextField } from './taskFields'
import type {
  ActionField,
  ChecklistMeta,
  FinishType,
  PassedFields,
  RepeatType,
  TaskAttachment,
  TaskOptions,
  TaskRights,
  TaskRoles,
} from './taskRecord'

/**
 * Options that hold text instead of a flag. They are taken out of the flag mapping of `options`
 * and typed by hand there, so a new text option has to be named here as well.
 */
type Texts = 'finishType' | 'allowReopen' | 'notificationType'

export interface WireAction {
  action: string
  text?: string
  needsResult?: WireFlag
  additionalFields?: WireList<ActionField>
}

export interface WireActions {
  elements?: Record<string, WireList<WireAction>> | null
}

export type WireRecipient = WireFields<'recipientID' | 'since', WireNumber> &
  WireFields<'stateString' | 'result', string> & { actions?: WireList<WireAction> }

export type WireRights = WireFields<keyof TaskRights, WireFlag>

/** Another item, as links and repeats name it. */
export type WireMention = WireFields<'taskID' | 'dayID' | 'deadline', WireNumber> &
  WireFields<'type' | 'title' | 'stateString', string>

export interface WireTask
  extends
    PassedFields,
    WireFields<NumberField, WireNumber>,
    WireFields<FlagField, WireFlag>,
    WireFields<TextField, unknown> {
  isPublic?: WireFlag
  attachements?: WireList<TaskAttachment>
  roles?: TaskRoles | null
  options?:
    | (WireFields<Exclude<keyof TaskOptions, Texts>, WireFlag> &
        WireFields<'allowReopen' | 'notificationType', string> & { finishType?: FinishType | null })
    | null
  repeat?: {
    type?: RepeatType
    rate?: WireNumber
    end?: WireNumber | null
    isAllDay?: WireFlag
    dayOfWeek?: WireList<WireNumber>
  } | null
  repeats?: WireList<WireMention>
  tags?: WireList<string>
  clMeta?: WireFields<keyof ChecklistMeta, WireNumber> | null
  rights?: WireRights | null
  actions?: WireActions | null
  recipients?: WireList<WireRecipient>
  /**
   * A set may also come as an empty array in place of an object: `never[]` admits that array, but
   * none with entries.
   */
  realRecipients?: WireRecipientSet | never[] | null
  observers?: WireRecipientSet | never[] | null
  dispatcher?: WireRecipientSet | never[] | null
  stateDistribution?: Record<string, WireNumber> | null
  history?: WireList<
    WireFields<'userID' | 'createrID' | 'createTime', WireNumber> &
      WireFields<'stateString' | 'result', string>
  >
  links?: { origin?: WireList<WireMention>; followUp?: WireList<WireMention> } | null
}
