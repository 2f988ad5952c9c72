/*
 * Creates and changes articles. Both routes settle the category, have save add a version and take
 * the settings from the request, then have tell notify the members concerned. The order matters:
 * save looks up the approvers by the article's category, and tell reads from the saved version
 * whether it has to wait for them. Invalid input is refused by throwing, which ends the request.
 */
import type { Api, Call } from '../api'
import { DAY, now } from '../clock'
import type { Fields } from '../fields'
import { hasRight, memberOf, membersOfZub } from '../hotel/hotel'
import { GROUP, ZUB } from '../hotel/ids'
import { notify } from '../notifications/notify'
import { referenceOf } from '../reference/seed'
import { pathTo } from '../reference/tree'
import { badRequest, refuse, Refusal } from '../refusals'
import type { Demo } from '../state'
import { attachmentsOf, bindTicket, createPool, ticketsOf } from '../uploads/pools'
import { approvalOf, isAmong, mayWriteIn, requestedArticle } from './access'
import {
  addArticle,
  addVersion,
  currentOf,
  isHidden,
  removeArticle,
  type DemoArticle,
  type DemoVersion,
} from './store'
import { toArticle, toDemoItem } from './wire'

const MAX_TITLE = 255
const TELLS = ['creater', 'editors', 'everyone', 'individualSelection'] as const

/** Says in the server's way which fields it cannot take. */
function validate(title: string): void {
  // A title of 255 characters passes, one of 256 is refused.
  if (title.length <= MAX_TITLE) return
  const fields = [{ name: 'title', valid: false }]
  throw new Refusal(409, { success: false, error: 'validationFailure', dataValidation: { fields } })
}

function rightsIn(body: Fields, before: DemoArticle['settings']): DemoArticle['settings']['rights'] {
  // Without base, the request says nothing about rights and the earlier ones stay. With it, they
  // are replaced as a whole, for reading and editing together.
  if (!body.has('base')) return before.rights
  const external = body.record('includeExternalUsers')
  const rightOf = (kind: string) => ({
    base: body.record('base').number(kind),
    user: body.record('userRights').numbers(kind),
    groups: body.record('groupRights').numbers(kind),
  })
  return {
    read: rightOf('read'),
    edit: rightOf('edit'),
    includeExternals: { read: external.flag('read'), edit: external.flag('edit') },
  }
}

/**
 * The settings are built anew from the request; only the rights can be carried over from before.
 */
function settingsIn(body: Fields, before: DemoArticle['settings']): DemoArticle['settings'] {
  const reviewers = body.record('reviewRecipients')
  // One unknown word makes the whole request invalid instead of being dropped.
  return {
    notify: body.list('notify').map((word) => TELLS.find((one) => one === word) ?? badRequest('notify')),
    recipients: body.numbers('recipients'),
    groupRecipients: body.numbers('groupRecipients'),
    rights: rightsIn(body, before),
    reviewRate: body.text('reviewRate', 'Monthly'),
    reviewRecipients: { users: reviewers.numbers('users'), groups: reviewers.numbers('groups') },
    notifyCreatorForReview: body.flag('notifyCreatorForReview'),
    versionDeletionDays: body.number('versionDeletionDays', 0) || null,
  }
}

/** The next day on which somebody has to read the article again. */
function nextReview(body: Fields): number | null {
  if (!body.has('reviewStartDate')) return null
  const period = body.number('reviewInterval', 30) * DAY
  const start = body.number('reviewStartDate')
  // A start in the past is moved on by whole periods until it lies after now. With a period of 7
  // days and a start 10 days ago, two periods are added and the review falls in 4 days. The added
  // 1 makes a start of exactly now move on by a full period.
  return start > now() ? start : start + Math.ceil((now() - start + 1) / period) * period
}

/** Without a category, the main one is meant. Whoever may edit an article may leave it where it is. */
function categoryIn(demo: Demo, body: Fields, userID: number, before?: number): number {
  const { handbookCategories } = referenceOf(demo)
  const root = handbookCategories.get(body.number('zubID')) ?? badRequest('unknown zub')
  const categoryID = body.number('category', root.ID)
  // The category must lie in the tree of the zub that was sent, so an article cannot end up in
  // another hotel's handbook.
  if (pathTo(handbookCategories, categoryID)[0] !== root) badRequest('unknown category')
  return categoryID === before ||
    mayWriteIn(demo, categoryID, userID) ||
    memberOf(demo, userID).record.isAdmin
    ? categoryID
    : refuse('no access')
}

/** Older versions keep their files, so each has a pool of its own. */
function poolIn(demo: Demo, body: Fields, before?: DemoVersion): number {
  const ticketID = body.text('ticket', '')
  // A change starts from the attachments of the version before it; only a new article takes them
  // from the ticket's pool.
  const source = before?.poolID ?? ticketsOf(demo).get(ticketID)?.poolID
  return bindTicket(demo, ticketID, createPool(demo, attachmentsOf(demo, source)))
}

