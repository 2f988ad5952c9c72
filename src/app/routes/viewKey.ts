import type { RouteLocationNormalized } from 'vue-router'

type Route = Pick<RouteLocationNormalized, 'path' | 'query' | 'meta'>

/** Written into the address just before an item opens. The screen that is being left must not start over. */
const LIST_POSITION = ['listPos', 'lastEntry']

/** A screen is created anew whenever its key changes. */
export function viewKey({ path, query, meta }: Route): string {
  if (meta.keepOnQuery) return path
  return path + JSON.stringify(Object.entries(query).filter(([name]) => !LIST_POSITION.includes(name)))
}
