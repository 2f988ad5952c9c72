import type { AttachmentRecord } from '@/common/attachments/attachmentRecord'
import { unsentList } from '@/common/unsent/unsentList'
import { tellMissingFiles } from '@/common/uploads/uploadFailure'
import { RefusedError } from '@/core/http/answers'
import { isFinalRefusal } from '@/core/http/refusals'
import { isOnline } from '@/core/session/connection'
import { userCore } from '@/core/session/userCore'
import { lazy } from '@/lib/detached'
import { rootBus } from '@/lib/rootBus'
import { uuid } from '@/lib/uuid'
import { reportError } from '../../core/chatErrorHandler'
import { chatEvents } from '../../core/chatEvents'
import type { ChatMessageRecord } from '../../core/messageRecord'
import { moveMessageDraft } from '../../core/messageDraft'
import { messagesApi } from '../../core/messagesApi'
import { tmpChats } from '../../core/tmpChats'
import { createOnServer } from '../start/createOnServer'
import { isArrivalOf, type PendingMessage } from './pendingMessage'

type NewMessage = Omit<
  PendingMessage,
  'ID' | 'pending' | 'createTime' | 'wasTried' | 'hasFailed' | 'isRefused'
>

const RETRY_MS = 15_000
/** More than anybody writes while one answer is missing. */
const RECENT_MESSAGES = 50

const list = unsentList<PendingMessage>('messageQueue', { asText: true })
const { find, change, remove } = list
type ChatKey = number | string
const keyOfChat = ({ chatID, tmpID = '' }: Pick<PendingMessage, 'chatID' | 'tmpID'>): ChatKey =>
  chatID || tmpID
/** The chats whose messages are being sent. */
const running = new Set<ChatKey>()
/** The keys under which arrived messages were shown while they were pending, so that they stay where they are. */
const keys = new Map<number, string>()

/** With their signatures, which a message lacks that comes back over the socket. */
const sentFiles = new Map<string, AttachmentRecord>()

function settle(entry: PendingMessage, { ID, chatID, attachements }: ChatMessageRecord): void {
  keys.set(ID, entry.ID)
  remove(entry.ID)
  tellMissingFiles(entry.attachements, attachements)
  // A later message with the same words must not be taken for this one.
  if (list.entries.some((other) => other.chatID === chatID))
    change((other) => other.chatID === chatID, { newestKnownID: ID })
}

/** A message that comes back from the server is no longer pending, even if the answer to its request was lost. */
function recognise(message: ChatMessageRecord): boolean {
  const entry = keys.has(message.ID) ? undefined : list.entries.find((one) => isArrivalOf(one, message))
  if (entry) settle(entry, message)
  return entry !== undefined
}

const readNewest = async (chatID: number, limit: number) =>
  (await messagesApi.getMessages(chatID, { limit, offset: 0, loadFeed: false })).messages

/** Without this, a message whose answer was lost would be sent twice. */
async function lookForArrivals(chatID: number): Promise<void> {
  const messages = await readNewest(chatID, RECENT_MESSAGES)
  for (const message of messages.reverse()) {
    if (recognise(message)) chatEvents.notify('message', message)
  }
}

async function post({ ID, chatID, text, attachmentID, contextMenuState }: PendingMessage): Promise<void> {
  change((entry) => entry.ID === ID, { wasTried: true, hasFailed: false })
  const fields = { text, replyToID: contextMenuState.selectedMessage, ticket: attachmentID }
  const message = await messagesApi.createMessage(chatID, fields)
  const entry = find(ID)
  if (entry) settle(entry, message)
  chatEvents.notify('message', message)
}

async function makeChat(tmpID: string): Promise<number> {
  const chat = await tmpChats.find(tmpID)
  if (!chat) throw new RefusedError({ error: 'The started chat is not there any more' })
  return createOnServer(chat)
}

