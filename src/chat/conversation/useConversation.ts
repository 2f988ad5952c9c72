import { computed, shallowReactive, shallowRef, watch, type Ref } from 'vue'
import type { AttachmentRecord } from '@/common/attachments/attachmentRecord'
import type { ReactionType } from '@/common/reactions/reactionRecord'
import { userCore } from '@/core/session/userCore'
import { chatEvents } from '../core/chatEvents'
import { mayWriteIn, type ChatRecord } from '../core/chatRecord'
import type { ChatRights } from '../core/chatRights'
import type { ChatMessageRecord } from '../core/messageRecord'
import { createRowBlocks } from './messages/rowBlocks'
import { toRows } from './messages/rows'
import { useFirstUnread } from './messages/useFirstUnread'
import type { Messages } from './messages/useMessages'
import { messageQueue } from './queue/messageQueue'
import { useReadMarking } from './useReadMarking'

interface Source {
  chat: Readonly<Ref<ChatRecord>>
  messages: Messages
  rights: Readonly<Ref<ChatRights>>
  reactionTypes: Readonly<Ref<readonly ReactionType[]>>
  update: (change: Partial<ChatRecord>) => void
  /** `chat` is what the server has just told, not what the phone remembers. */
  isCurrent: () => boolean
  /** The phone's own name of a chat that is not on the server yet. */
  tmpID?: string
}

/** One conversation, as its messages and its message field share it. */
export function useConversation({ chat, messages, rights, reactionTypes, update, isCurrent, tmpID }: Source) {
  const { ID: chatID, chatType, unreadMessagesCount } = chat.value
  const firstUnreadID = useFirstUnread(messages, unreadMessagesCount)
  /** What the member has last chosen to answer or to change. The message field follows. */
  const chosen = shallowRef<{ message: ChatMessageRecord; isEdit: boolean }>()
  /** Texts in the member's language, by what was written, so that an edit is not hidden. The next message ends them. */
  const translations = shallowReactive(new Map<string, string>())

  messageQueue.start()
  const pending = computed(() =>
    messageQueue.pending.filter((entry) => (tmpID ? entry.tmpID === tmpID : entry.chatID === chatID)),
  )
  const toBlocks = createRowBlocks()
  const blocks = computed(() =>
    toBlocks(
      toRows({
        messages: messages.messages.value.values(),
        feed: messages.feed.value.values(),
        pending: pending.value,
        keyOf: messageQueue.keyOf,
        firstUnreadID: firstUnreadID.value,
      }),
    ),
  )

  chatEvents.on(
    'message',
    ({ userID }, isNewest) => {
      translations.clear()
      if (isNewest && userID !== userCore.get().ID)
        update({ unreadMessagesCount: chat.value.unreadMessagesCount + 1 })
    },
    chatID,
  )

  const isActive = computed(() => chat.value.currentParticipant.participantStatus === 'active')
  // Whoever is added back may read what was written in between.
  watch(isActive, (isBack) => isBack && void messages.refresh())

  return {
    chatID,
    tmpID,
    isGroup: chatType === 'group',
    chat,
    rights,
    reactionTypes,
    update,
    markRead: useReadMarking({ chat, isLoaded: messages.isLoaded, update }, isCurrent),
    ...messages,
    blocks,
    firstUnreadID,
    chosen,
    translations,

    // Each on its own, so that a bubble is not drawn anew when something else about the chat changes.
    participants: computed(() => chat.value.participants),
    ownParticipantID: computed(() => chat.value.currentParticipant.participantID),
    isActive,
    mayWrite: computed(() => mayWriteIn(chat.value)),

    /** All that is held, the oldest first, to leaf through. */
    pictures: (): AttachmentRecord[] =>
      [...messages.messages.value.values()]
        .sort((a, b) => a.ID - b.ID)
        .flatMap(({ attachements }) => attachements)
        .filter(({ role, hidden }) => role === 'image' && String(hidden) !== '2'),

    /** The chat's newest message, as far as this phone knows; null while it has read none. */
    newestID: (): number | null =>
      messages.isLoaded.value ? Math.max(0, ...messages.messages.value.keys()) : null,
  }
}

export type Conversation = ReturnType<typeof useConversation>
