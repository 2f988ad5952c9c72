import { getDateText } from '@/core/dates/dateTexts'
import { formatDate } from '@/lib/dates/format'
import { getDateFromText, toStamp } from '@/lib/dates/stamps'

/** Two "DD.MM.YYYY", the form in which hosts, links and most endpoints take a period. A side left out is open. */
export interface Period {
  start?: string
  end?: string
}

export const dayText = (date: Date): string => formatDate(date, 'DD.MM.YYYY')

/** Local midnight; undefined for a text that names no day. */
export const startOfDay = (text: string | undefined): Date | undefined => getDateFromText(text) || undefined

/** The last second of the day, local time. */
export function endOfDay(text: string | undefined): Date | undefined {
  const day = startOfDay(text)
  day?.setHours(23, 59, 59)
  return day
}

/** For the endpoints that take Unix seconds. An open side is left out of the request. */
export function toSeconds({ start, end }: Period): { start?: number; end?: number } {
  const [first, last] = [startOfDay(start), endOfDay(end)]
  return { ...(first && { start: toStamp(first) }), ...(last && { end: toStamp(last) }) }
}

/** What the server takes for "since ever". */
const FIRST_MOMENT = 0.002

/** For the endpoints that want both ends. An open period runs from the first moment until now. */
export function sinceAndUntil({ start, end }: Period): { minDate: number; maxDate: number } {
  return {
    minDate: (startOfDay(start)?.getTime() ?? 0) / 1000 || FIRST_MOMENT,
    maxDate: (endOfDay(end) ?? new Date()).getTime() / 1000,
  }
}

/** What a member reads: both days, or the one day that it is. */
export function periodText(period: Period): string {
  const [start, end] = [period.start, period.end].map((day) => getDateText(startOfDay(day)))
  return start === end ? (start ?? '') : `${start} - ${end}`
}
