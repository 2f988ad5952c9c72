/*
 * Serves the calendar part of the demo API: listing, opening, answering, ignoring, deleting and
 * commenting on appointments. Appointments are kept in the same store as tasks, so a handler that
 * names one item goes through `requested`, which checks both access and type before anything is
 * changed. Handlers alter the stored task in place, and later reads build their answer from that
 * same object. `calendarRoutes` fills the store with samples and then registers the reading,
 * changing and saving routes.
 */
import type { Api, Call } from '../api'
import { DAY, now } from '../clock'
import { serveComments } from '../comments/serveComments'
import type { Fields } from '../fields'
import { pdf } from '../files/pdf'
import { markRead } from '../notifications/notify'
import { refuse } from '../refusals'
import type { Demo } from '../state'
import { concernedBy, rightsOn } from '../tasks/access'
import { announce, toDemoItem } from '../tasks/announce'
import { plainText } from '../tasks/names'
import { fail, openedTask } from '../tasks/requested'
import { removeTask, seriesOf, tasksOf } from '../tasks/store'
import { isHidden, spanOf, type DemoTask } from '../tasks/task'
import { isLocked } from '../writeLocks/routes'
import { toCalendarMap } from './calendars'
import { saveRoutes } from './save'
import { seedAppointments } from './seed'
import { isAppointment, isListedFor, poolKeyOf, stateAfter, toEntry, toEvent } from './wire'

/**
 * Passing `right` makes `openedTask` check for that right as well. An ordinary task's ID ends in a
 * 404 here, because the store holds both kinds.
 */
function requested(demo: Demo, fields: Fields, userID: number, right?: 'edit' | 'delete'): DemoTask {
  const task = openedTask(demo, fields, userID, right)
  return isAppointment(task) ? task : fail(404, 'NO_EVENT_FOUND')
}

function readRoutes(api: Api): void {
  const { demo } = api

  api.get('calendar/calendarList.json', ({ userID }) => ({
    success: true,
    calendar: toCalendarMap(demo, userID),
  }))

  api.post('calendar2.json', ({ body, userID }) => {
    const from = body.number('start')
    const until = body.number('end') + DAY
    // Overlap test, with `until` one day past the requested end so that the last day counts in
    // full. Asked for days 10 to 12, `until` is the start of day 13, and an appointment at noon on
    // day 12 is still listed.
    const isWithin = (task: DemoTask) => spanOf(task)[0] < until && spanOf(task)[1] >= from
    const events = tasksOf(demo).filter(
      (task) => isAppointment(task) && !isHidden(task) && isWithin(task) && isListedFor(demo, task, userID),
    )
    return { success: true, events: events.map(toEntry) }
  })

  function detail(fields: Fields, userID: number) {
    const task = requested(demo, fields, userID)
    // A background fetch leaves the read time and the notifications as they were.
    if (!fields.flag('background')) {
      task.readTimes[userID] = now()
      markRead(demo, userID, toDemoItem(demo, task))
    }
    return {
      success: true,
      event: toEvent(demo, task, userID),
      updateHistory: task.updateHistory,
      isLocked: isLocked(demo, 'task', task.taskID, userID),
    }
  }
  api.post('calendar2/detail', ({ body, userID }) => detail(body, userID))
  // The hidden items of templates and drafts are read this way.
  api.get('calendar2/detail', ({ query, userID }) => detail(query, userID))

  api.post('calendar2/showCalendarEventPDFVersion', ({ body, userID, response }) => {
    const task = requested(demo, body, userID)
    const lines = [task.title, new Date(task.deadline * 1000).toLocaleString('en'), '', plainText(task.text)]
    response.attachment(`${task.title}.pdf`).send(pdf(lines, { fontSize: 10, isLandscape: false }))
  })
}

function changeRoutes(api: Api): void {
  const { demo } = api

  api.post('calendar2/doAction', ({ body, userID }) => {
    const task = requested(demo, body, userID)
    const isInvited = task.recipients.some((recipient) => recipient.userID === userID)
    // The answer is stored under the caller's ID, so the body must name that same member, who must
    // also be among the recipients.
    if (body.number('userID') !== userID || !isInvited) refuse('no access')
    const state = stateAfter(body.oneOf('action', ['accept', 'maybe', 'deny']))
    task.answers = { ...task.answers, [userID]: { state, since: now() } }
    announce(
      demo,
      task,
      { actorID: userID, actionType: 'changeState', text: 'answered the invitation to this' },
      [task.createrID],
    )
    return { success: true }
  })

  api.post('calendar2/delete', ({ body, userID }) => {
    const options = body.record('editOptions')
    const task = requested(demo, options, userID, 'delete')
    // Of a series on days 100, 107 and 114, deleting day 107 with "future" removes 107 and 114.
    // The filter yields a separate array, so removing tasks does not disturb the loop.
    const following = seriesOf(demo, task).filter(({ dayID }) => dayID >= task.dayID)
    for (const gone of options.text('editMode') === 'future' ? following : [task]) removeTask(demo, gone)
    return { success: true }
  })

  for (const action of ['ignore', 'unignore']) {
    api.post(`calendar2/${action}`, ({ body, userID }) => {
      const task = requested(demo, body, userID)
      // Taking the member out first keeps the list free of duplicates: [5, 7] stays [5, 7] when 7
      // ignores again, and becomes [5] on unignore.
      const others = task.ignorerIDs.filter((ID) => ID !== userID)
      task.ignorerIDs = action === 'ignore' ? [...others, userID] : others
      return { success: true }
    })
  }

  serveComments(api, 'calendar', ({ body, userID }: Call) => {
    const task = requested(demo, body, userID)
    // The key must be the one `toEvent` embeds comments under, or new comments would not show in
    // the opened appointment.
    return {
      key: poolKeyOf(task),
      item: toDemoItem(demo, task),
      concernedIDs: concernedBy(demo, task),
      mayClose: rightsOn(demo, task, userID).close,
    }
  })
}

export function calendarRoutes(api: Api): void {
  seedAppointments(api.demo)
  readRoutes(api)
  changeRoutes(api)
  saveRoutes(api)
}
