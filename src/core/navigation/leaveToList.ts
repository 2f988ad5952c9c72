import type { LocationQueryRaw } from 'vue-router'
import { appHistory } from './appHistory'
import { router } from './router'

/**
 * From an item's detail to its list, for an item that is gone or done with: Back must not lead to it again. A list that
 * the member came from keeps its filters.
 */
export async function leaveToList(
  listPath: string,
  query: LocationQueryRaw = router.currentRoute.value.query,
): Promise<void> {
  // No step back: that would only close a dialog that has just opened over the item.
  const before = appHistory.get(-2)
  if (before?.split('?')[0] !== listPath) return appHistory.leaveTo({ path: listPath, query })
  // A list may have shown another item in its place, whose buttons would now lie where those of the former one were.
  const { taskID, dayID, ...filters } = router.resolve(before).query
  return appHistory.leaveTo({ path: listPath, query: filters }, 2)
}
