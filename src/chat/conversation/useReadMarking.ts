import { onScopeDispose } from 'vue'
import { chatApi } from '../core/chatApi'
import { reportError } from '../core/chatErrorHandler'
import { chatEvents } from '../core/chatEvents'
import type { ChatRecord } from '../core/chatRecord'
import { messagesApi } from '../core/messagesApi'
import type { Conversation } from './useConversation'

const hasNews = ({ unreadMessagesCount, currentParticipant: own }: ChatRecord) =>
  unreadMessagesCount > 0 || own.unreadChat || own.hasNewMention || own.hasNewReaction

/** A conversation counts as read when the member touches it: an open one may lie on a desk. */
export function useReadMarking({ chatID, chat, update }: Conversation): () => Promise<void> {
  let isUnderWay = false

  if (chat.value.currentParticipant.unreadChat) {
    // The member had marked the chat as unread, to come back to it. Now they have.
    chatApi.markChatAsUnread(chatID, false).catch(() => undefined)
  }

  async function markRead(): Promise<void> {
    if (isUnderWay || !hasNews(chat.value)) return
    isUnderWay = true
    const readCount = chat.value.unreadMessagesCount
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

  // Whoever leaves has seen what came in while the conversation was open.
  onScopeDispose(() => void markRead())
  return markRead
}
