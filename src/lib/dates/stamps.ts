import type { WireNumber } from '../wire'
import { isValidDate } from './calendar'

/** A date, or Unix seconds. 0, "0", the empty text and nothing all mean that there is no time. */
export type TimeValue = Date | WireNumber | null | undefined

/** The date of a time value; null if there is no time. */
export function toDate(value: TimeValue): Date | null {
  if (value instanceof Date) return isValidDate(value) ? value : null
  const date = new Date(Number(value) * 1000)
  return date.getTime() ? date : null
}

/** Unix seconds, to the nearest second. */
export function toStamp(date: Date): number {
  return Math.round(date.getTime() / 1000)
}

export const hasPassed = (stamp: number | null): boolean => (stamp ?? 0) * 1000 <= Date.now()

function readDay(text: string): Date | null {
  const parts = [text.split('.'), text.split('-').reverse()].find(({ length }) => length === 3)
  if (!parts) return null
  const [day = NaN, month = NaN, year = NaN] = parts.map(Number)
  return new Date(year, month - 1, day)
}

/**
 * Reads "31.12.2021", "2021-12-31" or "@" with Unix seconds. A day or month out of range rolls over; anything
 * that names no date gives false.
 */
export function getDateFromText(text: string | null | undefined): Date | false {
  if (!text || text === '0000-00-00') return false
  const date = text.startsWith('@') ? new Date(Number.parseFloat(text.slice(1)) * 1000) : readDay(text)
  return isValidDate(date) && date
}

/** Unix seconds for the server: never below 0, and "" where there is no date. */
export function getTimeStamp(value: Date | string | null | undefined): number | '' {
  const date = value instanceof Date ? value : getDateFromText(value)
  return isValidDate(date) ? Math.max(0, toStamp(date)) : ''
}

/** The other way round: the day that the device shows for a time, as midnight UTC. */
export function toUtcDay(value: TimeValue): number | null {
  const date = toDate(value)
  return date && Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()) / 1000
}

/** A calendar day that the server keeps as midnight UTC, as the start of that day on this device. */
export function fromUtcDay(value: TimeValue): number | null {
  const date = toDate(value)
  return date && toStamp(new Date(date.getUTCFullYear(), date.getUTCMonth(), date.getUTCDate()))
}
