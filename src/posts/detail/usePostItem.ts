import { computed } from 'vue'
import type { CommentedItem } from '@/common/comments/useItemComments'
import { useItemDetail } from '@/common/item/useItemDetail'
import { absenceOf } from '@/core/http/meansNotFound'
import { HttpFailure } from '@/core/http/request'
import { rootBus } from '@/lib/rootBus'
import { toNumber } from '@/lib/wire'
import { absenceText } from '@/shell/detail/absenceText'
import { disableNotifications } from '@/shell/items/itemRead'
import { idOf, typeOf } from '@/shell/items/itemRef'
import { alert } from '@/shell/screen/alert'
import { postKinds, type PostKind } from '../post/postKinds'
import { postsApi, type PostDetail } from '../post/postsApi'

const NO_ACCESS = 401

export interface PostKey {
  kind: PostKind
  ID: number
}

export const commentsOf = ({ post, rights }: PostDetail): CommentedItem => ({
  base: `${postKinds[post.itemType].base}/comments`,
  subject: {
    subjectID: post.ID,
    itemType: post.itemType,
    zubID: post.zubID,
    previousReadTime: post.previousReadTime,
  },
  pool: post.commentPool,
  readPool: async () =>
    (await postsApi(post.itemType).detail(post.ID, { background: true })).post.commentPool,
  allowComment: rights.comment ?? false,
  exclusionCriteria: [postKinds[post.itemType].exclusion],
  withEmptyGroups: true,
})

/** One post, kept current. `close` is called when it turns out that the member may not see it. */
export function usePostItem({ kind, ID }: PostKey, close: () => unknown) {
  const api = postsApi(kind)
  const source = useItemDetail<PostDetail>({
    read: (options) => api.detail(ID, options),
    // The state of an idea is only worth showing when it is the latest.
    cachedRead: kind === 'idea' ? undefined : () => api.cachedDetail(ID),
    isAbout: (reference) => typeOf(reference) === kind && toNumber(idOf(reference)) === ID,
    markRead: () => disableNotifications(kind, ID),
    commentsOf,
    itemIn: 'post',
    onFailure(failure) {
      if (!(failure instanceof HttpFailure) || failure.status !== NO_ACCESS) return
      void alert(absenceText(absenceOf(failure) ?? 'forbidden'))
      close()
    },
  })
  const post = computed(() => source.data.value?.post)

  // New comments have brought an archived post back to the member. Once they are read it belongs among the others.
  rootBus.on('commentRead', ({ api: thread, allRead }) => {
    if (allRead && source.lastActivity.value && thread === source.commentApi.value)
      api.unarchive(ID).catch(() => undefined)
  })

  return { ...source, post }
}
