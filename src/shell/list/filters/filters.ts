/** A list's filters in the form that the address and the server share: texts by parameter name. */
export type Filters = Readonly<Record<string, string | undefined>>

/** Changes to some filters. An empty value removes its filter, which brings back the default if there is one. */
export type FilterPatch = Readonly<Record<string, string | number | null | undefined>>

/** What the bar and the chips need of a screen. `useList` gives one; a screen with filters of its own can too. */
export interface FilterControls {
  /** The filters in force, defaults included. */
  readonly filters: Filters
  readonly defaults: Filters
  setFilters(patch: FilterPatch): unknown
}

export function applyPatch(filters: Filters, patch: FilterPatch): Record<string, string> {
  const merged: FilterPatch = { ...filters, ...patch }
  return Object.fromEntries(
    Object.entries(merged).flatMap(([key, value]) =>
      value == null || value === '' ? [] : [[key, String(value)]],
    ),
  )
}

/** The patch that removes these filters. */
export function clearing(keys: readonly string[]): FilterPatch {
  return Object.fromEntries(keys.map((key) => [key, undefined]))
}

export function without(filters: Filters, keys: readonly string[]): Record<string, string> {
  return applyPatch(filters, clearing(keys))
}

export function withoutDefaults(filters: Filters, defaults: Filters): Record<string, string> {
  return without(
    filters,
    Object.keys(defaults).filter((key) => filters[key] === defaults[key]),
  )
}

/** Equal for equal filters, whatever their order. */
export function signatureOf(filters: Filters): string {
  return JSON.stringify(Object.entries(applyPatch(filters, {})).sort(([a], [b]) => (a < b ? -1 : 1)))
}
