import { getCurrentInstance, onScopeDispose, toValue, type MaybeRefOrGetter } from 'vue'
import { placeOf } from '@/core/navigation/listPosition'
import { router } from '@/core/navigation/router'
import { placeOfComponent } from '@/lib/dom/placeOfComponent'
import { rootBus } from '@/lib/rootBus'
import { leadToMistyped, mistypedIn } from '@/ui/fields/errorsInSight'
import { useOpenForm, type LeaveQuestion } from '@/ui/fields/openForms'
import { isHeld, waysOut } from './leaving'

export interface LossPreventerOptions extends LeaveQuestion {
  /** Whether there is anything to lose. Without it, every way out asks. */
  isDirty?: () => boolean
}

/**
 * Asks before the calling form is left: by a step back, a change of address (a list's filters included), the
 * dismissal of the dialog that it stands in, or the unloading of the page. `useFormSubmit` lets a saved one go.
 */
export function useLossPreventer(options: MaybeRefOrGetter<LossPreventerOptions> = {}) {
  const form = useOpenForm()
  const component = getCurrentInstance()

  /** A text that its field cannot read is in no value of the form. */
  function findMistyped(): HTMLElement | undefined {
    const place = placeOfComponent(component)
    return place ? mistypedIn(place)[0] : undefined
  }

  function questionNow(): LeaveQuestion | undefined {
    const question = toValue(options)
    const { isDirty = () => true, saveDraft } = question
    if (!isDirty() && !findMistyped()) return undefined
    return { ...question, saveDraft: saveDraft && (() => saveAllTyped(saveDraft)) }
  }
  form.describe({ question: questionNow })

  function saveAllTyped(saveDraft: () => unknown): unknown {
    const mistyped = findMistyped()
    if (!mistyped) return saveDraft()
    leadToMistyped(mistyped)
    return false
  }

  rootBus.on('beforeGoBack', (event) => {
    if (!event.defaultPrevented && isHeld(form, waysOut.back())) event.preventDefault()
  })
  const { dialog } = form
  dialog?.onBeforeClose((event, kind) => {
    if (kind === 'close') unWatch()
    else if (!event.defaultPrevented && isHeld(form, waysOut.of(dialog))) event.preventDefault()
  })
  const removeGuard = router.beforeEach(
    (to, from) => placeOf(to) === placeOf(from) || !isHeld(form, waysOut.to(to.fullPath)),
  )
  onScopeDispose(removeGuard)

  function unWatch(): void {
    form.describe({ question: undefined })
  }
  return { unWatch }
}
