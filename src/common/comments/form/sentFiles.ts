import { user } from '@/core/session/user'
import { toNumber } from '@/lib/wire'
import { lookForFiles } from '../../uploads/uploadFailure'
import { toCommentPool, type CommentPool, type CommentRecord } from '../commentRecord'
import type { CommentApi } from '../commentsApi'

const commentsIn = (pool?: CommentPool): CommentRecord[] =>
  pool?.threads.flatMap(({ comments }) => comments) ?? []

/**
 * Call it before a comment goes out, and what it gives once the comment has arrived: the member then hears which of its files
 * have been lost on the way.
 */
export function expectFiles(api: CommentApi, edited?: CommentRecord): () => void {
  const files = api.uploadApi?.uploaded ?? []
  const { readPool } = api.options
  const newestBefore = Math.max(0, ...commentsIn(api.commentPool).map(({ ID }) => ID))
  const isSent = ({ ID, createrID }: CommentRecord) =>
    edited ? ID === edited.ID : ID > newestBefore && createrID === toNumber(user.get().ID)

  async function readStored() {
    const pool = await readPool?.()
    const sent = pool ? commentsIn(toCommentPool(pool)).filter(isSent) : []
    // The member's next one may be there, too.
    return sent.length ? sent.flatMap(({ attachements }) => attachements) : undefined
  }

  return () => lookForFiles(files, readStored)
}
