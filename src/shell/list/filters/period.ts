import { getToday } from '@/lib/dates/calendar'
import { dateDiffInDays } from '@/lib/dates/dateDiffInDays'
import { formatDate } from '@/lib/dates/format'
import { getDateFromText, toStamp } from '@/lib/dates/stamps'
import type { FilterPatch, Filters } from './filters'

/** How a list writes `periodStart` and `periodEnd`: "31.12.2026", or "@" and Unix seconds. */
export type PeriodForm = 'date' | 'seconds'

export const PERIOD_KEYS = ['periodStart', 'periodEnd'] as const

export type PeriodKey = (typeof PERIOD_KEYS)[number]

export function periodText(day: Date, form: PeriodForm = 'date'): string {
  return form === 'date' ? formatDate(day, 'DD.MM.YYYY') : `@${toStamp(day)}`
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
