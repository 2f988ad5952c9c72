import { getCurrentScope, hasInjectionContext, onScopeDispose, toValue, type MaybeRefOrGetter } from 'vue'
import { placeOf } from '@/core/navigation/listPosition'
import { router } from '@/core/navigation/router'
import { userCore } from '@/core/session/userCore'
import { rootBus } from '@/lib/rootBus'
import { useDialog } from '@/ui/dialogs/dialogs'
import { isFormSaved } from '@/ui/fields/heldInput'
import { holdPage } from './holdPage'
import type { LeaveQuestion } from './leaveQuestion'
import { guards, isHeld, waysOut, type LeaveGuard } from './leaving'

export interface LossPreventerOptions extends LeaveQuestion {
  /** Whether there is anything to lose. Without it, every way out asks. */
  isDirty?: () => boolean
}

/**
 * Asks before the calling form is left: by a step back, a change of address (a list's filters included), the
 * dismissal of the dialog that it stands in, or the unloading of the page. `useFormSubmit` lets a saved one go.
 */
export function useLossPreventer(options: MaybeRefOrGetter<LossPreventerOptions> = {}) {
  const dialog = hasInjectionContext() ? useDialog() : undefined
  const guard: LeaveGuard = {
    scope: getCurrentScope(),
    dialog,
    // After a logout there is nowhere to save to, and the form must not stay on show.
    hasUnsaved: () => !userCore.isCleared() && !isFormSaved(dialog) && (toValue(options).isDirty?.() ?? true),
    question: () => toValue(options),
  }
  guards.add(guard)

  rootBus.on('beforeGoBack', (event) => {
    if (!event.defaultPrevented && isHeld(guard, waysOut.back())) event.preventDefault()
  })
  dialog?.onBeforeClose((event, kind) => {
    if (kind === 'close') unWatch()
    else if (!event.defaultPrevented && isHeld(guard, waysOut.of(dialog))) event.preventDefault()
  })
  const removeGuard = router.beforeEach(
    (to, from) => placeOf(to) === placeOf(from) || !isHeld(guard, waysOut.to(to.fullPath)),
  )
  const letPageGo = holdPage(guard.hasUnsaved)

  function unWatch(): void {
    removeGuard()
    letPageGo()
    guards.delete(guard)
  }
  onScopeDispose(unWatch)

  return { unWatch }
}
