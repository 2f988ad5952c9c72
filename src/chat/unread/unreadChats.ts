import { shallowReactive } from 'vue'
import { isFinalRefusal } from '@/core/http/refusals'
import { userCore } from '@/core/session/userCore'
import { lazy } from '@/lib/detached'
import { useRetries } from '@/lib/useRetries'
import { chatApi } from '../core/chatApi'
import { reportError } from '../core/chatErrorHandler'
import { chatEvents } from '../core/chatEvents'
import { newestIn } from '../core/messageNews'

/** The IDs of the chats with unread messages. Starts on first use and goes on for the app's life. */
export const unreadChats = lazy((): ReadonlySet<number> => {
  const chatIDs = shallowReactive(new Set<number>())
  /** What has happened since the list was asked for: the answer may not know of it. */
  let meanwhile = new Map<number, boolean>()

  function mark(chatID: number, isUnread: boolean): void {
    meanwhile.set(chatID, isUnread)
    if (isUnread) chatIDs.add(chatID)
    else chatIDs.delete(chatID)
  }

  async function load(): Promise<void> {
    const changes = (meanwhile = new Map<number, boolean>())
    const listed = await chatApi.getChatIdsWithUnreadMessages()
    if (changes !== meanwhile) return
    chatIDs.clear()
    for (const chatID of listed) chatIDs.add(chatID)
    for (const [chatID, isUnread] of [...changes]) mark(chatID, isUnread)
  }

  const retries = useRetries(reload)
  function reload(): void {
    load().then(
      () => retries.isOver(),
      (failure: unknown) => {
        reportError('unreadChats', 'Failed to load the chats with unread messages')(failure)
        if (!isFinalRefusal(failure)) retries.hasFailed()
      },
    )
  }

  const isOwn = ({ userID }: { userID: number }) => userID === userCore.get().ID
  // A member who writes in a chat has read the messages above.
  chatEvents.on('message', (message, isNewest) => {
    if (isNewest) mark(message.chatID, !isOwn(message))
  })
  chatEvents.on('newChatId', ({ chatID }) => mark(chatID, true))
  chatEvents.on('unreadMessagesCount', ({ chatID, count }) => mark(chatID, count > 0))
  // Read on another device. A message that has come in since then is still unread.
  chatEvents.on('chatMessagesRead', ({ chatID, seenData }) => {
    if (seenData.some((seen) => isOwn(seen) && seen.messageID >= newestIn(chatID))) mark(chatID, false)
  })
  chatEvents.on('deletedChat', ({ chatID }) => mark(chatID, false))
  chatEvents.onConnected(reload)
  reload()
  return chatIDs
})
