import { formatDate } from '@/lib/dates/format'
import { weekdayNumber, type Schedule } from '../model/schedule'

export interface AppointmentTimes {
  startTime: number
  endTime: number
  allDay: boolean
}

export const instant = (stamp: number | null): string => `@${stamp ?? 0}`

const day = (stamp: number) => formatDate(new Date(stamp * 1000), 'DD.MM.YYYY')

function repeatOptions(schedule: Schedule, writeEnd: (stamp: number) => string) {
  const { useRepeats, repeatType, monthType, repeatEnd, repeatRate, repeatdays } = schedule
  if (!useRepeats) return { repeatType: 'noRepeat' }
  return {
    repeatType: repeatType === 'monthly' && monthType === 'monthlyCount' ? 'monthCount' : repeatType,
    ...(repeatEnd && { repeatEndDate: writeEnd(repeatEnd) }),
    rate: repeatRate,
    ...(repeatType === 'weekly' && {
      dayOfWeek: repeatdays.flatMap((isOn, index) => (isOn ? weekdayNumber(index) : [])),
    }),
  }
}

export function deadlineOptions(schedule: Schedule) {
  return { start: instant(schedule.deadline), ...repeatOptions(schedule, instant) }
}

export function appointmentOptions(schedule: Schedule & Partial<AppointmentTimes>) {
  const { startTime = 0, endTime = 0, allDay } = schedule
  return allDay
    ? {
        startDate: day(startTime),
        endDate: day(endTime),
        allDay: 'on',
        ignoreHours: 'on',
        ...repeatOptions(schedule, day),
      }
    : { start: instant(startTime), end: instant(endTime), ...repeatOptions(schedule, instant) }
}
