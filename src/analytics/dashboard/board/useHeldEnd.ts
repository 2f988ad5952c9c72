import { onScopeDispose, watch, type Ref } from 'vue'
import { screenScroller } from '@/shell/screen/scrolling'

/** As far from the end, in pixels, what stands below the modules is in sight. */
const NEAR_END = 100

/** Whoever has scrolled to the end of `list` stays there while modules above it grow, so that a tap there hits. */
export function useHeldEnd(list: Readonly<Ref<HTMLElement | null>>): void {
  const listening = new AbortController()
  onScopeDispose(() => listening.abort())

  watch(list, (element, _before, onCleanup) => {
    const scroller = screenScroller()
    if (!element || !scroller) return
    let isAtEnd = false
    const look = () => {
      isAtEnd =
        scroller.scrollTop > 0 &&
        scroller.scrollHeight - scroller.clientHeight - scroller.scrollTop < NEAR_END
    }
    scroller.addEventListener('scroll', look, { passive: true, signal: listening.signal })
    const sizes = new ResizeObserver(
      () => isAtEnd && scroller.scrollTo({ top: scroller.scrollHeight, behavior: 'instant' }),
    )
    sizes.observe(element)
    onCleanup(() => sizes.disconnect())
  })
}
