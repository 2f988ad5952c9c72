import { onScopeDispose } from 'vue'
import { onBeforeRouteLeave } from 'vue-router'
import { appHistory } from '@/core/navigation/appHistory'
import { routeParams } from '@/core/navigation/routeParams'
import { router } from '@/core/navigation/router'
import { toNumber } from '@/lib/wire'
import { screenScroller } from './scrolling'

/** Scrolls as far as the content reaches, again whenever more of it has come, until the member scrolls. */
function scrollTo(view: HTMLElement, top: number): void {
  const controller = new AbortController()
  const observer = new ResizeObserver(() => {
    view.scrollTo({ top, behavior: 'instant' })
    if (view.scrollTop >= top - 1) controller.abort()
  })
  controller.signal.addEventListener('abort', () => observer.disconnect())
  for (const event of ['pointerdown', 'wheel', 'keydown'])
    view.addEventListener(event, () => controller.abort(), { signal: controller.signal, passive: true })
  onScopeDispose(() => controller.abort())
  if (view.firstElementChild) observer.observe(view.firstElementChild)
}

/**
 * For a screen that is no `useList`: a step back to it leads to where the member was. As with lists, the place is written into
 * the address that they leave, so that the menu's link still leads to the top.
 */
export function useScrollPlace(): void {
  const view = screenScroller()
  const top = toNumber(routeParams.get('listPos'))
  if (view && top > 0) scrollTo(view, top)

  onBeforeRouteLeave((_to, left) => {
    // The browser's own Back has left the address already.
    const { history } = router.options
    if (history.location !== left.fullPath || appHistory.get(-1) !== left.fullPath) return
    const listPos = Math.round(view?.scrollTop ?? 0) || undefined
    const { fullPath } = router.resolve({ path: left.path, query: { ...left.query, listPos } })
    history.replace(fullPath)
    appHistory.forgetCurrentPage()
    appHistory.insert(fullPath)
  })
}
