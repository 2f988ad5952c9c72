import type { RouteRecordRaw } from 'vue-router'
import { router } from '@/core/navigation/router'
import { FALLBACK_ROUTE } from '@/shell/screen/routeExists'
import { endScreenDialogs } from './endScreenDialogs'
import { loadScreen } from './loadScreen'
import { awaitWaits } from './waits'

/** One file per area, each with its list of routes as the default export. */
const areas = import.meta.glob<RouteRecordRaw[]>('./*.routes.ts', { eager: true, import: 'default' })

export function installRoutes(): void {
  for (const route of Object.values(areas).flat()) router.addRoute(route)
  router.addRoute({ name: FALLBACK_ROUTE, path: '/:unknown(.+)', redirect: () => ({ path: '/', query: {} }) })
  router.beforeEach(awaitWaits)
  router.beforeEach(loadScreen)
  router.afterEach(endScreenDialogs)
}
