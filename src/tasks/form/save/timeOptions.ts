/*
 * Turns the schedule of a form into the time and repetition fields of a save request.
 * `deadlineOptions` and `appointmentOptions` write when the item takes place and leave the series
 * to `repeatOptions`. They hand it the day shift for the weekdays and the function that writes the
 * end of the series, as both depend on whether the item has hours.
 */
import { daysAheadAt } from '@/core/dates/hotelClock'
import { zubs } from '@/core/zubs/zubs'
import { formatDate } from '@/lib/dates/format'
import { toUtcDay } from '@/lib/dates/stamps'
import { toNumber } from '@/lib/wire'
import { repetitionDays, weekdaysToWire, type Schedule } from '../model/schedule'

export interface AppointmentTimes {
  startTime: number
  endTime: number
  allDay: boolean
}

export const instant = (stamp: number | null): string => `@${stamp ?? 0}`

const day = (stamp: number) => formatDate(new Date(stamp * 1000), 'DD.MM.YYYY')

/**
 * A time within the last day of a series, wherever this device is. The server keeps the day as midnight UTC; a hotel
 * west of Greenwich begins it later.
 */
function lastDay(stamp: number, zubID: number): string {
  // The offsets count in minutes, and the larger one covers both halves of the year. With 300 and
  // 240, 60 * 300 = 18000 seconds are added to midnight UTC; with -60 and -120 nothing is.
  const { offset_winter, offset_summer } = zubs.get()[zubID]?.timezoneInfo ?? {}
  const later = Math.max(0, toNumber(offset_winter), toNumber(offset_summer))
  return instant((toUtcDay(stamp) ?? 0) + 60 * later)
}

function repeatOptions(schedule: Schedule, daysAhead: number, writeEnd: (stamp: number) => string) {
  // Without a `repeatEnd` the field is left out altogether.
  const { useRepeats, repeatType, monthType, repeatEnd, repeatRate } = schedule
  if (!useRepeats) return { repeatType: 'noRepeat' }
  return {
    repeatType: repeatType === 'monthly' && monthType === 'monthlyCount' ? 'monthCount' : repeatType,
    ...(repeatEnd && { repeatEndDate: writeEnd(repeatEnd) }),
    rate: repeatRate,
    ...(repeatType === 'weekly' && {
      dayOfWeek: weekdaysToWire(repetitionDays(schedule).repeatdays, daysAhead),
    }),
  }
}

type ZubSchedule = Schedule & { zubID: number }

export function deadlineOptions(schedule: ZubSchedule) {
  const { deadline, zubID } = schedule
  return {
    start: instant(deadline),
    ...repeatOptions(schedule, daysAheadAt(zubID, deadline ?? 0), (end) => lastDay(end, zubID)),
  }
}

export function appointmentOptions(schedule: ZubSchedule & Partial<AppointmentTimes>) {
  const { startTime = 0, endTime = 0, allDay, zubID } = schedule
  return allDay
    ? {
        startDate: day(startTime),
        endDate: day(endTime),
        allDay: 'on',
        ignoreHours: 'on',
        ...repeatOptions(schedule, 0, day),
      }
    : {
        start: instant(startTime),
        end: instant(endTime),
        ...repeatOptions(schedule, daysAheadAt(zubID, startTime), (end) => lastDay(end, zubID)),
      }
}
