/*
 * Serves the moments: listing, reading, saving, deleting, observing and ignoring them, and the
 * comments below them. At setup it fills in the demo moments and makes the list known to the item
 * registry. Handlers for a single moment fetch it through one lookup that also checks reading
 * rights, and changes to its content go through a second, stricter one. Saving a new moment tells
 * its readers.
 */
import type { Api, Call } from '../api'
import { now } from '../clock'
import { serveComments } from '../comments/serveComments'
import { hasRight, memberOf } from '../hotel/hotel'
import { registerItems } from '../items/registry'
import { markRead, notify } from '../notifications/notify'
import { pageOf } from '../paging'
import { badRequest, refuse, Refusal } from '../refusals'
import { plainText } from '../tasks/names'
import { attachmentsOf, bindTicket } from '../uploads/pools'
import { seedMoments } from './seed'
import {
  addMoment,
  concernedBy,
  mayRead,
  momentsOf,
  poolKeyOf,
  readersIn,
  toDemoItem,
  toWire,
  type DemoMoment,
} from './store'

export function momentRoutes(api: Api): void {
  const { demo } = api
  const state = momentsOf(demo)
  seedMoments(demo)
  // Reads `state.list` at each call. A copy of the array taken here would go stale, as deleting
  // puts a new array in its place.
  registerItems(demo, () => state.list.map((moment) => toDemoItem(demo, moment)))

  // Ends the request with 404 for an unknown ID and 401 for a moment that the caller may not read,
  // so handlers can use the result without further checks.
  function requested(ID: number, { userID }: Call): DemoMoment {
    const moment = state.list.find((one) => one.ID === ID)
    if (!moment) throw new Refusal(404, { success: false, error: 'not found' })
    if (!mayRead(demo, moment, userID)) throw new Refusal(401, { success: false, error: 'no access' })
    return moment
  }

  const isOwner = ({ createrID }: DemoMoment, { userID }: Call) =>
    createrID === userID || Boolean(memberOf(demo, userID).record.isAdmin)

  // Reading rights come first, so an admin too must be able to read a moment before changing it.
  function owned(ID: number, call: Call): DemoMoment {
    const moment = requested(ID, call)
    return isOwner(moment, call) ? moment : refuse('no access')
  }

  api.post('moments.json', ({ body, userID }) => {
    // A filter that the request leaves out falls back to the moment's own value and so matches
    // every moment. With only zubID given, moments of all authors in that zub are listed.
    const all = state.list
      .filter(
        (moment) =>
          mayRead(demo, moment, userID) &&
          moment.zubID === body.number('zubID', moment.zubID) &&
          moment.createrID === body.number('createrID', moment.createrID),
      )
      .sort((a, b) => b.createTime - a.createTime)
    const { entries, ...paging } = pageOf(all, body, 10)
    return { success: true, moments: entries.map((moment) => toWire(demo, moment, userID)), ...paging }
  })

  api.get('moments.json/:momentID', (call) => {
    const moment = requested(call.params.number('momentID'), call)
    // A fetch in the background must not count as the member having read the moment.
    if (!call.query.flag('background')) markRead(demo, call.userID, toDemoItem(demo, moment))
    return { success: true, moment: toWire(demo, moment, call.userID) }
  })

  api.post('moments/save', (call) => {
    const { body, userID } = call
    const text = body.text('text')
    const zubID = body.number('zubID')
    // Ownership is checked before the ticket is bound, so a stranger's request cannot touch the
    // attachments of an existing moment.
    const changed = body.has('momentID') ? owned(body.number('momentID'), call) : undefined
    const poolID = bindTicket(demo, body.text('ticket', ''), changed?.poolID)
    // Pictures or attachments can stand without words. The check needs the pool from the line
    // above, which for a changed moment carries on from the pool it had.
    if (!plainText(text) && !text.includes('<img') && !attachmentsOf(demo, poolID).length)
      badRequest('the moment is empty')
    // An edit replaces text and pool but keeps author and time. It returns before the notice
    // below, so readers hear of a moment only when it is new.
    if (changed) {
      if (changed.zubID !== zubID) badRequest("zubID is not the moment's")
      Object.assign(changed, { text, poolID })
      return { success: true }
    }
    if (!hasRight(memberOf(demo, userID), zubID, 'moment', 'write')) refuse('no access')
    const moment = addMoment(demo, { zubID, createrID: userID, createTime: now(), text, poolID })
    notify(demo, readersIn(demo, zubID), toDemoItem(demo, moment), {
      actorID: userID,
      actionType: 'addMoment',
      text: 'shared this',
      quote: plainText(text),
    })
    return { success: true }
  })

  api.post('moments/delete/:momentID', (call) => {
    const ID = call.params.number('momentID')
    // The ID comes twice, in the path and in the body, and both have to agree before anything is
    // deleted.
    if (call.body.number('momentID') !== ID) badRequest('momentID is not that of the path')
    const deleted = owned(ID, call)
    state.list = state.list.filter((moment) => moment !== deleted)
    return { success: true }
  })

  api.get('moments/observe/:momentID', (call) => {
    const moment = requested(call.params.number('momentID'), call)
    // The set keeps a member who observes twice from being listed twice.
    moment.observerIDs = [...new Set([...moment.observerIDs, call.userID])]
    return { success: true, moment: toWire(demo, moment, call.userID) }
  })

  for (const action of ['ignore', 'unignore']) {
    api.post(`moments/${action}`, (call) => {
      const moment = requested(call.body.number('id'), call)
      // The caller is taken out first in both cases, so repeating a request changes nothing: with
      // [3, 7], ignoring by 7 gives [3, 7] again and unignoring gives [3].
      const others = moment.ignorerIDs.filter((ID) => ID !== call.userID)
      moment.ignorerIDs = action === 'ignore' ? [...others, call.userID] : others
      return { success: true, moment: toWire(demo, moment, call.userID) }
    })
  }

  // Runs the same access check as the other routes, so comments are open only to those who can
  // read the moment. Closing is left to its owner or an admin.
  serveComments(api, 'moments', (call) => {
    const moment = requested(call.body.number('subjectID'), call)
    return {
      key: poolKeyOf(moment),
      item: toDemoItem(demo, moment),
      concernedIDs: concernedBy(demo, moment),
      mayClose: isOwner(moment, call),
      actionTypes: { mention: 'momentMentionUser', comment: 'commentMoment' },
      // A function, so the moment is converted when the answer is asked for and not while this
      // object is built.
      answer: () => (call.body.flag('includeMoment') ? { moment: toWire(demo, moment, call.userID) } : {}),
    }
  })
}
