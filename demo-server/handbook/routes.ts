/*
 * Sets up the handbook: seeds it, makes its articles known as items and attaches the route groups.
 * The routes for reading, observing, reviewing and deleting are defined here, the others in
 * neighbouring modules. Here, each route that names an article gets it from requestedArticle,
 * which checks the right before anything is read or changed. Handlers then change the stored
 * article directly, so there is no separate step that saves it.
 */
import type { Api, Call } from '../api'
import { DAY, now } from '../clock'
import { pdf } from '../files/pdf'
import { HELP_ZUB } from '../hotel/ids'
import { registerItems } from '../items/registry'
import { markRead } from '../notifications/notify'
import { refuse } from '../refusals'
import { plainText } from '../tasks/names'
import { attachmentsOf } from '../uploads/pools'
import { isLocked } from '../writeLocks/routes'
import { approvalOf, requestedArticle, rightsOn } from './access'
import { approvalRoutes } from './approvalRoutes'
import { categoryRoutes } from './categoryRoutes'
import { importRoutes } from './importRoutes'
import { listCategory } from './listing'
import { moveRoutes } from './moveRoutes'
import { saveRoutes } from './saveRoutes'
import { seedHandbook } from './seed/seedHandbook'
import { articlesOf, currentOf, pendingOf, removeArticle, type DemoArticle } from './store'
import { hostArticleTemplates } from './templates'
import { versionRoutes } from './versionRoutes'
import { toArticle, toDemoItem } from './wire'

const LANGUAGES = [
  { ID: 'en_US.utf8.quivora', name: 'English' },
  { ID: 'de_DE.utf8.quivora', name: 'German' },
]
/**
 * The votes in favour that remove an article marked for deletion.
 */
const DELETION_VOTES = 2

/**
 * Returns a new list, so callers can take a member out and put them back without ever listing them
 * twice.
 */
const without = (IDs: number[], userID: number) => IDs.filter((ID) => ID !== userID)

function readRoutes(api: Api): void {
  const { demo } = api

  function answerOf(article: DemoArticle, userID: number) {
    // The feedback in the answer comes from the waiting version if there is one, otherwise from
    // the current one. The text and attachments are those of the current version either way.
    const pending = pendingOf(article)
    const { approvers, count } = approvalOf(demo, article)
    const currentUserRights = rightsOn(demo, article, userID)
    // The rights are split off so that spreading the settings does not send them to everyone; they
    // are put back only for members who may administrate.
    const { rights, ...settings } = article.settings
    return {
      success: true,
      isHelpZub: article.zubID === HELP_ZUB,
      article: {
        ...toArticle(demo, article),
        ...settings,
        ...(currentUserRights.administrate && { rights }),
        type: article.type,
        templateID: article.templateID,
      },
      feedback: (pending ?? currentOf(article)).feedback || null,
      meta: Object.keys(article.meta).length ? article.meta : [],
      attachements: attachmentsOf(demo, currentOf(article).poolID),
      approvalPermission: approvers ?? null,
      approvalCount: count,
      currentUserRights,
      isLocked: isLocked(demo, 'article', article.ID, userID),
    }
  }

  function detail(call: Call) {
    const article = requestedArticle(demo, call.params.number('articleID'), call)
    // Only the first opening is recorded; later ones keep the earlier time. A save that is not
    // minor clears the other readers' times, so their next opening counts as a first one again.
    article.readTimes[call.userID] ??= now()
    markRead(demo, call.userID, toDemoItem(demo, article))
    return answerOf(article, call.userID)
  }
  // Both verbs share one handler, so a GET records the reading and clears the notification too.
  api.post('article.json/:articleID', detail)
  api.get('article.json/:articleID', detail)

  api.post('handbook.json', (call) => listCategory(demo, call))
  api.post('article/getAvailableLanguages', () => ({ success: true, languages: LANGUAGES }))

  api.post('article.json/:articleID/langGroup', (call) => {
    const { langGroup } = requestedArticle(demo, call.params.number('articleID'), call)
    // Group 0 means no group. Without that check, all ungrouped articles would be returned as
    // translations of each other. The article itself is part of its group.
    const group = articlesOf(demo).filter((one) => langGroup > 0 && one.langGroup === langGroup)
    return { success: true, langGroup: group.map((one) => toArticle(demo, one)) }
  })

  api.post('article/getArticleVersionRead/:articleID', (call) => {
    const { readTimes } = requestedArticle(demo, call.params.number('articleID'), call)
    call.body.number('versionNumber')
    // Object keys are strings, so the member's ID is turned back into a number, while the time
    // goes out as a string.
    const recipients = Object.entries(readTimes).map(([ID, createTime]) => ({
      createrID: Number(ID),
      createTime: String(createTime),
      roles: [],
      userState: ['recipient'],
    }))
    return { success: true, recipients }
  })

  api.post('handbook/pdf/:articleID', (call) => {
    const { title, text } = currentOf(requestedArticle(demo, call.params.number('articleID'), call))
    const options = call.body.record('pdfOption')
    const fontSize = options.record('fontSize').number('point', 10)
    const isLandscape = options.text('format') === 'landscape'
    // Cuts the text into lines of at most 80 characters that end at a blank or at the end of the
    // text. The dot does not match a line break, so existing breaks are kept. An empty text
    // matches nothing, hence the fallback.
    const lines = plainText(text).match(/.{1,80}(\s|$)/g) ?? []
    call.response.attachment(`${title}.pdf`).send(pdf([title, '', ...lines], { fontSize, isLandscape }))
  })
}

