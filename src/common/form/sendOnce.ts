import { ref, type Ref } from 'vue'
import { LostAnswer, sendWatched } from '@/core/errors/lostAnswer'
import { isFinalRefusal, isLackOfNetwork, unlessRefused } from '@/core/http/refusals'
import { askWhetherSent, type SentEntry } from './askWhetherSent'
import { watchChanges } from './formInput'

/** Reads the member's newest entries of a kind. Gives nothing where there is no list of them. */
export type ReadNewest<Found> = () => Promise<readonly SentEntry<Found>[] | undefined>

interface OnceOptions<Saved, Found> {
  /** All that the member can change. */
  contents: () => object
  /** Sends the form: as a change of the entry that has arrived, if there is one. */
  save: (arrived?: SentEntry<Found>) => Promise<Saved>
  /**
   * Asked with each try, since where its entry is listed may depend on what is sent. Gives nothing for an edit. Left out
   * for what is listed nowhere.
   */
  newest?: () => ReadNewest<Found> | undefined
  /** Tells the entry from all others, if the answer to a save names it. */
  keyOf?: (saved: Saved | Found) => string | undefined
  /** Whether the last try may have been saved. For a form whose input outlives it. */
  isInDoubt?: Ref<boolean>
}

/** Entries whose saving has been confirmed to this phone, so that a lost answer was about none of them. */
const confirmed = new Set<string>()

const nowhere = () => Promise.resolve(undefined)

/**
 * Sends a form that makes something new. After a lost answer nobody but the member can tell whether it has been saved, so
 * before it is sent again they are shown their newest entries. If it is one of these, what they have changed since is
 * saved as a change of it.
 */
export function createOnce<Saved, Found = Saved>({
  contents,
  save,
  newest = () => nowhere,
  keyOf = () => undefined,
  isInDoubt = ref(false),
}: OnceOptions<Saved, Found>) {
  /** What "Send" does after a lost answer. */
  let sendAgain = () => settle(newest())

  function send(): Promise<Saved | Found> {
    const read = newest()
    const hasChanged = watchChanges(contents)
    sendAgain = () => settle(read, hasChanged)
    return sendWatched(() => save())
  }

  async function settle(
    read: ReadNewest<Found> | undefined,
    hasChanged = () => true,
  ): Promise<Saved | Found> {
    if (!read) return send()
    // Whoever may make an entry, but not list them, is asked without a list.
    const entries = await unlessRefused(read())
    const arrived = await askWhetherSent(entries?.filter(({ saved }) => !confirmed.has(keyOf(saved) ?? '')))
    isInDoubt.value = arrived !== undefined
    if (!arrived) return send()
    // A change can be sent again, whether it has arrived or not. If it is refused, the entry may be another one, or gone.
    sendAgain = () =>
      sendWatched(() => save(arrived)).catch((failure: unknown) => {
        if (isFinalRefusal(failure)) sendAgain = () => settle(read)
        throw failure
      })
    return hasChanged() ? sendAgain() : arrived.saved
  }

  return async (): Promise<Saved | Found> => {
    try {
      const saved = await (isInDoubt.value ? sendAgain() : send())
      const key = keyOf(saved)
      if (key) confirmed.add(key)
      isInDoubt.value = false
      return saved
    } catch (failure) {
      if (failure instanceof LostAnswer) isInDoubt.value = true
      else if (isInDoubt.value && isLackOfNetwork(failure)) throw new LostAnswer(failure)
      throw failure
    }
  }
}
