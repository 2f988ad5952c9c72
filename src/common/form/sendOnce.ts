import { LostAnswer, sendWatched, type Sender } from '@/core/errors/lostAnswer'
import { WordedFailure } from '@/core/errors/WordedFailure'
import { isFinalRefusal, isLackOfNetwork, unlessRefused } from '@/core/http/refusals'
import { toStamp } from '@/lib/dates/stamps'
import { detached } from '@/lib/detached'
import { rootBus } from '@/lib/rootBus'
import { untilAnswered } from '@/lib/useRetries'
import { within } from '@/lib/within'
import { DialogDismissed } from '@/ui/dialogs/DialogDismissed'
import type { OpenForm, SentTry } from '@/ui/fields/openForms'
import { askToOverwrite, askToReplace, askWhetherSent, type SentEntry } from './askWhetherSent'
import { copyOf, saysSame } from './formInput'
import { knownEntries } from './knownEntries'
import { findMade, type NewEntry } from './newEntry'
import { OtherResponse } from './otherResponse'
import { sentTries } from './sentTries'

/** Remembers what was sent last until the server has answered for good. */
export type TryHolder = Pick<OpenForm, 'tried' | 'noteTry'> &
  Partial<Pick<OpenForm, 'ID' | 'contents' | 'excerpt'>>

/** What is special about a write, for after a lost answer. Unless it says otherwise, the member is asked before it is sent again. */
export interface OnceOptions<Saved, Found = never> {
  /** The open form, or what an action has in its place. */
  holder: TryHolder
  /** What it says, if that is not what its fields do. */
  said?: () => object
  /**
   * Takes over what others have changed in the edited entry, or in the new one that has `arrived`, so that the save does not undo
   * it. See `readAgain`.
   */
  catchUp?: (arrived?: SentEntry<Found>) => unknown
  /**
   * Sends it: as a change of the entry that has arrived, if there is one. `isAgain` says that an earlier try may have changed what
   * this one changes.
   */
  send: (arrived: SentEntry<Found> | undefined, isAgain: boolean) => Promise<Saved>
  /**
   * For what makes something new. Asked with each try. Gives nothing for what can simply be sent again, such as an edit.
   */
  newest?: () => NewEntry<Found> | undefined
  /** For an answer that names the new entry. */
  idOf?: (saved: Saved | Found) => number | undefined
  /** The hidden item of the form's draft. */
  draftItem?: () => number | undefined
  /** What has asked for the entry. The next form that it asks for looks for what this one has sent. */
  askedBy?: string
  /**
   * For what changes an item: gives the answer by what the server tells of it now, or nothing if it has not arrived. No promise
   * if that can't be told.
   */
  findOut?: () => Promise<NoInfer<Saved> | undefined> | undefined
  sender?: Sender
}

/** Mostly the server can be asked at once what has come of a write, and then nobody has to hear of a lost answer. */
const PATIENCE_MS = 2000
/** With growing pauses, they take 15 seconds. */
const MOST_LOOKS = 3

/** What is on show may be out of date. */
export const tellOutdated = () => rootBus.emit('readAnew', 'outdated')

/**
 * Sends what must not arrive twice. After a lost answer it finds out whether the first try has arrived: by what is newer than all
 * that the phone knew before, and says the same. Only where that does not tell, the member is asked. What they have changed since is
 * saved as a change of the entry. What the server tells only after they have heard of the lost answer goes to `onLate`, wherever they
 * are by then.
 */
