import type { NewEntry } from '@/common/sending/newEntry'
import type { SavedItem } from '@/common/form/item/useItemSave'
import { isChanged, readMoved } from '@/common/sending/movedItems'
import { unlessRefused } from '@/core/http/refusals'
import { user } from '@/core/session/user'
import { clearTime, plusDays } from '@/lib/dates/calendar'
import { toStamp } from '@/lib/dates/stamps'
import { isAsSaid } from '@/tasks/form/save/newestItems'
import { keyOf } from '@/tasks/item/taskRecord'
import { textOnOneLine } from '@/ui/markup/inert'
import { eventPlace } from '../event/eventPlace'
import type { EventEntry, EventRecord } from '../event/eventRecord'
import { eventsApi } from '../event/eventsApi'
import type { EventForm } from './model/eventForm'

const DAYS_AROUND = 31

/** Reads those of the weeks around the form's day, to which an occurrence may have been moved. */
export function eventsAround({ startTime }: EventForm): Promise<EventEntry[]> {
  const day = clearTime(new Date(startTime * 1000))
  return eventsApi.range(toStamp(plusDays(day, -DAYS_AROUND)), toStamp(plusDays(day, DAYS_AROUND)))
}

/** As the answer to a save gives it. */
export const toSaved = (event: EventRecord): SavedItem => ({
  answer: { success: true, event },
  saved: { record: event, ref: { ...keyOf(event), itemType: 'calendarEntry' } },
})

/** The member's own on the form's day, in its calendar, or moved since. Only the detail says who has made an appointment, and when. */
export const newestEvents: NewEntry<SavedItem, EventForm> = {
  kind: 'task',
  async read(said, newestID) {
    const day = toStamp(clearTime(new Date(said.startTime * 1000)))
    const entries = (await eventsApi.range(day, day)).filter(
      ({ calendarID }) => calendarID === said.calendarID,
    )
    if (newestID === Infinity) return []
    const details = await Promise.all(
      // A colleague may have deleted theirs, or keep it to themselves.
      entries.map((entry) => unlessRefused(eventsApi.detail(keyOf(entry), { background: true }))),
    )
    const moved = await readMoved({
      route: '/calendar/detail',
      newestID,
      besides: entries.map(({ taskID }) => taskID),
      read: (taskID) => eventsApi.detail({ taskID, dayID: 0 }, { background: true }),
    })
    return [...details, ...moved.filter(isChanged)]
      .filter((detail) => detail !== undefined)
      .filter(({ event }) => event.createrID === user.get().ID)
      .map(({ event, ...detail }) => ({
        ID: event.taskID,
        isSame: (other) =>
          isAsSaid(event, other) &&
          (other.allDay || event.startTime === other.startTime || isChanged(detail)),
        title: event.title,
        place: eventPlace(event),
        words: textOnOneLine(event.text),
        date: event.startTime,
        time: event.createTime,
        saved: toSaved(event),
      }))
  },
}
