/*
 * Serves the changes that a detail screen makes to a work: switching labels, observing, passing it
 * on, setting the room status and finding its attachment pool, along with credit sums and repair
 * lists. Handlers look up the work, check the right of the caller and then change the shared
 * housekeeping state in place. Where somebody else is affected, the assigned user is notified.
 * Setting a room to dirty can also add new works, copied from the finished ones.
 */
import type { HousekeepingStatus } from '@/common/housekeeping/status/statuses'
import type { Api, Call } from '../api'
import { dayOfText, now } from '../clock'
import { memberOf, membersOfZub } from '../hotel/hotel'
import { notify } from '../notifications/notify'
import { badRequest, refuse } from '../refusals'
import { visibleTasks } from '../tasks/listing'
import { isClosed, stateOf } from '../tasks/states'
import { toEntry } from '../tasks/wire'
import { createPool, registerPoolFinder } from '../uploads/pools'
import { isInDays } from './days'
import type { DemoEntry, DemoWork } from './model'
import { housekeepingOf, mayOnWork, mayRead, workOf } from './state'
import { addWork, followUpOf, isFinished } from './stateMachine'
import { toDemoItem } from './toWire'
import { rolesOn, switchableLabels } from './workRights'

const ROOM_STATUSES: HousekeepingStatus[] = [
  'dirty',
  'pickup',
  'clean',
  'inspected',
  'out_of_service',
  'out_of_order',
]
const DAILY_CREDITS = 360

