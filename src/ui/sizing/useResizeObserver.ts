import { watch, type WatchSource } from 'vue'

/** Reports an element's content box when it is first laid out and whenever that changes. */
export function useResizeObserver(
  target: WatchSource<Element | null | undefined>,
  onResize: (box: DOMRectReadOnly) => void,
): void {
  watch(
    target,
    (element, _previous, onCleanup) => {
      if (!element) return
      const observer = new ResizeObserver(([entry]) => {
        if (entry) onResize(entry.contentRect)
      })
      observer.observe(element)
      onCleanup(() => observer.disconnect())
    },
    { immediate: true, flush: 'post' },
  )
}
