import { answerOfOwn, unclear, type Outcome } from '@/core/errors/outcome'
import { LostAnswer, sendWatched, type Sender } from '@/core/errors/lostAnswer'
import { WordedFailure } from '@/core/errors/WordedFailure'
import { isFinalRefusal, isLackOfNetwork } from '@/core/http/refusals'
import { rootBus } from '@/lib/rootBus'
import { DialogDismissed } from '@/ui/dialogs/DialogDismissed'
import type { OpenForm, SentTry } from '@/ui/fields/openForms'
import { askToOverwrite, type SentEntry } from './askWhetherSent'
import { createEntryInquiry } from './entryInquiry'
import { keepLooking } from './keepLooking'
import { copyOf, saysSame } from './written'
import { inquireOfItem, type Inquiry } from './inquiry'
import type { NewEntry } from './newEntry'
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
   * it. See `readAgain`. For a step it rejects if that would not meet what its member has read. See `ensureAsShown`.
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
   * For what changes an item, by what the server tells of it now. What sets a state compares that with what the form says by then,
   * and a step (`isStep`) with what was `sent`.
   */
  findOut?(sent: object): Promise<Outcome<NoInfer<Saved>>>
  /** The server takes it once, and refuses it after that. So what is corrected later can't go with it any more. */
  isStep?: boolean
  sender?: Sender
}

interface Listeners<Answer> {
  /** Hears what the server tells only after the member has heard of the lost answer, wherever they are by then. */
  onLate?: (answer: Answer) => unknown
  /** Hears that an earlier try of a step counts, which has said something else. */
  onOutrun?: () => void
}

/** What is on show may be out of date. */
export const tellOutdated = () => rootBus.emit('readAnew', 'outdated')

/** Has the member read what others have written before that is replaced. */
async function catchUpAsked(takeOver: () => unknown): Promise<void> {
  try {
    await takeOver()
  } catch (warning) {
    if (!(warning instanceof OtherResponse)) throw warning
    if (!(await askToOverwrite(warning.message))) {
      tellOutdated()
      throw new DialogDismissed('not to be replaced')
    }
    warning.agree()
    await catchUpAsked(takeOver)
  }
}

/**
 * Sends what must not arrive twice. If the answer to the last try was lost, it first finds out whether that is there, and asks the
 * member only where nothing tells. What they have changed since is saved as a change of it.
 */
export function createOnce<Saved, Found = never>(
  options: OnceOptions<Saved, Found>,
  { onLate, onOutrun }: Listeners<Saved | Found> = {},
) {
  const { holder, catchUp, send, newest, idOf, draftItem, askedBy, isStep } = options
  const { sender = options.findOut ? 'change' : newest ? 'form' : 'unlisted' } = options
  const contents = () => (options.said ?? holder.contents)?.() ?? {}
  // The form may name itself only later.
  const excerpt = () => holder.excerpt?.()
  const ownID = askedBy ?? holder.ID
  const entries = createEntryInquiry<Found>({ ID: ownID, contents, excerpt, draftItem })
  const ofItem = inquireOfItem<Saved>({
    findOut: async ({ said }) => options.findOut?.(said ?? contents()) ?? unclear,
    isRepeatable: newest !== undefined,
    excerpt,
  })

  type Source = NewEntry<Found> | undefined
  const inquiryFor = (source: Source): Inquiry<Saved | Found> => (source ? entries.inquireBy(source) : ofItem)

  const arrivedOf = (tried?: SentTry) => tried?.arrived as SentEntry<Found> | undefined

  function noteTry(tried?: SentTry): void {
    if (ownID && (tried ?? holder.tried)?.kind) void sentTries.note(ownID, tried)
    holder.noteTry(tried)
  }

  /** Gives the answer to what may have arrived after all, or rejects if that takes too long. */
  function follow(failure: unknown, source: Source): Promise<Saved | Found> {
    const { tried } = holder
    return keepLooking(new LostAnswer(failure, sender), {
      find: () => inquiryFor(source).find(tried ?? {}),
      isNew: source !== undefined,
      isLatest: () => holder.tried === tried,
      onLate(answer) {
        // What was read anew with the failure may have come too early.
        tellOutdated()
        onLate?.(answer)
      },
    })
  }

  /** Takes the answer to an earlier try. */
  function accept<Answer>(answer: Answer, { said }: SentTry): Answer {
    if (isStep && !saysSame(contents(), said)) onOutrun?.()
    return answer
  }

  /** Sends it. From then on it may have arrived, until the server refuses it. */
  async function sendTry(tried: SentTry, before?: SentTry): Promise<Saved> {
    noteTry(tried)
    try {
      return await sendWatched(
        () => send(arrivedOf(before), before !== undefined),
        sender,
        // It waits for a new login, and with the end of the app it has never been sent.
        (isRefused) => noteTry(isRefused ? before : tried),
      )
    } catch (failure) {
      if (!(failure instanceof LostAnswer)) noteTry(before)
      throw failure
    }
  }

  /** Gives the answer to the last try if that is there, or sends it: as a change of what has arrived, or anew. */
  async function findOrSend(source: Source): Promise<Saved | Found> {
    const former = holder.tried
    const inquiry = inquiryFor(source)
    const { done, before } = former ? await inquiry.settle(former) : {}
    if (before) noteTry(before)
    if (former && done) return accept(done.answer, former)

    // Nothing is replaced or undone that the member has not read, whoever sends it, and however late.
    if (catchUp) await catchUpAsked(() => catchUp(arrivedOf(before)))

    const facts = before ?? (source && (await entries.factsOf(source)))
    const tried = { ...facts, isUnlisted: sender === 'unlisted', isKnown: false, said: copyOf(contents()) }
    try {
      return await sendTry(tried, before)
    } catch (failure) {
      if (!isStep) throw failure
      // What was refused has not arrived, but the try before it may have since.
      const earlier = former ?? tried
      return accept(await answerOfOwn(failure, () => inquiry.find(earlier)), earlier)
    }
  }

  async function getToKnow(): Promise<void> {
    const source = await Promise.resolve().then(() => newest?.())
    // What has waited in a thread may have arrived meanwhile.
    if (source?.takesNext && holder.tried) onLate?.(await follow(undefined, source))
    else if (source) await entries.getToKnow(source)
  }
  getToKnow().catch(() => undefined)
  if (askedBy) void sentTries.of(askedBy).then((tried) => tried && !holder.tried && holder.noteTry(tried))

  return async (): Promise<Saved | Found> => {
    const source = newest?.()
    try {
      const saved = await findOrSend(source).catch((failure: unknown) => {
        // This try may not have left the phone, but the one before may have arrived.
        const isInDoubt = failure instanceof LostAnswer || (isLackOfNetwork(failure) && holder.tried)
        if (!isInDoubt) throw failure
        return follow(failure, source)
      })
      if (source) entries.noteMade(source, holder.tried ?? {}, idOf?.(saved)).catch(() => undefined)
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
