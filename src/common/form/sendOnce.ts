import { getCurrentScope, onScopeDispose } from 'vue'
import { LostAnswer, sendWatched, type Sender } from '@/core/errors/lostAnswer'
import { WordedFailure } from '@/core/errors/WordedFailure'
import { isFinalRefusal, isLackOfNetwork, unlessRefused } from '@/core/http/refusals'
import { rootBus } from '@/lib/rootBus'
import { untilAnswered } from '@/lib/useRetries'
import { within } from '@/lib/within'
import { DialogDismissed } from '@/ui/dialogs/DialogDismissed'
import { askWhetherSent, type SentEntry } from './askWhetherSent'
import { watchChanges } from './formInput'

/** Reads the member's newest entries of a kind. Gives nothing where there is no list of them. */
export type ReadNewest<Found> = () => Promise<readonly SentEntry<Found>[] | undefined>

/** What is special about a write, for after a lost answer. Unless it says otherwise, the member is asked before it is sent again. */
export interface OnceOptions<Saved, Found = never> {
  input?: {
    /** All that the member can change. */
    contents?: () => object
    whenFilled?: () => Promise<boolean> | undefined
  }
  /** Remembers whether the last try may have arrived. */
  doubt?: { isInDoubt?: boolean }
  /** Takes over what others have changed in the edited entry, so that the save does not undo it. See `readAgain`. */
  catchUp?: () => unknown
  /** Sends it: as a change of the entry that has arrived, if there is one. */
  send: (arrived?: SentEntry<Found>) => Promise<Saved>
  /**
   * For what makes something new. Asked with each try, since where its entry is listed may depend on what is sent. Gives
   * nothing for what can simply be sent again, such as an edit.
   */
  newest?: () => ReadNewest<Found> | undefined
  /** Tells the entry from all others, if the answer to a save names it. */
  keyOf?: (saved: Saved | Found) => string | undefined
  /**
   * For what changes an item: gives the answer by what the server tells of it now, or nothing if it has not arrived. No promise
   * if that can't be told.
   */
  findOut?: () => Promise<NoInfer<Saved> | undefined> | undefined
  sender?: Sender
}

/** Mostly the server can be asked at once what has come of a write, and then nobody has to hear of a lost answer. */
const PATIENCE_MS = 2000

type FindOut<Answer> = () => Promise<Answer | undefined> | undefined

/** What is on show may be out of date. */
export const readAnew = () => rootBus.emit('readAnew', 'outdated')

/** Asks the server until it answers what has come of a write. */
async function findAnswer<Answer>(findOut: FindOut<Answer>): Promise<Answer | undefined> {
  let isOpen = true
  // What lies under an item that is left before that would go on showing it.
  onScopeDispose(() => isOpen && readAnew())
  const answer = await untilAnswered(() => unlessRefused(Promise.resolve(findOut())))
  isOpen = false
  return answer
}

/** For `newest`: nothing new is made, so it can simply be sent again. */
export const nothingNew = () => undefined

/** Entries whose saving has been confirmed to this phone, so that a lost answer was about none of them. */
const confirmed = new Set<string>()

const nowhere = () => Promise.resolve(undefined)

/** What is known of a try to save it. */
interface Try<Found> {
  /** Where its entry would be listed. */
  read: ReadNewest<Found> | undefined
  /** The entry that it has changed, as the member has pointed out. */
  arrived?: SentEntry<Found>
  /** Whether the form says something else by now. Not known of a change, which can be sent again. */
  hasChanged?: () => boolean
}

/**
 * Sends what must not arrive twice. After a lost answer it looks whether the first try has arrived, or the member says so:
 * before it is sent again, they are shown the newest entries of its kind. If it is one of these, what they have changed since
 * is saved as a change of it. What `findOut` tells only after they have heard of the lost answer goes to `onLate`, as long as
 * the scope lasts.
 */
export function createOnce<Saved, Found = never>(
  {
    input: { contents } = {},
    doubt = {},
    catchUp,
    send,
    newest = () => nowhere,
    keyOf = () => undefined,
    findOut,
    sender,
  }: OnceOptions<Saved, Found>,
  onLate?: (answer: Saved) => unknown,
  scope = getCurrentScope(),
) {
  /** It may have arrived. */
  let latest: Try<Found> | undefined

  async function sendNew(): Promise<Saved> {
    latest = { read: newest(), hasChanged: contents && watchChanges(contents) }
    try {
      return await sendWatched(() => send(), sender)
    } catch (failure) {
      if (failure instanceof LostAnswer && findOut) return recover(failure, findOut)
      throw failure
    }
  }

  /** Gives the answer after all, or rejects with the failure if that takes too long. */
  async function recover(failure: LostAnswer, find: FindOut<Saved>): Promise<Saved> {
    const outcome = scope?.active && scope.run(() => findAnswer(find))
    if (!outcome) throw failure
    const answer = await within(PATIENCE_MS, outcome)
    if (answer !== undefined) return answer
    void outcome.then((late) => {
      if (late === undefined) return
      // What was read anew with the failure may have come too early.
      readAnew()
      if (!onLate) return
      failure.takeBack?.()
      onLate(late)
    })
    throw failure
  }

  async function sendAgain(): Promise<Saved | Found> {
    const finding = findOut?.()
    if (finding) return (await unlessRefused(finding)) ?? sendNew()
    const former = (latest ??= { read: newest() })
    if (!former.read) return sendNew()
    const arrived = former.arrived ?? (await findArrived(former.read))
    if (!arrived) return sendNew()
    if (former.hasChanged?.() === false) return arrived.saved
    latest = { read: former.read, arrived }
    return sendWatched(() => send(arrived))
  }

  async function findArrived(read: ReadNewest<Found>): Promise<SentEntry<Found> | undefined> {
    // Whoever may make an entry, but not list them, is asked without a list.
    const entries = await unlessRefused(read())
    const arrived = await askWhetherSent(entries?.filter(({ saved }) => !confirmed.has(keyOf(saved) ?? '')))
    doubt.isInDoubt = arrived !== undefined
    return arrived
  }

  return async (): Promise<Saved | Found> => {
    try {
      // What a try without an answer has made anew is found when it is sent.
      if (!doubt.isInDoubt || !newest()) await catchUp?.()
      const saved = await (doubt.isInDoubt ? sendAgain() : sendNew())
      const key = keyOf(saved)
      if (key) confirmed.add(key)
      doubt.isInDoubt = false
      return saved
    } catch (failure) {
      if (failure instanceof DialogDismissed) throw failure
      // This try has not left the phone, but the one before may have arrived.
      if (isLackOfNetwork(failure)) throw doubt.isInDoubt ? new LostAnswer(failure, sender) : failure
      doubt.isInDoubt ||= failure instanceof LostAnswer
      // It may have arrived, or somebody may have been faster.
      readAnew()
      if (!isFinalRefusal(failure)) throw failure
      // The entry that was changed may be another one, or somebody has just deleted it.
      latest = latest && { read: latest.read }
      await Promise.resolve(catchUp?.()).catch((reason: unknown) => {
        if (reason instanceof WordedFailure) throw reason
      })
      throw failure
    }
  }
}
