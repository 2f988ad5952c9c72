import { clearTime, getMonday, plusDays } from '@/lib/dates/calendar'
import { dateDiffInDays } from '@/lib/dates/dateDiffInDays'
import { toStamp } from '@/lib/dates/stamps'
import type { EventTimes } from '../event/eventTimes'

const DAY = 86_400

/** The midnights of all days from the Monday on or before the month's first day to the Sunday on or after its last. */
export function monthGrid(day: Date): Date[] {
  const [year, month] = [day.getFullYear(), day.getMonth()]
  const first = getMonday(new Date(year, month, 1))
  const last = plusDays(getMonday(new Date(year, month + 1, 0)), 6)
  return Array.from({ length: dateDiffInDays(first, last) + 1 }, (_, index) =>
    clearTime(plusDays(first, index)),
  )
}

/** The last moment that belongs to the appointment: one that ends at midnight does not reach into the next day. */
function lastMoment({ startTime, endTime, isAllDay }: EventTimes): number {
  return isAllDay ? endTime : Math.max(startTime, endTime - 1)
}

/** The appointments of each of the days, which follow one another; earliest first, and on every day they cover. */
export function distribute<Event extends EventTimes>(
  events: readonly Event[],
  days: readonly Date[],
): Event[][] {
  const entries = days.map((): Event[] => [])
  const lastDay = days.at(-1)
  if (!lastDay) return entries
  // Plain numbers, as a busy month is laid out on every step to it. What comes after the days has no place.
  const starts = [...days, clearTime(plusDays(lastDay, 1))].map(toStamp)
  const [first = 0] = starts
  // A day is an hour longer or shorter where the clocks change, so the right one may be the next.
  function indexOf(stamp: number): number {
    let index = Math.min(Math.floor((stamp - first) / DAY) + 1, days.length)
    while (index >= 0 && (starts[index] ?? 0) > stamp) index--
    return index
  }

  for (const event of [...events].sort((a, b) => a.startTime - b.startTime)) {
    const last = Math.min(indexOf(lastMoment(event)), days.length - 1)
    for (let index = Math.max(indexOf(event.startTime), 0); index <= last; index++)
      entries[index]?.push(event)
  }
  return entries
}
