import { memberZubs } from '@/core/session/memberZubs'
import { formatDate } from '@/lib/dates/format'
import { type TimeValue, toDate } from '@/lib/dates/stamps'

interface TextOptions {
  /** A pattern of `formatDate`, or "fixed" for the one that `getDateFromText` reads back. By itself, the member's. */
  format?: string
}

const fixedPatterns = { date: 'DD.MM.YYYY', time: 'HH:mm', datetime: 'DD.MM.YYYY HH:mm' }

function textOf(kind: keyof typeof fixedPatterns, value: TimeValue, { format }: TextOptions): string {
  const date = toDate(value)
  if (!date) return ''
  const pattern =
    format === 'fixed' ? fixedPatterns[kind] : format || memberZubs.getDateFormat().formats[kind]
  return formatDate(date, pattern)
}

/** Each text is empty for a time that is missing. */
export function getDateText(value: TimeValue, options: TextOptions = {}): string {
  return textOf('date', value, options)
}

export function getTimeText(value: TimeValue, options: TextOptions = {}): string {
  return textOf('time', value, options)
}

export function getDateTimeText(value: TimeValue, options: TextOptions = {}): string {
  return textOf('datetime', value, options)
}

export function getDateTextFromSeconds(stamp: number): string {
  return getDateText(new Date(stamp * 1000), { format: 'fixed' })
}
