import type { AttachmentRecord } from '@/common/attachments/attachmentRecord'
import { toReactionPool } from '@/common/reactions/reactionRecord'
import { htmlToText } from '@/ui/markup/inert'
import type { ChatMessageRecord, QuotedMessage } from '../../core/messageRecord'

/** What the member has sent and the server has not taken yet. */
export interface PendingMessage {
  ID: string
  chatID: number
  userID: number
  participantID: number
  text: string
  /** The upload ticket of the files. */
  attachmentID: string | null
  attachements: readonly AttachmentRecord[]
  contextMenuState: { replyMode: boolean; selectedMessage: number | null }
  repliedToMessage?: QuotedMessage
  createTime: number
  pending: true
  /** The chat's newest message before this one; null while the phone does not know it. */
  newestKnownID: number | null
  /** A request has left the phone. Without an answer, the message may have arrived all the same. */
  wasTried: boolean
  /** The latest try came to nothing, or could not be made. */
  hasFailed: boolean
  /** The server has said no. Only the member can have it tried again. */
  isRefused: boolean
}

const plain = (html: string) => htmlToText(html).replace(/\s+/g, ' ').trim()

/**
 * Whether this message, which the server tells of, is the pending one. The server may have tidied its markup, and lost its
 * files if their ticket had expired.
 */
export function isArrivalOf(entry: PendingMessage, message: ChatMessageRecord): boolean {
  return (
    entry.wasTried &&
    entry.newestKnownID !== null &&
    message.ID > entry.newestKnownID &&
    message.chatID === entry.chatID &&
    message.userID === entry.userID &&
    message.attachements.length <= entry.attachements.length &&
    plain(message.text) === plain(entry.text)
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
