import { computed, onScopeDispose, shallowRef, watch, type Ref } from 'vue'
import { ajax } from '@/core/http/ajax'

/** The screen has what it asked for once no request has run for so long. */
const QUIET_MS = 500
/** A request that never answers must not hold up the count. */
const LONGEST_WAIT_MS = 5000

/**
 * How many chats have unread messages. The chat's code and its socket load only for those who chat, and after all
 * that the screen itself needs.
 */
export function useUnreadChats(mayChat: () => boolean): Readonly<Ref<number>> {
  const chatIDs = shallowRef<ReadonlySet<number>>()
  let timer: ReturnType<typeof setTimeout> | undefined

  async function start(): Promise<void> {
    stop()
    const { unreadChats } = await import('@/chat/unread/unreadChats')
    chatIDs.value = unreadChats()
  }

  const stop = watch(
    () => mayChat() && (ajax.getSync() === 0 ? QUIET_MS : LONGEST_WAIT_MS),
    (delay) => {
      clearTimeout(timer)
      if (delay) timer = setTimeout(() => void start(), delay)
    },
    { immediate: true },
  )
  onScopeDispose(() => clearTimeout(timer))
  return computed(() => chatIDs.value?.size ?? 0)
}
