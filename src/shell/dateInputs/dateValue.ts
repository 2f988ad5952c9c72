import { getDateFromFormat } from '@/lib/dates/parse'
import { type TimeValue, toDate, toStamp } from '@/lib/dates/stamps'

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

function readTime(text: string, pattern: string): [hours: number, minutes: number] | null {
  const short = /^(\d{1,2})(?::(\d{2}))?$/.exec(text) ?? /^(\d{2}(?=\d{2})|\d(?=[0-5]))(\d{2})$/.exec(text)
  if (short) return [Number(short[1]), Number(short[2] ?? 0)]

  const parsed = getDateFromFormat(text, pattern)
  return parsed ? [new Date(parsed).getHours(), new Date(parsed).getMinutes()] : null
}

/**
 * `base` at a typed time: "9", "930", "1730", "7:05", or a text in the member's time format. Hour 25 is 01:00 on the
 * next day. Null for any other text.
 */
export function withTypedTime(base: Date, text: string, pattern: string): Date | null {
  const time = readTime(text.trim().replace('::', ':'), pattern)
  return time && new Date(new Date(base).setHours(...time))
}
