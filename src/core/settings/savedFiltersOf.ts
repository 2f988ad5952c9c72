import { isRecord } from '@/lib/wire'
import type { SavedFilterRecord } from './settingsApi'
import { userSettings } from './userSettings'

/** A task tool keeps its list style in the same module as its filters. */
export const isListStyle = ({ settings }: SavedFilterRecord) => isRecord(settings) && 'listStyle' in settings

/** A module's saved filters, the default first. Reactive. */
export function savedFiltersOf(module: string): SavedFilterRecord[] {
  const filters = userSettings.get(module).filter((record) => !isListStyle(record))
  return [
    ...filters.filter(({ isDefault }) => isDefault).reverse(),
    ...filters.filter(({ isDefault }) => !isDefault),
  ]
}
