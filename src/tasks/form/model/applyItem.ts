import { readEscalations } from '@/common/escalation/escalationSetting'
import type { FieldsOf } from '@/common/form/item/formRecord'
import { isPlanned } from '@/common/item/isPlanned'
import type { ProposedBy, TemplateOptions, TemplateRecord } from '@/common/templates/templateRecord'
import { daysAheadAt } from '@/core/dates/hotelClock'
import { t } from '@/i18n/lang'
import { recordOf } from '@/lib/collections/recordOf'
import { fromUtcDay } from '@/lib/dates/stamps'
import { toFlag, toNumber } from '@/lib/wire'
import { jsonToRecipients, storedRecipients } from '@/shell/recipients/recipientSet'
import { isRepeating, type EditMode, type TaskRecord } from '../../item/taskRecord'
import type { TaskDetail } from '../../item/tasksApi'
import { entriesOf, type Entry, type EntryTree } from './entries'
import { copyEscalations } from './escalations'
import {
  defaultDeadline,
  defaultNotifications,
  isWalkKind,
  NOTIFICATION_FLAGS,
  VISIBILITY,
  type StateOptions,
  type TaskFormRecord,
  type Unstored,
} from './formRecord'
import { draftSchedule, relativeDeadline, toRepeatType, type DeadlineRule } from './relativeDeadline'
import { beginOn, storedWeekdays, toWindowUnit, type CompletionWindow, type Schedule } from './schedule'

/** A template or a draft is stored as a hidden item whose kind has this ending. */
export const storedKindOf = ({ type }: Pick<TaskRecord, 'type'>): string => type.replace(/_TEMPLATE$/, '')

type PlaceTree = EntryTree & { getPath(ID: number): { zubID: number }[] | null }

interface StoredPlace {
  ID: number
  name: string
  extra: string
}

/**
 * A node that the tree lacks, or has yet to load, is shown by the name that came with the item. Left out, it would be
 * erased by the next save.
 */
export function storedEntries(tree: PlaceTree | undefined, { ID, name, extra }: StoredPlace): Entry[] {
  const known = entriesOf(tree, ID, extra)
  if (!ID || tree?.getPath(ID)) return known
  const shortName = name || t('Removed', 'tasks')
  return [{ ID, type: 'category', name: shortName, shortName }, ...known]
}

/** The same for a new item that a template fills. A node of another zub, where the template may come from, has no place in it. */
export function templateEntries(
  tree: PlaceTree | undefined,
  { ID, extra }: StoredPlace,
  zubID: number,
): Entry[] {
  return entriesOf(tree, tree?.getPath(ID)?.[0]?.zubID === zubID ? ID : 0, extra)
}

function scheduleOf(item: TaskRecord, editMode: EditMode | false): FieldsOf<Schedule> {
  const { repeat } = item
  const deadline = item.deadline || defaultDeadline()
  return {
    ...beginOn(deadline, storedWeekdays(repeat, deadline, daysAheadAt(item.zubID, deadline))),
    deadlineOption: item.deadline || isWalkKind(storedKindOf(item)) ? 'select' : 'none',
    useRepeats: editMode === 'onlyMe' ? false : isRepeating(item) || undefined,
    repeatType: repeat?.type === 'monthCount' ? 'monthly' : toRepeatType(repeat?.type),
    monthType: repeat?.type === 'monthCount' ? 'monthlyCount' : 'monthlyFix',
    repeatRate: repeat?.rate ?? 1,
    repeatEnd: isRepeating(item) ? fromUtcDay(repeat?.end) : null,
  }
}

function windowOf(item: TaskRecord): CompletionWindow {
  return {
    completeEarly: item.completeEarly,
    completeEarlyStep: item.completeEarly ? item.completeEarlyStep : 2,
    completeEarlyType: toWindowUnit(item.completeEarlyType),
    completeSubsequently: item.completeSubsequently,
    completeSubsequentlyStep: item.completeSubsequently ? item.completeSubsequentlyStep : 2,
    completeSubsequentlyType: toWindowUnit(item.completeSubsequentlyType),
  }
}

function stateOptionsOf({ options, dayID, isDraft }: TaskRecord): FieldsOf<StateOptions> {
  const { finishType, needsEvaluation, allowReopen, notificationType, ...switches } = options
  return {
    ...switches,
    taskType: finishType,
    needsEval: needsEvaluation,
    allowReopen: dayID || isDraft ? allowReopen || undefined : 'CR',
  }
}

function notificationsOf({ notificationConfig: stored, reminder, options }: TaskRecord) {
  const reminderOf = (role: 'CREATER' | 'RECIPIENTS') => (reminder ? String(reminder[role] ?? 'no') : '0')
  return {
    sendCreateNotification: options.notificationType !== 'NONE',
    notificationConfig: stored
      ? recordOf(NOTIFICATION_FLAGS, (flag) =>
          Array.isArray(stored) ? stored.includes(flag) : toFlag(stored[flag]),
        )
      : defaultNotifications(),
    remindCreater: reminderOf('CREATER'),
    remindRecipients: reminderOf('RECIPIENTS'),
  }
}

