import { computed, shallowRef } from 'vue'
import {
  toCommentPool,
  type CommentPool,
  type CommentRecord,
  type CommentThread,
  type WireCommentPool,
} from './commentRecord'
import { countHidden, toConversations } from './conversations'

/** An item's threads: which of them is on show, and how many of its older conversations are folded away. */
export function createThreads(firstPool: WireCommentPool | null | undefined, previousReadTime: () => number) {
  let given = firstPool
  const pool = shallowRef(firstPool ? toCommentPool(firstPool) : undefined)
  /** "STANDARD" for what members write for each other, "BOT" for the talk with an outside guest. */
  const type = shallowRef('STANDARD')
  /** -1 until it has been counted. */
  const hiddenCount = shallowRef(-1)

  /** The one on show keeps its ID. Its place among the others may change with every answer. */
  const thread = computed<CommentThread | undefined>((before) => threadIn(pool.value, before?.ID))
  function threadIn(next: CommentPool | undefined, formerID?: number): CommentThread | undefined {
    const threads = next?.threads.filter((one) => one.type === type.value) ?? []
    return threads.find(({ ID }) => ID === formerID) ?? threads.at(-1)
  }
  const comments = () => thread.value?.comments ?? []
  const conversations = computed(() => toConversations(comments()))

  /** Shows the outcome of a write until the owner's next pool arrives. */
  function patchThread(patch: { open: boolean } | { comments: CommentRecord[] }): void {
    if (!pool.value) return
    const threads = pool.value.threads.map((one) => (one === thread.value ? { ...one, ...patch } : one))
    pool.value = { ...pool.value, threads }
  }

  function computeHiddenCommentCount(): void {
    if (pool.value)
      hiddenCount.value = countHidden(conversations.value, previousReadTime(), hiddenCount.value)
  }
  computeHiddenCommentCount()

  const operations = {
    setThread(next: string): void {
      type.value = next
      hiddenCount.value = -1
      computeHiddenCommentCount()
    },

    /** The same pool once more tells nothing of what the member has done since, such as a reaction. */
    setCommentPool(next: WireCommentPool | null | undefined): void {
      if (next === given) return
      given = next
      pool.value = next ? toCommentPool(next) : undefined
    },

    computeHiddenCommentCount,

    /** Uncovers so many older conversations; all of them without a number. */
    showMoreComments(step = Infinity): void {
      hiddenCount.value = Math.max(0, hiddenCount.value - step)
    },
  }

  return {
    pool,
    thread,
    comments,
    conversations,
    hiddenCount,
    patchThread,
    /** What another pool of the item has for the thread on show. */
    commentsIn: (next: WireCommentPool | null | undefined): readonly CommentRecord[] =>
      (next && threadIn(toCommentPool(next), thread.value?.ID)?.comments) ?? [],
    operations,
  }
}
