import { hasInjectionContext, readonly, ref, type Ref } from 'vue'
import { DialogDismissed } from '@/ui/dialogs/DialogDismissed'
import { useDialog } from '@/ui/dialogs/dialogs'
import { errorHandler, type ErrorDialogOptions } from './errorHandler'
import { LostAnswer } from './lostAnswer'
import { noteFault } from './uncaughtErrors'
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
  onFailure = useFailureDialog(),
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
      noteFault(failure)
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
