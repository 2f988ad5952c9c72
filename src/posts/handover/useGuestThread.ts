import { watch } from 'vue'
import { useItemComments } from '@/common/comments/useItemComments'
import type { CommentApi } from '@/common/comments/commentsApi'
import { user } from '@/core/session/user'
import { zubs } from '@/core/zubs/zubs'
import { toList, toNumber } from '@/lib/wire'
import { commentsOf } from '../detail/usePostItem'
import type { PostDetail } from '../post/postsApi'

const GUEST_THREAD = 'BOT'

/** Turns a comment interface into a chat with an outside guest, who gets plain text only. */
function talkToGuest(api: CommentApi, { post }: PostDetail): void {
  const { facebookUser, facebookHotelUser } = zubs.get()[post.zubID] ?? {}
  const information = post.messengerInformation ?? undefined
  api.setThread(GUEST_THREAD)
  api.setEnableFacebookBotMode(true, toNumber(facebookUser), information, toNumber(facebookHotelUser))
  Object.assign(api.editorApi, { enableEmoticons: false, enableMediaTool: false, useSimpleTextField: true })
  api.editorApi.setSearchApi(null)
  api.editorApi.setEnableFormatOpt(false)
  api.options.instaInsertMedia = true
  api.options.disableCommentForm = !user.hasProduct('facebookBot', post.zubID)
}

/** The talk with the guest of a "BOT" handover. There is none if the handover holds no thread for it. */
export function useGuestThread(
  detail: () => PostDetail | undefined,
  isFromBackground: () => boolean,
  reload: () => unknown,
) {
  const { commentApi, show } = useItemComments(reload)

  watch(
    detail,
    (current) => {
      if (!current) return
      const { post } = current
      const hasThread = toList(post.commentPool?.threads).some(({ type }) => type === GUEST_THREAD)
      if (post.type !== GUEST_THREAD || !hasThread) return
      const isFirst = !commentApi.value
      // The guest's thread has to be on show before it is settled which of its messages are new.
      if (isFirst) show(commentsOf(current), { background: true })
      const api = commentApi.value
      if (isFirst && api) talkToGuest(api, current)
      else if (post.messengerInformation) api?.updateMessengerInformation(post.messengerInformation)
      show(commentsOf(current), { background: isFromBackground() })
    },
    { immediate: true },
  )
  return commentApi
}
