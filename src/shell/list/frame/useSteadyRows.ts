import { watch, type Ref } from 'vue'
import { noteArrival } from '@/ui/gestures/meantTaps'
import { scrollParent } from './scrollParent'

const ROWS = 'li, .row-list > *'
const rowsIn = (root: HTMLElement) => [...root.querySelectorAll<HTMLElement>(ROWS)]
const topOf = (element: Element) => element.getBoundingClientRect().top

function rowsInSight(root: HTMLElement, scroller: HTMLElement): HTMLElement[] {
  const view = scroller.getBoundingClientRect()
  const rows = rowsIn(root)
  const first = rows.findIndex((row) => row.getBoundingClientRect().bottom > view.top)
  const end = rows.findIndex((row, index) => index > first && topOf(row) >= view.bottom)
  return first < 0 ? [] : rows.slice(first, end < 0 ? undefined : end)
}

/**
 * Whether what comes in above pushes down what is being read or written. At the top it is to come into sight, unless somebody writes
 * there. Further down most browsers see to it by themselves, but Safari does not.
 */
function isPushed(root: HTMLElement, scroller: HTMLElement): boolean {
  if (!scroller.scrollTop) return root.querySelector(':is(input, textarea, [contenteditable]):focus') !== null
  return getComputedStyle(scroller).getPropertyValue('overflow-anchor') !== 'auto'
}

/**
 * Whoever reads further down stays there while rows come in above. `rows` is what the list is drawn from. No tap lands on a row that
 * has just come under the finger, whether the answer was asked for or not: on a slow line it takes the place of what was stored.
 */
export function useSteadyRows(root: Readonly<Ref<HTMLElement | null>>, rows: () => unknown): void {
  let seen: HTMLElement[] = []
  let top = 0
  let isHeld = false
  watch(rows, () => {
    const scroller = root.value && scrollParent(root.value)
    isHeld = Boolean(root.value && scroller && isPushed(root.value, scroller))
    seen = root.value && scroller ? rowsInSight(root.value, scroller) : []
    if (seen[0]) top = topOf(seen[0])
  })
  watch(
    rows,
    () => {
      const scroller = root.value && scrollParent(root.value)
      const [first] = seen
      if (!root.value || !scroller || !first) return
      const all = rowsIn(root.value)
      const now = all.slice(isHeld || scroller.scrollTop ? Math.max(0, all.indexOf(first)) : 0)
      const { bottom } = scroller.getBoundingClientRect()
      // A row may also have come where the list had ended.
      const end = now.findIndex((row, index) => index >= seen.length && topOf(row) >= bottom)
      const moved = now.slice(0, end < 0 ? undefined : end).filter((row, index) => row !== seen[index])
      void noteArrival(moved)
      if (!isHeld || !first.isConnected) return
      const hold = () => scroller.scrollBy({ top: topOf(first) - top, behavior: 'instant' })
      hold()
      const place = scroller.scrollTop
      // The new ones get their real heights only now. Whoever scrolls on is left alone.
      requestAnimationFrame(() => requestAnimationFrame(() => scroller.scrollTop === place && hold()))
    },
    { flush: 'post' },
  )
}
