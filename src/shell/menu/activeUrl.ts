import type { RouteLocationNormalized } from 'vue-router'

/** Screens whose first segment is not that of their list. */
const LISTS = new Map([
  ['handover', 'handovers'],
  ['walk', 'tasks'],
])

/** The `url` of the menu entry that a screen belongs to. */
export function activeUrl({ path, query }: Pick<RouteLocationNormalized, 'path' | 'query'>): string {
  const [, first = '', second = ''] = path.split('/')
  if (first === 'tmTool') return `tmTool/${second}`
  if (first === 'memorized' && query.listType === 'favList') return 'memorized?listType=favList'
  return LISTS.get(first) ?? first
}
