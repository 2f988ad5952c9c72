/*
 * Lets approvers accept or decline the latest pending version, and lets its author discard one
 * that is not approved. Approvals gather on the version until the count from its category is
 * reached.
 */
import type { Api } from '../api'
import { notify } from '../notifications/notify'
import { refuse } from '../refusals'
import { approvalOf, requestedArticle } from './access'
import { currentOf, pendingOf, removeArticle } from './store'
import { toDemoItem } from './wire'

/** Versions that wait for an approver. */
export function approvalRoutes(api: Api): void {
  const { demo } = api

  api.post('article/approveArticle', (call) => {
    const { body, userID } = call
    const article = requestedArticle(demo, body.number('articleID'), call, 'approve')
    const awaited = article.versions.findLast(({ approval }) => approval === 'pending')
    if (!awaited) return refuse('nothing to approve')
    const isApproved = body.flag('approval')
    if (isApproved) {
      // The set keeps one approver from counting twice: with a count of 2, a second approval by
      // the same member leaves the length at 1 and the version pending.
      awaited.approverIDs = [...new Set([...awaited.approverIDs, userID])]
      if (awaited.approverIDs.length >= approvalOf(demo, article).count) awaited.approval = ''
    } else {
      // A declined version stays with its feedback, until its author discards it or a new save
      // replaces it.
      awaited.approval = 'declined'
      awaited.feedback = body.text('infoText', '')
    }
    notify(demo, [awaited.createrID], toDemoItem(demo, article), {
      actorID: userID,
      actionType: isApproved ? 'approve' : 'decline',
      text: isApproved ? 'approved your changes' : 'declined your changes',
    })
    return { success: true }
  })

  api.post('article/finallyDeclineArticle', (call) => {
    const article = requestedArticle(demo, call.body.number('articleID'), call)
    const discarded = pendingOf(article) ?? currentOf(article)
    // An approved version has an empty approval, so it can never be discarded here.
    if (!discarded.approval || discarded.createrID !== call.userID) refuse('nothing to discard')
    article.versions = article.versions.filter((version) => version !== discarded)
    const articleDeleted = article.versions.length === 0
    if (articleDeleted) removeArticle(demo, article)
    return { success: true, articleDeleted }
  })
}
