import { getToday, getTodayPlusDays } from '@/lib/dates/calendar'
import { dateDiffInDays } from '@/lib/dates/dateDiffInDays'
import { formatDate } from '@/lib/dates/format'
import { getDateFromText, toStamp } from '@/lib/dates/stamps'
import { applyPatch, type FilterPatch, type Filters } from './filters'

/** How a list writes `periodStart` and `periodEnd`: "31.12.2026", or "@" and Unix seconds. */
export type PeriodForm = 'date' | 'seconds'

export const PERIOD_KEYS = ['periodStart', 'periodEnd'] as const

export type PeriodKey = (typeof PERIOD_KEYS)[number]

export function periodText(day: Date, form: PeriodForm = 'date'): string {
  return form === 'date' ? formatDate(day, 'DD.MM.YYYY') : `@${toStamp(day)}`
}

const FROM_TODAY = /^(-?\d+)d$/

/** How the address names a day that follows the clock: "0d" is today, "-14d" a fortnight ago. */
export const fromToday = (days: number): string => `${days}d`

export const isFromToday = (text: string): boolean => FROM_TODAY.test(text)

/** Gives such days the date that they have by now, as the list's server reads it. */
export function withDates(filters: Filters, form?: PeriodForm): Filters {
  const dated = PERIOD_KEYS.flatMap((key) => {
    const days = FROM_TODAY.exec(filters[key] ?? '')?.[1]
    return days === undefined ? [] : [[key, periodText(getTodayPlusDays(Number(days)), form)]]
  })
  return dated.length ? applyPatch(filters, Object.fromEntries(dated) as FilterPatch) : filters
}

/** Names the period by its distance from today, so that the usual filters of two days are the same. */
export function withPeriodFromToday(filters: Filters): Filters {
  const named: Record<string, string | undefined> = { ...filters }
  for (const key of PERIOD_KEYS) {
    const day = getDateFromText(filters[key])
    if (day) named[key] = String(dateDiffInDays(getToday(), day))
  }
  return named
}

/** Sets one end of the period, and takes the other along if it would otherwise lie on the wrong side. */
export function movePeriod(
  filters: Filters,
  key: PeriodKey,
  day: Date | false,
  form?: PeriodForm,
): FilterPatch {
  if (!day) return { [key]: undefined }
  const text = periodText(day, form)
  const start = key === 'periodStart' ? day : getDateFromText(filters.periodStart)
  const end = key === 'periodEnd' ? day : getDateFromText(filters.periodEnd)
  return start && end && end < start ? { periodStart: text, periodEnd: text } : { [key]: text }
}
