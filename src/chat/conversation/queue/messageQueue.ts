import type { AttachmentRecord } from '@/common/attachments/attachmentRecord'
import { moveThread } from '@/common/form/kept/keptForms'
import { unsentList } from '@/common/unsent/unsentList'
import { unsentQueue } from '@/common/unsent/unsentQueue'
import { hasExpired } from '@/common/uploads/ticket'
import { tellLostFiles, tellMissingFiles } from '@/common/uploads/uploadFailure'
import type { UploadApi } from '@/common/uploads/uploads'
import { RefusedError } from '@/core/http/answers'
import { isFinalRefusal } from '@/core/http/refusals'
import { isOnline } from '@/core/session/connection'
import { t } from '@/i18n/lang'
import { lazy } from '@/lib/detached'
import { path } from '@/lib/path'
import { uuid } from '@/lib/uuid'
import { within } from '@/lib/within'
import { chatApi } from '../../core/chatApi'
import { reportError } from '../../core/chatErrorHandler'
import { chatEvents } from '../../core/chatEvents'
import { isChatDeleted } from '../../core/chatRecord'
import type { ChatMessageRecord } from '../../core/messageRecord'
import { messagesApi } from '../../core/messagesApi'
import { tmpChats } from '../../core/tmpChats'
import { createOnServer } from '../start/createOnServer'
import { isArrivalOf, toPendingMessage, type PendingMessage } from './pendingMessage'

type NewMessage = Omit<PendingMessage, 'ID' | 'pending' | 'createTime' | 'wasTried' | 'hasFailed'>

/** More than anybody writes while one answer is missing. */
const RECENT_MESSAGES = 50
/** What is refused holds up those behind it no longer than that. */
const LONGEST_WAIT_MS = 10_000

const list = unsentList<PendingMessage>('messageQueue', { asText: true, toEntry: toPendingMessage })
const { find, change, changeAll, remove } = list
const queue = unsentQueue(list, {
  lineOf: ({ chatID, tmpID = '' }) => String(chatID || tmpID),
  send,
  held: ({ wasTried }) => (wasTried ? { hasFailed: true } : { hasFailed: true, newestKnownID: null }),
})

/** The keys under which arrived messages were shown while they were pending, so that they stay where they are. */
const keys = new Map<number, string>()

/** With their signatures, which a message lacks that comes back over the socket. */
const sentFiles = new Map<string, AttachmentRecord>()

/** Uploads a message's files once more, under a ticket of their own. */
type Repeater = ReturnType<UploadApi['repeater']>
/** By the entry's ID. A restart of the app forgets them. */
const uploadsAgain = new Map<string, Repeater>()
/** Why entries were refused, by ID: the ticket of their files may have expired. */
const refused = new Map<string, unknown>()

function settle(entry: PendingMessage, { ID, chatID, attachements }: ChatMessageRecord): void {
  keys.set(ID, entry.ID)
  remove(entry.ID)
  uploadsAgain.delete(entry.ID)
  tellMissingFiles(entry.attachements, attachements)
  // A later message with the same words must not be taken for this one.
  changeAll((other) => other.chatID === chatID && !other.wasTried, { newestKnownID: ID })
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
  change(ID, { wasTried: true, hasFailed: false })
  // The app may end while it is on its way, and has to look for it then.
  await list.whenStored()
  const fields = { text, replyToID: contextMenuState.selectedMessage, ticket: attachmentID }
  const message = await messagesApi.createMessage(chatID, fields)
  const entry = find(ID)
  if (entry) settle(entry, message)
  chatEvents.notify('message', message)
}

/** What is being written there goes along. */
const moveWords = (from: number | string, to: number) => moveThread(path`/chat/${from}`, path`/chat/${to}`)

/** The messages of a chat that the member has just started wait for the chat. */
async function startChat(tmpID: string): Promise<void> {
  const chat = await tmpChats.find(tmpID)
  if (!chat) throw new RefusedError({ error: 'The started chat is not there any more' })
  const chatID = await createOnServer(chat)
  await moveWords(tmpID, chatID)
  changeAll((entry) => !entry.chatID && entry.tmpID === tmpID, { chatID })
  await tmpChats.replaceBy(tmpID, chatID)
  // Its first message would tell of it as well, but may be refused.
  chatEvents.notify('newChatId', { chatID })
}

async function renewFiles(ID: string): Promise<void> {
  const again = await uploadsAgain.get(ID)?.()
  const { text, attachmentID, attachements = [] } = find(ID) ?? {}
  if (again) change(ID, { attachmentID: again.ticket, attachements: again.uploaded })
  else if (hasExpired(refused.get(ID)) && text && attachmentID) {
    // They have gone with an earlier run of the app, which may not have kept their names. The words can still be sent.
    const titles = attachements.map(({ title }) => title)
    tellLostFiles(titles.length ? titles : [t('Photo', 'mobileApp')])
    change(ID, { attachmentID: null, attachements: [] })
  }
  refused.delete(ID)
}

