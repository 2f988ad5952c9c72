/*
 * Puts a schedule's timing into one line for display. `scheduleText` joins the rhythm, the day and
 * the time, and leaves the day to `dayText`, which reads different fields for each kind of
 * repetition.
 */
import { getDateText, getTimeText } from '@/core/dates/dateTexts'
import { lang, t } from '@/i18n/lang'
import { toNumber } from '@/lib/wire'
import { stepText, weekChoices, weekdayNames } from './form/timingChoices'
import { readRunTime, type ReportScheduleRecord } from './schedule'

function dayText({ repeatBasis, repeatDate, repeatDay, reportDateTime }: ReportScheduleRecord): string {
  const { month, day } = readRunTime(reportDateTime)
  if (repeatBasis === 'weekly') {
    return weekdayNames()
      .filter((_, index) => repeatDay[index] === '1')
      .join(', ')
  }
  if (repeatBasis === 'yearly') {
    return t('%day %month', 'report', { '%day': day, '%month': lang.month(month - 1) })
  }
  // A daily schedule needs no day, nor can a monthly one without a date name any.
  if (repeatBasis !== 'monthly' || !toNumber(repeatDate)) return ''
  const weekday = weekdayNames()[toNumber(repeatDay) - 1]
  const week = weekChoices()[toNumber(repeatDate) - 1]?.label
  // With `repeatDate` 2 and `repeatDay` 5 this names the second week and Friday; without a valid
  // weekday, the same 2 means day 2 of the month.
  return weekday && week
    ? t('%week %weekday', 'report', { '%week': week, '%weekday': weekday })
    : t('Day %day', 'report', { '%day': toNumber(repeatDate) })
}

/** When the report runs: "Every week · Monday, Friday · 07:00" or "Once · 03.03.2025 · 07:05". */
export function scheduleText(schedule: ReportScheduleRecord): string {
  const { repeatBasis, step, reportDateTime } = schedule
  const { year, month, day, hour, minute } = readRunTime(reportDateTime)
  // The date is a mere carrier for hour and minute.
  const time = getTimeText(new Date(2000, 0, 1, hour, minute))
  const parts = repeatBasis
    ? [stepText(repeatBasis, step), dayText(schedule), time]
    : [t('Once', 'report'), getDateText(year ? new Date(year, month - 1, day) : null), time]
  // Drops empty parts, so no separator is left dangling.
  return parts.filter(Boolean).join(' · ')
}
