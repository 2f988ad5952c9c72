import type { RouteLocationNormalized } from 'vue-router'
import { placeOf } from '@/core/navigation/listPosition'
import { paramsOf } from '@/core/navigation/routeParams'

type Route = Pick<RouteLocationNormalized, 'path' | 'params' | 'query' | 'meta'>

/** A screen is created anew whenever its key changes. */
export function viewKey(route: Route): string {
  // What was left of a form is put back into a new one.
  return route.meta.keepOnQuery ? [route.path, paramsOf(route).reopened].join('?') : placeOf(route)
}
