import { shallowReactive } from 'vue'
import { isFinalRefusal } from '@/core/http/refusals'
import { userCore } from '@/core/session/userCore'
import { lazy } from '@/lib/detached'
import { useRetries } from '@/lib/useRetries'
import { chatApi } from '../core/chatApi'
import { reportError } from '../core/chatErrorHandler'
import { chatEvents } from '../core/chatEvents'

/** The IDs of the chats with unread messages, as last asked for by `refresh` and followed since, for the app's life. */
export const unreadChats = lazy((): { chatIDs: ReadonlySet<number>; refresh: () => void } => {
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

  const retries = useRetries(refresh)
  function refresh(): void {
    load().then(
      () => retries.isOver(),
      (failure: unknown) => {
        reportError('unreadChats', 'Failed to load the chats with unread messages')(failure)
        if (!isFinalRefusal(failure)) retries.hasFailed()
      },
    )
  }

  // A member who writes in a chat has read the messages above.
  chatEvents.on('message', ({ chatID, userID }, isNewest) => {
    if (isNewest) mark(chatID, userID !== userCore.get().ID)
  })
  // Whoever is added back has read some of it, or all.
  chatEvents.on('newChatId', refresh)
  chatEvents.on('unreadMessagesCount', ({ chatID, count }) => mark(chatID, count > 0))
  chatEvents.on('deletedChat', ({ chatID }) => mark(chatID, false))
  chatEvents.onConnected(refresh)
  return { chatIDs, refresh }
})
