import { computed, ref } from 'vue'
import { t } from '@/i18n/lang'
import { fromName } from '@/shell/members/memberLookup'
import { workUnitName } from '../../works/workFacts'
import type { Listed } from './overviewFilter'

export const DEFAULT_SORT = 'workName'

const SORTS = [
  { value: DEFAULT_SORT, label: () => t('By room', 'housekeeping'), textOf: () => '' },
  {
    value: 'workStatus',
    label: () => t('By status', 'housekeeping'),
    textOf: ({ workStatus, workUnit }: Listed) => workStatus ?? workUnit.housekeepingStatus ?? '',
  },
  {
    value: 'userName',
    label: () => t('By user', 'housekeeping'),
    textOf: ({ userID }: Listed) => (userID ? fromName(userID) : ''),
  },
]

/** "Room 9" comes before "Room 10". */
const collator = new Intl.Collator(undefined, { numeric: true })

export function useOverviewSort() {
  const sortKey = ref(DEFAULT_SORT)
  const isReversed = ref(false)

  return {
    sortKey: computed(() => sortKey.value),
    sorts: computed(() =>
      SORTS.map(({ value, label }) => ({
        value,
        label: value === sortKey.value ? `${label()} ${isReversed.value ? '↓' : '↑'}` : label(),
      })),
    ),

    /** Asking for the present order again turns it round. */
    orderBy: (key: string): void => {
      isReversed.value = key === sortKey.value && !isReversed.value
      sortKey.value = key
    },

    compare: (a: Listed, b: Listed): number => {
      const textOf = (item: Listed) => SORTS.find(({ value }) => value === sortKey.value)?.textOf(item) ?? ''
      const order =
        collator.compare(textOf(a), textOf(b)) ||
        collator.compare(workUnitName(a.workUnit), workUnitName(b.workUnit))
      return isReversed.value ? -order : order
    },
  }
}
