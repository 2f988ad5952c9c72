import { onScopeDispose } from 'vue'
import { dialogs } from '@/ui/dialogs/dialogs'
import { closesMenu, opensMenu } from './menuSwipe'
import { sidenavOpen } from './sidenav'

/** Opens and closes the menu on swipes anywhere on the page. */
export function useMenuSwipe(): void {
  const listening = new AbortController()
  const options = { passive: true, signal: listening.signal }
  let start: Touch | undefined

  function onStart({ touches, target }: TouchEvent) {
    start = touches.length === 1 ? touches[0] : undefined
    // The end of a touch goes to the element on which it began: once that is redrawn, the document does not hear it.
    const onLostEnd = (event: Event) => {
      if (event instanceof TouchEvent && target instanceof Node && !target.isConnected) onEnd(event)
    }
    target?.addEventListener('touchend', onLostEnd, { passive: true, once: true })
  }

  function onEnd({ changedTouches: [end], defaultPrevented }: TouchEvent) {
    if (!start || !end || defaultPrevented || dialogs.top) return
    const swipe = {
      startX: start.clientX,
      deltaX: end.clientX - start.clientX,
      deltaY: end.clientY - start.clientY,
    }
    if (opensMenu(swipe)) sidenavOpen(true)
    else if (closesMenu(swipe)) sidenavOpen(false)
  }

  document.addEventListener('touchstart', onStart, options)
  document.addEventListener('touchend', onEnd, options)
  onScopeDispose(() => listening.abort())
}
