import { readEscalations } from '@/common/escalation/escalationSetting'
import type { TemplateOptions } from '@/common/templates/templateRecord'
import { recordOf } from '@/lib/collections/recordOf'
import { toFlag, toNumber } from '@/lib/wire'
import { jsonToRecipients } from '@/shell/recipients/recipientSet'
import { isRepeating, type EditMode, type TaskRecord } from '../../item/taskRecord'
import type { TaskDetail } from '../../item/tasksApi'
import { entriesOf, type Entry, type EntryTree } from './entries'
import { copyEscalations } from './escalations'
import {
  defaultDeadline,
  isWalkKind,
  NOTIFICATION_FLAGS,
  VISIBILITY,
  type StateOptions,
  type TaskFormRecord,
} from './formRecord'
import { draftSchedule, relativeDeadline, toRepeatType } from './relativeDeadline'
import { followDeadline, toWindowUnit, weekdayFlags, type CompletionWindow, type Schedule } from './schedule'

/** A template or a draft is stored as a hidden item whose kind has this ending. */
export const storedKindOf = ({ type }: Pick<TaskRecord, 'type'>): string => type.replace(/_TEMPLATE$/, '')

/**
 * Until the tree has loaded, the node is shown by the name that came with the item. Left out, it would be erased by the
 * next save.
 */
export function storedEntries(
  tree: (EntryTree & { isResolved: boolean }) | undefined,
  { ID, name, extra }: { ID: number; name: string; extra: string },
): Entry[] {
  const known = entriesOf(tree, ID, extra)
  return ID && !tree?.isResolved ? [{ ID, type: 'category', name, shortName: name }, ...known] : known
}

function scheduleOf(item: TaskRecord, editMode: EditMode | false): Schedule {
  const { repeat } = item
  const deadline = item.deadline || defaultDeadline()
  const end = isRepeating(item) && repeat?.end
  return {
    ...followDeadline(deadline),
    deadlineOption: item.deadline || isWalkKind(storedKindOf(item)) ? 'select' : 'none',
    useRepeats: editMode === 'onlyMe' ? false : isRepeating(item) || undefined,
    repeatType: repeat?.type === 'monthCount' ? 'monthly' : toRepeatType(repeat?.type),
    monthType: repeat?.type === 'monthCount' ? 'monthlyCount' : 'monthlyFix',
    repeatRate: repeat?.rate ?? 1,
    // The stored end names a day in UTC, which has to read as the same day here.
    repeatEnd: end ? end + 60 * new Date(end * 1000).getTimezoneOffset() : null,
    repeatdays: weekdayFlags([new Date(deadline * 1000).getDay(), ...(repeat?.dayOfWeek ?? [])]),
  }
}

function windowOf(item: TaskRecord): CompletionWindow {
  return {
    completeEarly: item.completeEarly,
    completeEarlyStep: item.completeEarlyStep || 2,
    completeEarlyType: toWindowUnit(item.completeEarlyType),
    completeSubsequently: item.completeSubsequently,
    completeSubsequentlyStep: item.completeSubsequentlyStep || 2,
    completeSubsequentlyType: toWindowUnit(item.completeSubsequentlyType),
  }
}

function stateOptionsOf({ options, dayID }: TaskRecord): StateOptions {
  const { finishType, needsEvaluation, allowReopen, notificationType, ...switches } = options
  return {
    ...switches,
    taskType: finishType,
    needsEval: needsEvaluation,
    allowReopen: dayID ? allowReopen || undefined : 'CR',
  }
}

function notificationsOf({
  notificationConfig: stored,
  reminder,
  options,
}: TaskRecord): Partial<TaskFormRecord> {
  return {
    sendCreateNotification: options.notificationType !== 'NONE',
    ...(stored && {
      notificationConfig: recordOf(NOTIFICATION_FLAGS, (flag) =>
        Array.isArray(stored) ? stored.includes(flag) : toFlag(stored[flag]),
      ),
    }),
    ...(reminder && {
      remindCreater: String(reminder.CREATER ?? 'no'),
      remindRecipients: String(reminder.RECIPIENTS ?? 'no'),
    }),
  }
}

function publicationOf({ createTime }: TaskRecord, editMode: EditMode | false): Partial<TaskFormRecord> {
  if (!editMode) return { publishTime: 'now', newCreateTime: null }
  return createTime * 1000 > Date.now()
    ? { publishTime: 'datetime', newCreateTime: createTime }
    : { publishTime: 'publication', newCreateTime: null }
}

/**
 * The form's fields for a stored item, but for category and location, which need their trees. `editMode` is false
 * when the item only fills the form of a new one, as a template or a draft does.
 */
export function applyItem(
  { event: item, asset }: TaskDetail,
  editMode: EditMode | false,
): Partial<TaskFormRecord> {
  const { zubID, taskID, dayID, realRecipients, escalationSettings } = item
  const escalations = readEscalations(escalationSettings ?? [], zubID)
  return {
    zubID,
    taskID,
    dayID,
    editMode,
    type: storedKindOf(item),
    ...(item.title && { headline: item.title }),
    body: item.text,
    priority: item.priority || 'normal',
    public: realRecipients?.all ? VISIBILITY.everyone : item.isPublic,
    tags: item.tags.map((text) => ({ text })),
    asset: asset ? { ID: toNumber(asset.ID), name: asset.name ?? '' } : null,
    includeInAnalytics: item.includeInAnalytics,
    recipientList: jsonToRecipients(realRecipients ?? {}, { zubID }),
    observers: jsonToRecipients(item.observers ?? {}, { zubID }),
    orgRepeatType: item.repeat?.type ?? 'noRepeat',
    escalationSettings: escalations,
    originalEscalationSettings: escalationSettings ? copyEscalations(escalations) : undefined,
    notOverwriteEscalation: !item.isTemplate,
    ...scheduleOf(item, editMode),
    ...windowOf(item),
    ...stateOptionsOf(item),
    ...notificationsOf(item),
    ...publicationOf(item, editMode),
  }
}

/** What the record of a template or a draft adds to its hidden item. */
export function applyTemplateOptions(options: TemplateOptions): Partial<TaskFormRecord> {
  const { isDraft, deadlineOption, tmFields, timeUntilDeadline } = options
  const reminders = (['remindRecipients', 'remindCreater'] as const).flatMap((name) => {
    const value = options[name]
    return typeof value === 'number' || (typeof value === 'string' && value)
      ? [[name, String(value)] as const]
      : []
  })
  const hasRule = timeUntilDeadline != null && timeUntilDeadline !== ''
  return {
    ...(toFlag(isDraft)
      ? {
          ...draftSchedule(deadlineOption, tmFields),
          includeInAnalytics: toFlag(tmFields?.includeInAnalytics),
        }
      : hasRule && relativeDeadline({ ...options, timeUntilDeadline })),
    ...Object.fromEntries(reminders),
  }
}
