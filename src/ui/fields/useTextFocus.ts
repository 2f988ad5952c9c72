import { onScopeDispose, ref, type Ref } from 'vue'

/** The tap that takes the focus away must land before anything moves. */
const SETTLE_MS = 300

const TEXT_FIELDS =
  'textarea, [contenteditable="true"], input:not([type=checkbox], [type=radio], [type=file])'

/** Whether a text field has the focus, and the soft keyboard is therefore up. `counts` leaves out some fields. */
export function useTextFocus(counts: (field: Element) => boolean = () => true): Readonly<Ref<boolean>> {
  const isTyping = ref(false)
  let timer: ReturnType<typeof setTimeout> | undefined

  function follow({ type, target }: FocusEvent): void {
    if (!(target instanceof Element) || !target.matches(TEXT_FIELDS) || !counts(target)) return
    clearTimeout(timer)
    if (type === 'focusin') isTyping.value = true
    else timer = setTimeout(() => (isTyping.value = false), SETTLE_MS)
  }

  const types = ['focusin', 'focusout'] as const
  for (const type of types) document.addEventListener(type, follow)
  onScopeDispose(() => {
    clearTimeout(timer)
    for (const type of types) document.removeEventListener(type, follow)
  })
  return isTyping
}
