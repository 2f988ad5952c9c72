/*
 * Translates stored appointments into the shapes the client receives. `toEntry` gives the short
 * form for lists, and `toEvent` spreads that form and adds text, recipients, rights, comments,
 * participation and attachments for one viewer. The small helpers also serve the routes, so that
 * type checks, comment keys and answer states are the same when reading and when writing. Nothing
 * here changes a task.
 */
import type { WireEvent } from '@/calendar/event/eventRecord'
import { embedComments } from '../comments/store'
import type { Demo } from '../state'
import { maySee, rightsOn, rolesOn } from '../tasks/access'
import { dayIdOf } from '../tasks/series'
import { spanOf, type DemoTask } from '../tasks/task'
import { embedAttachments } from '../uploads/pools'
import { findCalendar, maySubscribe } from './calendars'
import { DAY } from '../clock'

/**
 * Built from `eventID`, not `taskID`, so tasks with the same `eventID` share one comment pool.
 */
export const poolKeyOf = ({ eventID }: DemoTask) => `task:${eventID}` as const

/**
 * A prefix test, so that "CALENDAR_TEMPLATE" counts as well as "CALENDAR".
 */
export const isAppointment = ({ type }: DemoTask): boolean => type.startsWith('CALENDAR')

/** Whether the member finds it in their calendars. */
export function isListedFor(demo: Demo, task: DemoTask, userID: number): boolean {
  // A task without a calendar, or with one that is not found, is listed for nobody.
  const calendar = findCalendar(demo, task.appointment?.calendarID ?? 0)
  return calendar !== undefined && maySubscribe(demo, calendar, userID) && maySee(demo, task, userID)
}

/**
 * Minutes from local time to UTC in the server's zone, so two hours ahead of UTC gives -120. Start
 * and end are asked separately because the clocks may change in between.
 */
const offsetAt = (time: number) => new Date(time * 1000).getTimezoneOffset()

/** All-day times travel as days in UTC. */
function timesOf(task: DemoTask): WireEvent {
  const [start, end] = spanOf(task)
  const isAllDay = task.appointment?.isAllDay ?? false
  // An all-day appointment on day 20000 alone goes out as 1728000000 to 1728086399, the last
  // second of that day. Timed appointments keep their exact span.
  return {
    isAllDay,
    startTime: isAllDay ? dayIdOf(start) * DAY : start,
    endTime: isAllDay ? (dayIdOf(end) + 1) * DAY - 1 : end,
  }
}

/** An appointment as the month and the search list it. */
export function toEntry(task: DemoTask) {
  const { taskID, dayID, eventID, zubID, title, createrID, createTime, locationID, locExtra } = task
  const [start, end] = spanOf(task)
  return {
    taskID,
    dayID,
    eventID,
    zubID,
    title,
    createrID,
    createTime,
    locationID,
    locExtra,
    type: 'CALENDAR',
    calendarID: String(task.appointment?.calendarID ?? ''),
    timezoneInfo: { offset_start: offsetAt(start), offset_end: offsetAt(end) },
    ...timesOf(task),
  }
}

/**
 * Maps the action a member takes to the state that is stored. `participationOf` reads the same
 * table backwards to find the actions still open.
 */
const ANSWERS = { accept: 'accepted', maybe: 'maybe', deny: 'denied' } as const
export type Answer = keyof typeof ANSWERS
export const stateAfter = (answer: Answer): string => ANSWERS[answer]

function participationOf(task: DemoTask): Pick<WireEvent, 'userStates' | 'actions'> {
  if (!task.appointment?.hasParticipation) return { userStates: [], actions: [] }
  const userStates = task.recipients.map(({ userID }) => ({
    recipientID: userID,
    stateString: task.answers?.[userID]?.state ?? 'pending',
    since: task.answers?.[userID]?.since ?? task.createTime,
  }))
  // Offers each recipient the actions that would change their state: "accepted" leaves maybe and
  // deny, while "pending" matches no entry and leaves all three.
  const elements = Object.fromEntries(
    userStates.map(({ recipientID, stateString }) => [
      recipientID,
      Object.entries(ANSWERS).flatMap(([action, state]) => (state === stateString ? [] : { action })),
    ]),
  )
  return { userStates, actions: { elements } }
}

export function toEvent(demo: Demo, task: DemoTask, viewerID: number): WireEvent {
  const { realRecipients, repeat, options, passed, appointment } = task
  const { user, group, all } = realRecipients
  const rights = rightsOn(demo, task, viewerID)
  const roles = rolesOn(demo, task, viewerID)
  // Roles that do not apply yield a non-string and are filtered out. A creator who is also invited
  // gets "creater,recipient".
  const words = [
    roles.isCreater && 'creater',
    roles.isRecipient && 'recipient',
    roles.isObserver && 'subscriber',
    task.ignorerIDs.includes(viewerID) && 'ignorer',
  ].filter((word) => typeof word === 'string')
  const recipients = user.length + group.length || all ? { user, groups: group, all } : []
  // Later fields win. `type` replaces the fixed "CALENDAR" of the entry, so that a template can be
  // told apart.
  return {
    ...toEntry(task),
    type: task.type,
    text: task.text,
    categoryID: task.categoryID,
    catExtra: task.catExtra,
    tags: task.tags,
    isPublic: Number(task.isPublic),
    isDraft: task.isDraft,
    isTemplate: task.type.endsWith('_TEMPLATE'),
    templateID: passed.templateID,
    recipients,
    realRecipients: recipients,
    repeat: repeat ? { ...repeat, isAllDay: appointment?.isAllDay } : { type: 'noRepeat' },
    reminder: passed.reminder,
    notificationConfig: passed.notificationConfig,
    options: {
      finishType: options.finishType,
      notificationType: 'RECIPIENTS',
      recipientEdit: options.recipientEdit,
      hasParticipation: appointment?.hasParticipation,
    },
    rights: { comment: rights.comment, edit: rights.edit, delete: rights.delete },
    roles: words.length ? { [viewerID]: { userID: viewerID, roles: words.join() } } : [],
    previousReadTime: task.readTimes[viewerID],
    commentPool: embedComments(demo, poolKeyOf(task), viewerID),
    ...participationOf(task),
    ...embedAttachments(demo, task.attachementPoolID),
  }
}
