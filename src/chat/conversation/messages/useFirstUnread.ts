import { shallowRef, watch, type Ref } from 'vue'
import { userCore } from '@/core/session/userCore'
import type { Messages } from './useMessages'

/** With more unread than this, the member starts at the newest message and scrolls. */
const MOST_READ_AHEAD = 50

/** The message above which the new ones begin. It stays the same while the conversation is open. */
export function useFirstUnread(
  { messages, hasMore, hasFailed, isLoaded, isLoading, loadOlder }: Messages,
  unreadCount: number,
): Readonly<Ref<number | undefined>> {
  const firstUnreadID = shallowRef<number>()
  if (!unreadCount) return firstUnreadID
  let newestAtStart = 0

  function look(): void {
    // What is shown from an earlier time knows nothing of the new messages.
    if (!isLoaded.value) return
    const others = [...messages.value.values()].filter(({ userID }) => userID !== userCore.get().ID)
    newestAtStart ||= Math.max(0, ...others.map(({ ID }) => ID))
    const known = others.filter(({ ID }) => ID <= newestAtStart).sort((a, b) => b.ID - a.ID)
    firstUnreadID.value = known[unreadCount - 1]?.ID
    if (firstUnreadID.value) stop()
    else if (known.length && unreadCount <= MOST_READ_AHEAD && hasMore.value && !hasFailed.value)
      void loadOlder()
  }
  const stop = watch([messages, isLoading], look)
  look()
  return firstUnreadID
}