function save(demo: Demo, article: DemoArticle, { body, userID }: Call, before?: DemoVersion): void {
  const title = body.text('title')
  validate(title)
  if (!body.flag('isDraft') && !title.trim()) badRequest('title is missing')
  const { approvers, count } = approvalOf(demo, article)
  // An author who is also an approver gives the first approval by saving. With a count of 1 the
  // version is in force at once; with 2 it waits for one more.
  const approverIDs = approvers && isAmong(demo, userID, approvers) ? [userID] : []
  // The new version replaces one that still waits for its approval.
  article.versions = isHidden(article) ? [] : article.versions.filter(({ approval }) => !approval)
  // Versions that were pending or declined have been dropped by now, so a version is minor only if
  // an approved one remains and the request does not ask for a new version. The caller picked
  // before ahead of that, so its files are still found even if it was just dropped.
  addVersion(demo, article, {
    title,
    text: body.text('text'),
    tags: body.text('tags'),
    createrID: userID,
    poolID: poolIn(demo, body, before),
    isMinor: article.versions.length > 0 && !body.flag('newVersion'),
    approverIDs,
    approval: !isHidden(article) && approverIDs.length < count ? 'pending' : '',
  })
  article.lang = body.text('lang', article.lang)
  article.langGroup = body.number('langGroup', 0)
  article.templateID = body.number('templateID', 0) || null
  article.settings = settingsIn(body, article.settings)
  article.reviewStartDate = nextReview(body)
  // No interval is stored as null, for which the review routes take 30 days.
  article.reviewInterval = body.number('reviewInterval', 0) || null
  // A minor change is nothing that its readers would have to read again.
  if (!currentOf(article).isMinor) article.readTimes = { [userID]: now() }
}

/** Notifies those who have to approve the article; if nobody has to, those whom its author wants to tell. */
function tell(demo: Demo, article: DemoArticle, userID: number, isNew: boolean): void {
  // Nobody hears of a hidden article.
  if (isHidden(article)) return
  const members = membersOfZub(demo, article.zubID).map(({ ID }) => ID)
  const { notify: told, recipients, groupRecipients } = article.settings
  const isWaiting = article.versions.at(-1)?.approval === 'pending'
  const { approvers } = approvalOf(demo, article)
  const chosen = { user: recipients, group: groupRecipients }
  // Values are taken so that a list, an object and missing settings can all be read in the same
  // way.
  const words = Object.values(told ?? {})
  const concerned = members.filter((ID) => {
    if (isWaiting) return approvers !== undefined && isAmong(demo, ID, approvers)
    return words.includes('everyone') || (words.includes('individualSelection') && isAmong(demo, ID, chosen))
  })
  // Once a version is in force, the authors of all remaining versions are told as well, whatever
  // the settings say. While it waits, only the approvers are.
  const authors = isWaiting ? [] : article.versions.map(({ createrID }) => createrID)
  notify(demo, [...concerned, ...authors], toDemoItem(demo, article), {
    actorID: userID,
    actionType: isNew ? 'create' : 'edit',
    text: isWaiting ? 'asks you to approve this' : isNew ? 'wrote this' : 'changed this',
  })
}

export function saveRoutes(api: Api): void {
  const { demo } = api

  api.post('article/create', (call) => {
    const { body, userID } = call
    const zubID = body.number('zubID')
    if (!hasRight(memberOf(demo, userID), zubID, 'handbook', 'write')) refuse('no access')
    const type = body.text('type', '') === 'TEMPLATE' ? 'TEMPLATE' : ''
    const article = addArticle(demo, { zubID, categoryID: categoryIn(demo, body, userID), type })
    // The article has to exist before save can add a version to it. If save refuses, for instance
    // because the title is missing, the article is taken out again so that none without a version
    // stays behind, and the refusal goes on to the caller.
    try {
      save(demo, article, call)
    } catch (refusal) {
      removeArticle(demo, article)
      throw refusal
    }
    tell(demo, article, userID, true)
    return { success: true, article: toArticle(demo, article) }
  })

  api.post('article/change/:articleID', (call) => {
    const { body, userID, params } = call
    const article = requestedArticle(demo, params.number('articleID'), call, 'edit')
    // The latest version counts even if it is still pending, so a further change builds on the
    // attachments of the waiting one.
    const before = article.versions.at(-1) ?? currentOf(article)
    // The category is set before saving, so the approvers of the new category decide, not those of
    // the old. The present category is passed along because staying there needs no right to write
    // in it.
    article.categoryID = categoryIn(demo, body, userID, article.categoryID)
    save(demo, article, call, before)
    tell(demo, article, userID, false)
    return { success: true, article: toArticle(demo, article) }
  })

  api.post('handbook/alwaysAllowedToRead', ({ body }) => {
    // All four answers name the same single group, which depends only on the zub.
    const admins = { user: [], groups: [body.number('zubID') === ZUB.city ? GROUP.admin : GROUP.resortAdmin] }
    return {
      success: true,
      notPublicRead: admins,
      notPublicEdit: admins,
      minimumRead: admins,
      minimumEdit: admins,
    }
  })
}
