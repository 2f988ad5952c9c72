import type { FilterPatch, Filters } from '@/shell/list/filters/filters'

/**
 * A member's items are "my" items from where they stand, and a group's are "all" of its items. With
 * `resetsOwner`, dropping the member or group brings back the list's own default.
 */
export function ownerRule(next: Filters, previous: Filters, resetsOwner: boolean): FilterPatch | undefined {
  if (next.userID) return { groupID: undefined, filter: next.filter === 'all' ? 'my' : next.filter }
  if (next.groupID) return { filter: 'all' }
  // A saved filter that brings its own owner along keeps it.
  const wasDropped = Boolean(previous.userID ?? previous.groupID) && next.filter === previous.filter
  return resetsOwner && wasDropped ? { filter: undefined } : undefined
}