/** The messages of a chat that the member has just started wait for the chat. */
async function startChat(tmpID: string): Promise<void> {
  const chatID = tmpChats.createdFrom(tmpID) ?? (await makeChat(tmpID))
  // Two members may have written to each other before.
  change((entry) => !entry.chatID && entry.tmpID === tmpID, { chatID, newestKnownID: null })
  void send(chatID)
  await moveMessageDraft(tmpID, chatID)
  await tmpChats.replaceBy(tmpID, chatID)
}

async function deliver(entry: PendingMessage): Promise<void> {
  if (!entry.chatID && entry.tmpID) return startChat(entry.tmpID)
  if (entry.wasTried) await lookForArrivals(entry.chatID)
  else if (entry.newestKnownID === null) {
    const [newest] = await readNewest(entry.chatID, 1)
    change(({ ID }) => ID === entry.ID, { newestKnownID: newest?.ID ?? 0 })
  }
  const current = find(entry.ID)
  if (current) await post(current)
}

/** Sends a chat's messages one after the other. The first that cannot be sent now holds up those behind it. */
async function send(chat: ChatKey): Promise<void> {
  await start()
  if (running.has(chat)) return
  running.add(chat)
  // Nothing may go out under the name of whoever has logged in since.
  const isWaiting = (entry: PendingMessage) =>
    keyOfChat(entry) === chat && !entry.isRefused && entry.userID === userCore.get().ID
  try {
    for (let entry = list.entries.find(isWaiting); entry; entry = list.entries.find(isWaiting)) {
      const { ID } = entry
      if (isOnline()) await deliver(entry).catch(noteFailure(entry))
      if (list.entries.some((other) => other.ID === ID && isWaiting(other))) {
        change(isWaiting, { hasFailed: true })
        return
      }
    }
  } finally {
    running.delete(chat)
  }
}

function noteFailure({ ID, ...chat }: PendingMessage) {
  return (failure: unknown): void => {
    reportError('chatApi.createMessage ', 'Failed to create message')(failure)
    const isRefused = isFinalRefusal(failure)
    change((entry) => entry.ID === ID, { hasFailed: true, isRefused, ...(isRefused && { wasTried: false }) })
    if (!isRefused) setTimeout(() => void send(keyOfChat(chat)), RETRY_MS)
  }
}

function sendEverything(): void {
  for (const chat of new Set(list.entries.map(keyOfChat))) void send(chat)
}

const start = lazy(async () => {
  rootBus.on('online', (online) => {
    if (online) sendEverything()
  })
  chatEvents.on('message', recognise)
  chatEvents.onConnected(sendEverything)
  await list.restore()
  sendEverything()
})

/**
 * Gets what the member writes to the server, once and in order. It outlives the conversation and, through the store, the
 * app: what could not be sent is sent when the network is back.
 */
export const messageQueue = {
  /** Takes up what an earlier run of the app has left. */
  start: (): void => void start(),

  /** All chats' messages, the oldest first. Reactive. */
  get pending(): readonly PendingMessage[] {
    return list.entries
  },

  sentFile: (ID: AttachmentRecord['ID']): AttachmentRecord | undefined => sentFiles.get(String(ID)),

  keyOf: (messageID: number): string => keys.get(messageID) ?? String(messageID),

  /** Resolves when the message is stored on the phone. */
  async add(message: NewMessage): Promise<void> {
    const entry: PendingMessage = {
      ...message,
      ID: uuid.generate(),
      createTime: Math.floor(Date.now() / 1000),
      pending: true,
      wasTried: false,
      hasFailed: false,
      isRefused: false,
    }
    for (const file of entry.attachements) sentFiles.set(String(file.ID), file)
    await list.add(entry)
    void send(keyOfChat(message))
  },

  /** Tries again at once. */
  retry({ ID, ...chat }: PendingMessage): void {
    change((entry) => entry.ID === ID, { isRefused: false, hasFailed: false })
    void send(keyOfChat(chat))
  },

  remove,
}
