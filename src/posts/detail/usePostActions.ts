/*
 * Turns the state and actions of a post's detail controller into two computed lists, `steps` and
 * `menu`. Both read the post and its rights from `ctrl` each time they are computed, so they
 * follow a reload. The rows that come from `useItemMenu` are placed inside `menu`, and its other
 * results are passed on beside the two lists.
 */
import { Archive, ArchiveRestore, ChartNoAxesColumn, ListChecks, MailOpen, Pencil, Trash2 } from 'lucide'
import { computed } from 'vue'
import { useItemMenu } from '@/common/item/useItemMenu'
import { openItemPdf } from '@/common/pdf/openItemPdf'
import { t } from '@/i18n/lang'
import type { DetailStep } from '@/shell/detail/detailStep'
import { routeExists } from '@/shell/screen/routeExists'
import { postKinds } from '../post/postKinds'
import { postsApi } from '../post/postsApi'
import { isInvolved } from './involvement'
import type { PostDetailCtrl } from './usePostDetailCtrl'

/** What can be done with a post: the usual next steps for its bar, the rest for the header's menu. */
export function usePostActions(ctrl: PostDetailCtrl) {
  const { kind, ID } = ctrl
  const { path: listPath, hasArchive } = postKinds[kind]

  const itemMenu = useItemMenu({
    item: () => ctrl.post,
    itemType: kind,
    isInvolved,
    observe: () => postsApi(kind).observe(ID),
    reload: ctrl.reload,
    print: (post) => openItemPdf(kind, post),
    // Replaces the count in the post's record with that of the comment thread, which is undefined
    // while there is no thread.
    announced: (post) => ({ ...post, commentCount: ctrl.commentApi?.commentCount }),
  })

  const steps = computed(() => {
    // Taken apart inside the computed on purpose: `ctrl` unwraps its refs on access, so doing this
    // once outside would freeze `post` and `rights` at their first values.
    const { post, rights, markAsUnread, toggleArchived, changeStatus } = ctrl
    if (!post) return []
    const all: (DetailStep | false)[] = [
      kind === 'idea' &&
        rights.state === true && {
          label: t('Change status', 'tasks'),
          icon: ListChecks,
          isNext: true,
          busy: changeStatus.isBusy,
          run: () => changeStatus.run(post),
        },
      hasArchive && {
        ...(post.hasArchived
          ? { label: t('Unarchive', 'news'), icon: ArchiveRestore }
          : { label: t('Archive', 'news'), icon: Archive }),
        isNext: true,
        busy: toggleArchived.isBusy,
        run: () => toggleArchived.run(post),
      },
      {
        label: t('Mark unread', 'news'),
        icon: MailOpen,
        busy: markAsUnread.isBusy,
        run: () => markAsUnread.run(post),
      },
    ]
    // A step that does not apply is `false`, which becomes an empty array and vanishes in the
    // flattening: a news post without an archive keeps only 'Mark unread'.
    return all.flatMap((step) => step || [])
  })

  const menu = computed(() => {
    const { post, rights } = ctrl
    const editPath = `${listPath}/edit/${ID}`
    // Undefined until the post is loaded, where `steps` is an empty list. Rows that do not apply
    // stay in the array as falsy entries, so whoever shows the menu has to skip them.
    return (
      post && [
        rights.edit && routeExists(editPath) && { label: t('Edit', 'tasks'), icon: Pencil, run: ctrl.edit },
        rights.edit &&
          !post.poll && {
            label: t('Add poll', 'poll'),
            icon: ChartNoAxesColumn,
            run: () => ctrl.addPoll.run(post),
          },
        ...itemMenu.rows.value,
        rights.delete && {
          label: t('Delete', 'tasks'),
          icon: Trash2,
          danger: true,
          run: () => ctrl.deleteItem.run(post),
        },
      ]
    )
  })

  return { ...itemMenu, steps, menu }
}
