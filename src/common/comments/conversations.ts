import { toComment, type CommentRecord } from './commentRecord'

/** A top-level comment with the replies to it. */
export interface Conversation {
  comment: CommentRecord
  replies: CommentRecord[]
}

/** So many conversations always show. */
const DEFAULT_VISIBLE_COUNT = 4

/** Replies to a comment that is gone stand under a placeholder. */
export function toConversations(comments: readonly CommentRecord[]): Conversation[] {
  const byID = new Map<number, Conversation>()
  for (const comment of comments) {
    if (!comment.isReplyTo) byID.set(comment.ID, { comment, replies: [] })
  }
  for (const reply of comments) {
    if (!reply.isReplyTo) continue
    const conversation = byID.get(reply.isReplyTo) ?? {
      comment: toComment({ ID: reply.isReplyTo, createTime: reply.createTime }),
      replies: [],
    }
    conversation.replies.push(reply)
    byID.set(reply.isReplyTo, conversation)
  }
  return [...byID.values()].sort((a, b) => a.comment.ID - b.comment.ID)
}

const lastActivity = ({ comment, replies }: Conversation) =>
  Math.max(comment.createTime, ...replies.map(({ createTime }) => createTime))

/**
 * How many of the first conversations stay folded away: none in which something happened since the member's previous
 * reading, and none that `previousCount` has already uncovered (-1 at first).
 */
export function countHidden(
  conversations: readonly Conversation[],
  previousReadTime: number,
  previousCount: number,
): number {
  const most = Math.max(0, conversations.length - DEFAULT_VISIBLE_COUNT)
  const limit = previousCount < 0 ? most : Math.min(most, previousCount)
  if (!previousReadTime) return limit

  const times = conversations.map(lastActivity)
  const firstNew = times.findIndex((time) => time > previousReadTime)
  const read = times.slice(0, firstNew < 0 ? undefined : firstNew).filter((time) => time < previousReadTime)
  return Math.min(read.length, limit)
}
