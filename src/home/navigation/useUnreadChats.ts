import { computed, shallowRef, watch, type Ref } from 'vue'
import { useHasPainted } from '@/ui/layout/useHasPainted'

/** How many chats have unread messages. The chat's code loads once the page is there, and only for those who chat. */
export function useUnreadChats(mayChat: () => boolean): Readonly<Ref<number>> {
  const chatIDs = shallowRef<ReadonlySet<number>>()
  const hasPainted = useHasPainted()

  watch(
    () => hasPainted.value && mayChat(),
    async (isDue) => {
      if (!isDue) return
      const { unreadChats } = await import('@/chat/unread/unreadChats')
      chatIDs.value = unreadChats()
    },
  )
  return computed(() => chatIDs.value?.size ?? 0)
}
