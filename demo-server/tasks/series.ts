/*
 * Works out on which days a repeating item falls due, as times in seconds. deadlinesOf walks day
 * by day from the first deadline to the end of the series or the horizon, whichever comes first,
 * and falls() decides for each day whether the rule hits it.
 */
import type { TaskRepeat } from '@/tasks/item/taskRecord'
import { DAY, now } from '../clock'

/** A series without an end is laid out this far ahead. */
const HORIZON_DAYS = { noRepeat: 0, daily: 21, weekly: 70, monthly: 370, monthCount: 370, annual: 1100 }

/** The number of the local day that a time falls on. */
export function dayIdOf(time: number): number {
  const date = new Date(time * 1000)
  // Local date parts are read as UTC, so days of 23 or 25 hours still count as one.
  return Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()) / 1000 / DAY
}

const weekdayOf = (date: Date) => date.getDay() || 7
const weekOfMonth = (date: Date) => Math.ceil(date.getDate() / 7)

function falls({ type, rate, dayOfWeek }: TaskRepeat, first: Date, date: Date, days: number): boolean {
  const months = (date.getFullYear() - first.getFullYear()) * 12 + date.getMonth() - first.getMonth()
  // Weeks begin on Monday: from a Wednesday, 4 days on is Sunday in week 0, and 5 days on is
  // Monday in week 1.
  const weeks = Math.floor((days + weekdayOf(first) - 1) / 7)
  switch (type) {
    case 'noRepeat':
      return false
    case 'daily':
      return days % rate === 0
    case 'weekly':
      return (
        weeks % rate === 0 && (dayOfWeek.length ? dayOfWeek : [weekdayOf(first)]).includes(weekdayOf(date))
      )
    case 'monthly':
      // A series that begins on the 31st skips the shorter months.
      return months % rate === 0 && date.getDate() === first.getDate()
    case 'monthCount':
      return (
        months % rate === 0 && date.getDay() === first.getDay() && weekOfMonth(date) === weekOfMonth(first)
      )
    case 'annual':
      return months % (12 * rate) === 0 && date.getDate() === first.getDate()
  }
}

/** The deadlines of a series, beginning with the given one. */
export function deadlinesOf(deadline: number, repeat?: TaskRepeat): number[] {
  const deadlines = [deadline]
  if (!deadline || !repeat) return deadlines
  const first = new Date(deadline * 1000)
  const horizon = dayIdOf(Math.max(deadline, now())) + HORIZON_DAYS[repeat.type]
  const lastDay = Math.min(horizon, repeat.end ? Math.floor(repeat.end / DAY) : Infinity)
  for (let days = 1; dayIdOf(deadline) + days <= lastDay; days++) {
    const date = new Date(first)
    // Moving the date, not adding seconds, keeps the local time of day across clock changes.
    date.setDate(first.getDate() + days)
    if (falls(repeat, first, date, days)) deadlines.push(date.getTime() / 1000)
  }
  return deadlines
}
