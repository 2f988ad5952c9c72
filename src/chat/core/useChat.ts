import { computed, shallowRef } from 'vue'
import { useLoadOnce } from '@/core/http/useLoad'
import { chatApi } from './chatApi'
import { reportError } from './chatErrorHandler'
import { chatEvents } from './chatEvents'
import { withParticipants, type ChatRecord } from './chatRecord'
import { chatRightsOf, type ChatRightsTable } from './chatRights'

/** One chat with what the member may do in it, kept up to date while the calling screen lives. */
export function useChat(chatID: number) {
  const rightsTable = shallowRef<ChatRightsTable>()
  const load = useLoadOnce(async () => {
    // A chat can be read without them; nothing is allowed then.
    void chatApi
      .getChatRights()
      .then((table) => (rightsTable.value = table))
      .catch(reportError('chatApi.getChatRights', 'Failed to load chat rights'))
    return chatApi.getChatDetailsV2(chatID)
  })

  const { data: chat, refresh } = load

  function update(change: Partial<ChatRecord>): void {
    if (chat.value) chat.value = { ...chat.value, ...change }
  }

  chatEvents.onConnected(() => void refresh())
  // Added back.
  chatEvents.on('newChatId', () => void refresh(), chatID)
  chatEvents.on(
    'editChat',
    ({ name, hasNewImage }) => {
      if (name !== undefined) update({ name })
      if (hasNewImage) void refresh()
    },
    chatID,
  )
  chatEvents.on(
    'participantsAndRecipientsUpdate',
    (event) => chat.value && update(withParticipants(chat.value, event)),
    chatID,
  )

  return {
    chat,
    load,
    /** For what this phone has changed itself. */
    update,
    rights: computed(() => chatRightsOf(rightsTable.value, chat.value?.currentParticipant.chatRightID)),
  }
}
