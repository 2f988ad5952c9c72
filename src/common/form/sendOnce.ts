import { ref, type Ref } from 'vue'
import { LostAnswer, sendWatched } from '@/core/errors/lostAnswer'
import { isFinalRefusal, isLackOfNetwork } from '@/core/http/refusals'
import { askWhetherSent } from './askWhetherSent'
import { watchChanges } from './formInput'
import type { SentEntry } from './sentEntry'

/** Reads the member's newest entries of a kind. Gives nothing where there is no list of them. */
export type ReadNewest<Saved> = () => Promise<readonly SentEntry<Saved>[] | undefined>

interface OnceOptions<Saved> {
  /** All that the member can change. */
  contents: () => object
  /** Sends the form: as a change of the entry that has arrived, if there is one. */
  save: (arrived: SentEntry<Saved> | undefined) => Promise<Saved>
  /**
   * Asked with each try, since where its entry is listed may depend on what is sent. Gives nothing for an edit. Left out
   * for what is listed nowhere.
   */
  newest?: () => ReadNewest<Saved> | undefined
  /** Tells the entry from all others, if the answer to a save names it. */
  keyOf?: (saved: Saved) => string | undefined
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
export function createOnce<Saved>({
  contents,
  save,
  newest = () => nowhere,
  keyOf = () => undefined,
  isInDoubt = ref(false),
}: OnceOptions<Saved>) {
  let readNewest: ReadNewest<Saved> | undefined
  let arrived: SentEntry<Saved> | undefined
  let hasChanged = () => true

  async function settle(read: ReadNewest<Saved>): Promise<void> {
    const entries = await read().catch((failure: unknown) => {
      // Whoever may make an entry, but not list them, is asked without a list.
      if (!isFinalRefusal(failure)) throw failure
      return undefined
    })
    arrived = await askWhetherSent(entries?.filter(({ saved }) => !confirmed.has(keyOf(saved) ?? '')))
    isInDoubt.value = arrived !== undefined
  }

  return async (): Promise<Saved> => {
    // The input that was in doubt may have been given up since.
    if (!isInDoubt.value) arrived = undefined
    try {
      const read = isInDoubt.value && !arrived && (readNewest ?? newest())
      if (read) await settle(read)
      let saved: Saved
      if (arrived && !hasChanged()) saved = arrived.saved
      else {
        readNewest = newest()
        // A change can be sent again, whether it has arrived or not.
        hasChanged = arrived ? () => true : watchChanges(contents)
        saved = await sendWatched(() => save(arrived))
      }
      const key = keyOf(saved)
      if (key) confirmed.add(key)
      // What is sent next is something else.
      readNewest = undefined
      isInDoubt.value = false
      return saved
    } catch (failure) {
      const isLost = failure instanceof LostAnswer
      if (isLost) isInDoubt.value = true
      throw !isLost && isInDoubt.value && isLackOfNetwork(failure) ? new LostAnswer(failure) : failure
    }
  }
}
