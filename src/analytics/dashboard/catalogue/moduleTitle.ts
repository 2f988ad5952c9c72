import { zubGlobals } from '@/core/zubs/zubGlobals'
import { zubs } from '@/core/zubs/zubs'
import { t } from '@/i18n/lang'
import { isRecord } from '@/lib/wire'
import type { DashboardModuleRecord } from '../board/boardRecords'
import { housekeepingPresets } from './housekeepingPresets'
import { listingPresets } from './listingPresets'
import { presetsOf, toolPresets } from './taskPresets'

/** The options that tell the statistics of one module apart. The others only say how it is drawn. */
const TELLING = ['tmType', 'type', 'groupBy', 'mode', 'routineType', 'splitOccupiedVacant']

function statisticTitle({ type, options }: Record<string, unknown>): string | undefined {
  const wanted = isRecord(options) ? options : {}
  const tools = Object.values(zubs.getTmTools(zubGlobals.zub?.ID))
  const presets = [
    ...presetsOf('REPAIR'),
    ...presetsOf('GUEST'),
    ...tools.flatMap(toolPresets),
    ...housekeepingPresets(),
  ]
  const isSame = (given: Record<string, unknown>) =>
    TELLING.every((name) => (given[name] || false) === (wanted[name] || false))
  return presets.find((preset) => preset.type === type && isSame(preset.options))?.display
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
