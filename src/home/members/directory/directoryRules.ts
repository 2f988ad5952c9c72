import type { UserRecord } from '@/core/members/records'
import { parseId } from '@/lib/wire'
import type { FilterPatch } from '@/shell/list/filters/filters'
import type { DirectoryQuery } from './directoryApi'

export const SHORTEST_SEARCH = 3

export const ALL_MEMBERS: DirectoryQuery = { sortBy: 'surName', zubID: null, groupID: null, searchUser: null }

/** A search stands alone, and a zub starts afresh; a group stays within the zub. */
export function withFilters(query: DirectoryQuery, patch: FilterPatch): DirectoryQuery {
  let next = query
  if ('sort' in patch) next = { ...next, sortBy: String(patch.sort ?? ALL_MEMBERS.sortBy) }
  if ('zubID' in patch) next = { ...ALL_MEMBERS, sortBy: next.sortBy, zubID: parseId(patch.zubID) }
  if ('groupID' in patch) next = { ...next, searchUser: null, groupID: parseId(patch.groupID) }
  return next
}

/** Nothing for a text that is too short to search for. */
export function withSearch({ sortBy }: DirectoryQuery, text: string): DirectoryQuery | undefined {
  if (text && text.length < SHORTEST_SEARCH) return undefined
  return { ...ALL_MEMBERS, sortBy, searchUser: text || null }
}

export function sectionOf(member: UserRecord, sortBy: string): string | undefined {
  if (sortBy === 'position' || sortBy === 'department') return member[sortBy]
  if (sortBy === 'surName' || sortBy === 'givenName')
    return member[sortBy]?.normalize('NFD').charAt(0).toUpperCase()
  return undefined
}
