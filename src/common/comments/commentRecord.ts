import {
  toFlag,
  toList,
  toNumber,
  type WireFields,
  type WireFlag,
  type WireList,
  type WireNumber,
} from '@/lib/wire'
import type { AttachmentPool, AttachmentRecord } from '../attachments/attachmentRecord'
import { knownEntries } from '../form/knownEntries'
import { toReactionPool, type ReactionPool, type WireReactionPool } from '../reactions/reactionRecord'

/** How far a message to an outside guest has got. */
export interface CommentStatus {
  sent?: number | null
  delivered?: number | null
  read?: number | null
  error?: boolean
}

export type WireCommentStatus = WireFields<'sent' | 'delivered' | 'read', WireNumber> & { error?: WireFlag }

export const toCommentStatus = ({ sent, delivered, read, error }: WireCommentStatus): CommentStatus => ({
  sent: toNumber(sent),
  delivered: toNumber(delivered),
  read: toNumber(read),
  error: toFlag(error),
})

export interface CommentRecord {
  ID: number
  /** False for the placeholder of a deleted comment that still has replies. */
  createrID: number | false
  /** Markup, whatever the server's `contentType` says: the messenger form sends markup as plain text. */
  text: string
  createTime: number
  updateTime: number
  /** The top-level comment that this one answers. Replies are one level deep. */
  isReplyTo: number | null
  /** 0 for none. */
  attachementPoolID: number
  attachementPool?: AttachmentPool | null
  attachements: AttachmentRecord[]
  subjectReactionPool?: ReactionPool
  statusInformation?: CommentStatus
}

export interface CommentThread {
  ID: number
  /** "STANDARD" for the members' comments, "BOT" for a conversation with an outside guest. */
  type: string
  open: boolean
  /** By ascending ID. */
  comments: CommentRecord[]
}

export interface CommentPool {
  ID: number
  threads: CommentThread[]
}

interface SubjectBasics {
  zubID: number
  /** When the member last read the item, in Unix seconds. */
  previousReadTime?: number | false | null
}

/** What the comments are about. Every write sends these fields. */
export type CommentSubject =
  | (SubjectBasics & { subjectID: number; itemType: string; includeMoment?: boolean })
  | (SubjectBasics & { taskID: number; dayID: number; type: string })

export interface WireComment {
  ID: WireNumber
  threadID?: WireNumber
  createrID?: WireNumber | false | null
  text?: string | null
  contentType?: string
  createTime: WireNumber
  updateTime?: WireNumber | null
  isReplyTo?: WireNumber | null
  attachementPoolID?: WireNumber | null
  attachementPool?: AttachmentPool | null
  attachements?: WireList<AttachmentRecord>
  subjectReactionPool?: WireReactionPool | null
  statusInformation?: WireCommentStatus | null
}

/** An item's `commentPool` as the server sends it. */
export interface WireCommentPool {
  ID: WireNumber
  threads?: WireList<{
    ID: WireNumber
    type: string
    open?: WireFlag
    commentCount?: WireNumber
    comments?: WireList<WireComment>
  }>
}

/** A "<" that begins no tag, as in "if a<b". */
const LONE_BRACKET = /<(?!\/?[a-z][a-z\d]*(\s+[\w-]+\s*=\s*("[^"]*"|'[^']*'))*\s*\/?>)/gi

/** Even "text/plain" may hold markup. Without any, its lines are as they were typed, and need their breaks. */
function toMarkup({ text, contentType }: WireComment): string {
  const isMarkup = contentType === 'text/html' || /<(p|br|div|ul|ol|table|blockquote|h\d)\b/i.test(text ?? '')
  if (isMarkup) return text ?? ''
  return (text ?? '').trim().replace(LONE_BRACKET, '&lt;').replace(/\r?\n/g, '<br>')
}

export function toComment(wire: WireComment): CommentRecord {
  knownEntries.note('comment', toNumber(wire.ID))
  return {
    ID: toNumber(wire.ID),
    createrID: toNumber(wire.createrID) || false,
    text: toMarkup(wire),
    createTime: toNumber(wire.createTime),
    updateTime: toNumber(wire.updateTime),
    isReplyTo: toNumber(wire.isReplyTo) || null,
    attachementPoolID: toNumber(wire.attachementPoolID),
    attachementPool: wire.attachementPool,
    attachements: toList(wire.attachements),
    subjectReactionPool: wire.subjectReactionPool ? toReactionPool(wire.subjectReactionPool) : undefined,
    statusInformation: wire.statusInformation ? toCommentStatus(wire.statusInformation) : undefined,
  }
}

export function toCommentPool(wire: WireCommentPool): CommentPool {
  const threads = toList(wire.threads).map(({ ID, type, open, comments }) => ({
    ID: toNumber(ID),
    type,
    open: toFlag(open ?? true),
    comments: toList(comments)
      .map(toComment)
      .sort((a, b) => a.ID - b.ID),
  }))
  return { ID: toNumber(wire.ID), threads }
}