function changeRoutes(api: Api): void {
  const { demo } = api

  api.post('article/observe', (call) => {
    const article = requestedArticle(demo, call.body.number('id'), call)
    // Observing an article also stops ignoring it. The member is taken out before being added, so
    // repeating the call changes nothing.
    article.ignorerIDs = without(article.ignorerIDs, call.userID)
    article.observerIDs = [...without(article.observerIDs, call.userID), call.userID]
    return { success: true }
  })
  // Both endpoints take the member out of the list first, and only ignore puts them back.
  for (const action of ['ignore', 'unignore']) {
    api.post(`article/${action}`, (call) => {
      const article = requestedArticle(demo, call.body.number('id'), call)
      const others = without(article.ignorerIDs, call.userID)
      article.ignorerIDs = action === 'ignore' ? [...others, call.userID] : others
      return { success: true }
    })
  }

  for (const action of ['review', 'updateReview']) {
    api.post(`article/${action}`, (call) => {
      const article = requestedArticle(demo, call.body.number('articleID'), call, 'edit')
      // The next review counts from now, not from the date that was due: with an interval of 7, it
      // falls seven days after this call, however late the review was.
      article.reviewStartDate = now() + (article.reviewInterval ?? 30) * DAY
      return { success: true }
    })
  }

  api.get('article/delete/:articleID', (call) => {
    // This removes the article at once, without the votes that the deletion approval below
    // collects.
    removeArticle(demo, requestedArticle(demo, call.params.number('articleID'), call, 'delete'))
    return { success: true }
  })

  api.post('article.json/:articleID/getDeletionApprovals', (call) => {
    const article = requestedArticle(demo, call.params.number('articleID'), call, 'administrate')
    const deletionApprovals = Object.entries(article.deletionVotes).map(([ID, isFor]) => ({
      reviewerID: Number(ID),
      reviewResult: isFor ? 'approveDeletion' : 'declineDeletion',
    }))
    return { success: true, deletionApprovals, deletionApprovalCount: DELETION_VOTES }
  })
  api.post('article.json/:articleID/deletionApproval', (call) => {
    const article = requestedArticle(demo, call.params.number('articleID'), call, 'administrate')
    // Votes count only while the article is marked for deletion.
    if (!article.trashUserID) refuse('not marked for deletion')
    const isFor = call.body.flag('approval')
    // Votes are kept by member, so voting again replaces the earlier vote and one administrator
    // cannot reach the number alone.
    article.deletionVotes[call.userID] = isFor
    // A single vote against ends the matter: the mark and all votes are cleared, and a later
    // attempt starts from nothing.
    if (!isFor) Object.assign(article, { trashUserID: null, deletionVotes: {} })
    else if (Object.values(article.deletionVotes).filter(Boolean).length >= DELETION_VOTES) {
      removeArticle(demo, article)
    }
    return { success: true }
  })
}

/** The handbooks of both hotels. */
export function handbookRoutes(api: Api): void {
  const { demo } = api
  seedHandbook(demo)
  hostArticleTemplates(demo)
  // The items are given as a function, so articles that are created or removed later are taken
  // into account whenever it runs.
  registerItems(demo, () => articlesOf(demo).map((article) => toDemoItem(demo, article)))
  readRoutes(api)
  changeRoutes(api)
  approvalRoutes(api)
  versionRoutes(api)
  saveRoutes(api)
  categoryRoutes(api)
  moveRoutes(api)
  importRoutes(api)
}
