import { getDateText } from '@/core/dates/dateTexts'
import { t } from '@/i18n/lang'
import { clearTime, getMonday, getWeek, plusDays } from '@/lib/dates/calendar'
import { dateDiffInDays } from '@/lib/dates/dateDiffInDays'
import { formatDate, LZ } from '@/lib/dates/format'
import { toNumber } from '@/lib/wire'
import { dayText, startOfDay, type Period } from './period'

export type Grouping = 'day' | 'week' | 'month' | 'year'

/** One day, week, month or year of a chart, as far as the period reaches into it. */
export interface GroupedPoint {
  label: string
  /** How the server names it. A week at the turn of the year goes by two names. */
  keys: string[]
  period: Required<Period>
}

interface Unit {
  first: (day: Date) => Date
  next: (first: Date) => Date
  keys: (day: Date) => string[]
  label?: (first: Date) => string
}

const units: Record<Grouping, Unit> = {
  day: {
    first: (day) => day,
    next: (day) => plusDays(day, 1),
    keys: (day) => [dayText(day)],
    label: (day) => getDateText(day),
  },
  week: {
    first: getMonday,
    next: (monday) => plusDays(monday, 7),
    // Some answers write the weeks below 10 with a leading zero.
    keys: (day) =>
      [...new Set([String(getWeek(day)), LZ(getWeek(day))])].map((week) => `${week}.${day.getFullYear()}`),
    label: (monday) => `${t('CW', 'statistic')}${getWeek(monday)} ${plusDays(monday, 3).getFullYear()}`,
  },
  month: {
    first: (day) => new Date(day.getFullYear(), day.getMonth(), 1),
    next: (first) => new Date(first.getFullYear(), first.getMonth() + 1, 1),
    keys: (day) => [formatDate(day, 'MM.YYYY')],
  },
  year: {
    first: (day) => new Date(day.getFullYear(), 0, 1),
    next: (first) => new Date(first.getFullYear() + 1, 0, 1),
    keys: (day) => [String(day.getFullYear())],
  },
}

/** Counted in calendar days, which daylight saving cannot stretch: up to 30 by day, 210 by week and 915 by month. */
export function groupingOf({ start, end }: Period): Grouping {
  const [first, last] = [startOfDay(start), startOfDay(end)]
  if (!first || !last) return 'year'
  const count = dateDiffInDays(first, last) + 1
  if (count <= 30) return 'day'
  if (count <= 210) return 'week'
  return count <= 915 ? 'month' : 'year'
}

function daysFrom(first: Date, end: Date): Date[] {
  return Array.from({ length: dateDiffInDays(first, end) }, (_, index) => plusDays(first, index))
}

/** One point for each day, week, month or year that the period from `first` to `last` touches. */
export function pointsOf(grouping: Grouping, first: Date, last: Date): GroupedPoint[] {
  const { first: firstOf, next, keys: keysOf, label } = units[grouping]
  const end = plusDays(clearTime(new Date(last)), 1)
  const points: GroupedPoint[] = []
  for (let unit = firstOf(clearTime(new Date(first))); unit < end; unit = next(unit)) {
    const from = unit < first ? first : unit
    const until = next(unit) > end ? end : next(unit)
    const keys = grouping === 'week' ? [...new Set(daysFrom(from, until).flatMap(keysOf))] : keysOf(from)
    points.push({
      label: label?.(unit) ?? keys[0] ?? '',
      keys,
      period: { start: dayText(from), end: dayText(plusDays(until, -1)) },
    })
  }
  return points
}

/** The server's counts by key, as one number for each point. */
export function countsAt(points: readonly GroupedPoint[], counts: Record<string, unknown>): number[] {
  return points.map(({ keys }) => keys.reduce((sum, key) => sum + toNumber(counts[key]), 0))
}
