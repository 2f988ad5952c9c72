import { clearTime, getToday } from '@/lib/dates/calendar'
import { HOUR } from '@/lib/dates/units'
import { toStamp } from '@/lib/dates/stamps'
import { newForm, type TaskFormRecord } from '@/tasks/form/model/formRecord'
import { followDeadline } from '@/tasks/form/model/schedule'
import type { AppointmentTimes } from '@/tasks/form/save/timeOptions'

/** An appointment is saved like the items of the task family, so it has their form. Its `deadline` is its start. */
export interface EventForm extends TaskFormRecord, AppointmentTimes {
  /** 0 while none is chosen. */
  calendarID: number
  participation: boolean
  notificationType: string
  remindSubscriber: string
}

/** On another day from nine to ten; today an hour that begins with the half hour after next. */
export function defaultTimes(day: Date, now = new Date()): Pick<EventForm, 'startTime' | 'endTime'> {
  const start = clearTime(new Date(day))
  const isToday = start.getTime() === getToday().getTime()
  if (isToday) start.setHours(now.getHours(), now.getMinutes() + 60 - (now.getMinutes() % 30))
  else start.setHours(9)
  return { startTime: toStamp(start), endTime: toStamp(start) + HOUR }
}

/** An appointment that lasts all day ends on its first one at the earliest. */
export const endOf = ({ allDay, startTime, endTime }: AppointmentTimes): number =>
  allDay ? Math.max(startTime, endTime) : endTime

/** What moves with the start: the days of a repetition, and an end that would come before it. */
function withStart(form: EventForm, startTime: number): Partial<EventForm> {
  const { repeatdays, ...followed } = followDeadline(startTime)
  const formerDay = new Date(form.startTime * 1000).getDay()
  return {
    ...followed,
    startTime,
    endTime: startTime > form.endTime ? startTime + HOUR : form.endTime,
    repeatdays: repeatdays.map(
      (isOn, index) => isOn || (index !== formerDay && (form.repeatdays[index] ?? false)),
    ),
  }
}

/**
 * Moves the start of the form's appointment. An end that has to give way goes back to its place when the start does: a
 * time on its way to "930" is "93" for a moment, which is three days on.
 */
export function startMover(form: EventForm): (startTime: number) => void {
  let pushed = { from: 0, to: 0 }
  return (startTime) => {
    const endTime = form.endTime === pushed.to ? pushed.from : form.endTime
    Object.assign(form, withStart({ ...form, endTime }, startTime))
    pushed = { from: endTime, to: form.endTime }
  }
}

export function newEventForm(zubID: number, day: Date): EventForm {
  const times = defaultTimes(day)
  return {
    ...newForm('EVENT', zubID),
    ...followDeadline(times.startTime),
    ...times,
    allDay: false,
    priority: '',
    calendarID: 0,
    participation: false,
    taskType: 'all',
    notificationType: 'RECIPIENTS',
    remindSubscriber: 'no',
    notificationConfig: {
      commentCreater: true,
      commentSubscriber: false,
      commentRecipient: true,
      stateChangeCreater: false,
      stateChangeSubscriber: false,
      stateChangeRecipient: false,
      createCreater: false,
      createSubscriber: false,
      createRecipient: true,
    },
  }
}
