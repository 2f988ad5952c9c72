import { t } from '@/i18n/lang'
import { getMonday, getWeek, plusDays } from '@/lib/dates/calendar'
import { LZ } from '@/lib/dates/format'

export type TimeUnit = 'hour' | 'day' | 'week' | 'month' | 'quarter' | 'year'

const MAX_TICKS = 20

/** The start of the unit that lies `count` units after the one that holds the date. */
function unitStart(date: Date, unit: TimeUnit, count: number): Date {
  const [year, month, day] = [date.getFullYear(), date.getMonth(), date.getDate()]
  switch (unit) {
    case 'hour':
      return new Date(year, month, day, date.getHours() + count)
    case 'day':
      return new Date(year, month, day + count)
    case 'week':
      return plusDays(getMonday(new Date(year, month, day)), 7 * count)
    case 'month':
      return new Date(year, month + count)
    case 'quarter':
      return new Date(year, month - (month % 3) + 3 * count)
    case 'year':
      return new Date(year + count, 0)
  }
}

const SHORTEST_HOURS: Record<TimeUnit, number> = {
  hour: 1,
  day: 24,
  week: 168,
  month: 672,
  quarter: 2136,
  year: 8760,
}

/** Whole units from the one that holds `from` until `to` is covered, in milliseconds. A long span skips units. */
export function ticksOf(from: number, to: number, unit: TimeUnit): number[] {
  const units = (to - from) / (SHORTEST_HOURS[unit] * 3_600_000)
  const step = Math.max(1, Math.ceil(units / (MAX_TICKS - 3)))
  const tick = (index: number) => unitStart(new Date(from), unit, index * step).getTime()
  const ticks = [tick(0), tick(1)]
  while (tick(ticks.length - 1) < to) ticks.push(tick(ticks.length))
  return ticks
}

/** A week belongs to the year of its Thursday. */
export function calendarWeek(date: Date): string {
  return `${t('CW', 'asset')} ${LZ(getWeek(date))} ${plusDays(getMonday(date), 3).getFullYear()}`
}
