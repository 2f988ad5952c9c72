import { computed, shallowRef, watch, type Ref } from 'vue'
import { userCore } from '@/core/session/userCore'
import { appEvents } from '@/platform/appEvents'
import type { Messages } from './useMessages'

/** With more unread than this, the member starts at the newest message and scrolls. */
const MOST_READ_AHEAD = 50

/** The first message that came while the phone was put away with the conversation open. */
function useFirstMissed({ messages, isLoading }: Messages) {
  const newest = () => Math.max(0, ...messages.value.keys())
  let newestSeen = newest()
  const absence = shallowRef<{ newestSeen: number; end: number }>()
  appEvents.on('pause', () => (newestSeen = newest()))
  appEvents.on('resume', () => (absence.value = { newestSeen, end: Date.now() / 1000 }))

  return computed(() => {
    if (!absence.value || isLoading.value) return undefined
    const { newestSeen, end } = absence.value
    // After a long absence they may not reach back to where the member was.
    if (!messages.value.has(newestSeen)) return undefined
    const missed = [...messages.value.values()].filter(
      ({ ID, userID, createTime }) => ID > newestSeen && createTime <= end && userID !== userCore.get().ID,
    )
    return missed.length ? Math.min(...missed.map(({ ID }) => ID)) : undefined
  })
}

/** The message above which the new ones begin. It stays the same while the member looks at the conversation. */
export function useFirstUnread(messages: Messages, unreadCount: number): Readonly<Ref<number | undefined>> {
  const firstAtStart = useFirstAtStart(messages, unreadCount)
  const firstMissed = useFirstMissed(messages)
  return computed<number | undefined>((before) => firstMissed.value ?? before ?? firstAtStart.value)
}

function useFirstAtStart(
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
