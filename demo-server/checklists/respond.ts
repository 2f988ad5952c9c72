/*
 * Records answers to checklist quests and takes the newest one back, for every family of items.
 * Both requests pass through `open`, which asks the family's registered host about the item and
 * declines with a 403 before anything is stored. `respond` then checks for conflicts with another
 * member's answer, stores the new one and tells the host, whose result is merged into the reply.
 */
import type { Call } from '../api'
import type { Fields } from '../fields'
import { Refusal } from '../refusals'
import type { Demo } from '../state'
import { bindTicket } from '../uploads/pools'
import { hostsOf, type Family } from './hosts'
import {
  answerable,
  answersOf,
  checklistOf,
  checklistsOf,
  instanceOf,
  isSettled,
  toWireAnswer,
  type Answer,
  type Owner,
} from './store'

const STATES = ['unset', 'process', 'done', 'problem', 'skipped'] as const

/**
 * A missing label becomes 0, as in instanceOf, so both spellings lead to the same answers.
 */
function ownerOf(family: Family, subject: Fields): Owner {
  if (family === 'handover') return { handoverID: subject.number('handoverID') }
  return family === 'tm2'
    ? { taskID: subject.number('taskID'), dayID: subject.number('dayID') }
    : { workID: subject.number('workID'), labelID: subject.number('labelID', 0) }
}

function decline(error: { key: string; description?: string; data?: object }): never {
  throw new Refusal(403, { success: false, errors: [error] })
}

/** The checklist and the item that a request names, once it is clear that the caller may work on them. */
function open(demo: Demo, family: Family, call: Call) {
  const subject = call.body.record('item')
  const checklist =
    checklistOf(demo, call.body.number('checklistID')) ?? decline({ key: 'checklistNotFound' })
  const item = hostsOf(demo).get(family)?.(subject, call) ?? decline({ key: 'itemNotFound' })
  // Comes before the other checks, so a request for an outdated checklist gets this key even if
  // the item also has an obstacle.
  if (item.checklistID !== checklist.ID) decline({ key: 'checklistNotFound' })
  if (item.obstacle) decline(item.obstacle)
  if (!item.mayAnswer) decline({ key: 'userIsNotARecipient' })

  const owner = ownerOf(family, subject)
  const userID = call.body.number('userID', call.userID)
  // If members 4 and 9 answer the same quest, "each" keeps two answers; in the other modes the
  // second meets the first one's.
  const isPerMember = (item.mode ?? checklist.mode) === 'each'
  // A function rather than a list, because `respond` must count again after storing.
  const answers = () =>
    answersOf(demo, checklist, owner).filter((answer) => !isPerMember || answer.userID === userID)
  return { checklist, item, owner, userID, answers }
}

export function respond(demo: Demo, family: Family, call: Call) {
  const { body } = call
  const { checklist, item, owner, userID, answers } = open(demo, family, call)
  const questID = body.number('questID')
  if (!checklist.quests.some(({ ID }) => ID === questID)) decline({ key: 'questNotFound' })
  const state = body.oneOf('state', STATES)

  const existing = answers().find((answer) => answer.questID === questID)
  // Whoever gave the present answer may change it without these checks.
  if (existing && existing.activeUserID !== call.userID) {
    const data = { questID, existingResponse: toWireAnswer(demo, existing) }
    const isUnset = existing.state === 'unset'
    const saysNothing = isUnset && !existing.comment && !existing.poolID
    // The request tells the time of the answer that its sender knew. If that is 100 and the stored
    // answer is from 160, the sender has not seen it; a missing or unreadable time counts as 0.
    const isUnseen = (Number(body.raw.curQuestResponseTime) || 0) < existing.createTime
    if (isUnseen && !saysNothing) decline({ key: 'otherResponseInMeantime', data })
    if (!isUnset && !item.mayOverride) decline({ key: 'noChangeAllowed', data })
  }

  // Without a ticket the earlier files stay. Earlier meta keys stay too unless the request sets
  // them anew.
  const answer: Answer = {
    instance: instanceOf(owner),
    questID,
    userID,
    activeUserID: call.userID,
    state,
    response: body.text('response', ''),
    comment: body.text('comment', ''),
    createTime: body.number('createTime', body.number('responseTime', Math.round(Date.now() / 1000))),
    meta: { ...existing?.meta, ...body.record('meta').raw },
    poolID: body.has('ticket') ? bindTicket(demo, body.text('ticket'), existing?.poolID) : existing?.poolID,
  }
  const settledCount = () => answers().filter(isSettled).length
  // Must be read before storing, since Object.assign changes the counted answer in place. With
  // five quests, a fifth "done" moves the count from 4 to 5 and completes the list.
  const settledBefore = settledCount()
  if (existing) Object.assign(existing, answer)
  else checklistsOf(demo).answers.push(answer)

  // Only the answer that settles the last quest completes the checklist; a note added afterwards does not.
  const isComplete = settledCount() > settledBefore && settledCount() === answerable(checklist).length
  return { success: true, changes: { new: [toWireAnswer(demo, answer)] }, ...item.onAnswer({ isComplete }) }
}

/** Takes back the newest answer of a checklist that is complete. */
export function setIncomplete(demo: Demo, family: Family, call: Call) {
  const { checklist, answers } = open(demo, family, call)
  const settled = answers().filter(isSettled)
  // An incomplete checklist is left alone. The filter above made a new array, so sorting does not
  // reorder the stored answers; at equal times the one stored later is taken.
  const reopened =
    settled.length < answerable(checklist).length
      ? []
      : settled.sort((a, b) => a.createTime - b.createTime).slice(-1)
  // Changes the stored answer itself. Its response, comment and files remain.
  for (const answer of reopened) answer.state = 'unset'
  return { success: true, changes: { new: reopened.map((answer) => toWireAnswer(demo, answer)) } }
}
