/*
 * Turns stamps and repeat settings into display text. Stamps are in seconds, hence the factor 1000
 * wherever a `Date` is made. The repeat text grows in order: rhythm, then the weekday within the
 * month, then the end.
 */
import { getDateText, getDateTimeText as dateTimeText } from '@/core/dates/dateTexts'
import { inDifferentTimezone, localZoneName } from '@/core/dates/homeTimezone'
import { lang, t } from '@/i18n/lang'
import type { RepeatType, TaskRecord } from './taskRecord'

/** `withZone` names the device's time zone if it is not the hotel's. */
export function getDateTimeText(time: number, { withZone = false } = {}): string {
  const text = dateTimeText(time)
  return text && withZone && inDifferentTimezone() ? `${text} ${localZoneName(new Date(time * 1000))}` : text
}

/** The local date that reads like the stamp's day in UTC. */
function utcDay(stamp: number): Date {
  const date = new Date(stamp * 1000)
  // Takes the UTC parts into a local date, so that local getters read the intended day. West of
  // UTC, midnight UTC on 1 May would otherwise read as 30 April.
  return new Date(date.getUTCFullYear(), date.getUTCMonth(), date.getUTCDate())
}

function rhythmText(type: RepeatType, rate: number): string {
  const count = { '%count': rate }
  switch (type) {
    case 'noRepeat':
      return t('No repeats', 'tasks')
    case 'daily':
      return rate === 1 ? t('daily', 'tasks') : t('every %count days', 'tasks', count)
    case 'weekly':
      return rate === 1 ? t('weekly', 'tasks') : t('every %count weeks', 'tasks', count)
    case 'monthly':
    case 'monthCount':
      return rate === 1 ? t('monthly', 'tasks') : t('every %count months', 'tasks', count)
    case 'annual':
      return rate === 1 ? t('annual', 'tasks') : t('every %count years', 'tasks', count)
  }
}

export function repeat2Text(item: Pick<TaskRecord, 'repeat' | 'deadline' | 'startTime'>): string {
  const { repeat } = item
  if (!repeat) return ''
  let text = rhythmText(repeat.type, repeat.rate)
  if (repeat.type === 'monthCount') {
    // A deadline of 0 counts as none, and the start decides the weekday.
    const stamp = item.deadline || item.startTime
    const day = repeat.isAllDay ? utcDay(stamp) : new Date(stamp * 1000)
    // Days 1 to 7 hold the first of each weekday, 8 to 14 the second: the 15th gives ceil(15 / 7)
    // = 3.
    const weekday = t('%week. %weekday', 'tasks', {
      '%week': Math.ceil(day.getDate() / 7),
      '%weekday': lang.day(day.getDay()),
    })
    text += `, ${t('%text of the month', 'tasks', { '%text': weekday })}`
  }
  if (repeat.end) text += ` - ${t('ending %text', 'tasks', { '%text': getDateText(utcDay(repeat.end)) })}`
  return text
}
