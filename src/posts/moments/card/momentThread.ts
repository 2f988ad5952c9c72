import { getCommentApi, type CommentedItem } from '@/common/comments/useItemComments'
import type { CommentAnswer } from '@/common/comments/commentWrites'
import { areaLocks } from '@/core/members/role/areaLocks'
import { zubs } from '@/core/zubs/zubs'
import { toList } from '@/lib/wire'
import { threadOf, type MomentRecord } from '../momentRecord'
import { momentsApi } from '../momentsApi'

/** What the moment says about its comments. */
export function commentedMoment(moment: MomentRecord): CommentedItem {
  const { ID: subjectID, itemType, zubID, previousReadTime } = moment
  return {
    base: 'moments/comments',
    subject: { includeMoment: true, subjectID, itemType, zubID, previousReadTime },
    pool: moment.commentPool,
    readPool: async () => (await momentsApi.get(subjectID, { background: true })).commentPool,
    allowComment: moment.currentUserRights.comment === true,
    exclusionCriteria: [areaLocks.moments],
  }
}

export const mayReactToComments = ({ zubID }: MomentRecord): boolean =>
  toList(zubs.get()[zubID]?.reactionSettings?.reactToComments).includes('moments')

/** The moment after a write to its comments. An answer without it makes it be read anew. */
export function afterCommentWrite(moment: MomentRecord, answer?: CommentAnswer): Promise<MomentRecord> {
  return answer?.moment
    ? Promise.resolve({ ...moment, ...threadOf(answer.moment) })
    : momentsApi.get(moment.ID, { background: true })
}

/** Lets the moment take comments, or no more. */
export async function setCommentsOpen(moment: MomentRecord, isOpen: boolean): Promise<MomentRecord> {
  const api = getCommentApi(commentedMoment(moment))
  let answer: CommentAnswer | undefined
  for (const name of ['commentsOpened', 'commentsClosed'] as const) api.on(name, (given) => (answer = given))
  await (isOpen ? api.openComments() : api.closeComments())
  // Without comments the answer's pool does not tell that it is closed.
  return afterCommentWrite(moment, moment.commentCount ? answer : undefined)
}
