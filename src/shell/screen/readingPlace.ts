/** A screen reader goes on from the focus. Where that is lost, it starts again at the top of the page, and tells nothing. */

const HEADINGS = ['.header-title h1', '#container h1', '#view']

const CONTROL = 'a[href], button:enabled'

/** What lies in one of these belongs together: a screen, its header, a dialog. */
const WHOLE = '#container, .navbar, dialog, body'

/** The control that has taken over from one that had gone. The member has not chosen it. */
let standIn: HTMLElement | null = null

const focus = (element: HTMLElement | null | undefined) => element?.focus({ preventScroll: true })

/** Whether nothing that the member could go on with has the focus. */
function isLost(): boolean {
  const { activeElement } = document
  return !activeElement || activeElement === document.body || activeElement.id === 'view'
}

/** Whether the member has begun with what is on the new screen, or is in a field or dialog that outlives the change. */
function isInUse(element: Element | null): boolean {
  if (element === standIn) return false
  const place = element?.closest('#container, dialog') ?? element?.matches('input, textarea')
  return Boolean(place) && element?.checkVisibility() === true
}

/** Once the screen is laid out, and has put the focus where it wants it itself. */
function focusOnScreen(find: () => HTMLElement | null | undefined): void {
  requestAnimationFrame(() => {
    if (!isInUse(document.activeElement)) focus(find())
  })
}

/** Call when another screen has come: it tells of itself by its heading. */
export function focusHeading(): void {
  focusOnScreen(() =>
    HEADINGS.map((selector) => document.querySelector<HTMLElement>(selector)).find((heading) =>
      heading?.checkVisibility(),
    ),
  )
}

/** Call with the row that a step back leads to: whoever opened it goes on from there. */
export function focusRow(row: Element | undefined): void {
  focusOnScreen(() => row?.querySelector<HTMLElement>(CONTROL))
}

const layerOf = (element: Element): Element => element.closest('dialog') ?? document.body

/** Where the member was last: on the page, and in each dialog. */
const lastPlaces = new WeakMap<Element, Element>()

function controlIn(node: Node): HTMLElement | null {
  if (!(node instanceof HTMLElement)) return null
  const control = node.matches(CONTROL) ? node : node.querySelector<HTMLElement>(CONTROL)
  return control?.checkVisibility() ? control : null
}

function controlAfter(node: Node): HTMLElement | null {
  for (let next = node.nextSibling; next; next = next.nextSibling) {
    const control = controlIn(next)
    if (control) return control
  }
  return null
}

const kindOf = (node?: Node) => node instanceof Element && `${node.localName} ${node.classList[0]}`

/** What follows next to what has gone, or else its like before it, or else what follows further out. */
function neighbourOf({ previousSibling, nextSibling, removedNodes, target }: MutationRecord) {
  let control = nextSibling && (controlIn(nextSibling) ?? controlAfter(nextSibling))
  for (let before = previousSibling; !control && before; before = before.previousSibling)
    if (kindOf(before) === kindOf(removedNodes[0])) control = controlIn(before)
  for (let around: Node | null = target; !control && around; around = around.parentNode) {
    if (around instanceof Element && around.matches(WHOLE)) break
    control = controlAfter(around)
  }
  return control
}

const observer = new MutationObserver((records) => {
  for (const record of records) {
    if (!(record.target instanceof Element) || !isLost()) continue
    const place = lastPlaces.get(layerOf(record.target))
    const isGone = [...record.removedNodes].some((node) => !node.isConnected && node.contains(place ?? null))
    if (!isGone) continue
    standIn = record.target.matches(WHOLE) ? null : neighbourOf(record)
    if (standIn) focus(standIn)
    else focusHeading()
  }
})

/** Some phones give what is tapped no focus. */
function notePlace({ type, target }: Event): void {
  if (!(target instanceof Element)) return
  if (type === 'click' || target !== standIn) standIn = null
  // While it is busy, a button has another icon than the one that was tapped.
  lastPlaces.set(layerOf(target), target.closest(CONTROL) ?? target)
  for (
    let around = target.parentElement;
    around;
    around = around.matches(WHOLE) ? null : around.parentElement
  )
    observer.observe(around, { childList: true })
}

/** When what the member was in goes, such as a row or a chip, its neighbour takes the focus. */
export function startReadingPlace(): void {
  document.addEventListener('click', notePlace, { capture: true })
  document.addEventListener('focusin', notePlace)
}
