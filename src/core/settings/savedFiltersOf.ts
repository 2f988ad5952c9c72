import { isRecord } from '@/lib/wire'
import type { SavedFilterRecord } from './settingsApi'
import { userSettings } from './userSettings'

/** A module's saved filters, the default first. Reactive. */
export function savedFiltersOf(module: string): SavedFilterRecord[] {
  // A task tool keeps its list style in the same module as its filters.
  const filters = userSettings
    .get(module)
    .filter(({ settings }) => !(isRecord(settings) && 'listStyle' in settings))
  return [
    ...filters.filter(({ isDefault }) => isDefault).reverse(),
    ...filters.filter(({ isDefault }) => !isDefault),
  ]
}
