/*
 * Turns a schedule form into labelled lines of text, such as the name, the period, the repetition
 * and the filters. reportInWords puts the lines in a fixed order and appends one for each filter.
 * Helpers work out the lines that depend on another choice, such as the day, which reads other
 * fields for each repetition. Stored values are looked up in the same choice lists that give the
 * fields their labels.
 */
import type { FormWords } from '@/common/form/formWords'
import { getDateText, getTimeText } from '@/core/dates/dateTexts'
import { t } from '@/i18n/lang'
import { chosenLabel } from '@/ui/fields/choice'
import { presetChoices } from '../../period/presets'
import { outputText } from '../outputs'
import type { ExtraFilter } from './extraFilter'
import { filterName } from './filterName'
import type { ScheduleForm } from './scheduleForm'
import { monthChoices, repeatChoices, stepText, weekChoices, weekdayNames } from './timingChoices'

export const groupingChoices = () => [
  { value: 'day', label: t('Day', 'report') },
  { value: 'week', label: t('Week', 'report') },
  { value: 'month', label: t('Month', 'report') },
]

function periodText({ duration, fromDate, toDate }: ScheduleForm): string | undefined {
  if (duration === 'custom') return `${getDateText(fromDate)} – ${getDateText(toDate)}`
  return chosenLabel(presetChoices(), duration)
}

/**
 * A filter holds either days or a plain value, and days win. One day gives just that date, two are
 * joined by a dash. Without days, a value that is a preset's key is shown by the preset's label,
 * and any other text as it was typed.
 */
function filterInWords({ key, operator, value, day, dayTo }: ExtraFilter): FormWords[number] {
  const days = [day, dayTo].flatMap((date) => (date ? getDateText(date) : [])).join(' – ')
  const what = days || (chosenLabel(presetChoices(), value) ?? value)
  return [filterName(key), operator ? `${filterName(operator)} ${what}` : what]
}

function dayInWords(form: ScheduleForm): FormWords[number] {
  const { repeat, reportDate, repeatDate, reportDay } = form
  if (repeat === 'once') return [t('Day', 'report'), getDateText(reportDate)]
  if (repeat === 'weekly')
    return [
      t('Weekdays', 'report'),
      weekdayNames()
        .filter((_, index) => form.weekdays[index])
        .join(', '),
    ]
  if (repeat === 'yearly')
    return [t('Day', 'report'), `${reportDay} ${chosenLabel(monthChoices(), form.reportMonth)}`]
  // Weeks and weekdays count from 1, the array of names from 0, hence the minus one. Week 5 with
  // weekday 1 reads "Last" and then the first name in the list.
  const weekday = `${chosenLabel(weekChoices(), form.reportWeek)} ${weekdayNames()[form.reportWeekDay - 1]}`
  const day = form.monthMode === 'weekDay' ? weekday : String(repeatDate)
  // A daily report also gets here and has no day to name, so its text is empty.
  return [t('Day of the month', 'report'), repeat === 'monthly' ? day : '']
}

export const reportInWords = (form: ScheduleForm): FormWords => [
  [t('Name', 'report'), form.reportName],
  [t('Time duration', 'report'), periodText(form)],
  [t('Group by', 'report'), chosenLabel(groupingChoices(), form.groupBy)],
  [t('Repetition', 'report'), chosenLabel(repeatChoices(), form.repeat)],
  [t('Interval', 'housekeeping'), form.repeat === 'once' ? '' : stepText(form.repeat, form.step)],
  dayInWords(form),
  [t('Time', 'mobileApp'), getTimeText(form.reportTime)],
  [t('First day', 'report'), form.repeat === 'once' ? '' : getDateText(form.reportStartDate)],
  [t('Report output', 'report'), outputText(form.outputAs)],
  [
    t('Handbook article', 'report'),
    form.articleID ? t('The article chosen before', 'report') : '',
    form.articleID,
  ],
  ...form.filters.map(filterInWords),
]
