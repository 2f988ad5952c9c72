import { watch } from 'vue'
import { user } from '@/core/session/user'
import { toNumber } from '@/lib/wire'
import type { AttachmentRecord } from '../../attachments/attachmentRecord'
import { tellMissingFiles } from '../../uploads/uploadFailure'
import type { CommentRecord } from '../commentRecord'
import type { CommentApi } from '../commentsApi'

interface Sent {
  files: readonly AttachmentRecord[]
  edited?: CommentRecord
  newestBefore: number
}

/** Compares the comment that comes back with what the form listed: some files may have been lost on the way. */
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
      tellMissingFiles(expected.files, comment.attachements)
    },
  )

  return {
    /** Call before the comment goes out: it can be back before the write has ended. */
    expect(edited: CommentRecord | undefined): void {
      const files = api.uploadApi?.uploaded ?? []
      const newestBefore = Math.max(0, ...written().map(({ ID }) => ID))
      sent = files.length ? { files, edited, newestBefore } : undefined
    },
    forget(): void {
      sent = undefined
    },
  }
}
