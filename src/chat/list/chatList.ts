import { computed, proxyRefs, shallowRef, watch } from 'vue'
import { userCore } from '@/core/session/userCore'
import { recordCache } from '@/core/store/recordCache'
import { lazy } from '@/lib/detached'
import { within } from '@/lib/within'
import { chatApi } from '../core/chatApi'
import { reportError } from '../core/chatErrorHandler'
import { chatEvents } from '../core/chatEvents'
import { withParticipants, type ChatRecord } from '../core/chatRecord'
import type { ChatMessageRecord } from '../core/messageRecord'
import type { ChatParticipant } from '../core/participants'
import { usePagedSearch } from '../core/usePagedSearch'
import { withMessageChange, withNewerMessage } from './listRules'

const PAGE_SIZE = 10
/** The server tells of a new chat a little before it can be read. */
const NEW_CHAT_DELAY_MS = 200
const LONGEST_WAIT_MS = 4000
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
      return { items: chats.map(keepNewer), hasMore: chats.length === PAGE_SIZE }
    },
    ({ ID }) => ID,
  )

  const store = recordCache<readonly ChatRecord[]>(STORE_KEY)
  const remembered = shallowRef<readonly ChatRecord[]>([])
  void store.read().then((chats = []) => (remembered.value = chats))
  watch(pages.items, (chats) => {
    if (chats.length > 0) store.keep(chats.slice(0, STORED_CHATS))
  })

  const { find, change } = pages
  const keepNewer = (chat: ChatRecord): ChatRecord => withNewerMessage(chat, find(chat.ID))

  const changeOwnPart = (chatID: number, part: Partial<ChatParticipant>) =>
    change(chatID, ({ currentParticipant }) => ({ currentParticipant: { ...currentParticipant, ...part } }))

  /** For a chat that is not held yet, and for what a signal only hints at. */
  async function read(chatID: number, message?: ChatMessageRecord): Promise<void> {
    await chatApi
      .getChatDetailsV2(chatID)
      .then((chat) => {
        const known = message && { ...chat, messages: [message] }
        pages.merge([keepNewer(known ? withNewerMessage(chat, known) : chat)], 'before')
      })
      .catch(reportError('chatList', `Failed to load chat with id: ${chatID}`))
  }

  /** Beside the pages, so that none on its way is given up. */
  async function catchUp(): Promise<void> {
    await chatApi
      .getChatsV2(0, PAGE_SIZE)
      .then((chats) => pages.merge(chats.map(keepNewer), 'before'))
      .catch(reportError('chatList', 'Failed to load chat list'))
  }

  chatEvents.on('message', (message, isNewest) => {
    const chat = find(message.chatID)
    // Whether the server has counted a late one already, only the server can tell.
    if (!isNewest) void read(message.chatID)
    else if (!chat) void read(message.chatID, message)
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
  chatEvents.on('participantsAndRecipientsUpdate', (event) =>
    change(event.chatID, (chat) => withParticipants(chat, event)),
  )
  chatEvents.on('unreadMessagesCount', ({ chatID, count }) => {
    change(chatID, () => ({ unreadMessagesCount: count }))
    if (count === 0) changeOwnPart(chatID, { unreadChat: false })
  })
  // Read on another device. A message that has come in since then is still unread.
  chatEvents.on('chatMessagesRead', ({ chatID, seenData }) => {
    const seen = seenData
      .filter(({ userID }) => userID === userCore.get().ID)
      .map(({ messageID }) => messageID)
    change(chatID, ({ messages: [newest], unreadMessagesCount }) => ({
      unreadMessagesCount: newest && seen.includes(newest.ID) ? 0 : unreadMessagesCount,
    }))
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
  let firstPage = pages.loadMore()

  /** What is shown is what the phone remembers, until the server answers. */
  const isRemembered = computed(() => pages.items.value.length === 0 && pages.hasMore.value)

  const heldWith = (userID: number) =>
    [...pages.items.value, ...remembered.value].find(
      ({ chatType, otherUser }) => chatType === '1To1' && otherUser?.ID === userID,
    )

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
    /** The member's own chat with somebody. Waits a moment for a list that has not been read yet. */
    async findWith(userID: number): Promise<ChatRecord | undefined> {
      if (!heldWith(userID) && isRemembered.value) {
        if (!pages.isLoading.value) firstPage = pages.loadMore()
        await within(LONGEST_WAIT_MS, firstPage)
      }
      return heldWith(userID)
    },
  })
})
