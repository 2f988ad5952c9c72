import {
  defaultEscalationType,
  type EscalationSettingRecord,
  type EscalationType,
} from '@/common/escalation/escalationSetting'
import { getDateTimeText } from '@/core/dates/dateTexts'
import { mark, t, tn } from '@/i18n/lang'
import { toList, toNumber } from '@/lib/wire'
import type { TaskRecord } from '../../item/taskRecord'
import { isTaskKind } from './kindTable'
import type { TaskFormRecord } from './formRecord'

export const copyEscalations = (rules: readonly EscalationSettingRecord[]): EscalationSettingRecord[] =>
  rules.map((rule) => ({ ...rule, otherRecipients: [...rule.otherRecipients] }))

/** What a rule can count from. The repeats of a series share one creation time, which says nothing about them. */
export function escalationTypesOf(
  form: Pick<TaskFormRecord, 'type' | 'useRepeats' | 'deadlineOption' | 'editMode'>,
): EscalationType[] {
  const text = form.editMode ? mark('after edit', 'tasks') : mark('after creation', 'tasks')
  const creation = { value: 'createTime', text }
  if (!isTaskKind(form.type)) return [creation]
  return [
    ...(form.useRepeats ? [] : [creation]),
    ...(form.deadlineOption === 'none' ? [] : [{ value: 'deadline', text: mark('after deadline', 'tasks') }]),
  ]
}

/** What the rule counts from as long as the form offers no other choice. Its own is kept for when it does. */
export function escalationTypeIn(form: Parameters<typeof escalationTypesOf>[0], chosen: string): string {
  const offered = escalationTypesOf(form)
  return offered.some(({ value }) => value === chosen) ? chosen : defaultEscalationType(offered)
}

type Escalated = Pick<TaskRecord, 'escalationSettings' | 'escalationTimes' | 'deadline'>

/** When the kept rules of an edited item still escalate. Those that count from its deadline end with that. */
function timesToCome(
  { escalationSettings, escalationTimes, deadline }: Escalated,
  { deadlineOption }: Pick<TaskFormRecord, 'deadlineOption'>,
): number[] {
  const ended = toList(escalationSettings)
    .filter(({ escalationType }) => deadlineOption === 'none' && escalationType === 'deadline')
    .map(({ escalationMinutes }) => toNumber(deadline) + 60 * toNumber(escalationMinutes))
  return toList(escalationTimes)
    .map(toNumber)
    .filter((time) => !ended.includes(time))
}

/** Whether the form shows its rules. Those that are kept are over once none is to come, and some can count from nothing. */
export function showsEscalations(
  form: Parameters<typeof escalationTypesOf>[0] & Pick<TaskFormRecord, 'notOverwriteEscalation'>,
  edited?: Escalated,
): boolean {
  const areOver = edited && form.notOverwriteEscalation && !timesToCome(edited, form).length
  return !areOver && escalationTypesOf(form).length > 0
}

/** The label of the switch that leaves an edited item's escalations as they are. */
export function keepEscalationsText(item: Escalated, form: Pick<TaskFormRecord, 'deadlineOption'>): string {
  if (!toList(item.escalationSettings).length) return t('Do not overwrite escalations.', 'tasks')
  const times = timesToCome(item, form).map((time) => ` ${getDateTimeText(time)}`)
  if (!times.length) return t('Keep escalations: None', 'tasks')
  return tn('Keep escalation at:', 'Keep escalations at:', times.length, 'tasks') + times.join(',')
}
