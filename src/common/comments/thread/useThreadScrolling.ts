import { onMounted, watch, type Ref } from 'vue'
import { isUser } from '@/shell/members/memberFacts'
import type { CommentApi } from '../commentsApi'

/** Brings a comment that the member has just sent into view. A chat follows every new message. */
export function useThreadScrolling(api: CommentApi, root: Readonly<Ref<HTMLElement | null>>): void {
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
}
