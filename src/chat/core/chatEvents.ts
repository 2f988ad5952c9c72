import { userCore } from '@/core/session/userCore'
import { websocket } from '@/core/socket/websocket'
import { detached } from '@/lib/detached'
import { createEventBus } from '@/lib/eventBus'
import { rootBus } from '@/lib/rootBus'
import { chatApi } from './chatApi'
import { reportError } from './chatErrorHandler'
import { lastPages } from './lastPages'
import { changeIn, newestIn, newsOf } from './messageNews'
import type { MessageChange } from './messageRecord'
import { signalNames, signalReaders, type ChatEvents, type SignalName } from './chatSignals'

/** The server tells of a new chat a little before it can be read. */
const NEW_CHAT_DELAY_MS = 200

const bus = createEventBus<ChatEvents>()

function follow(change: MessageChange): [MessageChange] | undefined {
  const news = changeIn(change)
  if (news) void lastPages.follow(change)
  return news
}

/** Read on another phone of the member. A message that has come in since then is still unread. */
function followOwnReads(...event: ChatEvents['chatMessagesRead']): ChatEvents['chatMessagesRead'] {
  const [{ chatID, seenData }] = event
  const isOwn = ({ userID }: { userID: number }) => userID === userCore.get().ID
  if (seenData.some((seen) => isOwn(seen) && seen.messageID >= newestIn(chatID))) {
    bus.emit('unreadMessagesCount', { chatID, count: 0 })
    bus.emit('unsetHasMentionAndHasReaction', { chatID })
  }
  return event
}

/** What is known already goes no further. */
const sieves: { [Name in keyof ChatEvents]?: (...event: ChatEvents[Name]) => ChatEvents[Name] | undefined } =
  {
    message: newsOf,
    editMessage: follow,
    deleteMessage: follow,
    chatMessagesRead: followOwnReads,
  }
const connection = createEventBus<{ ready: [] }>()

/** The server sends signals only to connections that have asked for them. */
async function register(): Promise<void> {
  await chatApi.subscribeToChatEvents().catch(reportError('chatEvents', 'Failed to subscribe to chat events'))
  connection.emit('ready')
}

function tell<Name extends keyof ChatEvents>(name: Name, ...event: ChatEvents[Name]): void {
  const sieve = sieves[name]
  const news = sieve ? sieve(...event) : event
  if (news) bus.emit(name, ...news)
}

/** One socket listener for each signal serves every screen, for the app's life. */
function relay<Name extends SignalName>(name: Name, read = signalReaders[name]): Promise<string> {
  return websocket.addListener(name, (...signal) => {
    const event = read(...signal)
    if (!event[0].chatID) return
    if (name === 'newChatId') setTimeout(() => tell(name, ...event), NEW_CHAT_DELAY_MS)
    else tell(name, ...event)
  })
}

let listening: Promise<unknown> | undefined

/** A login that fails is tried again by the next screen that listens. */
function start(): void {
  if (listening) return
  detached(() => {
    listening = Promise.all([
      websocket.addReconnectionListeners(() => void register()),
      ...signalNames.map((name) => relay(name)),
    ]).catch((error: unknown) => {
      listening = undefined
      reportError('chatEvents', 'Failed to listen for chat events')(error)
    })
  })
}

export const chatEvents = {
  /**
   * Listens for what happens in one chat or, without `chatID`, in all of them. Called while a component is set up, it
   * ends with the component. Returns the function that ends it sooner.
   */
  on<Name extends keyof ChatEvents>(
    name: Name,
    handler: (...event: ChatEvents[Name]) => void,
    chatID?: number,
  ): () => void {
    start()
    return bus.on(name, (...event) => {
      if (chatID === undefined || event[0].chatID === chatID) handler(...event)
    })
  },

  /**
   * For reading again what was missed while the connection was down, also after the first connection. A phone that wakes
   * up, or a member who asks for a refresh, may have missed something that the connection has not noticed.
   */
  onConnected(handler: () => void): void {
    start()
    connection.on('ready', handler)
    rootBus.on('readAnew', (reason) => {
      if (reason === 'forced' || websocket.getConnectionStatus()) handler()
    })
  },

  /** Tells this phone's other screens at once, without the way over the server. */
  notify: tell,

  /** Dropped while there is no connection: late, it would be wrong. */
  emitTyping: (chatID: number, typing = true): void =>
    websocket.emitVolatileEvent('typing', { chatID, typing }),
}
