import type { EventEntry } from '@/calendar/event/eventRecord'
import { isOver } from '@/calendar/event/eventTimes'
import { toList, toNumber } from '@/lib/wire'

/**
 * The appointments that are not over yet, the next one first. A module can name its calendars; one that names none
 * shows those that the member has not switched off.
 */
export function comingEvents(
  events: readonly EventEntry[],
  chosen: unknown,
  hidden: readonly number[],
): EventEntry[] {
  const calendarIDs = typeof chosen === 'object' ? toList({ ...chosen }).map(toNumber) : []
  const isShown = ({ calendarID }: EventEntry) =>
    calendarIDs.length ? calendarIDs.includes(calendarID) : !hidden.includes(calendarID)
  return events.filter((event) => isShown(event) && !isOver(event)).sort((a, b) => a.startTime - b.startTime)
}
