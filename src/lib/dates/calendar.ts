import { currentTime } from './currentTime'
import { DAY_MS } from './units'

/** Of a year, or of a date's year. */
export function isLeapYear(value: Date | number): boolean {
  const year = typeof value === 'number' ? value : value.getFullYear()
  return (year % 4 === 0 && year % 100 !== 0) || year % 400 === 0
}

/** `month` counts from 1. */
export function daysInMonth(year: number, month: number): number {
  if (month === 2) return isLeapYear(year) ? 29 : 28
  return [4, 6, 9, 11].includes(month) ? 30 : 31
}

export function getDaysInMonth(date: Date): number {
  return daysInMonth(date.getFullYear(), date.getMonth() + 1)
}

/** Moves the date itself. A day that the new month lacks becomes that month's last day. */
export function addMonths(date: Date, count: number): Date {
  const day = date.getDate()
  date.setMonth(date.getMonth() + count, 1)
  date.setDate(Math.min(day, getDaysInMonth(date)))
  return date
}

/** A new date, that many calendar days on, at the same time of day. */
export function plusDays(date: Date, count: number): Date {
  const result = new Date(date)
  result.setDate(date.getDate() + count)
  return result
}

/** Sets the date itself to midnight. */
export function clearTime(date: Date): Date {
  date.setHours(0, 0, 0, 0)
  return date
}

/** Midnight of a date (which is changed) or of a time in milliseconds. */
export function getDayStart(value: Date | number): Date {
  return clearTime(typeof value === 'number' ? new Date(value) : value)
}

/** Follows the days, as `currentTime` does. */
export function getToday(): Date {
  return clearTime(currentTime())
}

export function getTodayPlusDays(days: number): Date {
  return plusDays(getToday(), days)
}

export function isValidDate(value: unknown): value is Date {
  return value instanceof Date && !Number.isNaN(value.getTime())
}

/** What is proposed for today: the half hour after the next one. */
export function soonAfter(now: Date): Date {
  const result = new Date(now)
  result.setHours(now.getHours(), now.getMinutes() + 60 - (now.getMinutes() % 30), 0, 0)
  return result
}

/** The whole days that lie between two dates: 0 for neighbouring days. */
export function getDiffDays(a: Date, b: Date): number {
  return Math.round(Math.abs(a.getTime() - b.getTime()) / DAY_MS) - 1
}

/** A new date on the Monday that begins the date's week, at the same time of day. */
export function getMonday(date: Date): Date {
  return plusDays(date, -((date.getDay() + 6) % 7))
}

/** The ISO 8601 week number. Counted in calendar days, which daylight saving cannot stretch. */
export function getWeek(date: Date): number {
  const thursday = plusDays(getMonday(date), 3)
  const year = thursday.getFullYear()
  const daysIntoYear =
    (Date.UTC(year, thursday.getMonth(), thursday.getDate()) - Date.UTC(year, 0, 1)) / DAY_MS
  return Math.floor(daysIntoYear / 7) + 1
}
