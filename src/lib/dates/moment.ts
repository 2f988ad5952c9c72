/*
 * Wraps a date in a closure and offers chainable methods on it, all in local time. `add` moves the
 * held date in place and then returns a new wrapper of the same time, while `startOf` and `endOf`
 * work on copies and leave it alone. Text goes in and out by the patterns of `getDateFromFormat`
 * and `formatDate`.
 */
import { clearTime, getMonday, plusDays } from './calendar'
import { formatDate } from './format'
import { getDateFromFormat } from './parse'

type Period = 'day' | 'week' | 'month' | 'year'
type Unit = 'second' | 'minute' | 'hour' | Period

/**
 * Each step changes the date it is given and passes on the setter's result, the new time in
 * milliseconds.
 */
const steps: Record<Unit, (date: Date, amount: number) => number> = {
  second: (date, amount) => date.setSeconds(date.getSeconds() + amount),
  minute: (date, amount) => date.setMinutes(date.getMinutes() + amount),
  hour: (date, amount) => date.setHours(date.getHours() + amount),
  day: (date, amount) => date.setDate(date.getDate() + amount),
  week: (date, amount) => date.setDate(date.getDate() + 7 * amount),
  month: (date, amount) => date.setMonth(date.getMonth() + amount),
  year: (date, amount) => date.setFullYear(date.getFullYear() + amount),
}

/**
 * Units of fixed length for `diff`, where a day is 24 hours. Months and years vary, so they are
 * counted by calendar fields instead.
 */
const milliseconds = { seconds: 1000, minutes: 60_000, hours: 3_600_000, days: 86_400_000 }

export interface Moment {
  /** Reads the text that this moment was made from by another pattern. */
  parse(pattern: string): number
  format(pattern: string): string
  isValid(): true
  valueOf(): number
  millisecond(): number
  second(): number
  hour(): number
  date(): number
  /** 0 is January. */
  month(): number
  year(): number
  clone(): Moment
  /** Moves this moment too. Days beyond a month's end carry over, unlike with `addMonths`. */
  add(amount: number, unit: Unit): Moment
  diff(other: Date | Moment, unit: keyof typeof milliseconds | 'months' | 'years'): number
  /** Weeks run from Monday to Sunday, and keep the time of day. */
  startOf(period: Period): Moment
  endOf(period: Period): Moment
}

/** A small chainable wrapper around a date: now, or the value, read by `pattern` if there is one. */
export function moment(value: Date | number | string = Date.now(), pattern?: string): Moment {
  const parse = (by: string) => getDateFromFormat(String(value), by)
  // A text that does not fit the pattern is read as 0, the start of 1970 in UTC.
  const held = new Date(pattern ? parse(pattern) : value)

  return {
    parse,
    format: (by) => formatDate(held, by),
    isValid: () => true,
    valueOf: () => held.getTime(),
    millisecond: () => held.getMilliseconds(),
    second: () => held.getSeconds(),
    hour: () => held.getHours(),
    date: () => held.getDate(),
    month: () => held.getMonth(),
    year: () => held.getFullYear(),
    clone: () => moment(held),
    add: (amount, unit) => moment(steps[unit](held, amount)),

    diff(other, unit) {
      // Dates and moments both have `valueOf`, so either can be passed.
      const date = new Date(other.valueOf())
      const years = held.getFullYear() - date.getFullYear()
      if (unit === 'years') return years
      // Counts turns of the calendar, not full months: from 31 January to 1 February is 1.
      if (unit === 'months') return 12 * years + held.getMonth() - date.getMonth()
      return Math.trunc((held.getTime() - date.getTime()) / milliseconds[unit])
    },

    startOf(period) {
      if (period === 'week') return moment(getMonday(held))
      const start = new Date(held)
      if (period !== 'day') start.setMonth(period === 'year' ? 0 : held.getMonth(), 1)
      return moment(clearTime(start))
    },

    endOf(period) {
      if (period === 'week') return moment(plusDays(getMonday(held), 6))
      const end = new Date(held)
      // Day 0 is the last day of the month before, so month 12 leads to 31 December. Both go in
      // one call, since a 31st moved to a shorter month would run over first.
      if (period !== 'day') end.setMonth(period === 'year' ? 12 : held.getMonth() + 1, 0)
      return moment(end.setHours(23, 59, 59, 999))
    },
  }
}
