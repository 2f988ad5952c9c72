import { getToday } from '@/lib/dates/calendar'
import { dateDiffInDays } from '@/lib/dates/dateDiffInDays'
import { getDateFromText } from '@/lib/dates/stamps'
import { isRecord, parseId, toFlag, toNumber } from '@/lib/wire'
import { without, type FilterPatch, type Filters } from './filters'
import { fromToday, PERIOD_KEYS } from './period'

/** How a list's filters are stored. The records are shared with the member's other devices. */
export interface SavedFilterRules {
  /** The settings module, such as "repairs". */
  module: string
  /** Filters that are "1" or "0" in the address and true or false when stored. */
  flags?: readonly string[]
  /** Stores the period as days from today, and the collapsed sections. Otherwise a saved filter leaves both alone. */
  withPeriod?: boolean
  /** Further filters that are neither stored nor changed by a saved filter. */
  except?: readonly string[]
}

const timespans = [
  ['periodStart', 'timespanStart'],
  ['periodEnd', 'timespanEnd'],
] as const

/** The filters that a saved filter has no say in. */
export function untouchedKeys(rules: SavedFilterRules): string[] {
  return [...(rules.except ?? []), ...(rules.withPeriod ? [] : PERIOD_KEYS)]
}

export function toPayload(
  rules: SavedFilterRules,
  view: { filters: Filters; sectionsHidden: readonly string[]; listStyle?: string },
): Record<string, unknown> {
  const stored = Object.entries(without(view.filters, [...PERIOD_KEYS, ...untouchedKeys(rules)])).map(
    ([key, text]): [string, unknown] => {
      if (rules.flags?.includes(key)) return [key, toFlag(text)]
      return [key, key.endsWith('ID') ? (parseId(text) ?? text) : text]
    },
  )
  const payload: Record<string, unknown> = {
    filters: { ...Object.fromEntries(stored), listStyle: view.listStyle },
  }
  if (!rules.withPeriod) return payload

  payload.sectionsHidden = view.sectionsHidden
  for (const [key, timespan] of timespans) {
    const day = getDateFromText(view.filters[key])
    if (day) payload[timespan] = dateDiffInDays(getToday(), day)
  }
  return payload
}

export function fromPayload(
  rules: SavedFilterRules,
  payload: unknown,
): { filters: FilterPatch; sectionsHidden?: string[] } {
  if (!isRecord(payload)) return { filters: {} }
  const skipped = ['listStyle', ...PERIOD_KEYS, ...untouchedKeys(rules)]
  const filters: Record<string, string | number> = {}
  for (const [key, value] of Object.entries(isRecord(payload.filters) ? payload.filters : {})) {
    if (skipped.includes(key)) continue
    if (typeof value === 'string' || typeof value === 'number') filters[key] = value
    else if (typeof value === 'boolean' && (value || rules.flags?.includes(key))) filters[key] = Number(value)
  }
  if (!rules.withPeriod) return { filters }

  for (const [key, timespan] of timespans) {
    if (payload[timespan] != null) filters[key] = fromToday(toNumber(payload[timespan]))
  }
  const { sectionsHidden } = payload
  return { filters, sectionsHidden: Array.isArray(sectionsHidden) ? sectionsHidden.map(String) : undefined }
}
