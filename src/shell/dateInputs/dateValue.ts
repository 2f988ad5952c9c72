import { formatDate } from '@/lib/dates/format'
import { getDateFromFormat } from '@/lib/dates/parse'
import { type TimeValue, toDate, toStamp } from '@/lib/dates/stamps'
import { withLatinDigits } from '@/lib/typedNumber'

/** The calendar day of `day` at the time of day of `time`. */
export function combine(day: Date, time: Date): Date {
  const result = new Date(time)
  result.setFullYear(day.getFullYear(), day.getMonth(), day.getDate())
  return result
}

/** The present moment, without its seconds. */
export function thisMinute(): Date {
  return new Date(new Date().setSeconds(0, 0))
}

/**
 * The date that a form's value stands for. With `asUtcDay` a number names a calendar day in UTC, which must show as
 * that same day in every time zone.
 */
export function readValue(value: TimeValue, asUtcDay: boolean): Date | null {
  const date = toDate(value)
  if (!date) return null
  if (!(value instanceof Date)) {
    return asUtcDay ? new Date(date.getUTCFullYear(), date.getUTCMonth(), date.getUTCDate()) : date
  }
  // A bare time of day comes as a date on 1 January 1970.
  const isBareTime = date.toDateString() === new Date(1970, 0, 1).toDateString()
  return isBareTime ? combine(new Date(), date) : date
}

/** The form's value for a date, in Unix seconds. */
export function writeValue(date: Date, asUtcDay: boolean): number {
  return asUtcDay ? Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()) / 1000 : toStamp(date)
}

const TYPED_TIME = /^(\d{1,2}?)(?:(?:\s*(?:::?|[.,h])\s*|\s+)?([0-5]\d))?\s*h?(?:([ap])\.?\s?m\.?)?$/i

/**
 * The minutes after midnight that a typed time stands for: "9", "930", "7:05", "14.30", "14h30", "3 pm", or as the
 * member's time format writes it. Hour 25 is 01:00 on the next day. Null for any other text.
 */
export function readTime(typed: string, pattern: string): number | null {
  const text = withLatinDigits(typed).trim()
  const [, hours, minutes = 0, half] = TYPED_TIME.exec(text) ?? []
  if (hours) {
    const hour = Number(hours)
    if (half ? hour < 1 || hour > 12 : hour > 47) return null
    const offset = half?.toLowerCase() === 'p' ? 12 : 0
    return (half ? (hour % 12) + offset : hour) * 60 + Number(minutes)
  }
  const parsed = new Date(getDateFromFormat(text, pattern))
  return formatDate(parsed, pattern) === text ? minutesOf(parsed) : null
}

/** After midnight. */
export const minutesOf = (time: Date): number => time.getHours() * 60 + time.getMinutes()
