import {
  Bell,
  BellOff,
  BellPlus,
  CalendarCheck,
  Check,
  Flag,
  GitCompare,
  GitCompareArrows,
  History,
  Megaphone,
  Pencil,
  Printer,
  Trash2,
  Undo2,
  X,
} from 'lucide'
import { computed } from 'vue'
import { announcements } from '@/common/announcements/announcements'
import { moderationReportModal } from '@/common/moderation/moderationModals'
import { openItemPdf } from '@/common/pdf/openItemPdf'
import { useAction } from '@/core/errors/useAction'
import { router } from '@/core/navigation/router'
import { user } from '@/core/session/user'
import { t } from '@/i18n/lang'
import type { DetailStep } from '@/shell/detail/detailStep'
import { routeExists } from '@/shell/screen/routeExists'
import { toast } from '@/ui/toast/toast'
import { isReviewDue, type ArticleRecord } from '../article/articleRecord'
import type { ArticleDetailCtrl } from './useArticleDetailCtrl'

/** What can be done with an article: what waits for the member in its bar, the rest in the header's menu. */
export function useArticleActions(ctrl: ArticleDetailCtrl) {
  const editPath = ({ ID }: ArticleRecord) => `/handbooks/edit/${ID}`
  const mayEdit = (article: ArticleRecord) => ctrl.rights?.edit === true && routeExists(editPath(article))

  const announce = useAction(async (article: ArticleRecord) => {
    const { title, text } = article.curentVersion
    const item = { ...article, currentVersion: { title, text } }
    if (await announcements.announceItem(item)) toast.success(t('Saved', 'mobileApp'))
  })

  const steps = computed((): DetailStep[] => {
    const { article, proposal, rights, votes, approve, decline, discard, confirmReview } = ctrl
    if (!article || !proposal) return []
    const mayApprove = proposal.approval === 'pending' && rights?.approve && !ctrl.hasApproved
    const mayVote = votes && !votes.voterIDs.includes(user.get().ID)
    const isOwnProposal = Boolean(proposal.approval) && proposal.createrID === user.get().ID
    const all: (DetailStep | false | undefined)[] = [
      mayApprove && {
        label: t('Approve', 'handbook'),
        icon: Check,
        isNext: true,
        busy: approve.isBusy,
        run: () => approve.run(),
      },
      mayApprove && { label: t('Decline', 'handbook'), icon: X, run: () => decline.run() },
      isOwnProposal && {
        label: t('Discard changes', 'handbook'),
        icon: Undo2,
        busy: discard.isBusy,
        run: () => discard.run(),
      },
      mayVote && { label: t('Approve deletion', 'handbook'), icon: Trash2, run: () => ctrl.vote.run(true) },
      mayVote && { label: t('Decline deletion', 'handbook'), icon: Undo2, run: () => ctrl.vote.run(false) },
      isReviewDue(article) &&
        rights?.edit && {
          label: t('Update not needed', 'handbook'),
          icon: CalendarCheck,
          isNext: true,
          busy: confirmReview.isBusy,
          run: () => confirmReview.run(),
        },
      isReviewDue(article) &&
        mayEdit(article) && {
          label: t('Update article', 'handbook'),
          icon: Pencil,
          run: () => router.push({ path: editPath(article), query: { editFromArticleReview: 'true' } }),
        },
    ]
    return all.flatMap((step) => step || [])
  })

  const takesPart = ({ roles }: ArticleRecord) =>
    ctrl.ignoring.ownRole !== undefined || (!Array.isArray(roles) && user.get().ID in roles)
  const notificationRows = (article: ArticleRecord) =>
    ctrl.ignoring.isIgnorer
      ? [{ label: t('Turn on notifications', 'tasks'), icon: Bell, run: () => ctrl.ignore.run('unignore') }]
      : [
          !takesPart(article) && {
            label: t('Observe', 'tasks'),
            icon: BellPlus,
            run: () => ctrl.observe.run(),
          },
          {
            label: t('Turn off notifications', 'tasks'),
            icon: BellOff,
            run: () => ctrl.ignore.run('ignore'),
          },
        ]

  const menu = computed(() => {
    const { article, detail } = ctrl
    if (!article || !detail) return undefined
    const { ID, zubID, curentVersion } = article
    const hasPast = curentVersion.version > 1
    return [
      mayEdit(article) && {
        label: t('Edit', 'handbook'),
        icon: Pencil,
        run: () => router.push(editPath(article)),
      },
      !detail.isHelpZub && {
        label: t('Article versions', 'handbook'),
        icon: History,
        run: () => ctrl.openVersions(),
      },
      hasPast && {
        label: t('Compare to previous version', 'handbook'),
        icon: GitCompare,
        run: () => ctrl.compare.run('previous'),
      },
      hasPast && {
        label: t('Compare to parent version', 'handbook'),
        icon: GitCompareArrows,
        run: () => ctrl.compare.run('parent'),
      },
      ctrl.rights?.edit &&
        article.reviewStartDate > 0 &&
        !isReviewDue(article) && {
          label: t('Mark as reviewed', 'handbook'),
          icon: CalendarCheck,
          run: () => ctrl.review.run(),
        },
      ...ctrl.memorizeActions,
      ...(detail.isHelpZub ? [] : notificationRows(article)),
      {
        label: t('Print as PDF', 'pdf'),
        icon: Printer,
        run: () => openItemPdf('article', { ID, zubID, title: curentVersion.title }),
      },
      announcements.canAnnounce(article) && {
        label: t('Show on home page', 'home'),
        icon: Megaphone,
        run: () => announce.run(article),
      },
      curentVersion.createrID !== user.get().ID && {
        label: t('Report content', 'comments'),
        icon: Flag,
        run: () => moderationReportModal.open({ entity: { entity: 'article', entityMapping: { ID } } }),
      },
      ctrl.rights?.delete && {
        label: t('Delete', 'handbook'),
        icon: Trash2,
        danger: true,
        run: () => ctrl.deleteItem.run(),
      },
    ]
  })

  return { steps, menu }
}
