import { router } from '@/core/navigation/router'

/** The name of the route that takes every address without a screen. */
export const FALLBACK_ROUTE = 'fallback'

/** Whether the address has a screen of its own. Whatever would lead to none is not offered. */
export function routeExists(address: string): boolean {
  const { matched, name } = router.resolve(address)
  return matched.length > 0 && name !== FALLBACK_ROUTE
}
