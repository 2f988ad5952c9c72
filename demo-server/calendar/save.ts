/*
 * Turns the appointment form into a stored task, for new appointments, drafts and templates as
 * well as for edits. `contentIn` reads the request into task content, `check` refuses what may not
 * be saved, and then `create` adds a task or `change` rewrites an existing one. Checking comes
 * before attachments are bound and before the store is touched, so a refused form gets no further.
 * The route at the end picks between the two, announces the result if asked to, and answers with
 * the event as the caller sees it.
 */
import type { RepeatType, TaskRepeat } from '@/tasks/item/taskRecord'
import type { Api, Call } from '../api'
import { DAY, dayOfText, now } from '../clock'
import type { Fields } from '../fields'
import { badRequest } from '../refusals'
import type { Demo } from '../state'
import { membersOf } from '../tasks/access'
import { announce } from '../tasks/announce'
import { attach } from '../tasks/edit/attach'
import { rewriteFollowing, rewriteOne } from '../tasks/edit/rewrite'
import { fail, requestedTask } from '../tasks/requested'
import { dayIdOf } from '../tasks/series'
import { addTask } from '../tasks/store'
import { audience, DEFAULT_OPTIONS, isHidden, withDefaults, type DemoTask } from '../tasks/task'
import { findCalendar, mayWrite } from './calendars'
import { toEvent } from './wire'

/**
 * Counted in characters: a title of 255 passes, one of 256 is refused.
 */
const MAX_HEADLINE = 255
const REPEATS: RepeatType[] = ['noRepeat', 'daily', 'weekly', 'monthly', 'monthCount', 'annual']

/** Reads "@1700000000", or "31.12.2026" for an appointment that lasts all day. */
function timeIn(time: Fields, instant: string, day: string): number {
  if (time.has(day)) return dayOfText(time.text(day))
  const text = time.text(instant)
  return Number(/^@(\d+)$/.exec(text)?.[1] ?? badRequest(`${instant} must be a time`))
}

function repeatIn(time: Fields): TaskRepeat | undefined {
  const type = time.oneOf('repeatType', REPEATS)
  if (type === 'noRepeat') return undefined
  const last = time.text('repeatEndDate', '')
  const end = last.startsWith('@') ? Number(last.slice(1)) : last && dayOfText(last)
  // `end` is cut down to a whole multiple of DAY, and 0 stands for a series without an end date.
  return {
    type,
    rate: time.number('rate'),
    end: end ? dayIdOf(end) * DAY : 0,
    isAllDay: time.flag('allDay'),
    dayOfWeek: time.numbers('dayOfWeek'),
  }
}

function contentIn({ body }: Call, createrID: number) {
  const [basic, time, state] = [
    body.record('basicData'),
    body.record('timeOptions'),
    body.record('stateOptions'),
  ]
  const isTemplate = body.record('editOptions').text('type', '') === 'CALENDAR_TEMPLATE'
  const isAllDay = time.text('allDay', '') === 'on'
  const start = timeIn(time, 'start', 'startDate')
  const end = timeIn(time, 'end', 'endDate')
  // Equal times are allowed. An all-day appointment on a single day has the same start and end,
  // hence a duration of 0, and `timesOf` stretches it over that day when it is sent.
  if (end < start) badRequest('the appointment ends before it starts')
  const recipients = body.record('recipients')
  const role = body.record('notificationOptions').record('role')
  const config = basic.record('notificationConfig')
  return withDefaults({
    createrID,
    type: isTemplate ? 'CALENDAR_TEMPLATE' : 'CALENDAR',
    zubID: basic.number('zubID'),
    title: basic.text('head'),
    text: basic.text('text'),
    deadline: start,
    repeat: isTemplate ? undefined : repeatIn(time),
    isPublic: basic.number('isPublic') === 1,
    isDraft: basic.flag('isDraft'),
    tags: basic.text('tags').split(',').filter(Boolean),
    categoryID: basic.number('categoryID', 0),
    locationID: basic.number('locationID', 0),
    locExtra: basic.text('location'),
    realRecipients: {
      ...audience(recipients.numbers('user'), recipients.numbers('group')),
      all: recipients.flag('all'),
    },
    options: {
      ...DEFAULT_OPTIONS,
      finishType: state.oneOf('finishType', ['all', 'one', 'coop']),
      recipientEdit: state.flag('recipientEdit'),
    },
    appointment: {
      calendarID: basic.number('calendarID', 0),
      duration: end - start,
      isAllDay,
      hasParticipation: state.flag('participation'),
    },
    passed: {
      templateID: basic.number('templateID', 0),
      reminder: {
        CREATER: role.text('CREATER'),
        RECIPIENTS: role.text('RECIPIENTS'),
        SUBSCRIBER: role.text('SUBSCRIBER'),
      },
      notificationConfig: Object.fromEntries(
        Object.keys(config.raw).map((flag) => [flag, config.flag(flag)]),
      ),
    },
  })
}

