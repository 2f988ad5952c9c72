/*
 * Works out what a member may do with handbook categories and articles. A category permission
 * comes from the nearest category on the path that sets it; rightsOn combines it with the
 * article's own list, membership in its zub, authorship and approval into one set of flags. Routes
 * go through requestedArticle, which returns the article only if the wanted flag is set.
 */
import type { RightKind } from '@/handbook/article/articleSettings'
import type { WireRecipientSet } from '@/shell/recipients/recipientSet'
import type { Call } from '../api'
import { HELP_ZUB } from '../hotel/ids'
import { hasRight, memberOf, zubIDsOf } from '../hotel/hotel'
import { referenceOf } from '../reference/seed'
import { pathTo } from '../reference/tree'
import { Refusal } from '../refusals'
import type { Demo } from '../state'
import { currentOf, findArticle, type DemoArticle } from './store'

type Permission = 'readPermission' | 'editPermission' | 'approvalPermission'

/** What holds for a category: its own setting, or that of the nearest category above. */
function permissionOf(demo: Demo, categoryID: number, name: Permission): WireRecipientSet | undefined {
  const path = pathTo(referenceOf(demo).handbookCategories, categoryID)
  // The path runs from the root down, so the last match is the nearest. A stored 0 is not null and
  // ends the search, but is no set either: a category with 0 below one with approvers needs no
  // approval.
  const set = path.findLast(({ fields }) => fields?.[name] != null)?.fields?.[name]
  return typeof set === 'object' ? (set ?? undefined) : undefined
}

/**
 * Where no category on the path has a set, everyone may write. A set with empty lists is something
 * else: nobody is in it.
 */
export function mayWriteIn(demo: Demo, categoryID: number, userID: number): boolean {
  const editors = permissionOf(demo, categoryID, 'editPermission')
  return !editors || isAmong(demo, userID, editors)
}

export function isAmong(demo: Demo, userID: number, set: WireRecipientSet): boolean {
  const { groupIDs } = memberOf(demo, userID)
  // When both names are present, groups wins. Number lets IDs stored as strings match.
  const groups = (set.groups ?? set.group ?? []).map(Number)
  return (set.user ?? []).map(Number).includes(userID) || groupIDs.some((ID) => groups.includes(ID))
}

export function mayReadCategory(demo: Demo, categoryID: number, userID: number): boolean {
  const readers = permissionOf(demo, categoryID, 'readPermission')
  return !readers || isAmong(demo, userID, readers)
}

export function approvalOf(demo: Demo, { categoryID }: Pick<DemoArticle, 'categoryID'>) {
  const path = pathTo(referenceOf(demo).handbookCategories, categoryID)
  const approvers = permissionOf(demo, categoryID, 'approvalPermission')
  // The count is looked up apart from the approvers, so the two may come from different
  // categories. An empty or zero count passes on to the category above, and 1 is the last resort.
  // Without approvers the count is 0, so no version has to wait.
  const count = path.findLast(({ fields }) => fields?.approveCount)?.fields?.approveCount
  return { approvers, count: approvers ? Number(count ?? 1) : 0 }
}

/** What the category says, the article's own list as well, or that alone. */
function isAllowed(demo: Demo, article: DemoArticle, kind: RightKind, userID: number): boolean {
  const { rights } = article.settings
  // Missing rights, or rights that are an array, give an empty setting; its base matches neither 2
  // nor 3, so the category alone decides.
  const setting = (rights && !Array.isArray(rights) && rights[kind]) || {}
  const isListed = isAmong(demo, userID, setting)
  if (Number(setting.base) === 2) return isListed
  const byCategory = { read: mayReadCategory, edit: mayWriteIn }[kind](demo, article.categoryID, userID)
  return byCategory || (Number(setting.base) === 3 && isListed)
}

export function rightsOn(demo: Demo, article: DemoArticle, userID: number) {
  const member = memberOf(demo, userID)
  const isInZub = zubIDsOf(member).includes(article.zubID)
  const isAdmin = isInZub && Boolean(member.record.isAdmin)
  const { createrID, approval } = currentOf(article)
  const isAuthor = isInZub && createrID === userID
  const { approvers } = approvalOf(demo, article)
  const isApprover = isInZub && approvers !== undefined && isAmong(demo, userID, approvers)
  // An article that has never been approved shows only to its author, its approvers and the administrators.
  const read =
    article.zubID === HELP_ZUB ||
    isAdmin ||
    isAuthor ||
    (isInZub && isAllowed(demo, article, 'read', userID) && (!approval || isApprover))
  const writes = hasRight(member, article.zubID, 'handbook', 'write')
  // Editing and approving depend on read, so an article a member cannot see cannot be changed by
  // them either.
  return {
    read,
    edit: read && (isAdmin || (writes && isAllowed(demo, article, 'edit', userID))),
    delete: isAdmin || isAuthor,
    approve: read && isApprover,
    administrate: isAdmin,
  }
}

type ArticleRight = keyof ReturnType<typeof rightsOn>

/** The article that a request names, if the member holds the right. */
export function requestedArticle(
  demo: Demo,
  ID: number,
  { userID }: Pick<Call, 'userID'>,
  right: ArticleRight = 'read',
): DemoArticle {
  const article = findArticle(demo, ID)
  if (!article) throw new Refusal(404, { success: false, error: 'not found' })
  if (!rightsOn(demo, article, userID)[right]) throw new Refusal(401, { success: false, error: 'no access' })
  return article
}
