import type { RouteLocationNormalized } from 'vue-router'
import { rights } from '@/core/rights/rights'
import { screen } from './screen'

/** Whoever sees the work of others and has none, such as the reception, wants to know how the rooms stand. */
function onlyLooksOn(product: string): boolean {
  const may = (action: string) => rights.hasSomeAccess(product, action)
  return may('readOther') && !['read', 'manage', 'administrate'].some(may)
}

export default (['housekeeping', 'ppm'] as const).map((basicSettingsType) => ({
  ...screen(`/${basicSettingsType}`, () => import('@/housekeeping/list/WorkListScreen.vue'), {
    waits: ['userSettings'],
    keepOnQuery: true,
    props: { basicSettingsType },
  }),
  // An address that names a day or an order asks for the list itself.
  beforeEnter: ({ path, query }: RouteLocationNormalized) =>
    Object.keys(query).length > 0 ||
    !onlyLooksOn(basicSettingsType) || { path: `${path}/overview`, query: { overviewType: 'compact' } },
}))
