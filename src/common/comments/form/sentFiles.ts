import { unlessRefused } from '@/core/http/refusals'
import { user } from '@/core/session/user'
import { detached } from '@/lib/detached'
import { untilAnswered } from '@/lib/useRetries'
import { toNumber } from '@/lib/wire'
import { tellMissingFiles } from '../../uploads/uploadFailure'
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

  async function compare(): Promise<void> {
    const pool = await readPool?.()
    const sent = pool ? commentsIn(toCommentPool(pool)).filter(isSent) : []
    // The member's next one may be there, too.
    const stored = sent.flatMap(({ attachements }) => attachements)
    if (sent.length) tellMissingFiles(files, stored)
  }

  return () => {
    // The member may be anywhere by the time that this gets through.
    if (files.length) detached(() => void untilAnswered(() => unlessRefused(compare())))
  }
}
