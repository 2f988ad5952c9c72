/*
 * Watches one element with an IntersectionObserver, replacing the observer whenever the element
 * changes; without an element the last answer stays.
 */
import { ref, watch, type Ref } from 'vue'
import { screenScroller } from '@/shell/screen/scrolling'

/** Whether the element has left the screen at its upper edge. */
export function useHasScrolledPast(element: Readonly<Ref<HTMLElement | null>>): Readonly<Ref<boolean>> {
  const isPast = ref(false)
  watch(element, (target, _previous, onCleanup) => {
    if (!target) return
    const observer = new IntersectionObserver(
      ([entry]) => {
        // Being out of view is not enough, as the element may lie below: its top must also be
        // above the scroller's.
        if (entry)
          isPast.value = !entry.isIntersecting && entry.boundingClientRect.top < (entry.rootBounds?.top ?? 0)
      },
      { root: screenScroller() },
    )
    observer.observe(target)
    onCleanup(() => observer.disconnect())
  })
  return isPast
}
