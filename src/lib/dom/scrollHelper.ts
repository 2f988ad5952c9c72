import { getCurrentScope, onScopeDispose } from 'vue'

/** In visible heights, counted from the top of what is visible. */
const NEAR_BOTTOM = 1.5

/** Listeners added while a component is being set up end with it. Each call also returns its own remover. */
export const scrollHelper = {
  /** Without an element, hears the page and everything that scrolls inside it. */
  addListener(listener: () => void, element: EventTarget = window): () => void {
    const remove = () => element.removeEventListener('scroll', listener, true)
    element.addEventListener('scroll', listener, { capture: true, passive: true })
    if (getCurrentScope()) onScopeDispose(remove)
    return remove
  },

  /** Calls `loadMore` when the end comes near, and not again until its promise has settled. */
  addOnBottomReachedListener(loadMore: () => unknown, element?: Element): () => void {
    const measured = element ?? document.documentElement
    let isLoading = false

    async function onScroll() {
      if (isLoading || measured.scrollHeight - measured.scrollTop > NEAR_BOTTOM * measured.clientHeight)
        return
      isLoading = true
      try {
        await loadMore()
      } finally {
        isLoading = false
      }
    }
    return scrollHelper.addListener(() => void onScroll(), element)
  },
}
