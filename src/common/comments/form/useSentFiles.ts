import { watch } from 'vue'
import { user } from '@/core/session/user'
import { toNumber } from '@/lib/wire'
import { tellLostFiles } from '../../uploads/uploadFailure'
import type { CommentRecord } from '../commentRecord'
import type { CommentApi } from '../commentsApi'

interface Sent {
  titles: string[]
  edited?: CommentRecord
  newestBefore: number
}

/**
 * The server stores a comment also when the ticket of its files has expired, and then without them. So the comment
 * that comes back is compared with what the form listed.
 */
export function useSentFiles(api: CommentApi) {
  let sent: Sent | undefined

  const written = () =>
    api.conversations.flatMap((conversation) => [conversation.comment, ...conversation.replies])

  function isSent(comment: CommentRecord, { edited, newestBefore }: Sent): boolean {
    if (edited) return comment.ID === edited.ID && comment.updateTime !== edited.updateTime
    return comment.ID > newestBefore && comment.createrID === toNumber(user.get().ID)
  }

  watch(
    () => api.commentPool,
    () => {
      const expected = sent
      const comment = expected && written().find((one) => isSent(one, expected))
      if (!comment) return
      sent = undefined
      if (comment.attachements.length >= expected.titles.length) return
      const stored = comment.attachements.map(({ title }) => title)
      const missing = expected.titles.filter((title) => !stored.includes(title))
      tellLostFiles(missing.length ? missing : expected.titles)
    },
  )

  return {
    /** Call before the comment goes out: it can be back before the write has ended. */
    expect(edited: CommentRecord | undefined): void {
      const titles = api.uploadApi?.uploaded.map(({ title }) => title) ?? []
      const newestBefore = Math.max(0, ...written().map(({ ID }) => ID))
      sent = titles.length ? { titles, edited, newestBefore } : undefined
    },
    forget(): void {
      sent = undefined
    },
  }
}
