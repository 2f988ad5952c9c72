/*
 * Joins the loaded post with everything the member can do to it, as one object for the detail
 * screen. The post comes from `usePostItem`; each action is a `useItemAction` that sends a request
 * or opens a dialog, and then reloads the post or tells the rest of the app over `rootBus`.
 * Several actions also define `findOut`, which compares a fresh read from the server with the post
 * as shown.
 */
import { computed, proxyRefs } from 'vue'
import { ifGone, ifNoLonger } from '@/common/sending/ifGone'
import { asItIsNow } from '@/common/sending/readAgain'
import { useItemAction } from '@/common/item/useItemAction'
import { poll } from '@/common/polls/poll'
import { thereIf } from '@/core/errors/outcome'
import { router } from '@/core/navigation/router'
import { user } from '@/core/session/user'
import { t } from '@/i18n/lang'
import { rootBus } from '@/lib/rootBus'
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

  // A function, so that each use makes a new request and sees the server's present state.
  const now = () => api.detail(ID, { background: true })

  const markAsUnread = useItemAction({
    send: (_: PostRecord) => api.markUnread(ID),
    findOut: async () => thereIf((await now()).post.new),
    // The shown record was read before the change, so a copy with `new` set is announced.
    after: (shown) => rootBus.emit('itemUpdated', { ...shown, new: true }),
    leave: close,
  })
  // Without a post this is false, so `hasLiked` can be read before loading ends.
  const isLiked = (shown?: PostRecord) => shown?.likers.includes(user.get().ID) ?? false
  const like = useItemAction({
    send: (_: PostRecord) => api.toggleLike(ID),
    // The request only toggles, so the outcome shows in the comparison: shown as not liked and now
    // liked gives false, meaning the old state no longer holds.
    findOut: (shown) => ifNoLonger(now().then((current) => isLiked(current.post) === isLiked(shown))),
    after: reload,
  })
  const toggleArchived = useItemAction({
    send: ({ hasArchived }: PostRecord) => (hasArchived ? api.unarchive(ID) : api.archive(ID)),
    findOut: ({ hasArchived }) => ifNoLonger(now().then(({ post }) => post.hasArchived === hasArchived)),
    // `shown` holds the state before the switch: if `hasArchived` is true, the post has just been
    // unarchived. Either way it leaves the list it was in.
    after(shown) {
      rootBus.emit('itemRemoved', shown)
      toast.success(shown.hasArchived ? t('Saved', 'mobileApp') : t('Archived', 'news'))
    },
    leave: close,
  })
  const deleteItem = useItemAction({
    ask: askToDelete,
    send: () => api.delete(ID),
    // A deleted post has no field left to compare, so the read itself is handed over to be judged.
    findOut: () => ifGone(now()),
    after: (shown) => rootBus.emit('itemRemoved', shown),
    leave: close,
  })

  /** What the post has by then. */
  const readPoll = async () => (await now()).post.poll
  const addPoll = useItemAction({
    send: ({ zubID, readPublic }: PostRecord) =>
      unlessDismissed(
        poll(`${base}/poll`, ID).openModal(undefined, zubID, {
          allowToAll: readPublic > 0,
          readPoll,
        }),
      ),
    // Reloads only after a truthy result, as there is nothing new to show otherwise.
    after: (_, isSaved) => isSaved && reload(),
  })
  const changeStatus = useItemAction({
    // Reads the post again before the status dialog, since another member may have changed the
    // idea meanwhile.
    ask: (shown: PostRecord) =>
      asItIsNow(
        now().then((current) => current.post),
        shown,
      ),
    send: (_, idea) => openIdeaStatus(idea),
    after: (_, isChanged) => isChanged && reload(),
  })

  // Unwraps the refs, so users read `ctrl.post` without `.value` and must read it anew to stay
  // current. In `rights` the server's entries win over the usual ones: an author whose answer says
  // `edit: false` may not edit, while a missing entry keeps the default.
  return proxyRefs({
    ...key,
    load: source,
    isFromBackground: source.isFromBackground,
    detail: data,
    post,
    rights: computed(() => (post.value ? { ...usualRights(post.value), ...data.value?.rights } : {})),
    commentApi: source.commentApi,
    reload,
    reloadInBackground: source.reloadInBackground,
    hasLiked: computed(() => isLiked(post.value)),
    like,
    markAsUnread,
    toggleArchived,
    deleteItem,
    addPoll,
    readPoll,
    changeStatus,
    edit: () => router.push(`${listPath}/edit/${ID}`),
  })
}
