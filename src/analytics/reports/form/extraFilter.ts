import { getDateText } from '@/core/dates/dateTexts'
import { getDateFromText, toStamp } from '@/lib/dates/stamps'
import type { FilterDefinition } from '../reportApi'
import { entriesOf, filtersOf, recordOf, textOf, type ReportMeta } from '../reportMeta'

/** A filter that the member has added to the report. */
export interface ExtraFilter {
  key: string
  operator: string
  value: string
  /** Unix seconds; for a date. */
  day: number | null
  dayTo: number | null
}

/** The operator that takes a span such as "last7Days", and the one that takes two days. */
const SPAN = 'timeDuration'
const BETWEEN = 'custom'

export const dayOf = (text: unknown): number | null => {
  const date = getDateFromText(textOf(text))
  return date ? toStamp(date) : null
}
export const dayTextOf = (day: number | null): string => getDateText(day, { format: 'fixed' })

export const newFilter = (key: string): ExtraFilter => ({
  key,
  operator: '',
  value: '',
  day: null,
  dayTo: null,
})

export type FilterInput = 'text' | 'span' | 'day' | 'days'

/** What the filter's value is entered with. */
export function inputOf({ isDate }: FilterDefinition, { operator }: ExtraFilter): FilterInput {
  if (!isDate) return 'text'
  if (operator === SPAN) return 'span'
  return operator === BETWEEN ? 'days' : 'day'
}

export function isComplete(definition: FilterDefinition, filter: ExtraFilter): boolean {
  if (definition.operators.length && !filter.operator) return false
  const input = inputOf(definition, filter)
  if (input === 'days') return Boolean(filter.day && filter.dayTo)
  return input === 'day' ? Boolean(filter.day) : filter.value.trim() !== ''
}

export function toWireFilter(definition: FilterDefinition | undefined, filter: ExtraFilter): object {
  const { key, operator, value, day, dayTo } = filter
  // The server may no longer offer the type of a stored filter. Its value then stays as it is.
  const input = definition && inputOf(definition, filter)
  const isDay = input === 'day' || input === 'days'
  return {
    key,
    ...(operator && { operator }),
    value: isDay ? dayTextOf(day) : value,
    ...(isDay && operator && { valueTo: dayTextOf(dayTo) }),
  }
}

/** As the report has them. */
export const storedFilterEntries = (meta: ReportMeta) =>
  entriesOf(meta.reportFilterDetails ?? filtersOf(meta).reportFilterDetails)
    .map(recordOf)
    .filter(({ key }) => textOf(key))

export const toExtraFilter = ({ key, operator, value, valueTo }: Record<string, unknown>): ExtraFilter => ({
  key: textOf(key),
  operator: textOf(operator),
  value: textOf(value),
  day: dayOf(value),
  dayTo: dayOf(valueTo),
})
