/*
 * Posts a comment write below an area's base path, and builds the key under which a comment is
 * reported. Both work for items and for tasks.
 */
import { ajax } from '@/core/http/ajax'
import { ensureNotRefused } from '@/core/http/answers'
import type { WireFlag, WireNumber } from '@/lib/wire'
import type { ReportEntity } from '../moderation/moderationApi'
import type { CommentSubject, WireCommentPool } from './commentRecord'

export interface CommentAnswer {
  success?: boolean
  /** Only for moments, whose screen takes the new pool from here. */
  moment?: { commentPool: WireCommentPool; commentsClosed: WireFlag; commentCount: WireNumber }
}

export type CommentWrite = 'create' | 'saveComment' | 'delete' | 'open' | 'close'

export function postComment(base: string, write: CommentWrite, body: object): Promise<CommentAnswer> {
  // A refusal that arrives as a normal answer becomes a rejection here, so callers change their
  // state only after success.
  return ajax<CommentAnswer>(`${base}/${write}`).post(body).then(ensureNotRefused)
}

export function reportEntityOf(subject: CommentSubject, commentID: number): ReportEntity {
  // Only items have `subjectID`. Tasks need both `taskID` and `dayID`.
  if ('subjectID' in subject) {
    return { entity: `comment.${subject.itemType}`, entityMapping: { commentID, ID: subject.subjectID } }
  }
  const { type, taskID, dayID } = subject
  return { entity: `comment.${type}`, entityMapping: { commentID, taskID, dayID } }
}
