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

/** A category belongs to one zub, and goes with it. One of ideas also goes when another zub is chosen. */
function zubRule(kind: PostKind, next: Filters, previous: Filters): FilterPatch {
  const key = kind === 'idea' ? 'categoryID' : 'templateCategoryID'
  const hasLeft = next.zubID !== previous.zubID && (kind === 'idea' || !next.zubID)
  return hasLeft && next[key] === previous[key] ? { [key]: undefined } : {}
}

export const adjustPostFilters =
  (kind: PostKind) =>
  (next: Filters, previous: Filters): FilterPatch => ({
    ...personRule(userKeyOf(kind), next, previous),
    ...sortRule(kind, next, previous),
    ...zubRule(kind, next, previous),
  })
