import { computed, onScopeDispose, ref, shallowRef, triggerRef } from 'vue'
import { pathOf, type AttachmentRecord } from '@/common/attachments/attachmentRecord'
import { isFinalRefusal } from '@/core/http/refusals'
import { useRetries } from '@/lib/useRetries'
import { reportError } from '../../core/chatErrorHandler'
import { chatEvents } from '../../core/chatEvents'
import type { ChatFeedEntryRecord } from '../../core/feedRecord'
import { lastPages } from '../../core/lastPages'
import type { ChatMessageRecord, MessageChange } from '../../core/messageRecord'
import { asItStands } from '../../core/messageNews'
import { messagesApi } from '../../core/messagesApi'
import { messageQueue } from '../queue/messageQueue'

const PAGE = 10

/** Its place is kept, and nothing asks the server for it. */
const withoutAddress = (file: AttachmentRecord): AttachmentRecord => ({
  ...file,
  fileName: null,
  file_name: null,
  meta: { width: file.meta?.width, height: file.meta?.height },
})

/**
 * The messages and group changes of one chat: read page by page, and kept up to date by what the server sends. `isGroup`
 * is undefined while the phone does not know that chat yet.
 */
export function useMessages(chatID: number, isGroup: () => boolean | undefined) {
  const messages = shallowRef(new Map<number, ChatMessageRecord>())
  const feed = shallowRef(new Map<string, ChatFeedEntryRecord>())
  const hasMore = ref(true)
  const isLoaded = ref(false)
  const isLoading = ref(false)
  const hasFailed = ref(false)
  let isGone = false
  onScopeDispose(() => (isGone = true))

  function addMessages(added: readonly ChatMessageRecord[]): void {
    for (const message of added) messages.value.set(message.ID, message)
    triggerRef(messages)
  }

  function addFeed(added: readonly ChatFeedEntryRecord[]): void {
    for (const entry of added) feed.value.set(entry.key, entry)
    if (added.length) triggerRef(feed)
  }

  /** Changes what is held; a message of a page that has not been read yet comes with its changes. */
  function changeMessage({ ID, ...change }: Omit<MessageChange, 'chatID'>): void {
    const held = messages.value.get(ID)
    if (held) addMessages([{ ...held, ...change }])
  }

  /** Over the socket files come without the signatures that open them. */
  function asShown({ ID: messageID }: MessageChange) {
    const held = messages.value.get(messageID)?.attachements ?? []
    return (file: AttachmentRecord): AttachmentRecord =>
      file.hash
        ? file
        : (held.find(({ ID }) => String(ID) === String(file.ID)) ??
          messageQueue.sentFile(file.ID) ??
          withoutAddress(file))
  }

  /** By their IDs, the messages whose files cannot be opened yet. */
  const unsigned = new Map<number, MessageChange>()
  const retries = useRetries(() => unsigned.forEach((message) => void sign(message)))

  /** The message is there at once, and may be edited or deleted before its files can be opened. */
  async function sign(message: MessageChange): Promise<void> {
    const isOpen = () => messages.value.get(message.ID)?.attachements.every(pathOf) ?? true
    const show = ({ ID, attachements }: MessageChange) => isOpen() || changeMessage({ ID, attachements })
    unsigned.delete(message.ID)
    if (isOpen()) return
    try {
      show(await messagesApi.signed(message))
      if (!unsigned.size) retries.isOver()
    } catch (failure) {
      reportError('useMessages', 'Failed to load the signatures of files')(failure)
      if (isFinalRefusal(failure)) return void show(message)
      unsigned.set(message.ID, message)
      retries.hasFailed()
    }
  }

  function markDeleted(change: MessageChange): void {
    changeMessage({ ...change, isDeleted: true, attachements: [] })
    const answers = [...messages.value.values()].filter(
      ({ repliedToMessage: quote }) => quote?.ID === change.ID,
    )
    addMessages(answers.map(asItStands))
  }

  /** From an earlier time: between these and what the server sends now, some may be missing. */
  let remembered: readonly ChatMessageRecord[] = []

  async function showRemembered(): Promise<void> {
    const page = await lastPages.read(chatID)
    if (!page || isLoaded.value) return
    remembered = page
    addMessages(remembered)
  }

  async function readPage(offset: number): Promise<ChatMessageRecord[]> {
    const page = await messagesApi.getMessages(chatID, {
      limit: PAGE,
      offset,
      loadFeed: isGroup() ?? true,
    })
    for (const { ID } of remembered) messages.value.delete(ID)
    remembered = []
    addMessages(page.messages)
    addFeed(page.feed)
    isLoaded.value = true
    if (offset === 0) lastPages.keep(chatID, page.messages)
    return page.messages
  }

  async function attempt(read: () => Promise<void>): Promise<void> {
    isLoading.value = true
    hasFailed.value = false
    try {
      await read()
    } catch (failure) {
      hasFailed.value = true
      reportError(
        'ChatConversationViewController.loadMessagesAndFeedEntries',
        'Failed to load messagesAndFeedEntries ',
      )(failure)
    } finally {
      isLoading.value = false
    }
  }

  let latest = Promise.resolve()
  /** One load after the other. */
  const load = (read: () => Promise<void>) => (latest = latest.then(() => attempt(read)))

  /** What was held before a gap that is still to be filled. */
  let beforeGap: Set<number> | undefined

  /** Reads from the newest message on, back to where what was held before begins. */
  const catchUp = () =>
    load(async () => {
      beforeGap ??= new Set(isLoaded.value ? messages.value.keys() : [])
      for (let offset = 0; !isGone; offset += PAGE) {
        const page = await readPage(offset)
        const oldest = page.at(-1)
        if (page.length < PAGE) hasMore.value = false
        if (!oldest || page.length < PAGE || !beforeGap.size || beforeGap.has(oldest.ID)) break
      }
      beforeGap = undefined
    })

  async function loadOlder(): Promise<void> {
    if (isLoading.value || !hasMore.value) return
    if (beforeGap || !isLoaded.value) await catchUp()
    else
      await load(async () => {
        hasMore.value = (await readPage(messages.value.size)).length === PAGE
      })
  }

  chatEvents.onConnected(() => void catchUp())
  chatEvents.on(
    'message',
    (message) => {
      addMessages([{ ...message, attachements: message.attachements.map(asShown(message)) }])
      void sign(message)
    },
    chatID,
  )
  chatEvents.on(
    'editMessage',
    (change) => {
      const { attachements, ...words } = change
      changeMessage(attachements ? { ...words, attachements: attachements.map(asShown(change)) } : words)
      void sign(change)
    },
    chatID,
  )
  chatEvents.on('deleteMessage', markDeleted, chatID)
  chatEvents.on('feedEntries', ({ feedEntries }) => addFeed(feedEntries), chatID)
  chatEvents.on(
    'reactMessage',
    ({ messageID, reactions }) => {
      const held = messages.value.get(messageID)
      if (held) changeMessage({ ID: messageID, reactions: { ...held.reactions, ...reactions } })
    },
    chatID,
  )
  chatEvents.on(
    'chatMessagesRead',
    ({ seenData }) => {
      for (const { messageID, userID } of seenData) {
        const seenBy = messages.value.get(messageID)?.seenBy
        if (seenBy && !seenBy.includes(userID)) changeMessage({ ID: messageID, seenBy: [...seenBy, userID] })
      }
    },
    chatID,
  )
  void showRemembered()
  void loadOlder()

  return {
    messages,
    /** None between two members, whatever an early read has brought. */
    feed: computed(() => (isGroup() === false ? new Map<string, ChatFeedEntryRecord>() : feed.value)),
    hasMore,
    isLoading,
    hasFailed,
    isLoaded,
    loadOlder,
  }
}

export type Messages = ReturnType<typeof useMessages>
