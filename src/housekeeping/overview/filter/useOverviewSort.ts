/*
 * Orders the listed items by room, status or user, and works out what a change of order means for
 * the address. Sort key and direction are read from `params` and not stored here. `orderedBy` only
 * returns a patch, which the caller has to write; labels and `compare` follow once the address has
 * changed.
 */
import { computed } from 'vue'
import { t } from '@/i18n/lang'
import { compareNaturally } from '@/lib/collections/compareNaturally'
import type { FilterPatch } from '@/shell/list/filters/filters'
import { fromName } from '@/shell/members/memberLookup'
import type { HousekeepingScreen } from '../../binding/useHousekeepingScreen'
import { workUnitName } from '../../works/workFacts'
import type { Listed } from './overviewFilter'

export const DEFAULT_SORT = 'workName'

/**
 * The labels are functions, so that they are translated when they are read and not when the module
 * loads. The empty text for rooms makes all items equal, which leaves the order to the room name.
 */
const SORTS = [
  { value: DEFAULT_SORT, label: () => t('By room', 'housekeeping'), textOf: () => '' },
  {
    value: 'workStatus',
    label: () => t('By status', 'housekeeping'),
    // A unit listed by itself has no work status and is sorted by its housekeeping status.
    textOf: ({ workStatus, workUnit }: Listed) => workStatus ?? workUnit.housekeepingStatus ?? '',
  },
  {
    value: 'userName',
    label: () => t('By user', 'housekeeping'),
    textOf: ({ userID }: Listed) => (userID ? fromName(userID) : ''),
  },
]

/** The order stands in the address, beside the filters. */
export function useOverviewSort({ params }: Pick<HousekeepingScreen, 'params'>) {
  const sortKey = computed(() => params.value.sort ?? DEFAULT_SORT)
  // Its presence alone counts, whatever the value.
  const isReversed = computed(() => params.value.reversed !== undefined)

  return {
    sortKey,
    sorts: computed(() =>
      SORTS.map(({ value, label }) => ({
        value,
        label: value === sortKey.value ? `${label()} ${isReversed.value ? '↓' : '↑'}` : label(),
      })),
    ),

    /** What `key` changes in the address. Asking for the present order again turns it round. */
    orderedBy: (key: string): FilterPatch => ({
      sort: key === DEFAULT_SORT ? undefined : key,
      reversed: key === sortKey.value && !isReversed.value ? 1 : undefined,
    }),

    compare: (a: Listed, b: Listed): number => {
      // An unknown key in the address gives every item the same empty text, so the list falls back
      // to the order by room.
      const textOf = (item: Listed) => SORTS.find(({ value }) => value === sortKey.value)?.textOf(item) ?? ''
      const order =
        compareNaturally(textOf(a), textOf(b)) ||
        compareNaturally(workUnitName(a.workUnit), workUnitName(b.workUnit))
      // The tie-break is turned round as well: reversed by status, rooms of equal status also run
      // from the last name to the first.
      return isReversed.value ? -order : order
    },
  }
}