function publicationOf(
  item: TaskRecord,
  editMode: EditMode | false,
): Pick<TaskFormRecord, 'publishTime' | 'newCreateTime'> {
  if (!editMode) return { publishTime: 'now', newCreateTime: null }
  return isPlanned(item)
    ? { publishTime: 'datetime', newCreateTime: item.createTime }
    : { publishTime: 'publication', newCreateTime: null }
}

/** The rules of a stored item, which an edit keeps unless the member says otherwise. */
export function escalationsOf(
  { escalationSettings: stored, zubID }: Pick<TaskRecord, 'escalationSettings' | 'zubID'>,
  readPeople = storedRecipients,
) {
  const escalationSettings = readEscalations(stored ?? [], zubID, readPeople)
  return {
    escalationSettings,
    originalEscalationSettings: stored ? copyEscalations(escalationSettings) : undefined,
  }
}

/** A template has to suit the zub that it is used in. An edit and a draft go on as they were. */
export const isFromTemplate = ({ isDraft }: TaskRecord, editMode: EditMode | false): boolean =>
  !editMode && !isDraft

/** They need their trees, or a read of their own. */
type ReadApart = 'category' | 'location' | 'additionalFields' | 'customFields'

/** The form's fields for a stored item. `editMode` is false when it only fills the form of a new one, as a template or a draft does. */
export function applyItem(
  { event: item, asset }: TaskDetail,
  editMode: EditMode | false,
): FieldsOf<TaskFormRecord, Unstored | ReadApart> {
  const { zubID, taskID, dayID, realRecipients } = item
  const readPeople = isFromTemplate(item, editMode) ? jsonToRecipients : storedRecipients
  return {
    zubID,
    taskID,
    dayID,
    editMode,
    type: storedKindOf(item),
    headline: item.title,
    body: item.text,
    priority: item.priority || 'normal',
    public: realRecipients?.all ? VISIBILITY.everyone : item.isPublic,
    tags: item.tags.map((text) => ({ text })),
    asset: asset ? { ID: toNumber(asset.ID), name: asset.name ?? '' } : null,
    includeInAnalytics: item.includeInAnalytics,
    recipientList: readPeople(realRecipients ?? {}, { zubID }),
    observers: readPeople(item.observers ?? {}, { zubID }),
    orgRepeatType: item.repeat?.type ?? 'noRepeat',
    notOverwriteEscalation: !item.isTemplate,
    ...escalationsOf(item, readPeople),
    ...scheduleOf(item, editMode),
    ...windowOf(item),
    ...stateOptionsOf(item),
    ...notificationsOf(item),
    ...publicationOf(item, editMode),
  }
}

function ruleIn({ timeUntilDeadline, ...others }: TemplateOptions): DeadlineRule | undefined {
  return timeUntilDeadline == null || timeUntilDeadline === '' ? undefined : { ...others, timeUntilDeadline }
}

/** When an item is due that is made now. */
export function proposedSchedule({ options = {} }: ProposedBy): Partial<Schedule> {
  const rule = ruleIn(options)
  return { ...beginOn(defaultDeadline()), ...(rule && relativeDeadline(rule)) }
}

/** By what a template proposes the schedule. One that has a schedule itself does not, and a draft's was chosen if it does not say so. */
export function proposedBy(item: TaskRecord, { options }: TemplateRecord): ProposedBy | undefined {
  if (toFlag(options.isDraft)) return options.proposedBy
  return ruleIn(options) || !(item.deadline || isRepeating(item)) ? { options } : undefined
}

/** If the time has passed since, the member has to choose anew. */
function draftPublication({ publishTime, newCreateTime }: TemplateOptions): Partial<TaskFormRecord> {
  if (publishTime === 'datetime') return { publishTime, newCreateTime: toNumber(newCreateTime) || null }
  return publishTime === 'now' ? { publishTime, newCreateTime: null } : {}
}

/** What the record of a template or a draft adds to its hidden item. */
export function applyTemplateOptions(options: TemplateOptions): Partial<TaskFormRecord> {
  const { isDraft, deadlineOption, tmFields } = options
  const reminders = (['remindRecipients', 'remindCreater'] as const).flatMap((name) => {
    const value = options[name]
    return typeof value === 'number' || (typeof value === 'string' && value)
      ? [[name, String(value)] as const]
      : []
  })
  const rule = ruleIn(options)
  return {
    ...(toFlag(isDraft)
      ? {
          ...draftSchedule(deadlineOption, tmFields),
          ...draftPublication(options),
          includeInAnalytics: toFlag(tmFields?.includeInAnalytics),
          // The draft of an edit keeps what the edited item has, as the edit does.
          notOverwriteEscalation: toFlag(options.isEdit) && toFlag(options.notOverwriteEscalation ?? true),
        }
      : rule && relativeDeadline(rule)),
    ...Object.fromEntries(reminders),
  }
}
