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
  if (appHistory.get(-2)?.split('?')[0] === listPath) await appHistory.goBack()
  else await appHistory.leaveTo({ path: listPath, query })
}
