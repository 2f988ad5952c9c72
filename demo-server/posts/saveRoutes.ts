/*
 * Creates and edits posts of each kind through one reader of the form. contentIn turns the body
 * into post fields, with helpers for attachments, schedule and category; create hands the result
 * to addPost, and change writes it over the stored post. A helper that does not apply to the kind
 * returns an empty object, so an edit leaves those fields alone. Afterwards tell informs the
 * members concerned, unless the post is hidden or the request is silent. Ideas have one save
 * route, where an ideaID means an edit; the other kinds have two routes.
 */
import type { PostKind } from '@/posts/post/postKinds'
import type { Api, Call } from '../api'
import { DAY, now, timeOfText } from '../clock'
import type { Fields } from '../fields'
import { hasRight, memberOf } from '../hotel/hotel'
import { notify } from '../notifications/notify'
import { onceOut } from '../notifications/onceOut'
import { badRequest, refuse, Refusal } from '../refusals'
import type { Demo } from '../state'
import { audience } from '../tasks/task'
import { attachmentsOf, bindTicket, createPool, ticketsOf } from '../uploads/pools'
import { concernedBy, requestedPost } from './access'
import { ideaCategoriesOf } from './ideaCategories'
import { KINDS } from './kinds'
import { addPost, findPost, isHidden, type DemoPost } from './store'
import { toDemoItem, toPostDetail } from './wire'

const MAX_TITLE = 255
const DEACTIVATIONS = ['', 'datetime', 'activity', 'time'] as const
const PUBLISH_TIMES = ['now', 'datetime', 'publication'] as const

/** Reads "@1700000000". */
const instantOf = (text: string): number =>
  Number(/^@(\d+)$/.exec(text)?.[1] ?? badRequest(`${text} is not a time`))

/** News send their end in the member's own date format, which is the usual one for all members here. */
const deactivationTime = (kind: PostKind, text: string): number =>
  kind === 'handover' ? instantOf(text) : timeOfText(text)

/** It counts from the publication, or from when it is chosen later. Other edits do not prolong it. */
function endOfPeriod(days: number, createTime: number, before?: DemoPost): number {
  // An edit that changes neither the days nor the publication keeps the end. Going from 7 days to
  // 14 on a post that is already out gives now plus 14 days; on a post still to come, the days
  // count from its createTime.
  const isKept = before?.deactivateTime === days && before.createTime === createTime
  return isKept ? before.deactivateOn : Math.max(createTime, now()) + days * DAY
}

function scheduleIn(kind: PostKind, body: Fields, before?: DemoPost): Partial<DemoPost> {
  if (kind === 'idea') return {}
  const publishTime = body.oneOf('publishTime', PUBLISH_TIMES)
  const deactivate = body.oneOf('deactivate', DEACTIVATIONS)
  // A table of functions, so that only the chosen one reads the body: publishDate is needed for
  // datetime, but not for now. With publication an edited post keeps its createTime.
  const createTime = {
    now: () => now(),
    datetime: () => instantOf(body.text('publishDate')),
    publication: () => before?.createTime ?? now(),
  }[publishTime]()
  const deactivateTime = deactivate === 'time' ? body.number('deactivateTime') : 0
  const end = {
    '': () => 0,
    // Activity sets no fixed end; its number goes into deactivateActivity below.
    activity: () => 0,
    datetime: () => deactivationTime(kind, body.text('deactivateDate')),
    time: () => endOfPeriod(deactivateTime, createTime, before),
  }[deactivate]()
  return {
    createTime,
    deactivate,
    deactivateOn: end,
    deactivateActivity: deactivate === 'activity' ? body.number('deactivateActivity') : 0,
    deactivateTime,
  }
}

function categoryIn(demo: Demo, kind: PostKind, body: Fields, isDraft: boolean): Partial<DemoPost> {
  if (kind !== 'idea') return {}
  const category = ideaCategoriesOf(demo).list.find(
    ({ zubID, name }) => zubID === body.number('zubID') && name === body.text('chosenCategoryName', ''),
  )
  // A draft may still lack its category and gets 0, an ID that no category has.
  return { categoryID: category?.ID ?? (isDraft ? 0 : badRequest('unknown category')) }
}

/** Says in the server's way which fields it cannot take. */
function validate(title: string): void {
  if (title.length <= MAX_TITLE) return
  const fields = [{ name: 'title', valid: false }]
  throw new Refusal(409, { success: false, error: 'validationFailure', dataValidation: { fields } })
}

