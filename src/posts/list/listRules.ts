import { templateCategories } from '@/core/reference/templateCategories'
import { toNumber } from '@/lib/wire'
import type { FilterPatch, Filters } from '@/shell/list/filters/filters'
import type { PostKind } from '../post/postKinds'

/** The filter for the posts of one member. */
const OF_MEMBER = '/otherUser'

const isOfMember = ({ filter }: Filters) => filter?.startsWith(OF_MEMBER) ?? false

/** Ideas name the member by another parameter. */
export const userKeyOf = (kind: PostKind) => (kind === 'idea' ? 'otherUserID' : 'userID')

/** How the owner filter and the member or group follow from each other: the latest choice holds. */
function personRule(userKey: string, next: Filters, previous: Filters): FilterPatch {
  const isSamePerson = next[userKey] === previous[userKey] && next.groupID === previous.groupID
  if (isSamePerson && next.filter !== previous.filter && !isOfMember(next))
    return { [userKey]: undefined, groupID: undefined }
  if (next[userKey]) return { groupID: undefined, filter: isOfMember(next) ? next.filter : OF_MEMBER }
  return isOfMember(next) ? { filter: undefined } : {}
}

/**
 * "Unread first" makes no sense for the posts of all members, so choosing those goes back to the newest first. A link
 * to news may ask for both all the same.
 */
function sortRule(kind: PostKind, next: Filters, previous: Filters): FilterPatch {
  const isNewChoice = kind === 'handover' || next.filter !== previous.filter
  return next.filter === '/all' && next.sort === 'unreadFirst' && isNewChoice
    ? { sort: 'createTimeDesc' }
    : {}
}

/** Of the zub that is chosen now. A template category can be chosen before its zub, and may not be known yet. */
function isOfZub(kind: PostKind, next: Filters, previous: Filters): boolean {
  if (kind === 'idea' || previous.zubID || !next.zubID) return false
  const [root] = templateCategories.getPath(toNumber(next.templateCategoryID), kind) ?? []
  return !root || root.zubID === toNumber(next.zubID)
}

/** A category belongs to one zub, and goes with it. */
function zubRule(kind: PostKind, next: Filters, previous: Filters): FilterPatch {
  const key = kind === 'idea' ? 'categoryID' : 'templateCategoryID'
  const hasLeft = next.zubID !== previous.zubID && !isOfZub(kind, next, previous)
  return hasLeft && next[key] === previous[key] ? { [key]: undefined } : {}
}

export const adjustPostFilters =
  (kind: PostKind) =>
  (next: Filters, previous: Filters): FilterPatch => ({
    ...personRule(userKeyOf(kind), next, previous),
    ...sortRule(kind, next, previous),
    ...zubRule(kind, next, previous),
  })
