import { zubs } from '@/core/zubs/zubs'
import { clearTime } from '@/lib/dates/calendar'
import { dateDiffInDays } from '@/lib/dates/dateDiffInDays'
import { toDate, toStamp, type TimeValue } from '@/lib/dates/stamps'

/** By zone. The browser takes a millisecond to make one, and a list has dozens of times. */
const clocks = new Map<string, Intl.DateTimeFormat>()

function clockOf(timeZone: string): Intl.DateTimeFormat {
  const clock =
    clocks.get(timeZone) ??
    new Intl.DateTimeFormat('sv-SE', { timeZone, dateStyle: 'short', timeStyle: 'medium' })
  clocks.set(timeZone, clock)
  return clock
}

/** A time as the clocks of a zone show it, in the fields of a date on this device. */
export function clockIn(timeZone: string | undefined, date: Date): Date {
  try {
    return timeZone ? new Date(clockOf(timeZone).format(date).replace(' ', 'T')) : date
  } catch {
    // A zone that the device does not know.
    return date
  }
}

const hotelTime = (zubID: number, stamp: number) =>
  clockIn(zubs.get()[zubID]?.timezone, new Date(stamp * 1000))

/** By how many days the hotel's calendar is ahead of this device's at a time: -1, 0 or 1. */
export const daysAheadAt = (zubID: number, stamp: number): number =>
  dateDiffInDays(new Date(stamp * 1000), hotelTime(zubID, stamp))

/** Whether a time lies behind a day, by the hotel's calendar. The day begins on this device. */
export const isAfterDay = (zubID: number, stamp: number, day: number): boolean =>
  dateDiffInDays(new Date(day * 1000), hotelTime(zubID, stamp)) > 0

/** In which the server keeps the days that it is given without a time. */
const DATABASE_TIMEZONE = 'Europe/Berlin'

/** A day that the server keeps as its start in its own time zone, as the start of that day on this device. */
export function fromServerDay(value: TimeValue): number | null {
  const date = toDate(value)
  return date && toStamp(clearTime(clockIn(DATABASE_TIMEZONE, date)))
}
