import { ref, watch } from 'vue'
import { within } from '@/lib/within'
import { useIsFree } from './useIsFree'

const LONGEST_READING_MS = 3000

interface CompletionOffer {
  /** Colleagues may have completed the work, or added to it. The question does not wait for long. */
  readAnew: () => Promise<unknown>
  /** Whether the work, as it is shown by then, has only to be completed. */
  isReady: () => boolean
  ask: () => Promise<boolean>
  complete: () => Promise<unknown>
}

/**
 * Asks whether a work is done once its last point has been answered, when the member neither types nor has anything else open.
 * Whoever completes it by themselves is not asked.
 */
export function useCompletionOffer({ readAnew, isReady, ask, complete }: CompletionOffer) {
  const isFree = useIsFree()
  const stage = ref<'reading' | 'due'>()
  let ownSteps = 0

  watch(
    () => stage.value === 'due' && isFree.value,
    async (mayAsk) => {
      if (!mayAsk) return
      stage.value = undefined
      if (isReady() && (await ask())) await complete()
    },
  )

  /** To be called with the reply to the last answer. */
  async function offer(): Promise<void> {
    if (!ownSteps) stage.value = 'reading'
    await within(LONGEST_READING_MS, readAnew())
    if (stage.value === 'reading') stage.value = 'due'
  }

  /** For what the member has tapped to move the work on: that answers the question. */
  async function inPlace(step: () => Promise<unknown>): Promise<void> {
    stage.value = undefined
    ownSteps++
    await step().finally(() => ownSteps--)
  }

  return { offer, inPlace }
}
