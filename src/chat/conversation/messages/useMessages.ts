import { computed, ref, shallowRef } from 'vue'
import { pathOf, type AttachmentRecord } from '@/common/attachments/attachmentRecord'
import { reportAndThrow, reportError } from '../../core/chatErrorHandler'
import { chatEvents } from '../../core/chatEvents'
import type { ChatFeedEntryRecord } from '../../core/feedRecord'
import { lastPages } from '../../core/lastPages'
import type { ChatMessageRecord, MessageChange } from '../../core/messageRecord'
import { asItStands } from '../../core/messageNews'
import { messagesApi } from '../../core/messagesApi'
import { usePagedSearch } from '../../core/usePagedSearch'
import { messageQueue } from '../queue/messageQueue'

const PAGE = 10
/** More than a phone shows at once, and reads ahead of that. */
const AROUND_VIEW = 5 * PAGE

/** Its place is kept, and nothing asks the server for it. */
const withoutAddress = (file: AttachmentRecord): AttachmentRecord => ({
  ...file,
  fileName: null,
  file_name: null,
  meta: { width: file.meta?.width, height: file.meta?.height },
})

const oldestIn = (messages: readonly ChatMessageRecord[]) => Math.min(...messages.map(({ ID }) => ID))

/**
 * The messages and group changes of one chat: read page by page, and kept up to date by what the server sends. `isGroup`
 * is undefined while the phone does not know that chat yet.
 */
export function useMessages(chatID: number, isGroup: () => boolean | undefined) {
  const feed = shallowRef(new Map<string, ChatFeedEntryRecord>())
  /** Whoever reads further up keeps their place, however much has come in below. */
  const isScrolledUp = ref(false)

  function addFeed(added: readonly ChatFeedEntryRecord[]): void {
    feed.value = new Map([...feed.value, ...added.map((entry) => [entry.key, entry] as const)])
  }

  const list = usePagedSearch(
    async ({ offset }) => {
      const { messages, feed } = await messagesApi
        .getMessages(chatID, { limit: PAGE, offset, loadFeed: isGroup() ?? true })
        .catch(
          reportAndThrow(
            'ChatConversationViewController.loadMessagesAndFeedEntries',
            'Failed to load messagesAndFeedEntries ',
          ),
        )
      addFeed(feed)
      if (offset === 0) lastPages.keep(chatID, messages)
      return { items: messages, hasMore: messages.length === PAGE }
    },
    ({ ID }) => ID,
    (found, held) =>
      oldestIn(found) <= oldestIn(held) || (found.length >= AROUND_VIEW && !isScrolledUp.value),
  )

  /** Over the socket files come without the signatures that open them. The message does not wait for those. */
  function withKnownFiles<Message extends MessageChange>(message: Message): Message {
    const held = list.find(message.ID)?.attachements ?? []
    const attachements = message.attachements?.map((file) =>
      file.hash
        ? file
        : (held.find(({ ID }) => String(ID) === String(file.ID)) ??
          messageQueue.sentFile(file.ID) ??
          withoutAddress(file)),
    )
    if (!attachements) return message
    if (!attachements.every(pathOf)) void sign(message)
    return { ...message, attachements }
  }

  async function sign(message: MessageChange): Promise<void> {
    try {
      const { attachements } = await messagesApi.signed(message)
      list.change(message.ID, (held) => (held.isDeleted ? held : { attachements }))
    } catch (failure) {
      reportError('useMessages', 'Failed to load the signatures of files')(failure)
      // The pages bring them along.
      void list.refresh()
    }
  }

  chatEvents.onConnected(() => void list.refresh())
  chatEvents.on('message', (message) => list.merge([withKnownFiles(message)], 'before'), chatID)
  chatEvents.on('editMessage', (edit) => list.change(edit.ID, () => withKnownFiles(edit)), chatID)
  // It is gone from the answers to it, too.
  chatEvents.on('deleteMessage', () => list.merge(list.items.value.map(asItStands), 'before'), chatID)
  chatEvents.on('feedEntries', ({ feedEntries }) => addFeed(feedEntries), chatID)
  chatEvents.on(
    'reactMessage',
    ({ messageID, reactions }) =>
      list.change(messageID, (held) => ({ reactions: { ...held.reactions, ...reactions } })),
    chatID,
  )
  chatEvents.on(
    'chatMessagesRead',
    ({ seenData }) => {
      for (const { messageID, userID } of seenData)
        list.change(messageID, ({ seenBy }) => ({ seenBy: [...new Set([...seenBy, userID])] }))
    },
    chatID,
  )

  // What the phone remembers shows until the server answers.
  void lastPages.read(chatID).then((page = []) => {
    list.merge(page, 'after')
    return list.loadMore()
  })

  return {
    messages: computed(() => new Map(list.items.value.map((message) => [message.ID, message]))),
    /** None between two members, whatever an early read has brought. */
    feed: computed(() => (isGroup() === false ? new Map<string, ChatFeedEntryRecord>() : feed.value)),
    hasMore: list.hasMore,
    isLoading: list.isLoading,
    hasFailed: list.hasFailed,
    isLoaded: list.isLoaded,
    isScrolledUp,
    loadOlder: list.loadMore,
    refresh: list.refresh,
  }
}

export type Messages = ReturnType<typeof useMessages>