export function createOnce<Saved, Found = never>(
  {
    holder,
    said,
    catchUp,
    send,
    newest,
    idOf,
    draftItem,
    askedBy,
    findOut,
    sender = findOut ? 'change' : newest ? 'form' : 'unlisted',
  }: OnceOptions<Saved, Found>,
  onLate?: (answer: Saved | Found) => unknown,
) {
  type Source = NewEntry<Found>
  const sourceNow = newest ?? ((): Source => ({ read: () => Promise.resolve(undefined) }))
  const contentsNow = () => (said ?? holder.contents)?.() ?? {}

  let newestAtFirst: number | undefined
  const newestKnown = async (source?: Source) =>
    source?.newestID ?? (await knownEntries.newestOf(source?.kind)) ?? newestAtFirst

  /** What the phone has seen by the way may be old, so it looks at what is there while the form is being filled. */
  async function getToKnow(): Promise<unknown> {
    const source = await Promise.resolve().then(sourceNow)
    // What has waited in a thread may have arrived meanwhile.
    if (source?.takesNext && holder.tried) return onLate?.(await recover(new LostAnswer(undefined), source))
    if (!source || source.newestID !== undefined) return undefined
    const entries = await source.read(contentsNow(), Infinity)
    return (newestAtFirst = entries && Math.max(0, ...entries.map(({ ID }) => ID)))
  }
  getToKnow().catch(() => undefined)

  const ownID = askedBy ?? holder.ID
  if (askedBy) void sentTries.of(askedBy).then((tried) => tried && !holder.tried && holder.noteTry(tried))

  function noteTry(tried?: SentTry): void {
    if (ownID && (tried ?? holder.tried)?.kind) void sentTries.note(ownID, tried)
    holder.noteTry(tried)
  }

  /** Gives what has come of the last try, as far as that is beyond doubt. No promise where nothing can tell. */
  function lookUp(source?: Source): Promise<Saved | Found | undefined> | undefined {
    const [{ tried }, finding] = [holder, findOut?.()]
    if (finding) return unlessRefused(finding)
    // An entry does not tell whether a later change of it has arrived.
    if (!newest || !source || !tried || tried.arrived) return undefined
    return look(tried, source).then(({ clear, isSure }) => (clear && isSure(clear) ? clear.saved : undefined))
  }

  /** Gives the answer to what may have arrived after all, or rejects with the failure if that takes too long. */
  async function recover(failure: unknown, source?: Source): Promise<Saved | Found> {
    // This try has not left the phone, but the one before may have arrived.
    const lost = isLackOfNetwork(failure) && holder.tried ? new LostAnswer(failure, sender) : failure
    if (!(lost instanceof LostAnswer)) throw lost
    let looks = 0
    const find = async () => {
      const finding = lookUp(source)
      const answer = await finding
      // The server may still be at work on what is not there yet.
      if (finding && answer === undefined && ++looks < MOST_LOOKS) throw lost
      // A new entry may have arrived all the same.
      if (answer !== undefined || (finding && !newest?.())) lost.isDone.value = answer !== undefined
      return answer
    }
    const outcome = detached(() => untilAnswered(find))
    const answer = await within(PATIENCE_MS, outcome)
    if (answer !== undefined) return answer
    void outcome.then((late) => {
      if (late === undefined) return
      // What was read anew with the failure may have come too early.
      tellOutdated()
      onLate?.(late)
    })
    throw lost
  }

  /** Has the member read what others have written before that is replaced. */
  async function catchUpAsked(takeOver: () => unknown): Promise<void> {
    try {
      await takeOver()
    } catch (warning) {
      if (!(warning instanceof OtherResponse)) throw warning
      if (!(await askToOverwrite(warning.message))) throw new DialogDismissed('not to be replaced')
      warning.agree()
      await catchUpAsked(takeOver)
    }
  }

  /** Gives what has come of the `former` try, or sends it: as a change of what has arrived, or anew. */
  async function findOrSend(former?: SentTry, source?: Source): Promise<Saved | Found> {
    const finding = former && findOut?.()
    const answer = finding && (await unlessRefused(finding))
    if (answer !== undefined) return answer
    const found = former && source && !finding ? await findArrived(former, source) : undefined
    if (found) noteTry(found)
    const arrived = found?.arrived as SentEntry<Found> | undefined
    if (arrived && found?.isKnown && saysSame(contentsNow(), found.said)) return arrived.saved
    if (catchUp) await catchUpAsked(() => catchUp(arrived))

    const facts = {
      kind: source?.kind,
      newestID: await newestKnown(source),
      draftID: draftItem?.(),
      time: toStamp(new Date()),
      isUnlisted: sender === 'unlisted',
    }
    const tried = { ...(found ?? facts), isKnown: false, said: copyOf(contentsNow()) }
    noteTry(tried)
    // What may have arrived before this try. One that made a new entry has been looked for, and has not.
    const before = found ?? (source ? undefined : former)
    try {
      return await sendWatched(
        () => send(arrived, before !== undefined),
        sender,
        // It waits for a new login, and with the end of the app it has never been sent.
        (isRefused) => noteTry(isRefused ? before : tried),
      )
    } catch (failure) {
      if (!(failure instanceof LostAnswer)) noteTry(before)
      throw failure
    }
  }

  /** Not every answer names what it has made. */
  async function noteMade(source: Source, ID = holder.tried?.arrived?.ID): Promise<void> {
    if (!source.kind || source.newestID !== undefined) return
    const said = holder.tried?.said ?? {}
    const news = ID ? [{ ID }] : (await source.read(said))?.filter((entry) => entry.isSame(said))
    const made = Math.max(0, ...(news ?? []).map((entry) => entry.ID))
    if (made) await sentTries.note(`${source.kind} ${made}`, { kind: source.kind, arrived: { ID: made } })
  }

  /** Looks for what a try has made. Whoever may make an entry, but not list them, has no list. */
  async function look(tried: SentTry, source: Source) {
    const entries = await unlessRefused(source.read(tried.said ?? contentsNow(), tried.newestID))
    return findMade(tried, entries, await sentTries.besides(ownID, source.kind))
  }

  /** Gives what has become of a try, or nothing if it has to be sent anew. */
  async function findArrived(former: SentTry, source: Source): Promise<SentTry | undefined> {
    // Whether a later change of it has arrived is not known.
    if (former.arrived) return { ...former, isKnown: false }
    const { said, draftID } = former
    const { news, clear, isSure } = await look(former, source)
    const isNext = source.takesNext && !saysSame(contentsNow(), said)
    const ask = () => askWhetherSent(holder.excerpt?.(), clear ? [clear] : news, clear !== undefined)
    const arrived = clear && !isNext ? clear : await ask()
    const saysOther = arrived && arrived !== clear && !arrived.isSame(said ?? contentsNow())
    if (saysOther && !(await askToReplace(arrived))) return findArrived(former, source)
    // What differs from `said`, or may be that of another form, is changed to all that this one says.
    const found = arrived && { ...former, arrived, isKnown: true, said: isSure(arrived) ? said : undefined }
    // Another form may have found the same one meanwhile.
    const isFree = !found || found.arrived.ID === draftID || (await sentTries.claim(ownID, found))
    return isFree ? found : findArrived(former, source)
  }

  return async (): Promise<Saved | Found> => {
    const source = sourceNow()
    try {
      const saved = await findOrSend(holder.tried, source).catch((failure: unknown) =>
        recover(failure, source),
      )
      if (source) noteMade(source, idOf?.(saved)).catch(() => undefined)
      noteTry()
      return saved
    } catch (failure) {
      if (failure instanceof DialogDismissed || isLackOfNetwork(failure)) throw failure
      // It may have arrived, or somebody may have been faster.
      tellOutdated()
      if (!isFinalRefusal(failure)) throw failure
      // The entry that was changed may be another one, or somebody has just deleted it.
      if (holder.tried) noteTry({ ...holder.tried, arrived: undefined })
      await Promise.resolve(catchUp?.()).catch((reason: unknown) => {
        if (reason instanceof WordedFailure) throw reason
      })
      throw failure
    }
  }
}
