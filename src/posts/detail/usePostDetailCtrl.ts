import { computed, onScopeDispose, proxyRefs, reactive } from 'vue'
import { ignoreFeature } from '@/common/ignoring/ignoreFeature'
import { poll } from '@/common/polls/poll'
import { useAction } from '@/core/errors/useAction'
import { router } from '@/core/navigation/router'
import { user } from '@/core/session/user'
import { t } from '@/i18n/lang'
import { rootBus } from '@/lib/rootBus'
import { useMemorize } from '@/shell/watchList/useMemorize'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { toast } from '@/ui/toast/toast'
import { openIdeaStatus } from '../ideas/openIdeaStatus'
import { postKinds } from '../post/postKinds'
import type { PostRecord } from '../post/postRecord'
import { postsApi } from '../post/postsApi'
import { askToDelete } from './askToDelete'
import { usualRights } from './involvement'
import { usePostItem, type PostKey } from './usePostItem'

export type PostDetailCtrl = ReturnType<typeof usePostDetailCtrl>

/** The detail of one post. `close` leaves to the list. */
export function usePostDetailCtrl(key: PostKey, close: () => unknown) {
  const { kind, ID } = key
  const { base, path: listPath } = postKinds[kind]
  const api = postsApi(kind)
  const source = usePostItem(key, close)
  const { post, data, reload } = source

  let isGone = false
  onScopeDispose(() => (isGone = true))

  const memorize = useMemorize(kind, post)
  const ignoring = computed(() => reactive(ignoreFeature.init(post.value?.ignoreEntities)))

  /** A change after which the post is read anew. */
  const thenReload = (change: () => Promise<unknown>) => proxyRefs(useAction(() => change().then(reload)))
  /** A change that ends the visit. Nothing is flipped before the server has agreed. */
  const thenLeave = (change: (current: PostRecord) => Promise<unknown>) =>
    proxyRefs(
      useAction(async () => {
        const isDone = post.value && (await change(post.value)) !== false
        // The member may have gone elsewhere meanwhile.
        if (isDone && !isGone) await close()
      }),
    )

  const like = thenReload(() => api.toggleLike(ID))
  /** These changes cannot be seen on the screen, so a message confirms them. */
  const confirm = (isDone: unknown) => isDone !== false && toast.success(t('Saved', 'mobileApp'))
  const observe = thenReload(() => api.observe(ID).then(confirm))
  const ignore = useAction((how: 'ignore' | 'unignore') =>
    ignoreFeature[how](ignoring.value, kind, { ID }).then(confirm),
  )

  const markAsUnread = thenLeave(async (current) => {
    await api.markUnread(ID)
    rootBus.emit('itemUpdated', { ...current, new: true })
  })
  const toggleArchived = thenLeave(async (current) => {
    await (current.hasArchived ? api.unarchive(ID) : api.archive(ID))
    rootBus.emit('itemRemoved', current)
  })
  const deleteItem = thenLeave(async (current) => {
    if (!(await askToDelete(current))) return false
    await api.delete(ID)
    rootBus.emit('itemRemoved', current)
    return true
  })

  const addPoll = proxyRefs(
    useAction(async () => {
      if (!post.value) return
      const { zubID, readPublic } = post.value
      const dialog = poll(`${base}/poll`, ID).openModal(undefined, zubID, { allowToAll: readPublic > 0 })
      if (await unlessDismissed(dialog)) await reload()
    }),
  )

  const changeStatus = proxyRefs(
    useAction(async () => {
      if (post.value && (await openIdeaStatus(post.value))) await reload()
    }),
  )

  return proxyRefs({
    ...key,
    load: source,
    isFromBackground: source.isFromBackground,
    detail: data,
    post,
    rights: computed(() => (post.value ? { ...usualRights(post.value), ...data.value?.rights } : {})),
    commentApi: source.commentApi,
    reload,
    isMemorized: memorize.isMemorized,
    isFavored: memorize.isFavored,
    memorizeActions: memorize.actions,
    ignoring,
    hasLiked: computed(() => post.value?.likers.includes(user.get().ID) ?? false),
    like,
    observe,
    ignore,
    markAsUnread,
    toggleArchived,
    deleteItem,
    addPoll,
    changeStatus,
    edit: () => router.push(`${listPath}/edit/${ID}`),
  })
}
