import { computed, shallowRef } from 'vue'
import { toCommentPool, type CommentRecord, type WireCommentPool } from './commentRecord'
import { countHidden, standardThreadIndex, toConversations } from './conversations'

/** An item's threads: which of them is on show, and how many of its older conversations are folded away. */
export function createThreads(firstPool: WireCommentPool | null | undefined, previousReadTime: () => number) {
  let given = firstPool
  const pool = shallowRef(firstPool ? toCommentPool(firstPool) : undefined)
  const standardIndex = standardThreadIndex(pool.value)
  const threadIndex = shallowRef(standardIndex)
  /** -1 until it has been counted. */
  const hiddenCount = shallowRef(-1)

  const thread = computed(() => pool.value?.threads[threadIndex.value])
  const comments = () => thread.value?.comments ?? []
  const conversations = computed(() => toConversations(comments()))

  /** Shows the outcome of a write until the owner's next pool arrives. */
  function patchThread(index: number, patch: { open: boolean } | { comments: CommentRecord[] }): void {
    if (!pool.value) return
    const threads = pool.value.threads.map((one, at) => (at === index ? { ...one, ...patch } : one))
    pool.value = { ...pool.value, threads }
  }

  function computeHiddenCommentCount(): void {
    if (pool.value)
      hiddenCount.value = countHidden(conversations.value, previousReadTime(), hiddenCount.value)
  }
  computeHiddenCommentCount()

  const operations = {
    getThread: () => threadIndex.value,

    /** A negative index leads back to the members' thread. */
    setThread(index: number): void {
      threadIndex.value = index < 0 ? standardIndex : index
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
    standardIndex,
    threadIndex,
    thread,
    comments,
    conversations,
    hiddenCount,
    patchThread,
    operations,
  }
}
