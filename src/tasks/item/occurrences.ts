import { rootBus } from '@/lib/rootBus'
import { toNumber } from '@/lib/wire'
import { isRepeating, type TaskKey } from './taskRecord'

/** An item of the task family, or an appointment, on one of its days. */
export interface Occurrence extends TaskKey {
  /** Stays the same when it is moved to another day. */
  eventID: number
  repeat?: { type: string }
}

/** More than a member sees before they come back to one. */
const MOST_KNOWN = 5000

/** The `eventID` of each occurrence that the phone has seen, by the day that it was on. */
const known = new Map<string, number>()
const slotOf = ({ taskID, dayID }: TaskKey) => `${taskID},${dayID}`

/** Call it wherever an occurrence is read, so that it can be told from the others once it has moved. */
export function noteOccurrence(occurrence: TaskKey & { eventID: number }): void {
  if (!occurrence.taskID || !occurrence.eventID) return
  const slot = slotOf(occurrence)
  known.delete(slot)
  known.set(slot, occurrence.eventID)
  const [oldest] = known.keys()
  if (oldest !== undefined && known.size > MOST_KNOWN) known.delete(oldest)
}

/** The `eventID` of an occurrence that the phone has seen on that day. */
export const eventOn = ({ taskID = 0, dayID = 0 }: Partial<TaskKey>): number | undefined =>
  known.get(slotOf({ taskID, dayID }))

// A notification may have been about another day than its item is on by now.
rootBus.on('openingActivity', (_, { info, itemID }) =>
  noteOccurrence({ taskID: toNumber(info?.taskID), dayID: toNumber(info?.dayID), eventID: toNumber(itemID) }),
)

/**
 * Whether that is still the same. The day changes with the deadline, so an item that does not repeat is known by its `taskID` alone,
 * and an occurrence of a series by its `eventID`.
 */
export const isSameOccurrence = (now: Occurrence, before: TaskKey): boolean =>
  now.taskID === before.taskID &&
  (now.dayID === before.dayID || !isRepeating(now) || known.get(slotOf(before)) === now.eventID)

/** Whether the server has given what it was asked for. Day 0 leaves it to the server which occurrence. */
export const isAsked = (given: Occurrence, asked: TaskKey): boolean =>
  isSameOccurrence(given, asked) || (given.taskID === asked.taskID && !asked.dayID)
