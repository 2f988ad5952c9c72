import type { FilterPatch, Filters } from '@/shell/list/filters/filters'
import type { RecipientType } from '../frame/picker'

export interface RecipientFilterOptions {
  /** The filters that take the member's and the group's ID. */
  userKey?: string
  groupKey?: string
  /** Whose members and groups are offered. Those of all zubs, unless given. */
  zubIDs?: readonly number[]
  withInactive?: boolean
  withEmptyGroups?: boolean
  exclusionCriteria?: readonly string[]
  /** Further filters that change with the choice. */
  also?: (type: RecipientType | undefined, filters: Filters) => FilterPatch
}
