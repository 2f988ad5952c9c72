import { getDateText } from '@/core/dates/dateTexts'
import { t } from '@/i18n/lang'
import { getDateFromText } from '@/lib/dates/stamps'
import { toFlag } from '@/lib/wire'
import { applyPatch, clearing, type FilterPatch, type Filters } from '../filters/filters'
import { PERIOD_KEYS } from '../filters/period'
import type { BarConfig, BarHost, ChoiceField, FilterField, FilterOption } from './barConfig'

type FilterState = Pick<BarHost, 'filters' | 'defaults' | 'searchKey'>

export const fieldsOf = (bar: BarConfig): FilterField[] =>
  (bar.filters ?? []).filter((field) => field !== false)

export function keysOf(field: FilterField): readonly string[] {
  switch (field.kind) {
    case 'choice':
      return [field.key, ...field.options.flatMap((option) => Object.keys(option.also ?? {}))]
    case 'flag':
      return [field.key]
    case 'period':
      return PERIOD_KEYS
    case 'custom':
      return field.keys
  }
}

export const patchOf = (field: ChoiceField, option: FilterOption): FilterPatch => ({
  ...option.also,
  [field.key]: option.value,
})

/** The option that would change nothing. */
export function chosenOption(
  field: ChoiceField,
  { filters, defaults }: FilterState,
): FilterOption | undefined {
  return field.options.find((option) => {
    const patch = patchOf(field, option)
    const result = applyPatch(defaults, applyPatch({}, patch))
    return Object.keys(patch).every((key) => result[key] === filters[key])
  })
}

function describePeriod(filters: Filters): string {
  const [start, end] = PERIOD_KEYS.map((key) => getDateFromText(filters[key])).map(
    (day) => day && getDateText(day),
  )
  if (start && end) return start === end ? start : `${start} – ${end}`
  if (start) return t('From %date', 'mobileApp', { '%date': start })
  return end ? t('Until %date', 'mobileApp', { '%date': end }) : ''
}

function describe(field: FilterField, state: FilterState): string | null | undefined {
  switch (field.kind) {
    case 'choice':
      return chosenOption(field, state)?.label
    case 'flag':
      return field.label
    case 'period':
      return describePeriod(state.filters)
    case 'custom':
      return field.describe(state.filters)
  }
}

export interface ActiveFilter {
  key: string
  label: string
  /** Takes the filter back to its default. */
  removal: FilterPatch
}

/** A full-text search ignores the other filters: none of them is in force. */
export const isFullTextSearch = ({ searchKey, filters }: Pick<BarHost, 'filters' | 'searchKey'>): boolean =>
  searchKey === 'search' && Boolean(filters.search)

/** The fields in force that differ from the list's defaults, in words. */
export function activeFields(bar: BarConfig, state: FilterState): ActiveFilter[] {
  if (isFullTextSearch(state)) return []
  const differs = (field: FilterField) =>
    field.kind === 'flag'
      ? toFlag(state.filters[field.key]) !== toFlag(state.defaults[field.key])
      : keysOf(field).some((key) => state.filters[key] !== state.defaults[key])

  return fieldsOf(bar)
    .filter(differs)
    .filter((field) => field.kind !== 'choice' || !chosenOption(field, state)?.isImplied)
    .map((field) => ({
      key: keysOf(field).join(),
      label: describe(field, state) || field.label,
      removal: clearing(keysOf(field)),
    }))
}

/** All that narrows the list. */
export function activeFilters(bar: BarConfig, state: FilterState): ActiveFilter[] {
  const key = state.searchKey
  const text = key && state.filters[key]
  if (!key || !text) return activeFields(bar, state)
  return [{ key, label: `“${text}”`, removal: clearing([key]) }, ...activeFields(bar, state)]
}

/** The patch that removes all that narrows the list. */
export function resetOf(bar: BarConfig, { searchKey }: FilterState): FilterPatch {
  return clearing([...fieldsOf(bar).flatMap(keysOf), ...(searchKey ? [searchKey] : [])])
}

/** The times in the rows say when an entry was made. By these orders a list would look unsorted. */
const UNSEEN_ORDERS = ['lastAction', 'newestState']

/** The name of the list's order, if its rows do not show it. */
export const unseenOrder = ({ sorts = [] }: BarConfig, { filters }: FilterState): string | undefined =>
  sorts.find(({ value }) => value === filters.sort && UNSEEN_ORDERS.includes(value))?.label