async function deliver({ ID, chatID, tmpID }: PendingMessage): Promise<void> {
  if (!chatID && tmpID) await startChat(tmpID)
  const entry = find(ID)
  if (entry?.wasTried) await lookForArrivals(entry.chatID)
  else if (entry?.newestKnownID === null) {
    const [newest] = await readNewest(entry.chatID, 1)
    change(ID, { newestKnownID: newest?.ID ?? 0 })
  }
  if (refused.has(ID)) await renewFiles(ID)
  const current = find(ID)
  if (current) await post(current)
}

/**
 * A private chat that the member has deleted, perhaps on another phone, takes nothing any more. Two who go on writing get
 * another one, or the same again. Answers whether they do.
 */
async function renewChat(chatID: number): Promise<boolean> {
  const chat = await chatApi.getChatDetailsV2(chatID)
  if (!chat.otherUser || !isChatDeleted(chat)) return false
  const successorID = await chatApi.createChat({
    zubID: undefined,
    name: '1To1',
    chatType: '1To1',
    memberUserIDs: [chat.otherUser.ID],
    memberGroupIDs: [],
    ticket: null,
  })
  const isAnother = successorID !== chatID
  if (isAnother) await moveWords(chatID, successorID)
  changeAll((entry) => entry.chatID === chatID, {
    chatID: successorID,
    isRefused: false,
    wasTried: false,
    newestKnownID: null,
    // What it answers stays behind.
    ...(isAnother && {
      contextMenuState: { replyMode: false, selectedMessage: null },
      repliedToMessage: undefined,
    }),
  })
  if (isAnother) {
    await tmpChats.replaceBy(chatID, successorID)
    chatEvents.notify('deletedChat', { chatID })
  }
  chatEvents.notify('newChatId', { chatID: successorID })
  return true
}

/** A request may hang, and what waits its turn behind it with it. */
const isRenewed = (chatID: number) =>
  within(
    LONGEST_WAIT_MS,
    renewChat(chatID).catch(() => false),
  )

async function send(entry: PendingMessage): Promise<void> {
  if (!isOnline()) throw new Error('The phone has no network')
  try {
    await deliver(entry).catch(async (failure: unknown) => {
      if (!entry.chatID || !isFinalRefusal(failure) || !(await isRenewed(entry.chatID))) throw failure
      await deliver(entry)
    })
  } catch (failure) {
    reportError('chatApi.createMessage ', 'Failed to create message')(failure)
    if (isFinalRefusal(failure)) {
      refused.set(entry.ID, failure)
      change(entry.ID, { hasFailed: true, isRefused: true, wasTried: false, newestKnownID: null })
    }
    throw failure
  }
}

/** Some of it may have been refused while nobody could say why. */
async function sendLeft(): Promise<void> {
  await queue.start()
  const refusing = list.entries.filter(({ isRefused }) => isRefused).map(({ chatID }) => chatID)
  for (const chatID of new Set(refusing)) {
    if (chatID && (await isRenewed(chatID))) queue.sendEverything()
  }
}

const start = lazy(() => {
  chatEvents.on('message', recognise)
  chatEvents.onConnected(queue.sendEverything)
  void sendLeft()
})

/** What the member writes, until the server has it. */
export const messageQueue = {
  /** Takes up what an earlier run of the app has left. */
  start,

  /** All chats' messages, the oldest first. Reactive. */
  get pending(): readonly PendingMessage[] {
    return list.entries
  },

  /** False where the phone cannot keep them for its next start. Reactive. */
  get isKept(): boolean {
    return list.isKept
  },

  sentFile: (ID: AttachmentRecord['ID']): AttachmentRecord | undefined => sentFiles.get(String(ID)),

  keyOf: (messageID: number): string => keys.get(messageID) ?? String(messageID),

  /** Resolves when the message is stored on the phone. */
  async add(message: NewMessage, uploadAgain?: Repeater): Promise<void> {
    start()
    const entry: PendingMessage = {
      ...message,
      // The chat may have been made since its screen was opened, or two members have written to each other before.
      chatID: tmpChats.currentID(message.chatID || (message.tmpID ?? '')),
      newestKnownID: message.chatID ? message.newestKnownID : null,
      ID: uuid.generate(),
      createTime: Math.floor(Date.now() / 1000),
      pending: true,
      wasTried: false,
      hasFailed: false,
    }
    for (const file of entry.attachements) sentFiles.set(String(file.ID), file)
    if (uploadAgain) uploadsAgain.set(entry.ID, uploadAgain)
    await list.add(entry)
    void queue.deliver(entry.ID)
  },

  /** Tries again at once. */
  retry({ ID }: PendingMessage): void {
    change(ID, { isRefused: false, hasFailed: false })
    void queue.deliver(ID)
  },

  remove,

  /** For a chat that the member deletes with all that is in it. */
  removeAll(chatID: number): void {
    for (const entry of list.entries) if (entry.chatID === chatID) remove(entry.ID)
  },
}
