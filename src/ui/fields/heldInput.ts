import { computed, watch, type Ref } from 'vue'
import { useDialog } from '../dialogs/dialogs'
import { isHeldIn } from './openForms'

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
