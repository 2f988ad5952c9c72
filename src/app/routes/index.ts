import type { RouteRecordRaw } from 'vue-router'

/** One file per area, each with its list of routes as the default export. */
const areas = import.meta.glob<RouteRecordRaw[]>('./*.routes.ts', { eager: true, import: 'default' })

export const routes = Object.values(areas).flat()
