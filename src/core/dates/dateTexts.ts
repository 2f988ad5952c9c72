import { memberZubs } from '@/core/session/memberZubs'
import { formatDate } from '@/lib/dates/format'
import { type TimeValue, toDate } from '@/lib/dates/stamps'

/** A pattern of `formatDate`, or true for the fixed one that `getDateFromText` reads back. Else the member's. */
type Format = string | boolean

const fixedPatterns = { date: 'DD.MM.YYYY', time: 'HH:mm', datetime: 'DD.MM.YYYY HH:mm' }

function textOf(kind: keyof typeof fixedPatterns, value: TimeValue, format?: Format): string | undefined {
  const date = toDate(value)
  if (!date) return undefined
  const pattern = format === true ? fixedPatterns[kind] : format || memberZubs.getDateFormat().formats[kind]
  return formatDate(date, pattern)
}

export function getDateText(value: TimeValue, emptyText?: string | null, format?: Format): string {
  return textOf('date', value, format) ?? emptyText ?? ''
}

export function getTimeText(value: TimeValue, format?: Format): string {
  return textOf('time', value, format) ?? ''
}

export function getDateTimeText(value: TimeValue, emptyText?: string | null, format?: Format): string {
  return textOf('datetime', value, format) ?? emptyText ?? ''
}

export function getDateTextFromSeconds(stamp: number): string {
  return getDateText(new Date(stamp * 1000), null, true)
}
