import { computed, ref } from 'vue'
import { errorHandler } from '@/core/errors/errorHandler'
import { RefusedError } from '@/core/http/answers'
import { HttpFailure } from '@/core/http/request'
import { t } from '@/i18n/lang'
import { toast } from '@/ui/toast/toast'

/**
 * Sends changes of a work in the order given. The server decides what comes of them, so the screen is busy until
 * the work has been read again: the second half of a double tap cannot land on the next button.
 */
export function useWorkWrite(reload: () => Promise<void>) {
  const waiting = ref(0)
  let latest: Promise<unknown> = Promise.resolve()

  async function perform(request: () => Promise<unknown>): Promise<boolean> {
    try {
      await request()
    } catch (failure) {
      if (failure instanceof HttpFailure) {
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
    await reload()
    return true
  }

  /** Gives whether the server took the change. */
  function write(request: () => Promise<unknown>): Promise<boolean> {
    waiting.value++
    const outcome = latest.then(() => perform(request)).finally(() => waiting.value--)
    latest = outcome.catch(() => undefined)
    return outcome
  }

  return { write, isBusy: computed(() => waiting.value > 0) }
}
