import { shallowRef } from 'vue'
import { openManageSettingsModal } from './openManageSettingsModal'
import { savedFiltersOf } from '@/core/settings/savedFiltersOf'
import type { SavedFilterRecord } from '@/core/settings/settingsApi'
import { applyPatch, clearing, signatureOf, without, type FilterControls, type Filters } from './filters'
import { PERIOD_KEYS, withPeriodFromToday } from './period'
import { fromPayload, toPayload, untouchedKeys, type SavedFilterRules } from './savedPayload'

interface SavedFiltersHost extends FilterControls {
  sectionsHidden: string[]
  readonly listStyle?: string
}

export interface SavedFilters {
  /** The default first. */
  readonly records: readonly SavedFilterRecord[]
  /** The saved filter that the list shows, until any filter changes. */
  readonly selectedFilterId: number | null
  loadSavedFilter(record: SavedFilterRecord): Promise<void>
  openManageSavedFiltersModal(saveCurrent: boolean): Promise<void>
}

/** What the member's default saved filters make of an address that asks for no filter. Of what several name, the last one holds. */
export function applyDefaultSavedFilters(rules: SavedFilterRules, params: Filters, defaults: Filters = {}) {
  if (Object.keys(without(params, rules.except ?? [])).length) return undefined
  const records = savedFiltersOf(rules.module)
    .filter(({ isDefault }) => isDefault)
    .reverse()
  if (!records.length) return undefined

  const parts = records.map(({ settings }) => fromPayload(rules, settings))
  /** What only repeats the list's default does not undo what an earlier one asks for. */
  const isUsual = (key: string, value: unknown) =>
    value !== 0 && !PERIOD_KEYS.some((name) => name === key) && defaults[key] === String(value)
  const filters = parts
    .flatMap((part) => Object.entries(part.filters))
    .filter(([key, value]) => !isUsual(key, value))
  return {
    ID: records.at(-1)?.ID,
    params: applyPatch(params, Object.fromEntries(filters)),
    sectionsHidden: [...new Set(parts.flatMap(({ sectionsHidden = [] }) => sectionsHidden))],
  }
}

export function useSavedFilters(
  rules: SavedFilterRules,
  host: SavedFiltersHost,
  appliedID?: number,
): SavedFilters & { applyDefaults(opened: Filters): Promise<void> } {
  // A stored period moves with the day, and stays the same filter.
  const signature = () => signatureOf(rules.withPeriod ? withPeriodFromToday(host.filters) : host.filters)
  const mark = (ID: number | undefined) => ({ ID, signature: signature() })
  const selected = shallowRef(mark(appliedID))

  return {
    get records() {
      return savedFiltersOf(rules.module)
    },
    get selectedFilterId() {
      return selected.value.signature === signature() ? (selected.value.ID ?? null) : null
    },

    /** For settings that come only once the list is open. */
    async applyDefaults(opened) {
      const usual = applyDefaultSavedFilters(rules, opened, host.defaults)
      if (!usual || (await host.setFilters(usual.params)) === false) return
      host.sectionsHidden = usual.sectionsHidden
      selected.value = mark(usual.ID)
    },

    async loadSavedFilter(record) {
      const { filters, sectionsHidden } = fromPayload(rules, record.settings)
      // What the record does not name goes, but a filter that always has a value keeps its present one.
      const kept = [...Object.keys(without(host.defaults, PERIOD_KEYS)), ...untouchedKeys(rules)]
      const dropped = clearing(Object.keys(without(host.filters, kept)))
      if ((await host.setFilters({ ...dropped, ...filters })) === false) return
      if (sectionsHidden) host.sectionsHidden = sectionsHidden
      selected.value = mark(record.ID)
    },

    openManageSavedFiltersModal: (saveCurrent) =>
      openManageSettingsModal({
        module: rules.module,
        settings: saveCurrent ? toPayload(rules, host) : undefined,
      }),
  }
}
