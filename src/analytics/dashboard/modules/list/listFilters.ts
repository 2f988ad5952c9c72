import { getTodayPlusDays } from '@/lib/dates/calendar'
import { isRecord, toFlag } from '@/lib/wire'
import type { FilterPatch } from '@/shell/list/filters/filters'
import { dayText } from '../../../period/period'

/** A day of a stored range: "now", or days counted from today. */
const dayOf = (value: unknown) => dayText(getTodayPlusDays(Number(value) || 0))

function periodOf({ dateRange, customDateRange }: Record<string, unknown>): FilterPatch {
  if (dateRange === 'today') return { periodStart: dayOf(0), periodEnd: dayOf(0) }
  if (dateRange !== 'custom' || !isRecord(customDateRange)) return {}
  return { periodStart: dayOf(customDateRange.from), periodEnd: dayOf(customDateRange.to) }
}

/** Whether a listing ends with this very moment, which lists cannot be asked for: they know whole days. */
export const endsNow = ({ dateRange, customDateRange }: Record<string, unknown>): boolean =>
  dateRange === 'custom' && isRecord(customDateRange) && customDateRange.to === 'now'

const text = (value: unknown) => (typeof value === 'string' ? value : undefined)
const flag = (value: unknown) => (value === undefined ? undefined : Number(toFlag(value)))

/** What a listing module's configuration asks of its list, in the list's own parameters. */
export function listFiltersOf(config: Record<string, unknown>): FilterPatch {
  const { filter, sort, state, showDone, showExpired } = config
  return {
    filter: text(filter),
    sort: text(sort),
    state: text(state),
    showDone: flag(showDone),
    showExpired: flag(showExpired),
    ...periodOf(config),
  }
}
