import { onScopeDispose, ref, watch } from 'vue'
import { within } from '@/lib/within'
import { askToConfirm, type Question } from '@/ui/dialogs/askToConfirm'
import { confirmModal, type ConfirmHandle } from '@/ui/dialogs/confirmModal'
import { useIsFree } from './useIsFree'

const LONGEST_READING_MS = 3000

interface CompletionOffer<Step> {
  /**
   * The item that the checklist belongs to, and how often it has been completed: that answers the question,
   * also if it is open again. Nothing until it has loaded.
   */
  item: () => string | undefined
  /**
   * What would complete an item whose member has not been asked yet. It outlives the screen: a negative last answer leads to a
   * form, and they are asked once they are back.
   */
  unasked: Map<string, Step>
  /** Colleagues may have completed the work, or added to it. The question does not wait for long. */
  readAnew: () => Promise<unknown>
  /** Whether the work, as it is shown by then, has only to be completed. */
  isReady: (step: Step) => boolean
  question: () => Question
  complete: (step: Step) => Promise<unknown>
}

/**
 * Asks whether a work is done once its last point has been answered, when the member neither types nor has anything else open.
 * Whoever completes it by themselves is not asked.
 */
export function useCompletionOffer<Step>(options: CompletionOffer<Step>) {
  const { unasked, readAnew, isReady, complete } = options
  const item = () => options.item() ?? ''
  const isFree = useIsFree()
  const isDue = ref(false)
  let ownSteps = 0
  let question: ConfirmHandle | undefined

  function take(): Step | undefined {
    const step = unasked.get(item())
    unasked.delete(item())
    isDue.value = false
    return step
  }

  /** For an item that is gone. */
  const end = () => question?.dismiss()
  onScopeDispose(end)

  const ask = () => askToConfirm(options.question(), (config) => (question = confirmModal.openInApp(config)))

  watch(
    () => isDue.value && isFree.value,
    async (mayAsk) => {
      const step = mayAsk ? take() : undefined
      if (step !== undefined && isReady(step) && (await ask())) await complete(step)
    },
  )

  async function prepare(): Promise<void> {
    await within(LONGEST_READING_MS, readAnew())
    isDue.value = unasked.has(item())
  }

  watch(
    item,
    (key) => {
      // A colleague has answered it, by what they have done.
      question?.dismiss()
      if (unasked.has(key)) void prepare()
    },
    { immediate: true },
  )

  /** To be called with the reply to the last answer. */
  async function offer(step: Step): Promise<void> {
    if (!ownSteps) unasked.set(item(), step)
    await prepare()
  }

  /** For what the member has tapped to move the work on: that answers the question. */
  async function inPlace(run: () => Promise<unknown>): Promise<void> {
    take()
    ownSteps++
    await run().finally(() => ownSteps--)
  }

  return { offer, inPlace, end }
}
