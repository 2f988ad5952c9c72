import { onScopeDispose, watch, type Ref } from 'vue'
import { rootBus } from '@/lib/rootBus'
import { dialogs } from '@/ui/dialogs/dialogs'
import { chatApi } from '../core/chatApi'
import { reportError } from '../core/chatErrorHandler'
import { chatEvents } from '../core/chatEvents'
import type { ChatRecord } from '../core/chatRecord'
import { messagesApi } from '../core/messagesApi'

interface ReadChat {
  chat: Readonly<Ref<ChatRecord>>
  /** Its newest messages are on show. */
  isLoaded: Readonly<Ref<boolean>>
  update: (change: Partial<ChatRecord>) => void
}

const hasNews = ({ unreadMessagesCount, currentParticipant: own }: ChatRecord) =>
  unreadMessagesCount > 0 || own.unreadChat || own.hasNewMention || own.hasNewReaction

/**
 * A conversation counts as read once it has been opened and seen. What comes in later is read when the member touches it:
 * an open one may lie on a desk. `isCurrent` says that the server has told what is unread.
 */
export function useReadMarking(
  { chat, isLoaded, update }: ReadChat,
  isCurrent: () => boolean,
): () => Promise<void> {
  const { ID: chatID } = chat.value
  let isUnderWay = false

  async function markRead(): Promise<void> {
    if (isUnderWay || !hasNews(chat.value)) return
    isUnderWay = true
    const readCount = chat.value.unreadMessagesCount
    if (chat.value.currentParticipant.unreadChat) {
      // The member had marked the chat as unread, to come back to it. Now they have.
      chatApi.markChatAsUnread(chatID, false).catch(() => undefined)
    }
    try {
      await messagesApi.markChatAsRead(chatID)
      const { unreadMessagesCount, currentParticipant } = chat.value
      const count = Math.max(0, unreadMessagesCount - readCount)
      update({
        unreadMessagesCount: count,
        currentParticipant: {
          ...currentParticipant,
          unreadChat: false,
          hasNewMention: false,
          hasNewReaction: false,
        },
      })
      chatEvents.notify('unreadMessagesCount', { chatID, count })
      chatEvents.notify('unsetHasMentionAndHasReaction', { chatID })
    } catch (failure) {
      reportError('ChatConversationViewController.onInit', 'Failed to read message')(failure)
    } finally {
      isUnderWay = false
    }
  }

  let wasSeen = false
  // Nobody sees what opens under the lock, or in a phone that has been put away.
  const isSeen = () => isCurrent() && isLoaded.value && !dialogs.top && !document.hidden
  function look(): void {
    if (wasSeen || !isSeen()) return
    wasSeen = true
    void markRead()
  }
  watch(isSeen, look, { immediate: true })
  rootBus.on('readAnew', look)

  // Whoever leaves has seen what came in while the conversation was open.
  onScopeDispose(() => void markRead())
  return markRead
}
