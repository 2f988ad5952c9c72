import { nextTick } from 'vue'

/** Where the member has just tapped the main button. Undefined again as soon as they go on typing. */
let submitted: Element | undefined

const MAIN_BUTTON = '.app-button:is(.primary, [type="submit"], header *)'

/** Buttons that send what surrounds a field, and heads and tabs that hide it. */
const LEADS_ON = `${MAIN_BUTTON}, .fold-section > .head, [role="tab"]`

/** The fields in sight whose text they cannot read (`useTypedValue`). */
export const mistypedIn = (place: ParentNode): HTMLElement[] =>
  [...place.querySelectorAll<HTMLElement>('[data-mistyped]')].filter((field) => field.checkVisibility())

/** A field shows its error once it has lost the focus, which Enter leaves there. */
export function leadToMistyped(field: HTMLElement): void {
  field.blur()
  field.focus()
  field.scrollIntoView({ block: 'center' })
}

/** Nothing is saved around a text that its field cannot read: the member is led back to it. */
function holdBack(event: Event): void {
  const target = event.target instanceof Element ? event.target : undefined
  const cause = event.type === 'submit' ? target : target?.closest(LEADS_ON)
  if (!cause) return
  const dialog = cause.closest('dialog')
  // The button of a form within the screen, such as that of a comment, sends only what is in there.
  const form = cause.closest('form') ?? document
  const field = mistypedIn(form).find((mistyped) => mistyped.closest('dialog') === dialog)
  if (!field) return
  event.preventDefault()
  event.stopPropagation()
  leadToMistyped(field)
}

/** Not under a sticky bar either. */
export function isInSight(element: Element): boolean {
  const { left, top, height } = element.getBoundingClientRect()
  return element.contains(document.elementFromPoint(left + 1, top + height / 2))
}

/** The control that a message belongs to. */
function controlOf({ parentElement: field }: Element): HTMLElement | null | undefined {
  const invalid = field?.querySelector<HTMLElement>('[aria-invalid="true"]')
  return invalid ?? field?.querySelector<HTMLElement>('input, textarea, select, [contenteditable], button')
}

/** After a tap on a form's main button, leads to the first field that keeps it from being sent. */
export async function bringErrorIntoSight(): Promise<void> {
  await nextTick()
  const errors = [...(submitted?.querySelectorAll('.field-error') ?? [])]
  const first = errors.find((error) => error.checkVisibility())
  if (!first) return
  controlOf(first)?.focus({ preventScroll: true })
  if (!isInSight(first)) first.scrollIntoView({ block: 'center' })
}

/** Every form gets this without a call of its own: the field's message asks for it when it appears. */
export function startErrorsInSight(): void {
  document.addEventListener('click', holdBack, { capture: true })
  document.addEventListener('submit', holdBack, { capture: true })
  document.addEventListener('click', ({ target }) => {
    const button = target instanceof Element ? target.closest(MAIN_BUTTON) : null
    if (!button) return
    submitted = button.closest('dialog') ?? document.body
    // What was wrong before the tap does not appear anew.
    void bringErrorIntoSight()
  })
  document.addEventListener('input', () => (submitted = undefined))
}
