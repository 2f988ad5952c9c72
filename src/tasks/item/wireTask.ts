import type { WireFlag, WireNumber } from '@/lib/wire'
import type { WireRecipientSet } from '@/shell/recipients/recipientSet'
import type {
  ActionField,
  ChecklistMeta,
  FinishType,
  FlagField,
  NumberField,
  PassedFields,
  RepeatType,
  TaskOptions,
  TaskRights,
  TextField,
} from './taskRecord'

type Loose<Key extends string, Value> = Partial<Record<Key, Value | null>>
type Collection<Entry> = Entry[] | Record<string, Entry> | null
type Texts = 'finishType' | 'allowReopen' | 'notificationType'

export interface WireAction {
  action: string
  text?: string
  needsResult?: WireFlag
  additionalFields?: Collection<ActionField>
}

export interface WireActions {
  elements?: Record<string, Collection<WireAction>> | null
}

export type WireRecipient = Loose<'recipientID' | 'since', WireNumber> &
  Loose<'stateString' | 'result', string> & { actions?: Collection<WireAction> }

export type WireRights = Loose<keyof TaskRights, WireFlag>

/** Another item, as links and repeats name it. */
export type WireMention = Loose<'taskID' | 'dayID' | 'deadline', WireNumber> &
  Loose<'type' | 'title' | 'stateString', string>

export interface WireTask
  extends
    PassedFields,
    Loose<NumberField, WireNumber>,
    Loose<FlagField, WireFlag>,
    Loose<TextField, WireNumber> {
  options?: Loose<Exclude<keyof TaskOptions, Texts>, WireFlag> &
    Loose<'allowReopen' | 'notificationType', string> & { finishType?: FinishType }
  repeat?: {
    type?: RepeatType
    rate?: WireNumber
    end?: WireNumber | null
    isAllDay?: WireFlag
    dayOfWeek?: Collection<WireNumber>
  } | null
  repeats?: Collection<WireMention>
  tags?: Collection<string>
  clMeta?: Loose<keyof ChecklistMeta, WireNumber> | null
  rights?: WireRights | null
  actions?: WireActions | null
  recipients?: Collection<WireRecipient>
  realRecipients?: WireRecipientSet | null
  observers?: WireRecipientSet | null
  dispatcher?: WireRecipientSet | null
  stateDistribution?: Record<string, WireNumber> | null
  history?: Collection<
    Loose<'userID' | 'createrID' | 'createTime', WireNumber> & Loose<'stateString' | 'result', string>
  >
  links?: { origin?: Collection<WireMention>; followUp?: Collection<WireMention> } | null
}
