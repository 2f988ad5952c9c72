import type { FieldsOf } from '@/common/form/item/formRecord'
import type { ProposedBy, TemplateRecord } from '@/common/templates/templateRecord'
import { daysAheadAt } from '@/core/dates/hotelClock'
import { roomLocations } from '@/core/reference/roomLocations'
import { taskCategories } from '@/core/reference/typeTrees'
import { recordOf } from '@/lib/collections/recordOf'
import { fromUtcDay, toStamp } from '@/lib/dates/stamps'
import { toFlag, toNumber } from '@/lib/wire'
import { jsonToRecipients, storedRecipients, type WireRecipientSet } from '@/shell/recipients/recipientSet'
import { storedEntries, templateEntries } from '@/tasks/form/model/applyItem'
import { NOTIFICATION_FLAGS, VISIBILITY } from '@/tasks/form/model/formRecord'
import { draftSchedule, relativeDeadline, toRepeatType } from '@/tasks/form/model/relativeDeadline'
import { beginOn, storedWeekdays, type Schedule } from '@/tasks/form/model/schedule'
import type { AppointmentTimes } from '@/tasks/form/save/timeOptions'
import { isRepeating, type EditMode, type FinishType } from '@/tasks/item/taskRecord'
import type { EventRecord } from '../../event/eventRecord'
import { defaultTimes, usualNotifications, type EventForm, type OfOtherKinds } from './eventForm'

function scheduleOf(
  event: EventRecord,
  editMode: EditMode,
): FieldsOf<Schedule & AppointmentTimes, 'deadlineOption'> {
  const { repeat, startTime, endTime, isAllDay } = event
  const daysAhead = isAllDay ? 0 : daysAheadAt(event.zubID, startTime)
  return {
    ...beginOn(startTime, storedWeekdays(repeat, startTime, daysAhead)),
    startTime,
    endTime,
    allDay: isAllDay,
    useRepeats: editMode === 'future' && isRepeating(event),
    repeatType: toRepeatType(repeat?.type === 'monthCount' ? 'monthly' : repeat?.type),
    monthType: repeat?.type === 'monthCount' ? 'monthlyCount' : 'monthlyFix',
    repeatRate: repeat?.rate ?? 1,
    repeatEnd: isRepeating(event) ? fromUtcDay(repeat?.end) : null,
  }
}

const toFinishType = (text: string): FinishType => (text === 'one' || text === 'coop' ? text : 'all')

/** What an appointment, a template and a draft have in common. Only a template has to suit the zub that it is used in. */
function contentOf(event: EventRecord, isTemplate = false) {
  const { options, reminder, notificationConfig: stored, zubID } = event
  const recipients: WireRecipientSet = (event.isTemplate && event.realRecipients) || event.recipients || {}
  const place = { ID: event.locationID, name: '', extra: event.locExtra }
  // A new appointment reminds at its start, unless its template says otherwise.
  const usual = isTemplate ? '0' : 'no'
  return {
    headline: event.title,
    body: event.text,
    participation: options.hasParticipation,
    recipientEdit: options.recipientEdit,
    taskType: toFinishType(options.finishType),
    notificationType: options.notificationType,
    remindRecipients: reminder.RECIPIENTS ?? usual,
    remindCreater: reminder.CREATER ?? usual,
    remindSubscriber: reminder.SUBSCRIBER ?? 'no',
    public: recipients.all ? VISIBILITY.everyone : event.isPublic,
    recipientList: isTemplate
      ? jsonToRecipients(recipients, { zubID })
      : storedRecipients(recipients, { zubID }),
    tags: event.tags.map((text) => ({ text })),
    notificationConfig: stored
      ? recordOf(NOTIFICATION_FLAGS, (flag) => stored[flag] ?? false)
      : usualNotifications(),
    location: isTemplate ? templateEntries(roomLocations, place, zubID) : storedEntries(roomLocations, place),
  }
}

/** The form's fields for an appointment that is edited. */
export function applyEvent(event: EventRecord, editMode: EditMode): FieldsOf<EventForm, OfOtherKinds> {
  return {
    ...contentOf(event),
    ...scheduleOf(event, editMode),
    orgRepeatType: event.repeat?.type ?? 'noRepeat',
    zubID: event.zubID,
    calendarID: event.calendarID,
    category: storedEntries(taskCategories, { ID: event.categoryID, name: '', extra: event.catExtra }),
    taskID: event.taskID,
    dayID: event.dayID,
    editMode,
    // Only creating an appointment tells of it by itself.
    sendCreateNotification: false,
  }
}

type Options = TemplateRecord['options']

