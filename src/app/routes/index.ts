import type { RouteRecordRaw } from 'vue-router'
import { appHistory } from '@/core/navigation/appHistory'
import { router } from '@/core/navigation/router'
import { userCore } from '@/core/session/userCore'
import { rootBus } from '@/lib/rootBus'
import { FALLBACK_ROUTE } from '@/shell/screen/routeExists'
import { endScreenDialogs } from './endScreenDialogs'
import { loadScreen, preloadScreen } from './loadScreen'
import { awaitWaits } from './waits'

/** One file per area, each with its list of routes as the default export. */
const areas = import.meta.glob<RouteRecordRaw[]>('./*.routes.ts', { eager: true, import: 'default' })

export function installRoutes(): void {
  for (const route of Object.values(areas).flat()) router.addRoute(route)
  router.addRoute({
    name: FALLBACK_ROUTE,
    path: '/:unknown(.+)',
    // At the end of a login the form is still on show, and must not be led back to.
    redirect: () => ({ path: userCore.isLoggedIn() ? '/home' : '/', query: {} }),
  })
  router.beforeEach(awaitWaits)
  router.beforeEach(loadScreen)
  router.afterEach(endScreenDialogs)
  // The router itself hears of a typed address only after its first navigation, which may be waiting for the login.
  const stopListening = router.options.history.listen((address) => void router.replace(address))
  // The first navigation is also over if it failed, as when the first screen's code could not be fetched.
  void router.isReady().then(stopListening, stopListening)
  // The first screen's code travels while the session is checked and the base data is read.
  rootBus.on('authComplete', () => preloadScreen(appHistory.getStartupUrl()))
}
