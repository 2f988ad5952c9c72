import { shallowRef } from 'vue'
import type { CommentRecord } from './commentRecord'

/** Which of a thread's comments the member has seen. */
export function createHighlighting(comments: () => readonly CommentRecord[]) {
  const showCommentsAsNewAfter = shallowRef<number | false>(false)
  let initialComments: readonly CommentRecord[] = []

  const isAllRead = () => comments().every(({ ID }) => initialComments.some((seen) => seen.ID === ID))

  /** The comments up to this time count as seen; without a time, all do, and so whatever follows is new. */
  function snapshot(time?: number | false | null): void {
    initialComments = comments().filter(({ createTime }) => !time || createTime <= time)
    showCommentsAsNewAfter.value = initialComments.at(-1)?.createTime ?? (time || 1)
  }

  /** Takes everything up to the comment as seen, or the whole thread. Nothing is returned when that is no news. */
  function markSeen(comment?: CommentRecord): { allRead: boolean } | undefined {
    if (isAllRead()) return undefined
    if (comment && comment.createTime <= Number(showCommentsAsNewAfter.value)) return undefined
    snapshot(comment?.createTime)
    return { allRead: isAllRead() }
  }

  return { showCommentsAsNewAfter, snapshot, markSeen }
}
