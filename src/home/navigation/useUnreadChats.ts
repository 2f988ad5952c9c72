import { computed, onScopeDispose, watch, type Ref } from 'vue'
import { ajax } from '@/core/http/ajax'
import { useRetries } from '@/lib/useRetries'
import { unreadChats } from '@/shell/menu/unreadChats'

/** The screen has what it asked for once no request has run for so long. */
const QUIET_MS = 500
/** A request that never answers must not hold up the count. */
const LONGEST_WAIT_MS = 5000

/**
 * How many chats have unread messages. The chat's code and its socket load only for those who chat, and after all
 * that the screen itself needs.
 */
export function useUnreadChats(mayChat: () => boolean): Readonly<Ref<number>> {
  let timer: ReturnType<typeof setTimeout> | undefined
  const retries = useRetries(start)

  async function start(): Promise<void> {
    stop()
    const chat = await import('@/chat/unread/unreadChats').catch(() => retries.hasFailed())
    if (!chat) return
    const { chatIDs, refresh } = chat.unreadChats()
    if (!unreadChats.value) refresh()
    unreadChats.value = chatIDs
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
  return computed(() => unreadChats.value?.size ?? 0)
}
