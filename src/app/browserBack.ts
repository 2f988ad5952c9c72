import { watch } from 'vue'
import { isNavigationFailure, NavigationFailureType } from 'vue-router'
import { appHistory } from '@/core/navigation/appHistory'
import { router } from '@/core/navigation/router'
import { sidenavOpen } from '@/shell/menu/sidenav'
import { notificationPanel } from '@/shell/notifications/notificationPanel'
import { dialogs } from '@/ui/dialogs/dialogs'

const isScreenCovered = () => dialogs.top !== undefined || sidenavOpen() || notificationPanel.isOpen

/**
 * Makes the browser's Back close the topmost dialog, menu or panel, as the phone's key does. A page cannot refuse
 * that step, so the router undoes it. Call before any other guard is added.
 */
export function startBrowserBack(): void {
  const pageHistory = router.options.history
  let isSteppingBack = false
  /** A step that a form has refused is undone a moment later. Until then the page's history stands elsewhere. */
  let isUndoing = false
  let backLeavesApp = false

  pageHistory.listen((address, _from, { delta }) => {
    isSteppingBack = delta < 0
    // The router cannot undo a step back from an address typed by hand, so that counts as a first entry.
    if (delta === 0) pageHistory.replace(address, { back: null })
  })

  router.beforeEach(() => {
    if (!isSteppingBack || !isScreenCovered()) return true
    // Only once the step is undone: whatever closes may write the address.
    window.addEventListener('popstate', closeTopmost, { once: true })
    return false
  })

  router.afterEach((to, _from, failure) => {
    const hasSteppedBack = isSteppingBack
    isSteppingBack = false
    if (hasSteppedBack && isNavigationFailure(failure, NavigationFailureType.aborted)) {
      isUndoing = true
      window.addEventListener('popstate', endUndoing, { once: true })
    }
    if (failure) return
    if (hasSteppedBack && appHistory.get(-2) === to.fullPath) {
      // Otherwise the header's arrow would lead to the screen just left. The arrival is noted anew.
      appHistory.forgetCurrentPage()
      appHistory.forgetCurrentPage()
    }
    const { back, role } = pageHistory.state
    backLeavesApp = !back && role !== 'copy'
    if (hasSteppedBack && role === 'buffer') pageHistory.go(-1)
  })

  // A step out of the app cannot be undone. So the first entry becomes a buffer behind a copy of itself,
  // and a step that closes nothing passes over it.
  function addBuffer(): void {
    if (!isScreenCovered() || !backLeavesApp || isSteppingBack || isUndoing) return
    backLeavesApp = false
    pageHistory.replace(pageHistory.location, { role: 'buffer' })
    pageHistory.push(pageHistory.location, { role: 'copy', back: null })
  }

  function endUndoing(): void {
    isUndoing = false
    addBuffer()
  }

  watch(isScreenCovered, addBuffer)
}

function closeTopmost(): void {
  if (isScreenCovered()) void appHistory.goBack()
}
