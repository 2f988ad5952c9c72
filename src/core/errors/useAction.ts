import { hasInjectionContext, readonly, ref, type Ref } from 'vue'
import { DialogDismissed } from '@/ui/dialogs/DialogDismissed'
import { useDialog } from '@/ui/dialogs/dialogs'
import { RefusedError } from '../http/answers'
import { HttpFailure } from '../http/request'
import { errorHandler, type ErrorDialogOptions } from './errorHandler'
import { LostAnswer } from './lostAnswer'
import { uncaughtErrorHandler } from './uncaughtErrors'
import { WordedFailure } from './WordedFailure'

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
  onFailure = noted(useFailureDialog()),
): Action<Args> {
  const rank = useDialogRank()
  const isBusy = ref(false)

  async function run(...args: Args) {
    if (isBusy.value) return false
    isBusy.value = true
    try {
      await perform(...args)
      return true
    } catch (failure) {
      // Both say by themselves what there is to say.
      if (failure instanceof LostAnswer || failure instanceof WordedFailure)
        errorHandler.errorMessage(failure, { rank })
      else if (!(failure instanceof DialogDismissed)) onFailure(failure)
      return false
    } finally {
      isBusy.value = false
    }
  }

  return { run, isBusy: readonly(isBusy) }
}

/** That of the dialog which an action belongs to. Its failures are told above that one. */
const useDialogRank = () => (hasInjectionContext() ? useDialog()?.rank : undefined)

/** Opens above the dialog that the action belongs to. */
export function useFailureDialog(
  inWords: (failure: unknown) => ErrorDialogOptions = () => ({}),
): (failure: unknown) => void {
  const rank = useDialogRank()
  return (failure) => errorHandler.errorMessage(failure, { ...inWords(failure), rank })
}

/** Whether the server, or the way to it, is behind the failure. The uploads wrap that in an error of their own. */
function isExpected(failure: unknown): boolean {
  if ([HttpFailure, RefusedError, WordedFailure].some((kind) => failure instanceof kind)) return true
  return failure instanceof Error && isExpected(failure.cause)
}

/** Also logs and reports what can only be a fault of the app itself, whatever the member is told of it. */
export const noted =
  (onFailure: (failure: unknown) => unknown) =>
  (failure: unknown): void => {
    if (!isExpected(failure)) uncaughtErrorHandler(failure, 'Action')
    onFailure(failure)
  }
