import type { LocationQuery, LocationQueryRaw, RouteLocationNormalizedLoaded } from 'vue-router'
import { parseId } from '@/lib/wire'
import { router } from './router'

type Route = Pick<RouteLocationNormalizedLoaded, 'params' | 'query'>

/** A route's path and query parameters as one record. A bare query key ("?urgent") reads as "true". */
export function paramsOf({ params, query }: Route): Record<string, string> {
  const entries = [...Object.entries(query), ...Object.entries(params).filter(([, value]) => value)]
  return Object.fromEntries(
    entries.filter(([name]) => name).map(([name, value]) => [name, [value].flat()[0] ?? 'true']),
  )
}

/** What has been changed in an address that the router has not replaced yet. */
let pending: { from: LocationQuery; changes: LocationQueryRaw } | undefined

/** The parameters of the current address. Reads are reactive. */
export const routeParams = {
  all: (): Record<string, string> => paramsOf(router.currentRoute.value),
  get: (name: string): string | undefined => routeParams.all()[name],
  /** A parameter that goes into a request: null unless it is a decimal ID. */
  id: (name: string): number | null => parseId(routeParams.get(name)),

  /**
   * Changes query parameters in place of the current address; `undefined` removes one. Changes in quick succession add
   * up.
   */
  async patchQuery(changes: LocationQueryRaw): Promise<void> {
    const { query } = router.currentRoute.value
    const own = { from: query, changes: { ...(pending?.from === query && pending.changes), ...changes } }
    pending = own
    await router.replace({ query: { ...query, ...own.changes } })
    if (pending === own) pending = undefined
  },
}
