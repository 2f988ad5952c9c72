/*
 * Serves the requests about single works: showing one, changing its status, claiming it and giving
 * it back. Each handler looks the work up, checks the member's right to it and only then changes
 * anything or tells others. The rules of the status change itself lie in the state machine, which
 * also updates the neighbouring works and the room.
 */
import type { Api } from '../api'
import { now } from '../clock'
import { embedComments } from '../comments/store'
import { markRead, notify } from '../notifications/notify'
import { badRequest, refuse } from '../refusals'
import { bindTicket } from '../uploads/pools'
import type { DemoWork } from './model'
import { housekeepingOf, isTheirsToDo, mayChange, mayRead, workOf } from './state'
import { changeStatus, followUpOf, isRequestedStatus } from './stateMachine'
import { detailsToWire, toDemoItem } from './toWire'
import { rolesOn, switchableLabels } from './workRights'

export function workRoutes(api: Api): void {
  const { demo } = api

  api.post('housekeeping/work/details', ({ body, userID }) => {
    const work = workOf(demo, body.number('workID'))
    if (!mayRead(demo, userID, work)) refuse('work not found')
    markRead(demo, userID, toDemoItem(demo, work))
    return {
      success: true,
      work: { ...detailsToWire(demo, work), commentPool: embedComments(demo, `work:${work.ID}`, userID) },
      ...switchableLabels(demo, work, userID),
      canChangeStatus: mayChange(demo, userID, work),
      canSetWorkStatus: isTheirsToDo(demo, userID, work),
      mobileTags: work.unit.tagCodes.map((code) => ({ code })),
      ownRole: rolesOn(work, userID),
    }
  })

  api.post('housekeeping/allocatedWork/status', ({ body, userID }) => {
    const state = housekeepingOf(demo)
    const work = workOf(demo, body.number('workID'))
    const status = body.text('status')
    if (!isRequestedStatus(status)) badRequest(`${status} is not a status`)
    const followUp = followUpOf(state, work)
    // A work is sent back by whoever inspects it.
    if (!mayChange(demo, userID, (status === 'rework' && followUp) || work)) refuse('no permission')

    const result = status === 'rework' ? body.text('result') : undefined
    // Throws if the work's present status does not allow the change. It therefore comes before the
    // ticket and the notices, which a refused request must not touch.
    changeStatus(state, work, status, { userID, createTime: now(), result })
    if (body.has('ticket')) work.poolID = bindTicket(demo, body.text('ticket'), work.poolID)

    const tell = (about: DemoWork, text: string) => {
      // A userID of 0 stands for nobody and is filtered out. The observers are those of the
      // changed work, even when the notice is about its neighbour.
      const members = [about.userID, ...work.observerIDs].filter(Boolean)
      notify(demo, members, toDemoItem(demo, about), { actorID: userID, actionType: 'statusChange', text })
    }
    if (status === 'rework') tell(work, 'sent this back')
    if (status === 'open') tell(work, 'reopened this')
    // A finished cleaning is announced to the member who has the inspection, as a notice about the
    // inspection. A finished inspection is announced to the member who cleaned. A work without
    // neighbours is reported as itself.
    if (status === 'done')
      tell(followUp ?? work.previous ?? work, work.previous ? 'inspected this' : 'finished this')
    return { success: true, timeRemaining: 0 }
  })

  api.post('housekeeping/workGroups/:workID/accept', ({ params, userID }) => {
    const work = workOf(demo, params.number('workID'))
    if (!isTheirsToDo(demo, userID, work)) refuse('Somebody else has claimed this work')
    // Claiming sets the member only; the status stays as it is until the work is begun.
    work.userID = userID
    markRead(demo, userID, toDemoItem(demo, work))
    return { success: true }
  })

  api.post('housekeeping/workGroups/:workID/unassign', ({ params, userID }) => {
    const work = workOf(demo, params.number('workID'))
    if (!mayChange(demo, userID, work)) refuse('no permission')
    const action = { actorID: userID, actionType: 'statusChange', text: 'unassigned this' }
    // Has to come before the userID is cleared, since both the recipient and the item's author are
    // read from it.
    notify(demo, [work.userID].filter(Boolean), toDemoItem(demo, work), action)
    work.userID = 0
    return { success: true }
  })
}