/** What the detail screen changes about a work, apart from its status. */
export function detailRoutes(api: Api): void {
  const { demo } = api
  const state = () => housekeepingOf(demo)

  function managed(workID: number, userID: number): DemoWork {
    const work = workOf(demo, workID)
    // Holding either right is enough. The callers go on without a check of their own, so they rely
    // on refuse not returning.
    return mayOnWork(demo, userID, work, 'manage', 'administrate') ? work : refuse('no permission')
  }

  function tellAssigned(work: DemoWork, actorID: number, text: string): void {
    const action = { actorID, actionType: 'statusChange', text }
    // An unassigned work has the userID 0, which the filter drops, so nobody is told.
    notify(demo, [work.userID].filter(Boolean), toDemoItem(demo, work), action)
  }

  function switchLabel(work: DemoWork, entry: DemoEntry | undefined, { body, userID }: Call, isOn: boolean) {
    const labelID = body.number('labelID')
    const offered = switchableLabels(demo, work, userID)[isOn ? 'activateableLabels' : 'deactivateableLabels']
    // A label that is offered to this user can be switched without further rights. Any other label
    // takes the right to manage the work.
    if (!offered.some(({ ID }) => ID === labelID)) managed(work.ID, userID)
    // The label is taken off all entries even when it is being added, so it ends up once in the
    // work, on the chosen entry, however often it is switched on.
    for (const each of work.entries) each.labelIDs = each.labelIDs.filter((ID) => ID !== labelID)
    if (isOn) {
      entry?.labelIDs.push(labelID)
      const label = state().labels.find(({ ID }) => ID === labelID)
      if (label?.notifyOnManualAssignment) tellAssigned(work, userID, `marked this: ${label.name}`)
    }
    return { success: true }
  }

  for (const [action, isOn] of Object.entries({ addLabel: true, removeLabel: false })) {
    api.post(`housekeeping/work/${action}`, (call) => {
      const work = workOf(demo, call.body.number('workGroupID'))
      // Without a reservation to go by, the last entry of the work receives the label.
      return switchLabel(work, work.entries.at(-1), call, isOn)
    })

    api.post(`housekeeping/unitStatus/${action}`, (call) => {
      const isOfReservation = ({ reservation }: DemoEntry) =>
        reservation?.ID === call.body.number('reservationID')
      const work =
        state().works.find(({ entries }) => entries.some(isOfReservation)) ?? refuse('reservation not found')
      return switchLabel(work, work.entries.find(isOfReservation), call, isOn)
    })
  }

  api.post('housekeeping/work/observe', ({ body, userID }) => {
    const work = workOf(demo, body.number('workID'))
    if (!mayRead(demo, userID, work)) refuse('no permission')
    // Taking the user out first keeps the ID from being listed twice when someone observes again.
    work.observerIDs = work.observerIDs.filter((ID) => ID !== userID)
    if (body.flag('observe')) work.observerIDs.push(userID)
    return { success: true, ownRole: rolesOn(work, userID) }
  })

  api.post('housekeeping/work/userCredits.json', ({ body }) => {
    const day = dayOfText(body.text('day'))
    const works = state().works.filter(
      (work) => work.day === day && work.routine.ID === body.number('routineID'),
    )
    // Only members with a work in this routine on this day are reported. Two works of 20 and 25
    // credits give such a member 45 assigned against a capacity of 360.
    const planned = membersOfZub(demo, body.number('zubID')).filter(({ ID }) =>
      works.some(({ userID }) => userID === ID),
    )
    const assigned = (ID: number) =>
      works.reduce((sum, work) => sum + (work.userID === ID ? work.credits : 0), 0)
    return {
      success: true,
      result: {
        creditsCapacity: Object.fromEntries(planned.map(({ ID }) => [ID, DAILY_CREDITS])),
        creditsAssigned: Object.fromEntries(planned.map(({ ID }) => [ID, assigned(ID)])),
      },
    }
  })

  api.post('housekeeping/work/passOnWork', ({ body, userID }) => {
    const workID = body.number('workID')
    const own = workOf(demo, workID)
    // Users may pass on what is assigned to them, but need the right to manage for the work of
    // others.
    const work = own.userID === userID ? own : managed(workID, userID)
    const { ID, name } = memberOf(demo, body.number('userID')).record
    const action = { actorID: userID, actionType: 'statusChange', text: `passed this on to ${name}` }
    // This has to come before the new assignment, while work.userID still names the former user,
    // so that both the former and the new one are told.
    notify(demo, [work.userID, ID].filter(Boolean), toDemoItem(demo, work), action)
    work.userID = ID
    return { success: true }
  })

  api.post('work-units/:unitID/status', ({ body, params, userID }) => {
    const work = managed(body.number('fromWorkID'), userID)
    const { unit } = work
    if (unit.ID !== params.number('unitID')) badRequest('the work is not of this unit')
    const status =
      ROOM_STATUSES.find((one) => one === body.text('housekeepingStatus')) ?? badRequest('no room status')
    unit.housekeepingStatus = status
    // A new array is built because a unit has no list until its first change by hand. The room
    // history reads these entries.
    unit.statusChanges = [...(unit.statusChanges ?? []), { status, userID, createTime: now() }]

    // A room that is dirty again needs another cleaning, and its inspection.
    const cleaning = work.previous ?? work
    // An inspection refers to its cleaning through previous, so either work leads to the cleaning
    // here. If that cleaning is not finished yet, it still covers the dirty room and nothing is
    // added.
    if (status !== 'dirty' || !isFinished(cleaning.workStatus)) return { success: true }
    // The pool ID is cleared so that the copy does not share attachments with the finished work. A
    // pool of its own is made when one is first asked for.
    const again = addWork(state(), { ...cleaning, workStatus: 'open', poolID: undefined })
    tellAssigned(again, userID, 'reopened this')
    const inspection = followUpOf(state(), cleaning)
    if (inspection)
      addWork(state(), { ...inspection, workStatus: 'waiting', previous: again, poolID: undefined })
    return { success: true, newWorkCreated: again.ID }
  })

  api.post('assetManagement/repairListByAsset', ({ body, userID }) => {
    const repairs = visibleTasks(demo, userID, ['REPAIR']).filter(
      ({ assetID, createTime }) =>
        assetID === body.number('assetID') && isInDays(createTime, body, 'minDate', 'maxDate'),
    )
    const listed = body.flag('filterOpenState')
      ? repairs.filter((repair) => !isClosed(stateOf(repair)))
      : repairs
    return { success: true, repairEvents: listed.map((repair) => toEntry(demo, repair, userID)) }
  })

  registerPoolFinder(demo, (target) =>
    target.text('type', '') === 'workGroup'
      ? (workOf(demo, target.number('ID')).poolID ??= createPool(demo))
      : undefined,
  )
}