/** A draft's record keeps what its hidden item cannot. */
function draftFields({ tmFields = {}, sendCreateNotification }: Options): Partial<EventForm> {
  const { deadlineOption: _, ...schedule } = draftSchedule(undefined, tmFields)
  const numbers = (['startTime', 'endTime', 'calendarID'] as const).filter((name) => tmFields[name])
  const reminders = (['remindRecipients', 'remindCreater', 'remindSubscriber'] as const).filter(
    (name) => tmFields[name],
  )
  return {
    ...schedule,
    ...Object.fromEntries(numbers.map((name) => [name, toNumber(tmFields[name])])),
    ...Object.fromEntries(reminders.map((name) => [name, String(tmFields[name])])),
    allDay: toFlag(tmFields.allDay),
    participation: toFlag(tmFields.participation),
    recipientEdit: toFlag(tmFields.recipientEdit),
    ...(isGiven(sendCreateNotification) && { sendCreateNotification: toFlag(sendCreateNotification) }),
  }
}

const isGiven = (value: unknown) => value != null && value !== ''

/** When an appointment that is made from the template now begins and ends. One with a `start` keeps its times. */
function templateTimes(options: Options, start?: number): Partial<EventForm> {
  const { timeUntilStart, timeUntilEnd, daysUntilStart } = options
  if (!isGiven(timeUntilStart)) return {}
  const {
    deadlineOption: _,
    deadline,
    ...repetition
  } = relativeDeadline(
    { ...options, timeUntilDeadline: timeUntilStart, daysUntilDeadline: daysUntilStart },
    undefined,
    start ? new Date(start * 1000) : undefined,
  )
  if (start || !deadline) return repetition
  return {
    ...repetition,
    deadline,
    startTime: deadline,
    endTime: deadline + 60 * toNumber(timeUntilEnd),
    allDay: toFlag(options.allDay),
  }
}

/**
 * The form's fields from the hidden item of a template or a draft. The times of the item itself mean nothing. `start` is that of
 * a form whose times a template leaves alone.
 */
export function applyTemplate(
  event: EventRecord,
  { options }: Pick<TemplateRecord, 'options'>,
  start?: number,
): Partial<EventForm> {
  if (toFlag(options.isDraft)) return { ...contentOf(event), ...draftFields(options) }
  const switches = (['participation', 'recipientEdit', 'allDay'] as const).filter((name) =>
    toFlag(options[name]),
  )
  const reminders = (['remindRecipients', 'remindCreater', 'remindSubscriber'] as const).filter((name) =>
    isGiven(options[name]),
  )
  return {
    ...contentOf(event, true),
    ...Object.fromEntries(switches.map((name) => [name, true])),
    ...Object.fromEntries(reminders.map((name) => [name, String(options[name])])),
    calendarID: toNumber(options.calendarID),
    ...templateTimes(options, start),
  }
}

/**
 * When an appointment begins whose template has no rule for it: as that was stored or, if the day has passed, at that hour of the
 * day that the form shows.
 */
export function storedTimes(
  { startTime: stored, endTime, isAllDay }: Pick<EventRecord, 'startTime' | 'endTime' | 'isAllDay'>,
  day: number,
): Partial<EventForm> {
  if (!stored) return {}
  const [then, start] = [new Date(stored * 1000), new Date(day * 1000)]
  start.setHours(then.getHours(), then.getMinutes(), 0)
  const startTime = then.getTime() > Date.now() ? stored : toStamp(start)
  return {
    ...beginOn(startTime),
    startTime,
    endTime: startTime + endTime - stored,
    allDay: isAllDay,
  }
}

interface Choice {
  /** The member has chosen the template. */
  isChosen: boolean
  keepsStart: boolean
  /** What the form proposes its times by without the template. Nothing if a day was asked for. */
  before: ProposedBy | undefined
}

/** By what the times are proposed that a template has brought. Those of a draft were chosen if it does not say so. */
export function proposedBy(
  { options }: TemplateRecord,
  { startTime, endTime, isAllDay }: EventRecord,
  { isChosen, keepsStart, before }: Choice,
): ProposedBy | undefined {
  if (toFlag(options.isDraft)) return options.proposedBy
  if (!before && (keepsStart || !templateTimes(options).startTime)) return undefined
  return { options, keepsStart, ...(isChosen && !keepsStart && { stored: { startTime, endTime, isAllDay } }) }
}

/** When an appointment begins and ends that is made now. */
export function proposedTimes({ options = {}, keepsStart, stored }: ProposedBy): Partial<EventForm> {
  const times = defaultTimes(new Date())
  return {
    ...beginOn(times.startTime),
    ...times,
    ...(stored && storedTimes(stored, times.startTime)),
    ...templateTimes(options, keepsStart ? times.startTime : undefined),
  }
}
