import { unsentList } from '@/common/unsent/unsentList'
import { tellMissingFiles } from '@/common/uploads/uploadFailure'
import { isFinalRefusal } from '@/core/http/refusals'
import { isOnline } from '@/core/session/connection'
import { userCore } from '@/core/session/userCore'
import { lazy } from '@/lib/detached'
import { rootBus } from '@/lib/rootBus'
import { uuid } from '@/lib/uuid'
import { reportError } from '../../core/chatErrorHandler'
import { chatEvents } from '../../core/chatEvents'
import type { ChatMessageRecord } from '../../core/messageRecord'
import { messagesApi } from '../../core/messagesApi'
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
/** The chats whose messages are being sent. */
const running = new Set<number>()
/** The keys under which arrived messages were shown while they were pending, so that they stay where they are. */
const keys = new Map<number, string>()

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
  const message = await messagesApi.signed(await messagesApi.createMessage(chatID, fields))
  const entry = find(ID)
  if (entry) settle(entry, message)
  chatEvents.notify('message', message)
}

async function deliver(entry: PendingMessage): Promise<void> {
  if (entry.wasTried) await lookForArrivals(entry.chatID)
  else if (entry.newestKnownID === null) {
    const [newest] = await readNewest(entry.chatID, 1)
    change(({ ID }) => ID === entry.ID, { newestKnownID: newest?.ID ?? 0 })
  }
  const current = find(entry.ID)
  if (current) await post(current)
}

/** Sends a chat's messages one after the other. The first that cannot be sent now holds up those behind it. */
async function send(chatID: number): Promise<void> {
  await start()
  if (running.has(chatID)) return
  running.add(chatID)
  // Nothing may go out under the name of whoever has logged in since.
  const isWaiting = (entry: PendingMessage) =>
    entry.chatID === chatID && !entry.isRefused && entry.userID === userCore.get().ID
  try {
    for (let entry = list.entries.find(isWaiting); entry; entry = list.entries.find(isWaiting)) {
      if (isOnline()) await deliver(entry).catch(noteFailure(entry))
      if (find(entry.ID)?.isRefused === false) {
        change(isWaiting, { hasFailed: true })
        return
      }
    }
  } finally {
    running.delete(chatID)
  }
}

function noteFailure({ ID, chatID }: PendingMessage) {
  return (failure: unknown): void => {
    reportError('chatApi.createMessage ', 'Failed to create message')(failure)
    const isRefused = isFinalRefusal(failure)
    change((entry) => entry.ID === ID, { hasFailed: true, isRefused, ...(isRefused && { wasTried: false }) })
    if (!isRefused) setTimeout(() => void send(chatID), RETRY_MS)
  }
}

function sendEverything(): void {
  for (const chatID of new Set(list.entries.map((entry) => entry.chatID))) void send(chatID)
}

const start = lazy(async () => {
  rootBus.on('online', (online) => {
    if (online) sendEverything()
  })
  chatEvents.on('message', (message) => void messagesApi.signed(message).then(recognise))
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

  keyOf: (messageID: number): string => keys.get(messageID) ?? String(messageID),

  add(message: NewMessage): void {
    const entry: PendingMessage = {
      ...message,
      ID: uuid.generate(),
      createTime: Math.floor(Date.now() / 1000),
      pending: true,
      wasTried: false,
      hasFailed: false,
      isRefused: false,
    }
    void list.add(entry).then(() => send(message.chatID))
  },

  /** Tries again at once. */
  retry({ ID, chatID }: PendingMessage): void {
    change((entry) => entry.ID === ID, { isRefused: false, hasFailed: false })
    void send(chatID)
  },

  remove,
}
