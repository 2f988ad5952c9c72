import { watch, type Ref } from 'vue'
import { afterPaint } from '@/lib/dom/afterPaint'
import { scrollParent } from './scrollParent'

const ROWS = 'li, .row-list > *'
/** So long a finger is on its way, and means what stood there as it set out. */
const AIM_MS = 250
/** A row that has moved by less is still under it. */
const REACH = 20

const topOf = (element: Element) => element.getBoundingClientRect().top

/** The rows in sight, and where they are. */
function placesIn(root: HTMLElement, scroller: HTMLElement): Map<Element, number> {
  const view = scroller.getBoundingClientRect()
  const places = new Map<Element, number>()
  for (const row of root.querySelectorAll(ROWS)) {
    const { top, bottom } = row.getBoundingClientRect()
    if (top >= view.bottom) break
    if (bottom > view.top) places.set(row, top)
  }
  return places
}

/**
 * Whether what comes in above pushes down what is being read or written. At the top it is to come into sight, unless somebody writes
 * there. Further down most browsers see to it by themselves, but Safari does not.
 */
function isPushed(root: HTMLElement, scroller: HTMLElement): boolean {
  if (!scroller.scrollTop) return root.querySelector(':is(input, textarea, [contenteditable]):focus') !== null
  return getComputedStyle(scroller).getPropertyValue('overflow-anchor') !== 'auto'
}

async function ignoreMisledTaps(root: HTMLElement, places: Map<Element, number>): Promise<void> {
  function check(event: MouseEvent): void {
    const row = event.target instanceof Element ? event.target.closest(ROWS) : null
    if (!event.detail || !row || Math.abs(topOf(row) - (places.get(row) ?? Infinity)) <= REACH) return
    event.preventDefault()
    event.stopPropagation()
  }
  root.addEventListener('click', check, { capture: true })
  await afterPaint()
  setTimeout(() => root.removeEventListener('click', check, { capture: true }), AIM_MS)
}

/**
 * Whoever reads further down stays there while rows come in above, and no tap lands on a row that has just come under the finger.
 * `rows` is what the list is drawn from.
 */
export function useSteadyRows(root: Readonly<Ref<HTMLElement | null>>, rows: () => unknown): void {
  let places = new Map<Element, number>()
  watch(rows, () => {
    const scroller = root.value && scrollParent(root.value)
    places = root.value && scroller ? placesIn(root.value, scroller) : new Map()
  })
  watch(
    rows,
    () => {
      const scroller = root.value && scrollParent(root.value)
      if (!root.value || !scroller || !places.size) return
      void ignoreMisledTaps(root.value, places)
      const [[row, top] = []] = places
      if (!row?.isConnected || top === undefined || !isPushed(root.value, scroller)) return
      const hold = () => scroller.scrollBy({ top: topOf(row) - top, behavior: 'instant' })
      hold()
      const place = scroller.scrollTop
      // The new ones get their real heights only now. Whoever scrolls on is left alone.
      requestAnimationFrame(() => requestAnimationFrame(() => scroller.scrollTop === place && hold()))
    },
    { flush: 'post' },
  )
}
