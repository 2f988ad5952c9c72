import { computed, ref } from 'vue'
import { useItemSteps, type ItemAction } from '@/common/item/useItemAction'
import { errorHandler } from '@/core/errors/errorHandler'
import { LostAnswer } from '@/core/errors/lostAnswer'
import { WordedFailure } from '@/core/errors/WordedFailure'
import { RefusedError } from '@/core/http/answers'
import { HttpFailure } from '@/core/http/request'
import { t } from '@/i18n/lang'
import { toast } from '@/ui/toast/toast'

/**
 * Sends changes of a work in the order given. The server decides what comes of them, so the screen is busy until
 * the work has been read again: the second half of a double tap cannot land on the next button.
 */
export function useWorkWrite(reload: () => Promise<void>) {
  const steps = useItemSteps()
  const waiting = ref(0)
  let latest: Promise<unknown> = Promise.resolve()

  async function perform(send: () => Promise<boolean>): Promise<boolean> {
    try {
      return await send()
    } catch (failure) {
      if ([LostAnswer, HttpFailure, WordedFailure].some((kind) => failure instanceof kind)) {
        errorHandler.errorMessage(failure)
        return false
      }
      if (!(failure instanceof RefusedError)) throw failure
      // Usually somebody else was quicker, which the next read shows.
      toast.error(
        failure.reason.includes(' ') ? failure.reason : t('The change was not accepted.', 'housekeeping'),
      )
      await reload()
      return false
    }
  }

  /** Gives whether the server took the change. One that leads on from the work need not read it again. */
  function write<Answer>(
    request: () => Promise<Answer>,
    leave?: (answer: Answer) => unknown,
  ): Promise<boolean> {
    waiting.value++
    const earlier = latest
    const action: ItemAction<void, true, Answer> = {
      send: () => earlier.then(request),
      after: leave ? undefined : reload,
      leave: leave && ((_, answer) => leave(answer)),
    }
    const outcome = perform(() => steps(action, undefined)).finally(() => waiting.value--)
    latest = outcome.catch(() => undefined)
    return outcome
  }

  return { write, isBusy: computed(() => waiting.value > 0) }
}
