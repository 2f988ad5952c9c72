/*
 * Assembles the catalogue in three parts: utilities, lists and groups of statistics. Each option
 * carries what `newModuleOf` needs to create the module, with `type` telling which further field
 * is there. Statistics pass two gates: the member's rights decide whether a group is built, and
 * `findStatistic` decides which of its presets remain.
 */
import { Bookmark, CalendarDays, ChartColumn, Eye, ListChecks, type IconNode } from 'lucide'
import { t, tKey } from '@/i18n/lang'
import { findStatistic } from '../../statistic/statisticModules'
import { boardAccess } from '../board/boardAccess'
import { findListSource } from '../modules/list/listSources'
import { housekeepingPresets } from './housekeepingPresets'
import { listingPresets, type ListingPreset } from './listingPresets'
import { presetsOf, toolPresets, type StatisticPreset } from './taskPresets'

export type ModuleCategory = 'utils' | 'listings' | 'statistics'

/** One entry of the catalogue, from which the board creates a module. */
export type DashboardModuleOption = { display: string; icon: IconNode } & (
  | { type: 'memorized' | 'favored' | 'currentAppointments' }
  | { type: 'list'; listing: ListingPreset }
  | { type: 'statistics'; statistic: StatisticPreset }
)

export interface OptionGroup {
  title: string
  options: DashboardModuleOption[]
}

export const utilities = (): DashboardModuleOption[] => [
  { type: 'memorized', icon: Eye, display: t('Memorized', 'dashboard') },
  { type: 'favored', icon: Bookmark, display: t('Bookmarked', 'dashboard') },
  { type: 'currentAppointments', icon: CalendarDays, display: t('Current appointments', 'dashboard') },
]

/**
 * The icon has a fallback because the lookup may type as undefined, although `listingPresets` has
 * already filtered by the same lookup.
 */
export const listings = (): DashboardModuleOption[] =>
  listingPresets().map((listing) => ({
    type: 'list',
    listing,
    icon: findListSource(listing.type)?.icon ?? ListChecks,
    display: listing.display,
  }))

/**
 * Presets that `findStatistic` does not know are left out here, which can leave a group empty.
 */
const groupOf = (title: string, presets: StatisticPreset[]): OptionGroup => ({
  title,
  options: presets
    .filter(({ type }) => findStatistic(type))
    .map((statistic) => ({ type: 'statistics', statistic, icon: ChartColumn, display: statistic.display })),
})

/** What the member may see statistics of, each with its modules. */
export function statisticGroups(): OptionGroup[] {
  const access = boardAccess
  // Repairs and guest requests need both the activated product and the right to its statistics.
  // The closing filter removes groups left without options, so no title stands alone.
  return [
    ...(access.activateRepairs() && access.allowRepairStats()
      ? [groupOf(t('Repairs', 'dashboard'), presetsOf('REPAIR'))]
      : []),
    ...(access.activateGuestRequests() && access.allowGuestStats()
      ? [groupOf(t('Guest requests', 'dashboard'), presetsOf('GUEST'))]
      : []),
    ...access
      .toolsWithStatistics()
      .map((tool) => groupOf(tKey(tool.titleListing, 'tmTool'), toolPresets(tool))),
    ...(access.allowHousekeepingStats()
      ? [groupOf(t('Housekeeping', 'dashboard'), housekeepingPresets())]
      : []),
  ].filter(({ options }) => options.length > 0)
}
