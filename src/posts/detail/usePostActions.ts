import {
  Archive,
  ArchiveRestore,
  Bell,
  BellOff,
  BellPlus,
  ChartNoAxesColumn,
  Flag,
  ListChecks,
  MailOpen,
  Megaphone,
  Pencil,
  Printer,
  Trash2,
} from 'lucide'
import { computed } from 'vue'
import { announcements } from '@/common/announcements/announcements'
import { moderationReportModal } from '@/common/moderation/moderationModals'
import { openItemPdf } from '@/common/pdf/openItemPdf'
import { useAction } from '@/core/errors/useAction'
import { user } from '@/core/session/user'
import { t } from '@/i18n/lang'
import { type DetailStep } from '@/shell/detail/detailStep'
import { routeExists } from '@/shell/screen/routeExists'
import type { MenuAction } from '@/ui/dialogs/menuAction'
import { toast } from '@/ui/toast/toast'
import { postKinds } from '../post/postKinds'
import type { PostRecord } from '../post/postRecord'
import { isInvolved } from './involvement'
import type { PostDetailCtrl } from './usePostDetailCtrl'

/** What can be done with a post: the usual next steps for its bar, the rest for the header's menu. */
export function usePostActions(ctrl: PostDetailCtrl) {
  const { kind, ID } = ctrl
  const { path: listPath, hasArchive } = postKinds[kind]

  const announce = useAction(async (post: PostRecord) => {
    const commentCount = ctrl.commentApi?.commentCount
    if (await announcements.announceItem({ ...post, commentCount })) toast.success(t('Saved', 'mobileApp'))
  })

  const steps = computed(() => {
    const { post, rights, markAsUnread, toggleArchived, changeStatus } = ctrl
    if (!post) return []
    const all: (DetailStep | false)[] = [
      kind === 'idea' &&
        rights.state === true && {
          label: t('Change status', 'tasks'),
          icon: ListChecks,
          isNext: true,
          busy: changeStatus.isBusy,
          run: () => changeStatus.run(),
        },
      hasArchive && {
        ...(post.hasArchived
          ? { label: t('Unarchive', 'news'), icon: ArchiveRestore }
          : { label: t('Archive', 'news'), icon: Archive }),
        isNext: true,
        busy: toggleArchived.isBusy,
        run: () => toggleArchived.run(),
      },
      {
        label: t('Mark unread', 'news'),
        icon: MailOpen,
        busy: markAsUnread.isBusy,
        run: () => markAsUnread.run(),
      },
    ]
    return all.flatMap((step) => step || [])
  })

  function notificationRow(post: PostRecord): MenuAction {
    if (ctrl.ignoring.isIgnorer)
      return {
        label: t('Turn on notifications', 'tasks'),
        icon: Bell,
        run: () => ctrl.ignore.run('unignore'),
      }
    return isInvolved(post)
      ? { label: t('Turn off notifications', 'tasks'), icon: BellOff, run: () => ctrl.ignore.run('ignore') }
      : { label: t('Observe', 'tasks'), icon: BellPlus, run: () => ctrl.observe.run() }
  }

  const menu = computed(() => {
    const { post, rights } = ctrl
    const editPath = `${listPath}/edit/${ID}`
    return (
      post && [
        rights.edit && routeExists(editPath) && { label: t('Edit', 'tasks'), icon: Pencil, run: ctrl.edit },
        rights.edit &&
          !post.poll && {
            label: t('Add poll', 'poll'),
            icon: ChartNoAxesColumn,
            run: () => ctrl.addPoll.run(),
          },
        ...ctrl.memorizeActions,
        notificationRow(post),
        { label: t('Print as PDF', 'pdf'), icon: Printer, run: () => openItemPdf(kind, post) },
        announcements.canAnnounce(post) && {
          label: t('Show on home page', 'home'),
          icon: Megaphone,
          run: () => announce.run(post),
        },
        post.createrID !== user.get().ID && {
          label: t('Report content', 'comments'),
          icon: Flag,
          run: () => moderationReportModal.open({ entity: { entity: kind, entityMapping: { ID } } }),
        },
        rights.delete && {
          label: t('Delete', 'tasks'),
          icon: Trash2,
          danger: true,
          run: () => ctrl.deleteItem.run(),
        },
      ]
    )
  })

  return { steps, menu }
}
