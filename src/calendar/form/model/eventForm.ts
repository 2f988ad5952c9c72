import { clearTime, getToday, plusDays, soonAfter } from '@/lib/dates/calendar'
import { dateDiffInDays } from '@/lib/dates/dateDiffInDays'
import { HOUR } from '@/lib/dates/units'
import { toStamp } from '@/lib/dates/stamps'
import {
  newForm,
  type NotificationConfig,
  type StateOptions,
  type TaskFormRecord,
  type Unstored,
} from '@/tasks/form/model/formRecord'
import { beginOn, type CompletionWindow } from '@/tasks/form/model/schedule'
import type { AppointmentTimes } from '@/tasks/form/save/timeOptions'

/** An appointment is saved like the items of the task family, so it has their form. Its `deadline` is its start. */
export interface EventForm extends TaskFormRecord, AppointmentTimes {
  /** 0 while none is chosen. */
  calendarID: number
  participation: boolean
  notificationType: string
  remindSubscriber: string
}

/** What an appointment does without. */
export type OfOtherKinds =
  | Unstored
  | keyof CompletionWindow
  | Exclude<keyof StateOptions, 'taskType' | 'recipientEdit'>
  | ('type' | 'priority' | 'asset' | 'includeInAnalytics' | 'additionalFields' | 'customFields' | 'observers')
  | ('escalationSettings' | 'originalEscalationSettings' | 'notOverwriteEscalation')
  | ('deadlineOption' | 'publishTime' | 'newCreateTime')

/** On another day from nine to ten; today an hour that begins with the half hour after next. */
export function defaultTimes(day: Date, now = new Date()): Pick<EventForm, 'startTime' | 'endTime'> {
  const isToday = clearTime(new Date(day)).getTime() === getToday().getTime()
  const start = isToday ? soonAfter(now) : new Date(new Date(day).setHours(9, 0, 0, 0))
  return { startTime: toStamp(start), endTime: toStamp(start) + HOUR }
}

/** An appointment that lasts all day ends on its first one at the earliest. */
export const endOf = ({ allDay, startTime, endTime }: AppointmentTimes): number =>
  allDay ? Math.max(startTime, endTime) : endTime

/** The end moves with the start: by as many days, or so that the appointment lasts as long as before. */
function movedEnd(form: AppointmentTimes, startTime: number): number {
  const days = dateDiffInDays(new Date(form.startTime * 1000), new Date(startTime * 1000))
  if (form.allDay) return toStamp(plusDays(new Date(form.endTime * 1000), days))
  const duration = form.endTime - form.startTime
  return startTime + (duration > 0 ? duration : HOUR)
}

/** What changes with the start. */
export function withStart(
  form: AppointmentTimes,
  startTime: number,
): Pick<EventForm, 'deadline' | 'startTime' | 'endTime'> {
  return { deadline: startTime, startTime, endTime: movedEnd(form, startTime) }
}

/**
 * What others have made of the times, for whoever has changed something about them, but not when it begins. An end that was chosen
 * stays.
 */
export function withTheirTimes(
  form: EventForm,
  before: AppointmentTimes,
  { startTime, endTime, allDay }: AppointmentTimes,
): Partial<EventForm> {
  if (form.startTime !== before.startTime || form.allDay !== before.allDay) return {}
  const moved = { ...withStart(form, startTime), allDay }
  if (form.endTime === before.endTime) return { ...moved, endTime }
  const days = dateDiffInDays(new Date(before.startTime * 1000), new Date(startTime * 1000))
  const chosen = toStamp(plusDays(new Date(form.endTime * 1000), days))
  return chosen > startTime ? { ...moved, endTime: chosen } : moved
}

export const usualNotifications = (): NotificationConfig => ({
  commentCreater: true,
  commentSubscriber: false,
  commentRecipient: true,
  stateChangeCreater: false,
  stateChangeSubscriber: false,
  stateChangeRecipient: false,
  createCreater: false,
  createSubscriber: false,
  createRecipient: true,
})

/** `day` is the one that was asked for. */
export function newEventForm(zubID: number, day?: Date): EventForm {
  const times = defaultTimes(day ?? new Date())
  return {
    ...newForm('EVENT', zubID),
    ...beginOn(times.startTime),
    ...times,
    proposedBy: day ? undefined : {},
    allDay: false,
    priority: '',
    calendarID: 0,
    participation: false,
    taskType: 'all',
    notificationType: 'RECIPIENTS',
    remindSubscriber: 'no',
    notificationConfig: usualNotifications(),
  }
}
