/*
 * Turns the server's loose message data, where numbers may be strings and fields may be absent or
 * null, into records with plain types. One table of readers serves two results: a change holds
 * just what the server named, and a full message is the same change laid over defaults. Quotes are
 * cut down to the few fields that an answer shows of the message it refers to. Nothing here keeps
 * state; messageNews decides whether a record is still current.
 */
import type { AttachmentRecord } from '@/common/attachments/attachmentRecord'
import { toReactionPool, type ReactionPool, type WireReactionPool } from '@/common/reactions/reactionRecord'
import { toFlag, toList, toNumber, type WireFlag, type WireList, type WireNumber } from '@/lib/wire'

const DELETED_TEXT = 'deleted_message'

export interface ChatMessageRecord {
  ID: number
  chatID: number
  /** The author, as a member and as a participant of this chat. */
  userID: number
  participantID: number
  /** Markup. */
  text: string
  attachements: AttachmentRecord[]
  createTime: number
  /** 0 when it was never edited. */
  editTime: number
  /** 0 when it answers none. */
  replyToID: number
  repliedToMessage?: QuotedMessage
  isDeleted: boolean
  trashByParticipantID: number
  reactions: ReactionPool
  /** The members who have read it. */
  seenBy: number[]
  creatorName: string
  creatorZubID: number
}

/**
 * Has no editTime, so in messageNews a quote is replaced by what is known only when that is a
 * deletion which the quote lacks.
 */
export type QuotedMessage = Pick<
  ChatMessageRecord,
  'ID' | 'participantID' | 'text' | 'isDeleted' | 'trashByParticipantID'
>

/** What an edit, a deletion or a reaction changed of one message. */
export type MessageChange = Pick<ChatMessageRecord, 'ID' | 'chatID'> & Partial<ChatMessageRecord>

interface SeenEntry {
  seenByUserId: WireNumber
}

export interface WireMessage {
  ID: WireNumber
  chatID: WireNumber
  userID?: WireNumber | null
  participantID?: WireNumber | null
  text?: string | null
  attachements?: WireList<AttachmentRecord>
  createTime?: WireNumber | null
  editTime?: WireNumber | null
  replyToID?: WireNumber | null
  repliedToMessage?: Omit<WireMessage, 'chatID'> | [] | null
  trash?: WireFlag
  trashByParticipantID?: WireNumber | null
  /** Only the first element counts. */
  reactions?: WireList<WireReactionPool>
  seenInfoList?: WireList<SeenEntry>
  creator?: { name?: string | null; homeZubID?: WireNumber | null } | null
}

/**
 * The server tells a deletion by the fixed text or by the trash flag, and either is enough.
 */
const isDeletedOnWire = ({ text, trash }: Partial<WireMessage>) => text === DELETED_TEXT || toFlag(trash)

function toQuote(wire: Omit<WireMessage, 'chatID'>): QuotedMessage {
  return {
    ID: toNumber(wire.ID),
    participantID: toNumber(wire.participantID),
    text: wire.text ?? '',
    isDeleted: isDeletedOnWire(wire),
    trashByParticipantID: toNumber(wire.trashByParticipantID),
  }
}

export function quoteOf(message: ChatMessageRecord): QuotedMessage {
  const { ID, participantID, text, isDeleted, trashByParticipantID } = message
  return { ID, participantID, text, isDeleted, trashByParticipantID }
}

/** How each field is read. A field that the server did not send is not changed. */
const readers: { [Field in keyof WireMessage]-?: (wire: WireMessage) => Partial<ChatMessageRecord> } = {
  ID: ({ ID }) => ({ ID: toNumber(ID) }),
  chatID: ({ chatID }) => ({ chatID: toNumber(chatID) }),
  userID: ({ userID }) => ({ userID: toNumber(userID) }),
  participantID: ({ participantID }) => ({ participantID: toNumber(participantID) }),
  // Text also settles isDeleted, so a change with new text and no trash flag says false outright.
  // The trash reader asks the same question of the same wire, so the order of the two does not
  // matter.
  text: (wire) => ({ text: wire.text ?? '', isDeleted: isDeletedOnWire(wire) }),
  attachements: ({ attachements }) => ({ attachements: toList(attachements) }),
  createTime: ({ createTime }) => ({ createTime: toNumber(createTime) }),
  editTime: ({ editTime }) => ({ editTime: toNumber(editTime) }),
  replyToID: ({ replyToID }) => ({ replyToID: toNumber(replyToID) }),
  // An empty array stands for no quote on the wire and has no ID, so it reads as undefined, as
  // null does.
  repliedToMessage: ({ repliedToMessage: quote }) => ({
    repliedToMessage: quote && 'ID' in quote ? toQuote(quote) : undefined,
  }),
  trash: (wire) => ({ isDeleted: isDeletedOnWire(wire) }),
  trashByParticipantID: (wire) => ({ trashByParticipantID: toNumber(wire.trashByParticipantID) }),
  reactions: ({ reactions }) => ({ reactions: toReactionPool(toList(reactions)[0] ?? {}) }),
  seenInfoList: ({ seenInfoList }) => ({ seenBy: toSeenBy(seenInfoList) }),
  creator: ({ creator }) => ({
    creatorName: creator?.name ?? '',
    creatorZubID: toNumber(creator?.homeZubID),
  }),
}

/**
 * Converts before removing duplicates, so that 4 and "4" count as one reader.
 */
function toSeenBy(entries: WireList<SeenEntry> | undefined): number[] {
  return [...new Set(toList(entries).map(({ seenByUserId }) => toNumber(seenByUserId)))]
}

export function toMessageChange(wire: WireMessage): MessageChange {
  const change: MessageChange = { ID: toNumber(wire.ID), chatID: toNumber(wire.chatID) }
  for (const [field, read] of Object.entries(readers)) {
    // Presence decides, not value: a text of null is read as an empty text, while a missing text
    // leaves the key out of the change. Code that merges the change into a record relies on that
    // to keep the other fields.
    if (field in wire) Object.assign(change, read(wire))
  }
  return change
}

/**
 * The defaults must come before the spread, or they would overwrite what the server sent. Use this
 * for whole messages only: merged into a held record, its defaults would wipe fields that the
 * server left out, such as seenBy.
 */
export function toMessage(wire: WireMessage): ChatMessageRecord {
  return {
    userID: 0,
    participantID: 0,
    text: '',
    attachements: [],
    createTime: 0,
    editTime: 0,
    replyToID: 0,
    isDeleted: false,
    trashByParticipantID: 0,
    reactions: toReactionPool({}),
    seenBy: [],
    creatorName: '',
    creatorZubID: 0,
    ...toMessageChange(wire),
  }
}