/** A new post also gets the attachments of the template that its form began with, the checklist included. */
function attachmentsIn(demo: Demo, body: Fields, before?: DemoPost): Partial<DemoPost> {
  const ticketID = body.text('ticket', '')
  const borrowed = attachmentsOf(demo, ticketsOf(demo).get(ticketID)?.poolID)
  // An edited post keeps its pool. The ?? makes createPool run only when there is none yet, so the
  // borrowed attachments go into new pools alone.
  const poolID = bindTicket(demo, ticketID, before?.poolID ?? createPool(demo, borrowed))
  // Read after the ticket is bound to the pool. Of several checklists the last one counts; with
  // none, Number gives NaN and the field becomes undefined.
  const checklist = attachmentsOf(demo, poolID).findLast(({ role }) => role === 'checklist')?.item
  return { poolID, checklistID: Number(checklist?.ID) || undefined }
}

function contentIn(demo: Demo, kind: PostKind, body: Fields, before?: DemoPost) {
  const isDraft = body.flag('isDraft')
  const title = body.text('title')
  validate(title)
  if (!isDraft && !title) badRequest('title is missing')
  if (!isDraft && body.number('public') < 0) badRequest('public is missing')
  const groups = body.numbers('groupRecipients')
  // On an edit these fields replace the stored ones, while fields not named here, such as likes or
  // archiverIDs, survive. If the form sends no type, a post that was not hidden keeps its own.
  return {
    title,
    text: body.text('text'),
    tags: body.text('tags', ''),
    zubID: body.number('zubID'),
    readPublic: body.number('public'),
    recipients: audience(body.numbers('recipients'), groups),
    additionalReaders: body.numbers('groupsAllowed'),
    recipientEdit: body.flag('recipientEdit'),
    templateID: body.number('templateID', 0) || null,
    type: body.text('type', '') || (before && !isHidden(before) ? before.type : ''),
    isDraft,
    ...attachmentsIn(demo, body, before),
    ...scheduleIn(kind, body, before),
    ...categoryIn(demo, kind, body, isDraft),
  }
}

export function saveRoutes(api: Api, kind: PostKind): void {
  const { demo } = api
  const { base } = KINDS[kind]

  function answerWith(post: DemoPost, userID: number) {
    return { success: true, [kind]: toPostDetail(demo, post, userID) }
  }

  function tell(post: DemoPost, { body, userID }: Call, text: string): void {
    if (isHidden(post) || body.flag('silent')) return
    // The action type hangs on this exact wording, so the text that change passes in must stay the
    // same.
    const actionType = text === 'edited this' ? 'edit' : 'create'
    onceOut(demo, post, () => {
      // The post may have been removed by the time the callback runs.
      if (!findPost(demo, kind, post.ID)) return
      notify(demo, concernedBy(demo, post), toDemoItem(demo, post), { actorID: userID, actionType, text })
    })
  }

  function create(call: Call) {
    const { body, userID } = call
    if (!hasRight(memberOf(demo, userID), body.number('zubID'), kind, 'write')) refuse('no access')
    const post = addPost(demo, { ...contentIn(demo, kind, body), kind, createrID: userID })
    tell(post, call, { news: 'posted this', idea: 'had this idea', handover: 'handed this over' }[kind])
    return answerWith(post, userID)
  }

  function change(call: Call, ID: number) {
    const { body, userID } = call
    const post = requestedPost(demo, kind, ID, call, 'edit')
    // contentIn finishes before anything is assigned, so a refused form leaves the post's fields
    // as they were.
    Object.assign(post, contentIn(demo, kind, body, post))
    post.updateHistory.push({ userID, createTime: now() })
    // After an edit that is not silent, only the editor counts as having read the post, so the
    // read figures in the ideas export start again from there.
    if (!body.flag('silent')) post.readTimes = { [userID]: now() }
    tell(post, call, 'edited this')
    return answerWith(post, userID)
  }

  if (kind === 'idea') {
    api.post('ideas/save', (call) =>
      call.body.has('ideaID') ? change(call, call.body.number('ideaID')) : create(call),
    )
    return
  }
  api.post(`${base}/create`, create)
  api.post(`${base}/change/:postID`, (call) => change(call, call.params.number('postID')))
}
