import { nextTick } from 'vue'

/** Where the member has just tapped the main button. Undefined again as soon as they go on typing. */
let submitted: Element | undefined

const MAIN_BUTTON = '.app-button:is(.primary, [type="submit"], header *)'

/** Not under a sticky bar either. */
function isInSight(element: Element): boolean {
  const { left, top, height } = element.getBoundingClientRect()
  return element.contains(document.elementFromPoint(left + 1, top + height / 2))
}

/** After a tap on a form's main button, brings the first field that keeps it from being sent into view. */
export async function bringErrorIntoSight(): Promise<void> {
  await nextTick()
  const errors = [...(submitted?.querySelectorAll('.field-error') ?? [])]
  const first = errors.find((error) => error.checkVisibility())
  if (first && !isInSight(first)) first.scrollIntoView({ block: 'center' })
}

/** Every form gets this without a call of its own: the field's message asks for it when it appears. */
export function startErrorsInSight(): void {
  document.addEventListener('click', ({ target }) => {
    const button = target instanceof Element ? target.closest(MAIN_BUTTON) : null
    if (!button) return
    submitted = button.closest('dialog') ?? document.body
    // What was wrong before the tap does not appear anew.
    void bringErrorIntoSight()
  })
  document.addEventListener('input', () => (submitted = undefined))
}
