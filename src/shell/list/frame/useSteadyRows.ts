import { watch, type Ref } from 'vue'
import { screenScroller } from '../../screen/scrolling'

const topOf = (element: Element) => element.getBoundingClientRect().top

/** The row that is being read, unless the browser keeps it in its place by itself. Safari does not. */
function readIn(root: HTMLElement): Element | undefined {
  const scroller = screenScroller()
  if (!scroller?.scrollTop || getComputedStyle(scroller).getPropertyValue('overflow-anchor') === 'auto')
    return undefined
  const top = topOf(scroller)
  return [...root.querySelectorAll('li, .row-list > *')].find(
    (row) => row.getBoundingClientRect().bottom > top,
  )
}

/** Whoever reads further down stays there while rows come in above. `rows` is what the list is drawn from. */
export function useSteadyRows(root: Readonly<Ref<HTMLElement | null>>, rows: () => unknown): void {
  let read: { row: Element; top: number } | undefined
  watch(rows, () => {
    const row = root.value ? readIn(root.value) : undefined
    read = row && { row, top: topOf(row) }
  })
  watch(
    rows,
    () => {
      const scroller = screenScroller()
      if (!scroller || !read?.row.isConnected) return
      const { row, top } = read
      const hold = () => scroller.scrollBy({ top: topOf(row) - top, behavior: 'instant' })
      hold()
      const place = scroller.scrollTop
      // The new ones get their real heights only now. Whoever scrolls on is left alone.
      requestAnimationFrame(() => requestAnimationFrame(() => scroller.scrollTop === place && hold()))
    },
    { flush: 'post' },
  )
}
