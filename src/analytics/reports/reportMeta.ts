import { isRecord, toList } from '@/lib/wire'

/** What a report holds, in the words of its area. What this client does not know is stored again as it came. */
export type ReportMeta = Record<string, unknown>

/** An empty map arrives as `[]`, and a preset without one as "". */
export const recordOf = (value: unknown): Record<string, unknown> => (isRecord(value) ? value : {})

export const filtersOf = (meta: ReportMeta): Record<string, unknown> => recordOf(meta.filters)
export const exportParamsOf = (meta: ReportMeta) => recordOf(filtersOf(meta).exportParams)

export const textOf = (value: unknown): string =>
  typeof value === 'string' || typeof value === 'number' ? String(value) : ''

/** The entries of a stored list, which may have become a map. */
export const entriesOf = (value: unknown): unknown[] =>
  typeof value === 'object' && value !== null ? toList<unknown>({ ...value }) : []
