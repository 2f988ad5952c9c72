/*
 * Sorts entries by time and gathers them under month titles. The sort comes before the grouping,
 * so that groups and the entries in them both run from new to old. The title itself is the key of
 * a group.
 */
import { lang, t } from '@/i18n/lang'
import { groupBy } from '@/lib/collections/groupBy'
import { getToday } from '@/lib/dates/calendar'

export interface MonthGroup<Entry> {
  title: string
  entries: Entry[]
}

function titleOf(year: number, month: number): string {
  const today = getToday()
  // The year is compared first: in March 2024, an entry of March 2023 becomes "2023 - March", not
  // "This month".
  if (year !== today.getFullYear()) return `${year} - ${lang.month(month)}`
  return month === today.getMonth() ? t('This month', 'chat') : lang.month(month)
}

/** What was shared, by month in local time, the newest first. */
export function byMonth<Entry extends { createTime: number }>(
  entries: readonly Entry[],
): MonthGroup<Entry>[] {
  const newestFirst = [...entries].sort((a, b) => b.createTime - a.createTime)
  const groups = groupBy(newestFirst, ({ createTime }) => {
    const date = new Date(createTime * 1000)
    return titleOf(date.getFullYear(), date.getMonth())
  })
  return [...groups].map(([title, group]) => ({ title, entries: group }))
}
