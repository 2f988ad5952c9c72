import { LostAnswer, sendWatched } from '@/core/errors/lostAnswer'
import { isFinalRefusal, isLackOfNetwork } from '@/core/http/refusals'
import { user } from '@/core/session/user'
import { toStamp } from '@/lib/dates/stamps'

/** What a listing tells of an entry. Not all of them say who has made it, and when. */
interface ListedEntry {
  ID?: number
  taskID?: number
  createrID?: number
  createTime?: number
}

/** Whether a lost answer may have been about the entry: it is the member's own, and new. */
export type IsArrival = (entry: ListedEntry) => boolean

interface OnceOptions<Saved> {
  /** Tells the IDs of different kinds apart. */
  kind: () => string
  idOf: (saved: Saved) => unknown
  /** Looks in the newest entries of the kind for the one that is about to be sent again. Not for an edit. */
  find: ((isArrival: IsArrival) => Promise<Saved | undefined>) | undefined
  /** Saves what the member has changed since the try that was found to have arrived. */
  update?: (arrived: Saved) => Promise<Saved>
}

/** By how many seconds the phone's clock may be ahead of the server's. */
const CLOCK_TOLERANCE = 60

/** Entries whose saving has been confirmed to this phone, so that a lost answer was about none of them. */
const confirmed = new Set<string>()

export const isSameText = (a: string, b: string): boolean =>
  a.replace(/\s+/g, ' ').trim() === b.replace(/\s+/g, ' ').trim()

/** Sends a form. What must not be made twice is looked for before it is sent again after a lost answer. */
export function createOnce<Saved>({ kind, idOf, find, update }: OnceOptions<Saved>) {
  let firstLost: number | undefined
  let arrived: Saved | undefined
  const keyOf = (ID: unknown) => [kind(), ID].join()

  /** Whoever may make an entry, but not list them, can still send it. */
  const findArrival = (since: number) =>
    find?.(
      ({ ID, taskID, createrID, createTime }) =>
        !confirmed.has(keyOf(taskID ?? ID)) &&
        (createrID ?? user.get().ID) === user.get().ID &&
        (createTime ?? since) >= since - CLOCK_TOLERANCE,
    ).catch((failure: unknown) => {
      if (!isFinalRefusal(failure)) throw failure
      return undefined
    })

  /** `prepare` has the steps that only sending needs. */
  return async (send: () => Promise<Saved>, prepare?: () => Promise<unknown>): Promise<Saved> => {
    const began = toStamp(new Date())
    const sendNow = async () => {
      await prepare?.()
      return sendWatched(send)
    }
    try {
      if (firstLost !== undefined) arrived ??= await findArrival(firstLost)
      const found = arrived
      const saved =
        found === undefined ? await sendNow() : update ? await sendWatched(() => update(found)) : found
      confirmed.add(keyOf(idOf(saved)))
      // What is sent next is something else.
      firstLost = arrived = undefined
      return saved
    } catch (failure) {
      const isLost = failure instanceof LostAnswer
      if (isLost) firstLost ??= began
      throw !isLost && firstLost !== undefined && isLackOfNetwork(failure) ? new LostAnswer(failure) : failure
    }
  }
}
