import { nextTick, onMounted, watch, type Ref } from 'vue'
import { scrollParent } from '@/shell/list/frame/scrollParent'
import { isUser } from '@/shell/members/memberFacts'
import type { CommentApi } from '../commentsApi'

/** So much of what has come in above shows that there is something. */
const GLIMPSE_PX = 40

/** Brings a comment that the member has just sent into view. A chat follows every new message. */
export function useThreadScrolling(api: CommentApi, root: Readonly<Ref<HTMLElement | null>>) {
  const all = () => api.conversations.flatMap(({ comment, replies }) => [comment, ...replies])
  const newestID = () => Math.max(0, ...all().map(({ ID }) => ID))

  function reveal(ID: number): void {
    root.value
      ?.querySelector(`[data-comment="${ID}"]`)
      ?.scrollIntoView({ block: 'center', behavior: 'smooth' })
  }

  onMounted(() => api.messenger.facebookBotMode && reveal(newestID()))
  watch(
    newestID,
    (ID, before) => {
      const isOwn = all().some((comment) => comment.ID === ID && isUser(Number(comment.createrID)))
      if (ID > before && (isOwn || api.messenger.facebookBotMode)) reveal(ID)
    },
    { flush: 'post' },
  )

  /** Uncovers older conversations above those on show, which stay where they are. */
  async function showEarlier(count: number): Promise<void> {
    const first = root.value?.querySelector('.conversations > li')
    const topOf = () => first?.getBoundingClientRect().top ?? 0
    const before = topOf()
    api.showMoreComments(count)
    await nextTick()
    if (first) scrollParent(first)?.scrollBy(0, topOf() - before - GLIMPSE_PX)
  }
  return { showEarlier }
}
