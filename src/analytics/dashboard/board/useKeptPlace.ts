import { watch, type Ref } from 'vue'

/** How tall each module was when it last had its content, by ID. */
const lastHeights = new Map<number, number>()

/** Whether some of the content is still on its way. */
const isWaiting = (element: HTMLElement) => element.querySelector('.figure-place') !== null

/**
 * While a module waits for its content, it is as tall as it was with it the last time, or else about as tall as its kind
 * is. So what stands below does not move away from under a finger. The element's style does the rest with `--place`.
 */
export function useKeptPlace(
  element: Readonly<Ref<HTMLElement | null>>,
  ID: number,
  usual: () => number,
): void {
  watch(element, (present, _before, onCleanup) => {
    if (!present) return
    const keep = (height: number) => present.style.setProperty('--place', `${height}px`)
    keep(lastHeights.get(ID) ?? usual())
    const sizes = new ResizeObserver(() => {
      if (isWaiting(present) || !present.offsetHeight) return
      lastHeights.set(ID, present.offsetHeight)
      keep(present.offsetHeight)
    })
    sizes.observe(present)
    onCleanup(() => sizes.disconnect())
  })
}
