/*
 * Holds the directory's rules as pure functions: how the address becomes a query, what a change of
 * filter does to the other filters, and under which heading a member stands.
 */
import type { UserRecord } from '@/core/members/records'
import { parseId } from '@/lib/wire'
import { applyPatch, type FilterPatch, type Filters } from '@/shell/list/filters/filters'
import type { DirectoryQuery } from './directoryApi'

export const SHORTEST_SEARCH = 3
export const DEFAULT_SORT = 'surName'

/** What the directory's address asks for. */
export const queryOf = ({ sort, zubID, groupID, search }: Filters): DirectoryQuery => ({
  sortBy: sort ?? DEFAULT_SORT,
  zubID: parseId(zubID),
  groupID: parseId(groupID),
  searchUser: search ?? null,
})

/** A search stands alone, and a zub starts afresh; a group stays within the zub. */
export function withFilters(filters: Filters, patch: FilterPatch): Filters {
  // Just the sort survives: sort `position` with group 3, patched with zub 2, gives `position` and
  // zub 2 without a group.
  if ('search' in patch || 'zubID' in patch) return applyPatch({ sort: filters.sort }, patch)
  return applyPatch(filters, 'groupID' in patch ? { search: undefined, ...patch } : patch)
}

export function sectionOf(member: UserRecord, sortBy: string): string | undefined {
  if (sortBy === 'position' || sortBy === 'department') return member[sortBy]
  // NFD splits an accent from its letter, so "Ö" becomes "O" and shares that section.
  if (sortBy === 'surName' || sortBy === 'givenName')
    return member[sortBy]?.normalize('NFD').charAt(0).toUpperCase()
  return undefined
}
