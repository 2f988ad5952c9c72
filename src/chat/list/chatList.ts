import { computed, proxyRefs, watch } from 'vue'
import { userCore } from '@/core/session/userCore'
import { recordCache } from '@/core/store/recordCache'
import { lazy } from '@/lib/detached'
import { chatApi } from '../core/chatApi'
import { reportAndThrow, reportError } from '../core/chatErrorHandler'
import { chatEvents } from '../core/chatEvents'
import { isChatDeleted, withParticipants, type ChatRecord } from '../core/chatRecord'
import type { ChatMessageRecord } from '../core/messageRecord'
import type { ChatParticipant } from '../core/participants'
import { usePagedSearch } from '../core/usePagedSearch'
import { withMessageChange, withNewerMessage } from './listRules'

const PAGE_SIZE = 10
const STORE_KEY = 'chatList'
const STORED_CHATS = 20

/**
 * The member's chats, as far as they have been read. Each screen that shows them has them read anew, since the server does not
 * tell of everything that happens to them. In between, the list follows what it does tell.
 */
export const chatList = lazy(() => {
  const pages = usePagedSearch<ChatRecord>(
    async ({ page }) => {
      const askedAt = Date.now()
      // By pages, since chats are also held that were read by themselves.
      const chats = await chatApi
        .getChatsV2((page - 1) * PAGE_SIZE, PAGE_SIZE)
        .catch(reportAndThrow('ChatListPageController.loadChatList', 'Failed to load chat list'))
      return { items: chats.map((chat) => latest(chat, askedAt)), hasMore: chats.length === PAGE_SIZE }
    },
    ({ ID }) => ID,
  )
  const { find, change } = pages

  /** When this phone last changed a chat on the server. */
  const changedAt = new Map<number, number>()

  function latest(answered: ChatRecord, askedAt = Infinity): ChatRecord {
    const held = find(answered.ID)
    const isOutdated = (changedAt.get(answered.ID) ?? 0) >= askedAt
    return held && isOutdated ? held : withNewerMessage(answered, held)
  }

  const store = recordCache<readonly ChatRecord[]>(STORE_KEY)
  /** What the phone remembers is shown until the server answers, and without a network. */
  const isRestored = store.read().then((chats = []) => pages.merge(chats, 'after'))
  const chats = computed(() => pages.items.value.filter((chat) => !isChatDeleted(chat)))
  watch(chats, (shown) => pages.isLoaded.value && store.keep(shown.slice(0, STORED_CHATS)))

  const refresh = () => isRestored.then(pages.refresh)
  chatEvents.onConnected(() => void refresh())

  const changeOwnPart = (chatID: number, part: Partial<ChatParticipant>) =>
    change(chatID, ({ currentParticipant }) => ({ currentParticipant: { ...currentParticipant, ...part } }))

  /** For a chat that is not held yet, and for what a signal only hints at. */
  async function read(chatID: number, message?: ChatMessageRecord): Promise<void> {
    await chatApi
      .getChatDetailsV2(chatID)
      .then((chat) => {
        const known = message && { ...chat, messages: [message] }
        pages.merge([latest(known ? withNewerMessage(chat, known) : chat)], 'before')
      })
      .catch(reportError('chatList', `Failed to load chat with id: ${chatID}`))
  }

  chatEvents.on('message', (message, isNewest) => {
    const chat = find(message.chatID)
    // Whether the server has counted a late one already, only the server can tell.
    if (!isNewest) void read(message.chatID)
    else if (!chat || isChatDeleted(chat)) void read(message.chatID, message)
    else if (chat.messages.every(({ ID }) => ID !== message.ID)) {
      const isOwn = message.userID === userCore.get().ID
      const unreadMessagesCount = chat.unreadMessagesCount + (isOwn ? 0 : 1)
      change(chat.ID, () => ({ messages: [message], unreadMessagesCount }))
    }
  })
  chatEvents.on('editMessage', (edit) => change(edit.chatID, (chat) => withMessageChange(chat, edit)))
  chatEvents.on('deleteMessage', (edit) => change(edit.chatID, (chat) => withMessageChange(chat, edit)))
  chatEvents.on('newChatId', ({ chatID }) => void read(chatID))
  chatEvents.on('editChat', ({ chatID, name, hasNewImage }) => {
    if (hasNewImage) void read(chatID)
    else if (name !== undefined) change(chatID, () => ({ name }))
  })
  chatEvents.on('participantsAndRecipientsUpdate', (event) =>
    change(event.chatID, (chat) => withParticipants(chat, event)),
  )
  chatEvents.on('messageReactions', ({ chatID }) => changeOwnPart(chatID, { hasNewReaction: true }))
  chatEvents.on('messageMentions', ({ chatID }) => changeOwnPart(chatID, { hasNewMention: true }))

  /** For what the server has taken from this phone. */
  function settle(chatID: number, part: Partial<ChatParticipant>): void {
    changedAt.set(chatID, Date.now())
    changeOwnPart(chatID, part)
  }
  chatEvents.on('unreadMessagesCount', ({ chatID, count }) => {
    change(chatID, () => ({ unreadMessagesCount: count }))
    settle(chatID, count === 0 ? { unreadChat: false } : {})
  })
  chatEvents.on('unsetHasMentionAndHasReaction', ({ chatID }) =>
    settle(chatID, { hasNewReaction: false, hasNewMention: false }),
  )
  chatEvents.on('pinChat', ({ chatID, pinChatTime }) => settle(chatID, { pinChatTime }))
  chatEvents.on('deletedChat', ({ chatID }) => settle(chatID, { participantStatus: 'chatDeleted' }))

  return proxyRefs({
    chats,
    load: pages.load,
    hasMore: pages.hasMore,
    isLoading: pages.isLoading,
    isLoaded: pages.isLoaded,
    hasFailed: pages.hasFailed,
    loadMore: pages.loadMore,
    refresh,
    /** The member's own chat with somebody. */
    findWith: (userID: number): ChatRecord | undefined =>
      chats.value.find(({ chatType, otherUser }) => chatType === '1To1' && otherUser?.ID === userID),
  })
})
