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
  const set = path.findLast(({ fields }) => fields?.[name] != null)?.fields?.[name]
  return set ? set : undefined
}

function isAmong(demo: Demo, userID: number, set: WireRecipientSet): boolean {
  const { groupIDs } = memberOf(demo, userID)
  const groups = (set.groups ?? set.group ?? []).map(Number)
  return (set.user ?? []).map(Number).includes(userID) || groupIDs.some((ID) => groups.includes(ID))
}

export function mayReadCategory(demo: Demo, categoryID: number, userID: number): boolean {
  const readers = permissionOf(demo, categoryID, 'readPermission')
  return !readers || isAmong(demo, userID, readers)
}

export function mayEditIn(demo: Demo, categoryID: number, userID: number): boolean {
  const forest = referenceOf(demo).handbookCategories
  const root = pathTo(forest, categoryID)[0]
  const zubID = [...forest].find(([, own]) => own === root)?.[0] ?? 0
  const member = memberOf(demo, userID)
  if (!hasRight(member, zubID, 'handbook', 'write')) return false
  const editors = permissionOf(demo, categoryID, 'editPermission')
  return Boolean(member.record.isAdmin) || !editors || isAmong(demo, userID, editors)
}

export function approvalOf(demo: Demo, { categoryID }: DemoArticle) {
  const path = pathTo(referenceOf(demo).handbookCategories, categoryID)
  const approvers = permissionOf(demo, categoryID, 'approvalPermission')
  const count = path.findLast(({ fields }) => fields?.approveCount)?.fields?.approveCount
  return { approvers, count: approvers ? Number(count ?? 1) : 0 }
}

export function rightsOn(demo: Demo, article: DemoArticle, userID: number) {
  const member = memberOf(demo, userID)
  const isInZub = zubIDsOf(member).includes(article.zubID)
  const isAdmin = isInZub && Boolean(member.record.isAdmin)
  const isAuthor = currentOf(article).createrID === userID
  const isReader = isInZub && (isAdmin || mayReadCategory(demo, article.categoryID, userID))
  const read = isReader || article.zubID === HELP_ZUB
  const { approvers } = approvalOf(demo, article)
  return {
    read,
    edit: isReader && mayEditIn(demo, article.categoryID, userID),
    delete: isAdmin || (isInZub && isAuthor),
    approve: read && approvers !== undefined && isAmong(demo, userID, approvers),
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
