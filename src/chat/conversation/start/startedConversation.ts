import { computed, ref } from 'vue'
import { generateChatObject, type ChatRecord } from '../../core/chatRecord'
import type { TmpChatRecord } from '../../core/tmpChats'
import type { Messages } from '../messages/useMessages'

/** A chat that is not on the server yet, as the screens hold the others. */
export function toChat(started: TmpChatRecord): ChatRecord {
  const { chatType, zubID, name, chatImage } = started
  const otherUser = started.chatType === '1To1' ? started.participants[0] : undefined
  return generateChatObject({ ID: 0, chatType, zubID, name, imageUrl: chatImage.fileName, otherUser })
}

/** All that it holds is waiting to be sent. */
export const noMessages = (): Messages => ({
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
