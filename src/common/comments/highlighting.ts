import { shallowRef } from 'vue'
import type { CommentRecord } from './commentRecord'

/** Which of a thread's comments the member has seen. */
export function createHighlighting(comments: () => readonly CommentRecord[]) {
  const showCommentsAsNewAfter = shallowRef<number | false>(false)
  let initialComments: readonly CommentRecord[] = []

  const isAllRead = () => comments().every(({ ID }) => initialComments.some((seen) => seen.ID === ID))

  /** The comments up to this time count as seen; without a time, all do. */
  function snapshot(time?: number | false | null): void {
    const seen = comments().filter(({ createTime }) => !time || createTime <= time)
    const newest = seen.at(-1)
    if (!newest) return
    initialComments = seen
    showCommentsAsNewAfter.value = newest.createTime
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
