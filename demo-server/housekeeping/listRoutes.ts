/*
 * Answers the lists of works for a day: those of one user, the ppm works of the caller, all works
 * of a zub, and the status changes made to them. The routes start from the works of the day,
 * narrow them by routine, status or user, and convert what is left. Only the list by user can be
 * ordered by urgency.
 */
import type { WorkStatus } from '@/common/housekeeping/status/statuses'
import type { Api } from '../api'
import { dayOfText } from '../clock'
import type { DemoWork } from './model'
import { housekeepingOf, isTheirsToDo, variantIn } from './state'
import { isFinished } from './stateMachine'
import { labelIDsOf, workToWire } from './toWire'

/** What is under way comes first, what cannot be done now later, and what is finished last. */
const URGENCY: WorkStatus[] = [
  'in_progress',
  'paused',
  'rework',
  'open',
  'waiting',
  'delay',
  'inspection_pending',
  'done',
]
const NO_PRIORITY = 5

export function listRoutes(api: Api): void {
  const { demo } = api
  // Filtering gives a new array, so sorting the result in place leaves the order of the stored
  // works alone.
  const worksOn = (date: string) => housekeepingOf(demo).works.filter(({ day }) => day === dayOfText(date))
  const toWire = (works: DemoWork[]) => works.map((work) => workToWire(demo, work))

  function priorityOf(work: DemoWork): number {
    const labelIDs = work.entries.flatMap((entry) => labelIDsOf(demo, work, entry))
    const labels = housekeepingOf(demo).labels.filter(({ ID }) => labelIDs.includes(ID))
    // The lowest number wins: labels with priorities 2 and none give 2. A work without labels
    // counts as 5, which is also the upper limit.
    return Math.min(NO_PRIORITY, ...labels.map(({ priority }) => Number(priority ?? NO_PRIORITY)))
  }
  // Priority matters only between works of equal status, where the first difference is 0. Paused
  // comes before open whatever their labels, while two open works with priorities 2 and 5 give -3,
  // so the first one leads.
  const byPriority = (a: DemoWork, b: DemoWork) =>
    URGENCY.indexOf(a.workStatus) - URGENCY.indexOf(b.workStatus) || priorityOf(a) - priorityOf(b)

  api.post('housekeeping/allocatedWork/getByUser', ({ body }) => {
    const zubIDs = [body.number('zubID'), ...body.numbers('otherZubs')]
    // A routineID or filterStatus that is not sent defaults to the value of the work being tested,
    // so that condition holds for every work.
    const works = worksOn(body.text('day'))
      .filter(({ routine }) => routine.variant === variantIn(body, 'basicSettingsType'))
      .filter(
        ({ routine }) =>
          zubIDs.includes(routine.zubID) && routine.ID === body.number('routineID', routine.ID),
      )
      .filter(({ workStatus }) => workStatus === body.text('filterStatus', workStatus))
      .filter((work) => isTheirsToDo(demo, body.number('userID'), work))
    return {
      success: true,
      workList: toWire(body.text('orderBy') === 'priority' ? works.sort(byPriority) : works),
    }
  })

  api.get('ppm/workGroups/mine', ({ query, userID }) => {
    const filter = query.text('statusFilter')
    const works = worksOn(query.text('day'))
      .filter((work) => work.routine.variant === 'ppm' && isTheirsToDo(demo, userID, work))
      .filter(({ workStatus }) => (filter === 'open' ? !isFinished(workStatus) : workStatus === filter))
    return { success: true, workGroups: toWire(works) }
  })

  api.post('housekeeping/works.json', ({ body }) => ({
    success: true,
    workList: toWire(
      worksOn(body.text('day')).filter(
        ({ routine }) =>
          routine.zubID === body.number('zubID') && routine.variant === variantIn(body, 'basicSettingsType'),
      ),
    ),
  }))

  api.post('housekeeping/workStatusChange.json', ({ body }) => {
    // The day comes from startTime and selects works by their own day, not by the time of the
    // changes.
    const changes = worksOn(body.text('startTime'))
      .filter(({ routine }) => routine.zubID === body.number('zubID'))
      .filter(({ routine }) => routine.group === body.text('routineGroup', routine.group))
      .flatMap(({ changes, userID, unit, routine, flags }) =>
        changes.map((change) => ({
          ...change,
          assignedUserID: userID,
          unitID: unit.ID,
          unitName: unit.name,
          routineType: routine.type,
          flags,
        })),
      )
      .sort((a, b) => a.createTime - b.createTime)
    // The order is settled before the list is cut to 20, so the newest changes are kept by default
    // and the oldest with time_ASC.
    if (body.text('sort', '') !== 'time_ASC') changes.reverse()
    return {
      success: true,
      workStatusChanges: body.text('count', '') === 'all' ? changes : changes.slice(0, 20),
    }
  })
}
