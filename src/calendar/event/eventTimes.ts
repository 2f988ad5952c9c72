import { getDateText, getTimeText } from '@/core/dates/dateTexts'
import { inDifferentTimezone, localZoneName } from '@/core/dates/homeTimezone'
import { lang, t } from '@/i18n/lang'
import { plusDays } from '@/lib/dates/calendar'
import { currentTime } from '@/lib/dates/currentTime'
import { formatDate } from '@/lib/dates/format'

/** Unix seconds. Those of an all-day appointment are the local midnights of its first and its last day. */
export interface EventTimes {
  startTime: number
  endTime: number
  isAllDay: boolean
}

/** Whether nothing of it is left. One that lasts all day does so until midnight. */
export function isOver({ endTime, isAllDay }: EventTimes, now = currentTime()): boolean {
  const end = toDate(endTime)
  return (isAllDay ? plusDays(end, 1) : end) <= now
}

const toDate = (stamp: number) => new Date(stamp * 1000)

/** "Mon 04.03.2024 10:00 - 11:00"; the device's time zone is named when it is not the hotel's. */
export function getDurationText({ startTime, endTime, isAllDay }: EventTimes): string {
  const dayText = (stamp: number) => `${lang.dayShort(toDate(stamp).getDay())} ${getDateText(stamp)}`
  const [first, last] = [dayText(startTime), dayText(endTime)]
  if (isAllDay) return `${first === last ? first : `${first} - ${last}`}, ${t('all-day', 'calendar')}`

  const end = first === last ? getTimeText(endTime) : `${last} ${getTimeText(endTime)}`
  const zone = inDifferentTimezone() ? ` ${localZoneName(toDate(startTime))}` : ''
  return `${first} ${getTimeText(startTime)} - ${end}${zone}`
}

/** "today", "Mon, 04.03.", or with the year if that is another one. */
export function getEventDateText(stamp: number): string {
  const [date, now] = [toDate(stamp), currentTime()]
  if (date.toDateString() === now.toDateString()) return t('today', 'calendar')
  const year = date.getFullYear() === now.getFullYear() ? '' : String(date.getFullYear())
  return `${lang.dayShort(date.getDay())}, ${formatDate(date, 'DD.MM.')}${year}`
}
