import { tKey } from '@/i18n/lang'
import type { SortOption } from '../bar/barConfig'

export const sortListService = {
  /** The orders of repair orders and guest requests. */
  allSortsList: [
    'createTime',
    'createTimeDesc',
    'priority',
    'priority_old',
    'location',
    'newestState',
  ] as const,

  /** Each list's text category holds the label of a sort handle under "sort_" and the handle. */
  transformSortListForDropdown: (handles: readonly string[], category: string): SortOption[] =>
    handles.map((handle) => ({ value: handle, label: tKey(`sort_${handle}`, category) })),
}
