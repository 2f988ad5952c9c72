import { computed, ref, shallowRef } from 'vue'
import { generateChatObject } from '../../core/chatRecord'
import { chatRightsOf } from '../../core/chatRights'
import type { TmpChatRecord } from '../../core/tmpChats'
import type { Messages } from '../messages/useMessages'
import { useConversation, type Conversation } from '../useConversation'

const noMessages = (): Messages => ({
  messages: computed(() => new Map<number, never>()),
  feed: computed(() => new Map<string, never>()),
  hasMore: ref(false),
  isLoading: ref(false),
  hasFailed: ref(false),
  isLoaded: ref(true),
  isScrolledUp: ref(false),
  loadOlder: () => Promise.resolve(),
  refresh: () => Promise.resolve(),
})

/** The conversation of a chat that is not on the server yet: all that it holds is waiting to be sent. */
export function useStartedConversation({ ID: tmpID, chatType, zubID }: TmpChatRecord): Conversation {
  return useConversation({
    chat: shallowRef(generateChatObject({ ID: 0, chatType, zubID })),
    messages: noMessages(),
    rights: shallowRef(chatRightsOf(undefined, undefined)),
    reactionTypes: shallowRef([]),
    update: () => undefined,
    tmpID,
  })
}
