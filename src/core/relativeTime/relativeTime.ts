import { getDateTimeText } from '@/core/dates/dateTexts'
import { t, tn } from '@/i18n/lang'
import { toDate, type TimeValue } from '@/lib/dates/stamps'
import { DAY, HOUR } from '@/lib/dates/units'

/** Clocks differ a little: this many seconds either way count as now. */
export const TOLERANCE = 120

export function secondsSince(date: Date): number {
  return (Date.now() - date.getTime()) / 1000
}

/** Whether `timeAgo` speaks of the time in words rather than by its date. */
function isRecent(date: Date): boolean {
  const age = secondsSince(date)
  return age >= -TOLERANCE && age < 14 * DAY
}

export function timeAgo(time: TimeValue): string {
  const date = toDate(time)
  if (!date) return ''
  if (!isRecent(date)) return getDateTimeText(date)

  const age = secondsSince(date)
  if (age < TOLERANCE) return t('just now', 'mobileApp')
  if (age < HOUR) return t('%count minutes ago', 'mobileApp', { '%count': Math.round(age / 60) })
  if (age >= 2 * DAY) return t('%count days ago', 'mobileApp', { '%count': Math.round(age / DAY) })
  const hours = Math.round(age / HOUR)
  return tn('One hour ago', '%count hours ago', hours, 'mobileApp', { '%count': hours })
}
