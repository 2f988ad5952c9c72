import { ref, type Ref } from 'vue'
import { userCore } from '@/core/session/userCore'
import { debounce } from '@/lib/debounce'
import { chatEvents } from './chatEvents'

/** Signals come every quarter of a second while somebody types. */
const SILENCE_MS = 500

/** The member who is typing in the chat, 0 for nobody. */
export function useTyping(chatID: number): Ref<number> {
  const typingUserID = ref(0)
  const clear = debounce(() => (typingUserID.value = 0), SILENCE_MS)

  chatEvents.on(
    'typing',
    ({ userID, typing }) => {
      if (userID === userCore.get().ID) return
      typingUserID.value = typing ? userID : 0
      clear()
    },
    chatID,
  )
  return typingUserID
}
