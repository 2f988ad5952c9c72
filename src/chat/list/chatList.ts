import { computed, proxyRefs, shallowRef, watch } from 'vue'
import { userCore } from '@/core/session/userCore'
import { localStorageCache } from '@/core/store/localStorageCache'
import { lazy } from '@/lib/detached'
import { chatApi } from '../core/chatApi'
import { reportError } from '../core/chatErrorHandler'
import { chatEvents } from '../core/chatEvents'
import type { ChatRecord } from '../core/chatRecord'
import type { ChatParticipant } from '../core/participants'
import { usePagedSearch } from '../core/usePagedSearch'
import { withMessageChange } from './listRules'

const PAGE_SIZE = 10
/** The server tells of a new chat a little before it can be read. */
const NEW_CHAT_DELAY_MS = 200
const STORE_KEY = 'chatList'
const STORED_CHATS = 20

/**
 * The member's chats, as far as they have been read. The list follows what happens for the app's life, so it is there at
 * once when the member comes back to it, and after a start without a network.
 */
export const chatList = lazy(() => {
  const pages = usePagedSearch<ChatRecord>(
    async ({ offset }) => {
      const chats = await chatApi.getChatsV2(offset, PAGE_SIZE)
      return { items: chats, hasMore: chats.length === PAGE_SIZE }
    },
    ({ ID }) => ID,
  )

  const store = localStorageCache(String(userCore.get().ID))
  const remembered = shallowRef<readonly ChatRecord[]>([])
  void store.getItem<ChatRecord[]>(STORE_KEY).then((chats) => (remembered.value = chats ?? []))
  watch(pages.items, (chats) => {
    if (chats.length > 0) store.cacheItem(STORE_KEY, chats.slice(0, STORED_CHATS))
  })

  const find = (chatID: number) => pages.items.value.find(({ ID }) => ID === chatID)

  function change(chatID: number, toNext: (chat: ChatRecord) => Partial<ChatRecord>): void {
    const chat = find(chatID)
    if (chat) pages.merge([{ ...chat, ...toNext(chat) }], 'before')
  }

  const changeOwnPart = (chatID: number, part: Partial<ChatParticipant>) =>
    change(chatID, ({ currentParticipant }) => ({ currentParticipant: { ...currentParticipant, ...part } }))

  /** For a chat that is not held yet, and for what a signal only hints at. */
  async function read(chatID: number): Promise<void> {
    await chatApi
      .getChatDetailsV2(chatID)
      .then((chat) => pages.merge([chat], 'before'))
      .catch(reportError('chatList', `Failed to load chat with id: ${chatID}`))
  }

  /** Beside the pages, so that none on its way is given up. */
  async function catchUp(): Promise<void> {
    await chatApi
      .getChatsV2(0, PAGE_SIZE)
      .then((chats) => pages.merge(chats, 'before'))
      .catch(reportError('chatList', 'Failed to load chat list'))
  }

  chatEvents.on('message', (message) => {
    const chat = find(message.chatID)
    if (!chat) void read(message.chatID)
    else if (chat.messages.every(({ ID }) => ID !== message.ID)) {
      const isOwn = message.userID === userCore.get().ID
      const unreadMessagesCount = chat.unreadMessagesCount + (isOwn ? 0 : 1)
      change(chat.ID, () => ({ messages: [message], unreadMessagesCount }))
    }
  })
  chatEvents.on('editMessage', (edit) => change(edit.chatID, (chat) => withMessageChange(chat, edit)))
  chatEvents.on('deleteMessage', (edit) => change(edit.chatID, (chat) => withMessageChange(chat, edit)))
  chatEvents.on('newChatId', ({ chatID }) => void setTimeout(() => void read(chatID), NEW_CHAT_DELAY_MS))
  chatEvents.on('editChat', ({ chatID, name, hasNewImage }) => {
    if (hasNewImage) void read(chatID)
    else if (name !== undefined) change(chatID, () => ({ name }))
  })
  chatEvents.on('participantsAndRecipientsUpdate', ({ chatID, chatName, participants }) =>
    change(chatID, ({ name, currentParticipant: own }) => ({
      name: chatName || name,
      participants,
      currentParticipant:
        participants.find(({ participantID }) => participantID === own.participantID) ?? own,
    })),
  )
  chatEvents.on('unreadMessagesCount', ({ chatID, count }) => {
    change(chatID, () => ({ unreadMessagesCount: count }))
    if (count === 0) changeOwnPart(chatID, { unreadChat: false })
  })
  chatEvents.on('messageReactions', ({ chatID }) => changeOwnPart(chatID, { hasNewReaction: true }))
  chatEvents.on('messageMentions', ({ chatID }) => changeOwnPart(chatID, { hasNewMention: true }))
  chatEvents.on('unsetHasMentionAndHasReaction', ({ chatID }) =>
    changeOwnPart(chatID, { hasNewReaction: false, hasNewMention: false }),
  )
  chatEvents.on('pinChat', ({ chatID, pinChatTime }) => changeOwnPart(chatID, { pinChatTime }))
  chatEvents.on('deletedChat', ({ chatID }) => changeOwnPart(chatID, { participantStatus: 'chatDeleted' }))
  chatEvents.onConnected(() => {
    if (pages.hasFailed.value) void pages.loadMore()
    void catchUp()
  })
  void pages.loadMore()

  /** What is shown is what the phone remembers, until the server answers. */
  const isRemembered = computed(() => pages.items.value.length === 0 && pages.hasMore.value)

  return proxyRefs({
    isRemembered,
    chats: computed(() => (isRemembered.value ? remembered.value : pages.items.value)),
    load: pages.load,
    hasMore: pages.hasMore,
    isLoading: pages.isLoading,
    hasFailed: pages.hasFailed,
    loadMore: pages.loadMore,
    /** Reads one chat anew. */
    read,
    findWith: (userID: number) =>
      pages.items.value.find(({ chatType, otherUser }) => chatType === '1To1' && otherUser?.ID === userID),
  })
})
