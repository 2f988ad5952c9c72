import { hasInjectionContext, onScopeDispose, toValue, type MaybeRefOrGetter } from 'vue'
import { errorHandler } from '@/core/errors/errorHandler'
import { appHistory } from '@/core/navigation/appHistory'
import { placeOf } from '@/core/navigation/listPosition'
import { router } from '@/core/navigation/router'
import { userCore } from '@/core/session/userCore'
import { rootBus } from '@/lib/rootBus'
import type { ConfirmDialogConfig } from '@/ui/dialogs/confirmConfig'
import { confirmModal, type ConfirmHandle } from '@/ui/dialogs/confirmModal'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { useDialog } from '@/ui/dialogs/dialogs'
import { buildQuestion, type LeaveQuestion } from './leaveQuestion'

export interface LossPreventerOptions extends LeaveQuestion {
  /** Whether there is anything to lose. Without it, every way out asks. */
  isDirty?: () => boolean
  /** Told which button the member left by. */
  onDismiss?: (buttonID: string) => void
}

/**
 * Asks before the calling form is left: by a step back, a change of address (a list's filters included), the
 * dismissal of the dialog that it stands in, or the unloading of the page. Call `unWatch` once the input is saved.
 */
export function useLossPreventer(options: MaybeRefOrGetter<LossPreventerOptions> = {}) {
  const dialog = hasInjectionContext() ? useDialog() : undefined
  let isDisarmed = false
  let isLeaving = false
  let isAsking = false
  let latestChoice = 0
  let question: ConfirmHandle | undefined

  // After a logout there is nowhere to save to, and the form must not stay on show.
  const isGuarding = () =>
    !isDisarmed && !isLeaving && !userCore.isCleared() && (toValue(options).isDirty?.() ?? true)

  /** The ID of the chosen button. */
  async function ask(config: ConfirmDialogConfig): Promise<string | undefined> {
    isAsking = true
    question = confirmModal.open(config)
    return (await unlessDismissed(question).finally(() => (isAsking = false)))?.id
  }

  async function askThenLeave(goOn?: () => Promise<unknown>): Promise<void> {
    const { saveDraft, deleteCurrentDraft, onDismiss } = toValue(options)
    const { config, actions } = buildQuestion(toValue(options))
    const id = await ask(config)
    const choice = ++latestChoice
    const action = actions.find(({ button }) => button.id === id)
    if (!id || (id !== 'delete' && !action)) return
    if (action && ((await action.actionFunction()) === false || action.preventDismiss)) return
    // Saving a draft may never end, so the next way out asks again, and what is chosen then holds.
    if (choice !== latestChoice) return

    question?.dismiss()
    isLeaving = true
    dialog?.dismiss()
    await goOn?.()
    // The form is still there if the address changed within its screen, or another guard held the member back.
    isLeaving = false
    onDismiss?.(id)
    if (id === 'delete' && saveDraft) await deleteCurrentDraft?.()
  }

  /** Whether this way out is held up. `goOn` takes it again once the member has agreed. */
  function intercept(goOn?: () => Promise<unknown>): boolean {
    if (!isGuarding()) return false
    if (!isAsking) askThenLeave(goOn).catch(errorHandler.errorMessage)
    return true
  }

  function onBeforeUnload(event: BeforeUnloadEvent): void {
    if (isGuarding()) event.preventDefault()
  }

  rootBus.on('beforeGoBack', (event) => {
    if (!event.defaultPrevented && intercept(() => appHistory.goBack())) event.preventDefault()
  })
  dialog?.onBeforeClose((event, kind) => {
    if (kind === 'close') unWatch()
    else if (!event.defaultPrevented && intercept()) event.preventDefault()
  })
  const removeGuard = router.beforeEach(
    (to, from) => placeOf(to) === placeOf(from) || !intercept(() => router.push(to.fullPath)),
  )
  window.addEventListener('beforeunload', onBeforeUnload)

  function unWatch(): void {
    removeGuard()
    window.removeEventListener('beforeunload', onBeforeUnload)
    question?.dismiss()
    isDisarmed = true
  }
  onScopeDispose(unWatch)

  return { unWatch }
}