type Content = ReturnType<typeof contentIn>

function check(demo: Demo, content: Content): void {
  if (content.title.length > MAX_HEADLINE) fail(422, ['HEADLINE_TOO_LONG'])
  // Drafts and templates may be incomplete, so the checks below are skipped for them, but the
  // length limit above still applies.
  if (isHidden(content)) return
  if (!content.title.trim()) badRequest('head is missing')
  const { user, group } = content.realRecipients
  const isForNobody = !membersOf(demo, content.zubID, content.realRecipients).length
  // Naming nobody is allowed. The refusal is for users or groups that were named but come down to
  // no member at all.
  if (user.length + group.length && isForNobody) fail(422, ['NO_VALID_USER_LEFT'])
}

function change(demo: Demo, call: Call): DemoTask {
  const { body, userID } = call
  const options = body.record('editOptions')
  const before = requestedTask(demo, options, userID, 'edit')
  // The creator stays the same unless `becomeCreater` is set. The new one is then `newCreaterID`,
  // or the caller if that is left out.
  const createrID = options.flag('becomeCreater') ? options.number('newCreaterID', userID) : before.createrID
  const read = contentIn(call, createrID)
  if (isHidden(read) !== isHidden(before)) badRequest('a draft cannot take the place of an appointment')
  check(demo, read)
  const attached = attach(demo, body.record('basicData').text('ticket', ''), before)
  // Order matters: attachment fields replace those read from the form, and the original creation
  // time replaces any default.
  const content = { ...read, ...attached, createTime: before.createTime }
  // Hidden items are rewritten singly, even when "future" is asked for.
  const isSeries = options.text('editMode') === 'future' && !isHidden(read)
  const task = (isSeries ? rewriteFollowing : rewriteOne)(demo, before, content)
  task.updateHistory.push({ userID, createTime: now() })
  return task
}

function create(demo: Demo, call: Call): DemoTask {
  const content = contentIn(call, call.userID)
  check(demo, content)
  const calendar = findCalendar(demo, content.appointment?.calendarID ?? 0)
  // A draft or template needs no calendar. Anything else must name an existing calendar that the
  // caller may write to.
  if (!isHidden(content) && !(calendar && mayWrite(demo, calendar, call.userID))) fail(403, ['no access'])
  return addTask(demo, {
    ...content,
    ...attach(demo, call.body.record('basicData').text('ticket', '')),
  })
}

export function saveRoutes(api: Api): void {
  const { demo } = api
  api.post('calendar2/edit', (call) => {
    const { body, userID } = call
    const options = body.record('editOptions')
    // A `taskID` of 0 marks an appointment that is not stored yet.
    const isNew = options.number('taskID') === 0
    const task = (isNew ? create : change)(demo, call)
    if (options.flag('sendCreateNotification')) {
      const [actionType, text] = isNew ? ['create', 'created this'] : ['edit', 'edited this']
      announce(demo, task, { actorID: userID, actionType, text })
    }
    return { success: true, event: toEvent(demo, task, userID) }
  })
}
