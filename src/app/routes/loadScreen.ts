import { shallowRef } from 'vue'
import { loadRouteLocation, type RouteLocationNormalized, type RouteLocationResolved } from 'vue-router'
import { appHistory } from '@/core/navigation/appHistory'
import { bringScreen } from '@/core/navigation/nextScreen'
import { router } from '@/core/navigation/router'
import { userCore } from '@/core/session/userCore'
import { t } from '@/i18n/lang'
import { isScreenSaved } from '@/ui/fields/openForms'
import { toast } from '@/ui/toast/toast'
import { loadFrame } from '../frame/frameParts'

/** The address whose screen could not be fetched. While there is no other screen, the view area says so. */
export const failedAddress = shallowRef<string>()

/** Fetches the code of a screen that is about to open. A failure is told when it does. */
export function preloadScreen(address: string): void {
  fetchCode(router.resolve(address)).catch(() => undefined)
}

async function fetchCode(to: RouteLocationNormalized | RouteLocationResolved): Promise<void> {
  await Promise.all([loadRouteLocation(to), to.meta.bare ? undefined : loadFrame()])
}

/** Fetches the screen's code ahead of the router, which would answer a failure only by rejecting to its caller. */
export async function loadScreen(
  to: RouteLocationNormalized,
  from: RouteLocationNormalized,
): Promise<boolean> {
  try {
    const isPassedBy = to.meta.loginForm && userCore.isLoggedIn()
    if (to.matched.length > 0 && !isPassedBy) await bringScreen(() => fetchCode(to))
    failedAddress.value = undefined
    return true
  } catch (error) {
    console.warn('The screen could not be loaded', error)
    failedAddress.value = to.fullPath
    if (from.matched.length > 0 && !isScreenSaved()) offerRetry()
    return false
  }
}

function offerRetry(): void {
  const action = { label: t('Try again', 'mobileApp'), run: retryScreen }
  toast.error(t('This page could not be loaded.', 'mobileApp'), { action })
}

export async function retryScreen(): Promise<void> {
  const address = failedAddress.value
  if (address === undefined) return
  await appHistory.openAgain(address)
  // Some browsers remember a failed import for the page's life, and a new release renames the files.
  if (failedAddress.value === address && navigator.onLine) {
    history.replaceState(null, '', router.resolve(address).href)
    location.reload()
  }
}
