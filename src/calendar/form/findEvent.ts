/*
 * Searches the server for an appointment that matches a form, comparing calendar and title first
 * so that only likely entries cost a detail request. The first one that isArrival accepts wins.
 */
import { isSameText, type IsArrival } from '@/common/form/sendOnce'
import type { SavedItem } from '@/common/form/useItemSave'
import { clearTime } from '@/lib/dates/calendar'
import { toStamp } from '@/lib/dates/stamps'
import { keyOf } from '@/tasks/item/taskRecord'
import { eventsApi } from '../event/eventsApi'
import type { EventForm } from './model/eventForm'

/** Looks for the form's appointment on its day. Only the detail says who has made it, and when. */
export async function findEvent(
  { startTime, calendarID, headline }: EventForm,
  isArrival: IsArrival,
): Promise<SavedItem | undefined> {
  // The same midnight serves as both bounds, since range runs to the end of the day that begins
  // with its second argument.
  const day = toStamp(clearTime(new Date(startTime * 1000)))
  for (const entry of await eventsApi.range(day, day)) {
    if (entry.calendarID !== calendarID || !isSameText(entry.title, headline)) continue
    const { event } = await eventsApi.detail(keyOf(entry), { background: true })
    const ref = { ...keyOf(event), itemType: 'calendarEntry' }
    if (isArrival(event)) return { answer: { success: true, event }, saved: { record: event, ref } }
  }
  return undefined
}
