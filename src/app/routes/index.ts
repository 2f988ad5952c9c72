import type { RouteRecordRaw } from 'vue-router'
import { FALLBACK_ROUTE } from '@/shell/screen/routeExists'

/** One file per area, each with its list of routes as the default export. */
const areas = import.meta.glob<RouteRecordRaw[]>('./*.routes.ts', { eager: true, import: 'default' })

const fallback: RouteRecordRaw = {
  name: FALLBACK_ROUTE,
  path: '/:unknown(.+)',
  redirect: () => ({ path: '/', query: {} }),
}

export const routes = [...Object.values(areas).flat(), fallback]
