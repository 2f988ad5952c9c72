import { calendars } from './calendars'

/** Whom an appointment of the calendar can concern. Everybody in the zub, unless the calendar has chosen subscribers. */
export function subscribersOf(calendarID: number): { memberIDs?: number[]; groupIDs?: number[] } {
  const subscriptions = calendars.find(calendarID)?.subscriptions
  if (!subscriptions || subscriptions.all) return {}
  return { memberIDs: subscriptions.user, groupIDs: subscriptions.group }
}
