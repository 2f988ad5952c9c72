/*
 * Turns a form's record into pairs of a label and a readable text. `taskInWords` starts with the
 * pairs of `sharedWords`, which end with those of the repetition, and adds what only a task has.
 * Stored values become labels through the lists of formChoices.ts, so a value missing there has no
 * label to show.
 */
import { delayText } from '@/common/escalation/escalationSetting'
import type { FormWords } from '@/common/form/formWords'
import { getDateText, getDateTimeText } from '@/core/dates/dateTexts'
import { lang, t } from '@/i18n/lang'
import { chosenLabel } from '@/ui/fields/choice'
import { fieldText } from '../../fields/fieldTexts'
import { repeat2Text } from '../../item/timeTexts'
import type { Entry } from './entries'
import { finishTypeChoices, priorityChoices, visibilityChoices, windowUnits } from './formChoices'
import { VISIBILITY, type TaskFormRecord } from './formRecord'
import { isTaskKind } from './kindTable'
import { reminderText } from './reminders'
import { repetitionDays, type Schedule } from './schedule'

const namesOf = (entries: readonly Entry[]) => entries.map(({ name }) => name).join(', ')

/** Each part by itself, since two members may have changed different ones. */
function repetitionInWords(schedule: Schedule): FormWords {
  const { deadline, deadlineOption, useRepeats, repeatType, repeatRate, repeatEnd, monthType } = schedule
  // `useRepeats` may still be on when the deadline is taken away, and that reads as no repeats
  // too, as does the `undefined` of a new form.
  if (!useRepeats || deadlineOption === 'none') return [[t('Repetition', 'tasks'), t('No repeats', 'tasks')]]
  // The form splits a monthly repeat in two fields, while a stored one has a single type.
  // `monthly` with `monthlyCount` becomes `monthCount`, and with `monthlyFix` it stays `monthly`.
  // `scheduleOf` in applyItem.ts does the reverse.
  const isCounted = repeatType === 'monthly' && monthType === 'monthlyCount'
  const type = isCounted ? ('monthCount' as const) : repeatType
  // The end and the weekdays stay blank here because they get pairs of their own below.
  const repeat = { type, rate: repeatRate, end: 0, isAllDay: false, dayOfWeek: [] }
  // A flag's index is its day number, so flags that are on at 1 and 4 give the short names of days
  // 1 and 4.
  const days = repetitionDays(schedule).repeatdays.flatMap((isOn, day) => (isOn ? lang.dayShort(day) : []))
  return [
    [t('Repetition', 'tasks'), repeat2Text({ repeat, deadline: deadline ?? 0, startTime: 0 })],
    [t('End of repetition', 'tasks'), getDateText(repeatEnd) || t('never', 'tasks')],
    ...(type === 'weekly' ? [[t('Weekdays', 'tasks'), days.join(', ')] as const] : []),
  ]
}

/**
 * Empty while the window is off, since the step keeps a number even then, 2 by default. A window
 * of 3 `days` that is on gives "3 Days" in English. A unit that is not in the list gives an empty
 * text as well.
 */
function windowText(isLimited: boolean, step: number, type: string): string {
  const unit = windowUnits().find(({ value }) => value === type)
  return isLimited && unit ? `${step} ${unit.text(step)}` : ''
}

/** What an appointment has, too. */
export const sharedWords = (form: TaskFormRecord): FormWords => [
  [t('Title', 'tasks'), form.headline],
  [t('Description', 'tasks'), form.body],
  [t('Location', 'tasks'), namesOf(form.location)],
  [
    t('Visibility', 'tasks'),
    form.public === VISIBILITY.everyone
      ? t('All members are recipients', 'tasks')
      : chosenLabel(visibilityChoices(), form.public),
  ],
  ...repetitionInWords(form),
]

/**
 * What does not apply gets an empty text instead of being left out. The deadline needs this check
 * because the record holds a time even with the option `none`: a new repair order starts with
 * tomorrow at nine.
 */
export const taskInWords = (form: TaskFormRecord): FormWords => [
  ...sharedWords(form),
  [isTaskKind(form.type) ? t('Category', 'tasks') : t('Type', 'tasks'), namesOf(form.category)],
  [t('Priority', 'tasks'), chosenLabel(priorityChoices(), form.priority)],
  [t('Deadline', 'tasks'), form.deadlineOption === 'none' ? '' : getDateTimeText(form.deadline)],
  [
    t('Limit completion before the deadline', 'tasks'),
    windowText(form.completeEarly, form.completeEarlyStep, form.completeEarlyType),
  ],
  [
    t('Limit completion after the deadline', 'tasks'),
    windowText(form.completeSubsequently, form.completeSubsequentlyStep, form.completeSubsequentlyType),
  ],
  [t('Asset', 'asset'), form.asset?.name],
  [t('To be completed by', 'tasks'), chosenLabel(finishTypeChoices(), form.taskType)],
  [t('Remind recipients', 'tasks'), reminderText(form.remindRecipients)],
  [t('Remind creator', 'tasks'), reminderText(form.remindCreater)],
  [
    t('Escalation', 'tasks'),
    form.escalationSettings.map(({ escalationMinutes }) => delayText(escalationMinutes)).join(', '),
  ],
  [t('Publication', 'tasks'), form.publishTime === 'datetime' ? getDateTimeText(form.newCreateTime) : ''],
  ...[...form.additionalFields, ...form.customFields].map(
    (field) => [field.label, fieldText(field)] as const,
  ),
]
