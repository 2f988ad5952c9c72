import { computed, hasInjectionContext, onScopeDispose, shallowReactive, watch, type Ref } from 'vue'
import { useDialog, type OpenDialog } from '../dialogs/dialogs'

interface Hold {
  /** Where the form stands. Nothing for a screen's own. */
  dialog: OpenDialog | undefined
  isOn: () => boolean
  /** The form has been saved, and is only still there until the next screen is. */
  isSaved: () => boolean
}

const holds = shallowReactive(new Set<Hold>())

/** While `isOn`, what stands around the calling form takes no input, since that would go nowhere. */
export function holdInput(isOn: () => boolean, isSaved = () => false): void {
  const hold = { dialog: hasInjectionContext() ? useDialog() : undefined, isOn, isSaved }
  holds.add(hold)
  onScopeDispose(() => holds.delete(hold))
}

const isHeldIn = (dialog: OpenDialog | undefined) =>
  [...holds].some((hold) => hold.dialog === dialog && hold.isOn())

/** Whether the form in this dialog, or the screen's own, is saved and about to be left. */
export const isFormSaved = (dialog?: OpenDialog): boolean =>
  [...holds].some((hold) => hold.dialog === dialog && hold.isSaved())

/** For the frame of a dialog or of all screens: whether `fields` has to be inert. The focus returns afterwards. */
export function useHeldInput(fields: Readonly<Ref<HTMLElement | null>>): Readonly<Ref<boolean>> {
  const dialog = useDialog()
  const isHeld = computed(() => isHeldIn(dialog))
  let focused: HTMLElement | undefined

  /** An inert element gives the focus away, and a screen reader would start again at the top of the page. */
  function moveFocus(): void {
    const frame = fields.value?.closest<HTMLElement>('[tabindex="-1"]')
    const isFree = [document.body, frame].some((place) => place === document.activeElement)
    if (focused && isFree) (isHeld.value ? frame : focused)?.focus({ preventScroll: true })
  }

  watch(isHeld, () => {
    const active = document.activeElement
    if (isHeld.value)
      focused = active instanceof HTMLElement && fields.value?.contains(active) ? active : undefined
  })
  watch(isHeld, moveFocus, { flush: 'post' })
  return isHeld
}
