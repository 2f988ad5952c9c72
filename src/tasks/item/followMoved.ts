import { ajax } from '@/core/http/ajax'
import { ensureSuccess } from '@/core/http/answers'
import { isFinalRefusal, unlessRefused } from '@/core/http/refusals'
import { transport, type Interceptor } from '@/core/http/transport'
import { recordOf } from '@/lib/collections/recordOf'
import { DAY } from '@/lib/dates/units'
import {
  filled,
  isRecord,
  toList,
  toNumber,
  type WireFields,
  type WireList,
  type WireNumber,
} from '@/lib/wire'
import { eventOn, isSameOccurrence, type Occurrence } from './occurrences'
import type { TaskKey } from './taskRecord'
import type { WireTask } from './wireTask'

function keyIn(data: object): TaskKey | undefined {
  const taskID = 'taskID' in data && toNumber(data.taskID)
  return taskID && 'dayID' in data ? { taskID, dayID: toNumber(data.dayID) } : undefined
}

/** The item that a request names, at its top or, as a save does, in one of its parts. `on` names it by another day. */
function itemIn(data: unknown): { item: TaskKey; on: (dayID: number) => object } | undefined {
  if (!isRecord(data)) return undefined
  const item = keyIn(data)
  if (item) return { item, on: (dayID) => ({ ...data, dayID }) }
  for (const [name, part] of Object.entries(data)) {
    const named = isRecord(part) && keyIn(part)
    if (named) return { item: named, on: (dayID) => ({ ...data, [name]: { ...part, dayID } }) }
  }
}

const CALENDAR = 'calendar2/detail'
const MONTH = 31 * DAY

const numbersOf = (wire: WireFields<'taskID' | 'dayID' | 'eventID', WireNumber>) =>
  recordOf(['taskID', 'dayID', 'eventID'], (name) => toNumber(wire[name]))

/** An item as the server has it on that day. Day 0 gives the next one of a series. */
async function readOn(dayID: number, taskID: number, endpoint: string) {
  const request = ajax<{ event: WireTask }>(endpoint)
  const body = { taskID, dayID, background: true, loadActions: false }
  const event = (await unlessRefused(request.post(body).then(ensureSuccess)))?.event
  return (
    event && { ...event, ...numbersOf(event), repeat: { type: filled(event.repeat)?.type ?? 'noRepeat' } }
  )
}

/** The others of its series. An appointment does not name them, but the calendar has those around it. */
async function othersOf({ taskID, repeats, startTime }: WireTask, endpoint: string): Promise<Occurrence[]> {
  if (endpoint !== CALENDAR) return toList(repeats).map(numbersOf)
  const start = toNumber(startTime)
  const request = ajax<{ events?: WireList<WireTask> }>('calendar2.json')
  const answer = await unlessRefused(request.post({ start: start - MONTH, end: start + MONTH }))
  const events = toList(answer?.events).map(numbersOf)
  return events.filter((event) => event.taskID === taskID)
}

/** Each day of a series takes a read. */
const MOST_DAYS = 5

/** Where the item is by now. An occurrence is looked for on those days nearby on which the phone has seen no other. */
async function presentDayOf(item: TaskKey, endpoint: string): Promise<number | undefined> {
  const { taskID, dayID: former } = item
  const next = await readOn(0, taskID, endpoint)
  if (!next || isSameOccurrence(next, item)) return next?.dayID
  const wanted = eventOn(item)
  const others = wanted ? await othersOf(next, endpoint) : []
  if (others.some(({ dayID }) => dayID === former)) return undefined
  const days = others
    .filter(({ dayID, eventID }) => [undefined, wanted].includes(eventID || eventOn({ taskID, dayID })))
    .map(({ dayID }) => dayID)
    .sort((a, b) => Math.abs(a - former) - Math.abs(b - former))
  const read = await Promise.all(days.slice(0, MOST_DAYS).map((dayID) => readOn(dayID, taskID, endpoint)))
  return read.find((other) => other && isSameOccurrence(other, item))?.dayID
}

/**
 * Tasks, repair orders, appointments and their like are named by their day, which changes with their deadline. Whoever knows one by
 * its former day, be it an open page, a notification, a list or a comment on its way, reaches it all the same: what the server
 * refuses is sent again if the item is on another day by now. How it says that it has found none, no two endpoints agree.
 */
export const followMoved: Interceptor = {
  onFailure(failure) {
    const { config } = failure
    const named = isFinalRefusal(failure) ? itemIn(config.data) : undefined
    const endpoint = config.url.includes('calendar') ? CALENDAR : 'tasks2/detail'
    // Nothing is left to ask once the server could not find it on any day.
    if (!named || (!named.item.dayID && config.url.endsWith(endpoint))) return undefined
    return presentDayOf(named.item, endpoint).then((dayID) => {
      if (dayID === undefined || dayID === named.item.dayID) throw failure
      return transport.send({ ...config, data: named.on(dayID) })
    })
  },
}
