import { appHistory } from '@/core/navigation/appHistory'
import { router } from '@/core/navigation/router'

const isOnTheWayIn = (address: string | null) => /^\/chat\/(contacts|creation)\b/.test(address ?? '')

/**
 * For the chat on show, which is another one on the server by now. Nothing is opened for it, so that a step that the member
 * has begun goes on.
 */
export function settleAddress(former: string, address: string): void {
  if (former === address || appHistory.get(-1) !== former) return
  // The pages on which it was started are on nobody's way back.
  do appHistory.forgetCurrentPage()
  while (isOnTheWayIn(appHistory.get(-1)))
  appHistory.insert(address)
  // During a step back in the page's own history, that stands elsewhere already.
  const { history } = router.options
  if (history.location === former) history.replace(address)
}
