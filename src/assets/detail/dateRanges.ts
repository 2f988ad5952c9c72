/*
 * Offers named date ranges for selection and turns a chosen one into its first and last day as
 * text. The type of the names is derived from the options, so a new option does not compile until
 * `boundsOf` has a range for it.
 */
import { t } from '@/i18n/lang'
import { getMonday, getToday, plusDays } from '@/lib/dates/calendar'
import { formatDate } from '@/lib/dates/format'

/**
 * A function, so that the captions are translated at the time of the call. `as const` keeps the
 * values literal, which DateRange relies on.
 */
export const dateRangeOptions = () =>
  [
    { value: 'today', label: t('Today', 'dashboard') },
    { value: 'thisWeek', label: t('This week', 'dashboard') },
    { value: 'thisMonth', label: t('This month', 'dashboard') },
    { value: 'thisQuarter', label: t('This quarter', 'dashboard') },
    { value: 'thisYear', label: t('This year', 'dashboard') },
    { value: 'yesterday', label: t('Yesterday', 'dashboard') },
    { value: 'lastWeek', label: t('Last week', 'dashboard') },
    { value: 'lastMonth', label: t('Last month', 'dashboard') },
    { value: 'lastQuarter', label: t('Last quarter', 'dashboard') },
    { value: 'lastYear', label: t('Last year', 'dashboard') },
    { value: 'last7Days', label: t('Last 7 days', 'dashboard') },
    { value: 'last30Days', label: t('Last 30 days', 'dashboard') },
    { value: 'overall', label: t('Overall', 'dashboard') },
  ] as const

export type DateRange = ReturnType<typeof dateRangeOptions>[number]['value']

/** "DD.MM.YYYY"; null for no bound. */
export type DateBounds = Record<'minDate' | 'maxDate', string | null>

export function boundsOf(range: DateRange, today = getToday()): DateBounds {
  const month = today.getMonth()
  // The first month of the quarter, counted from 0: May is 4, and 4 - 1 gives 3, April.
  const quarter = month - (month % 3)
  // Both ends belong to the range, hence one less than the count.
  const days = (from: Date, count: number) => [from, plusDays(from, count - 1)]
  // Date carries months over the year, so -1 is December of the year before. Day 0 is the last day
  // of the preceding month, which spares a table of month lengths.
  const months = (first: number, count: number) => [
    new Date(today.getFullYear(), first),
    new Date(today.getFullYear(), first + count, 0),
  ]
  const ranges: Record<DateRange, Date[]> = {
    today: days(today, 1),
    thisWeek: days(getMonday(today), 7),
    thisMonth: months(month, 1),
    thisQuarter: months(quarter, 3),
    thisYear: months(0, 12),
    yesterday: days(plusDays(today, -1), 1),
    lastWeek: days(plusDays(getMonday(today), -7), 7),
    lastMonth: months(month - 1, 1),
    lastQuarter: months(quarter - 3, 3),
    lastYear: months(-12, 12),
    last7Days: [plusDays(today, -7), today],
    last30Days: [plusDays(today, -30), today],
    overall: [],
  }
  // The empty list of 'overall' leaves both names to their default, null.
  const [minDate = null, maxDate = null] = ranges[range].map((day) => formatDate(day, 'DD.MM.YYYY'))
  return { minDate, maxDate }
}
