/** A screen reader goes on from the focus. Where that is lost, it starts again at the top of the page, and tells nothing. */

const HEADINGS = ['.header-title h1', '#container h1', '#view']

/** What makes up a list. */
const ROW = 'li, tr, [role="listitem"], .row-list > *, .list-entries > section'
const CONTROL = 'a[href], button:enabled'

const focus = (element: HTMLElement | null | undefined) => element?.focus({ preventScroll: true })

/** Whether nothing that the member could go on with has the focus. */
function isLost(): boolean {
  const { activeElement } = document
  return !activeElement || activeElement === document.body || activeElement.id === 'view'
}

/** Whether the member has begun with what is on the new screen, or is in a field or dialog that outlives the change. */
function isInUse(element: Element | null): boolean {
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

function neighbourOf({ previousSibling, nextSibling, target }: MutationRecord): HTMLElement | null {
  const controlIn = (node: Node | null) =>
    node instanceof Element && node.isConnected ? node.querySelector<HTMLElement>(CONTROL) : null
  let [before, after] = [previousSibling, nextSibling]
  while (after && !controlIn(after)) after = after.nextSibling
  while (before && !controlIn(before)) before = before.previousSibling
  return controlIn(after) ?? controlIn(before) ?? controlIn(target)
}

const observer = new MutationObserver((records) => {
  for (const record of records) {
    if (!(record.target instanceof Element) || !isLost()) continue
    const place = lastPlaces.get(layerOf(record.target))
    const isGone = [...record.removedNodes].some((node) => !node.isConnected && node.contains(place ?? null))
    if (isGone) focus(neighbourOf(record))
  }
})

/** Some phones give what is tapped no focus. */
function notePlace({ target }: Event): void {
  if (!(target instanceof Element)) return
  lastPlaces.set(layerOf(target), target)
  for (let row = target.closest(ROW); row?.parentElement; row = row.parentElement.closest(ROW))
    observer.observe(row.parentElement, { childList: true })
}

/** When a row goes that the member was in, its neighbour takes the focus. */
export function startReadingPlace(): void {
  document.addEventListener('click', notePlace, { capture: true })
  document.addEventListener('focusin', notePlace)
}
