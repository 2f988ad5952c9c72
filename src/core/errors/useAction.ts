import { hasInjectionContext, readonly, ref, type Ref } from 'vue'
import { DialogDismissed } from '@/ui/dialogs/DialogDismissed'
import { useDialog } from '@/ui/dialogs/dialogs'
import { RefusedError } from '../http/answers'
import { HttpFailure } from '../http/request'
import { errorHandler } from './errorHandler'
import { LostAnswer, tellLostAnswer } from './lostAnswer'
import { uncaughtErrorHandler } from './uncaughtErrors'

export interface Action<Args extends unknown[]> {
  /** Answers whether it succeeded, and never rejects. A call made while one runs does nothing. */
  run: (...args: Args) => Promise<boolean>
  isBusy: Readonly<Ref<boolean>>
}

/**
 * A write that the member starts: a double tap sends it once, the busy state always ends, and a failure is
 * told, by default in the error dialog. Dismissing a dialog on the way just ends it.
 */
export function useAction<Args extends unknown[]>(
  perform: (...args: Args) => Promise<unknown>,
  onFailure?: (failure: unknown) => void,
): Action<Args> {
  // Failures are told above the dialog that the action belongs to.
  const rank = hasInjectionContext() ? useDialog()?.rank : undefined
  const isBusy = ref(false)

  function tellFailure(failure: unknown): void {
    const isExpected = failure instanceof HttpFailure || failure instanceof RefusedError
    if (!isExpected) uncaughtErrorHandler(failure, 'Action')
    errorHandler.errorMessage(failure, { rank })
  }

  async function run(...args: Args) {
    if (isBusy.value) return false
    isBusy.value = true
    try {
      await perform(...args)
      return true
    } catch (failure) {
      if (failure instanceof LostAnswer) tellLostAnswer(failure, rank)
      else if (!(failure instanceof DialogDismissed)) (onFailure ?? tellFailure)(failure)
      return false
    } finally {
      isBusy.value = false
    }
  }

  return { run, isBusy: readonly(isBusy) }
}
