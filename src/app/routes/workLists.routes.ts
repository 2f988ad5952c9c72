import type { RouteLocationNormalized } from 'vue-router'
import { rights } from '@/core/rights/rights'
import { within } from '@/lib/within'
import { screen } from './screen'

/** The screen opens also if the rights never come, and then with the list. */
const LONGEST_WAIT_MS = 4000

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
  async beforeEnter({ path, query }: RouteLocationNormalized) {
    // An address that names a day or an order asks for the list itself.
    if (Object.keys(query).length) return true
    await within(LONGEST_WAIT_MS, rights.promise)
    return !onlyLooksOn(basicSettingsType) || { path: `${path}/overview`, query: { overviewType: 'compact' } }
  },
}))
