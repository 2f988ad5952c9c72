import { computed } from 'vue'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { zubs } from '@/core/zubs/zubs'
import { t } from '@/i18n/lang'
import { isRecord, toFlag } from '@/lib/wire'
import type { DashboardModuleRecord } from '../board/boardRecords'
import { housekeepingPresets } from './housekeepingPresets'
import { listingPresets } from './listingPresets'
import { presetsOf, toolPresets } from './taskPresets'

/** What a statistic is about. */
const SUBJECT = ['tmType', 'type', 'routineType']
/** The options that tell the statistics of one module apart. The others only say how it is drawn. */
const TELLING = [...SUBJECT, 'groupBy', 'mode', 'splitOccupiedVacant']

/** A stored flag may come back as text, and "REPAIR" in small letters. */
const wordOf = (value: unknown) => (toFlag(value) ? String(value).replace(/^1$/, 'true').toLowerCase() : '')

/** Kept, since every module of a board looks for its own. */
const presets = computed(() => [
  ...presetsOf('REPAIR'),
  ...presetsOf('GUEST'),
  ...Object.values(zubs.getTmTools(zubGlobals.zub?.ID)).flatMap(toolPresets),
  ...housekeepingPresets(),
])

function statisticTitle({ type, options }: Record<string, unknown>): string | undefined {
  const wanted = isRecord(options) ? options : {}
  const sameIn = (names: readonly string[]) =>
    presets.value.find(
      (preset) =>
        preset.type === type && names.every((name) => wordOf(preset.options[name]) === wordOf(wanted[name])),
    )
  // Other clients offer variants that are not in this catalogue.
  return (sameIn(TELLING) ?? sameIn(SUBJECT))?.display
}

/** The member's own title, or else that of the catalogue entry from which the module comes. */
export function moduleTitle({ moduleType, config }: DashboardModuleRecord): string {
  if (typeof config.title === 'string' && config.title) return config.title
  switch (moduleType) {
    case 'memorized':
      return config.type === 'favored' ? t('My bookmarks', 'dashboard') : t('Memorized', 'dashboard')
    case 'currentAppointments':
      return t('Current appointments', 'dashboard')
    case 'list':
      return (
        listingPresets().find(({ type, fixedType }) => type === config.type && fixedType === config.titleType)
          ?.display ?? t('Listings of entries', 'dashboard')
      )
    default:
      return statisticTitle(config) ?? t('Statistics', 'dashboard')
  }
}
