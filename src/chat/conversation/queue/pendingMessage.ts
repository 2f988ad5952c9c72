import type { AttachmentRecord } from '@/common/attachments/attachmentRecord'
import { hasSameFiles } from '@/common/attachments/sameFiles'
import { toReactionPool } from '@/common/reactions/reactionRecord'
import type { UnsentEntry } from '@/common/unsent/unsentQueue'
import { toList, toNumber, toText } from '@/lib/wire'
import type { ChatMessageRecord, QuotedMessage } from '../../core/messageRecord'
import { previewText } from '../../core/previewText'

/** What the member has sent and the server has not taken yet. */
export interface PendingMessage extends UnsentEntry {
  /** 0 while the chat is not on the server: it gets there with its first message. */
  chatID: number
  /** The phone's own name of such a chat, which the entry keeps. */
  tmpID?: string
  participantID: number
  text: string
  /** The upload ticket of the files. */
  attachmentID: string | null
  attachements: readonly AttachmentRecord[]
  contextMenuState: { replyMode: boolean; selectedMessage: number | null }
  repliedToMessage?: QuotedMessage
  createTime: number
  pending: true
  /** The chat's newest message before this one was first sent; null while the phone does not know it. */
  newestKnownID: number | null
  /** A request has left the phone. Without an answer, the message may have arrived all the same. */
  wasTried: boolean
  /** The latest try came to nothing, or could not be made. */
  hasFailed: boolean
}

/** An earlier version of the app has stored less of it, and the IDs as the server had sent them. */
export function toPendingMessage(stored: Partial<PendingMessage>): PendingMessage {
  const { replyMode = false, selectedMessage } = stored.contextMenuState ?? {}
  return {
    attachmentID: null,
    newestKnownID: null,
    wasTried: false,
    hasFailed: true,
    ...stored,
    ID: toText(stored.ID),
    chatID: toNumber(stored.chatID),
    userID: toNumber(stored.userID),
    participantID: toNumber(stored.participantID),
    text: toText(stored.text),
    attachements: toList(stored.attachements),
    // There, an edit has chosen a message, too.
    contextMenuState: { replyMode, selectedMessage: (replyMode && toNumber(selectedMessage)) || null },
    createTime: toNumber(stored.createTime),
    pending: true,
  }
}

/** An empty text alone says nothing of whose message it is; the files do. */
function hasSameContent(entry: PendingMessage, { text, attachements }: ChatMessageRecord): boolean {
  // The server may have tidied the markup.
  const [sent, stored] = [previewText(entry.text), previewText(text)]
  return (
    sent === stored &&
    (sent !== '' || attachements.length > 0) &&
    hasSameFiles(entry.attachements, attachements)
  )
}

/**
 * Whether this message, which the server tells of, is the pending one. It has to be exact: the member may be writing on
 * another phone, too, and what counts as arrived is not sent any more.
 */
export function isArrivalOf(entry: PendingMessage, message: ChatMessageRecord): boolean {
  return (
    entry.wasTried &&
    message.ID > (entry.newestKnownID ?? Infinity) &&
    message.chatID === entry.chatID &&
    message.userID === entry.userID &&
    message.replyToID === (entry.contextMenuState.selectedMessage ?? 0) &&
    hasSameContent(entry, message)
  )
}

const shown = new WeakMap<PendingMessage, ChatMessageRecord>()

/** The pending message as the conversation shows it; the same record for as long as nothing changes. */
export function toShownMessage(entry: PendingMessage): ChatMessageRecord {
  const known = shown.get(entry)
  if (known) return known
  const { chatID, userID, participantID, text, attachements, createTime, repliedToMessage } = entry
  const message: ChatMessageRecord = {
    ID: 0,
    chatID,
    userID,
    participantID,
    text,
    attachements: [...attachements],
    createTime,
    editTime: 0,
    replyToID: repliedToMessage?.ID ?? 0,
    repliedToMessage,
    isDeleted: false,
    trashByParticipantID: 0,
    reactions: toReactionPool({}),
    seenBy: [],
    creatorName: '',
    creatorZubID: 0,
  }
  shown.set(entry, message)
  return message
}
