/*
 * Supplies the asset list with its sort options and filter fields, and keeps the filters
 * consistent when one of them changes. Sorting and filtering by date draw on the same captions, so
 * a date added there appears in both. adjustFilters does not alter the filters it is given; it
 * returns a patch with only the keys that have to change.
 */
import type { AssetConfiguration } from '@/common/assets/assetConfiguration'
import { assetTypes } from '@/common/assets/assetTypes'
import { recipientFilter, treeFilter } from '@/common/pickers/filters/pickerFilters'
import { treesWith } from '@/common/pickers/trees/treeKinds'
import { areaLocks } from '@/core/members/role/areaLocks'
import { roomLocations } from '@/core/reference/roomLocations'
import { user } from '@/core/session/user'
import { t } from '@/i18n/lang'
import type { FilterField, SortOption } from '@/shell/list/bar/barConfig'
import { clearing, type FilterPatch, type Filters } from '@/shell/list/filters/filters'
import { PERIOD_KEYS } from '@/shell/list/filters/period'
import { dateCaptions } from '../assetFacts'

export const assetZubs = () => user.getSortedZubs().filter(({ products }) => products.includes('assets'))

const types = treesWith(['assets'], assetTypes)
const locations = treesWith(['assets'], roomLocations)

export function assetSorts(): SortOption[] {
  // Each field yields two options: `name` gives nameAsc and nameDesc. Creation time is the
  // exception, as its descending order is called createTime, without a suffix.
  return Object.entries({ name: t('Name', 'asset'), ...dateCaptions() }).flatMap(([field, caption]) => [
    { value: `${field}Asc`, label: t('%field (ascending)', 'asset', { '%field': caption }) },
    {
      value: field === 'createTime' ? field : `${field}Desc`,
      label: t('%field (descending)', 'asset', { '%field': caption }),
    },
  ])
}

export function assetFilters(statuses: AssetConfiguration['statuses']): FilterField[] {
  // This option has a label but no value, so choosing it names no status or date.
  const all = { label: t('All', 'tasks') }
  const dates = Object.entries(dateCaptions()).map(([value, label]) => ({ value, label }))
  return [
    treeFilter(t('Asset type', 'asset'), 'typeID', types),
    treeFilter(t('Location', 'asset'), 'locationID', locations),
    recipientFilter(t('Responsible', 'asset'), {
      userKey: 'recipient',
      groupKey: 'recipientGroup',
      zubIDs: assetZubs().map(({ ID }) => ID),
      exclusionCriteria: [areaLocks.assets],
      withEmptyGroups: true,
    }),
    {
      kind: 'choice',
      key: 'status',
      label: t('Status', 'asset'),
      options: [all, ...statuses.map(({ key, label }) => ({ value: key, label }))],
    },
    { kind: 'choice', key: 'dateFilter', label: t('Date', 'asset'), options: [all, ...dates] },
    { kind: 'period', label: t('Period', 'asset') },
  ]
}

/**
 * A period needs to know which date it is about: the first one gets `createTime`, and dropping the date field drops the
 * period. Any other change of the filters ends a search.
 */
export function adjustFilters(next: Filters, previous: Filters): FilterPatch {
  // A period set without a date field gets createTime if there was no date field before either. If
  // the previous filters had one, it has just been dropped, and the period goes with it.
  const lacksField = !next.dateFilter && PERIOD_KEYS.some((key) => next[key])
  // The keys of both states are joined, so that a filter missing from the new state is noticed as
  // well.
  const hasChanged = Object.keys({ ...next, ...previous }).some((key) => next[key] !== previous[key])
  // A search that changed in this same step is kept, since otherwise typing a new one would clear
  // it at once. Spreading false adds no keys, so the patch is empty when there is nothing to
  // adjust.
  return {
    ...(lacksField && (previous.dateFilter ? clearing(PERIOD_KEYS) : { dateFilter: 'createTime' })),
    ...(hasChanged && next.search === previous.search && { search: undefined }),
  }
}
