import type { WireArticle, WireVersion } from '@/handbook/article/articleRecord'
import type { DemoItem } from '../items/registry'
import { referenceOf } from '../reference/seed'
import { pathTo } from '../reference/tree'
import type { Demo } from '../state'
import { plainText } from '../tasks/names'
import { embedAttachments } from '../uploads/pools'
import { rightsOn } from './access'
import { currentOf, pendingOf, type DemoArticle, type DemoVersion } from './store'

export function toVersion(demo: Demo, version: DemoVersion, withText = true): WireVersion {
  const { text, poolID, approverIDs, feedback: _, ...own } = version
  return {
    ...own,
    ...(withText && { text, ...embedAttachments(demo, poolID) }),
    approvals: approverIDs.map((reviewerID) => ({ reviewerID })),
  }
}

const rolesOf = (userIDs: number[], role: string) =>
  Object.fromEntries(userIDs.map((userID) => [userID, [role]]))

export function toArticle(demo: Demo, article: DemoArticle): WireArticle {
  const { ID, zubID, categoryID, langGroup, lang, trashUserID, reviewStartDate, reviewInterval } = article
  const current = currentOf(article)
  const pending = pendingOf(article)
  const awaited = article.versions.findLast(({ approval }) => approval)
  return {
    ID,
    zubID,
    categoryID,
    langGroup,
    lang,
    trashUserID,
    reviewStartDate,
    reviewInterval,
    itemType: 'article',
    parents: pathTo(referenceOf(demo).handbookCategories, categoryID).map(({ ID, name }) => ({ ID, name })),
    curentVersion: toVersion(demo, current),
    pendingVersion: pending ? toVersion(demo, pending) : null,
    currentVersionID: current.ID,
    approvalVersion: awaited?.ID ?? 0,
    roles: { ...rolesOf(article.observerIDs, 'OBSERVER'), ...rolesOf(article.ignorerIDs, 'IGNORER') },
  }
}

export function toDemoItem(demo: Demo, article: DemoArticle): DemoItem {
  const { title, text, createrID, createTime } = currentOf(article)
  return {
    itemType: 'article',
    itemID: article.ID,
    zubID: article.zubID,
    title,
    text: plainText(text),
    authorID: createrID,
    createTime,
    isVisibleTo: (userID) => rightsOn(demo, article, userID).read,
  }
}
