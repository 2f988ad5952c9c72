import { LostAnswer, sendWatched } from '@/core/errors/lostAnswer'
import { isFinalRefusal, isLackOfNetwork } from '@/core/http/refusals'
import { user } from '@/core/session/user'
import { toStamp } from '@/lib/dates/stamps'
import { watchChanges } from './formInput'

/** What a listing tells of an entry. Not all of them say who has made it, and when. */
interface ListedEntry {
  ID?: number
  taskID?: number
  createrID?: number
  createTime?: number
}

/** Whether a lost answer may have been about the entry: it is the member's own, and new. */
export type IsArrival = (entry: ListedEntry) => boolean

interface OnceOptions<Form extends object, Saved> {
  /** Tells the IDs of different kinds apart. */
  kind: () => string
  /** All that the member can change. */
  contents: () => Form
  /** Sends the form: as a change of the entry that has arrived, if there is one. */
  save: (arrived: Saved | undefined) => Promise<Saved>
  /** Looks in the newest entries of the kind for the one that was sent, as it was then. Not for an edit. */
  find: ((isArrival: IsArrival, sent: Form) => Promise<Saved | undefined>) | undefined
  idOf?: (saved: Saved) => unknown
  /** The entries that are there already, where their listing does not tell the new ones. */
  present?: () => readonly { ID: number }[]
}

/** By how many seconds the phone's clock may be ahead of the server's. */
const CLOCK_TOLERANCE = 60

/** Entries whose saving has been confirmed to this phone, so that a lost answer was about none of them. */
const confirmed = new Set<string>()

export const isSameText = (a: string, b: string): boolean =>
  a.replace(/\s+/g, ' ').trim() === b.replace(/\s+/g, ' ').trim()

/**
 * Sends a form that makes something new. After a lost answer the entry is looked for before the form is sent again. If
 * it has arrived, what the member has changed since is saved as a change of it.
 */
export function createOnce<Form extends object, Saved>(options: OnceOptions<Form, Saved>) {
  const { kind, contents, save, find, idOf, present } = options
  const keyOf = (ID: unknown) => [kind(), ID].join()

  /** Since when an answer is missing, and what was there before. */
  let missing: { since: number; before: ReadonlySet<number> } | undefined
  /** What the server has, if the last try has arrived. */
  let lastTry: { sent: Form; hasChanged: () => boolean } | undefined
  let arrived: Saved | undefined

  /** Whoever may make an entry, but not list them, can still send it. */
  async function findArrival(sent: Form, { since, before }: NonNullable<typeof missing>) {
    const isArrival: IsArrival = ({ ID, taskID, createrID, createTime }) =>
      !confirmed.has(keyOf(taskID ?? ID)) &&
      !before.has(ID ?? 0) &&
      (createrID ?? user.get().ID) === user.get().ID &&
      (createTime ?? since) >= since - CLOCK_TOLERANCE
    return find?.(isArrival, sent).catch((failure: unknown) => {
      if (!isFinalRefusal(failure)) throw failure
      return undefined
    })
  }

  return async (): Promise<Saved> => {
    const began = { since: toStamp(new Date()), before: new Set(present?.().map(({ ID }) => ID)) }
    try {
      if (missing && lastTry) arrived ??= await findArrival(lastTry.sent, missing)
      const known = arrived
      let saved: Saved
      if (known !== undefined && lastTry && !lastTry.hasChanged()) saved = known
      else {
        // Whether a change of the entry has arrived is not looked for: it can be sent again.
        lastTry =
          known === undefined ? { sent: { ...contents() }, hasChanged: watchChanges(contents) } : undefined
        saved = await sendWatched(() => save(known))
      }
      confirmed.add(keyOf(idOf?.(saved)))
      // What is sent next is something else.
      missing = lastTry = arrived = undefined
      return saved
    } catch (failure) {
      const isLost = failure instanceof LostAnswer
      if (isLost) missing ??= began
      throw !isLost && missing && isLackOfNetwork(failure) ? new LostAnswer(failure) : failure
    }
  }
}
