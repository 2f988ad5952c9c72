/*
 * Turns the state of the article's controller into steps and menu rows. The steps are computed
 * first, and placeSteps then divides them between the bar and the menu, so a step that finds no
 * room in the bar heads the menu. Conditions are read from the controller inside computed values,
 * so rows come and go as the article, the rights or the votes change. The actions themselves run
 * in the controller, which gets the article that was on show.
 */
import { CalendarCheck, Check, GitCompare, GitCompareArrows, History, Pencil, Trash2, Undo2, X } from 'lucide'
import { computed } from 'vue'
import { ignoreFeature } from '@/common/ignoring/ignoreFeature'
import { useItemMenu } from '@/common/item/useItemMenu'
import { openItemPdf } from '@/common/pdf/openItemPdf'
import { router } from '@/core/navigation/router'
import { user } from '@/core/session/user'
import { t } from '@/i18n/lang'
import { placeSteps, type DetailStep } from '@/shell/detail/detailStep'
import { routeExists } from '@/shell/screen/routeExists'
import { isReviewDue, type ArticleRecord } from '../article/articleRecord'
import { handbooks } from '../article/handbooks'
import type { ArticleDetailCtrl } from './useArticleDetailCtrl'

/** What can be done with an article: what waits for the member in its bar, the rest in the header's menu. */
export function useArticleActions(ctrl: ArticleDetailCtrl) {
  const editPath = ({ ID }: ArticleRecord) => `/handbooks/edit/${ID}`
  // The right alone is not enough: without a route for the edit page the row would lead nowhere.
  const mayEdit = (article: ArticleRecord) => ctrl.rights?.edit === true && routeExists(editPath(article))

  /** Nobody is told of the help articles. */
  const isHelp = () => ctrl.detail?.isHelpZub === true
  // The array check matters because "in" tests an array's indexes: member 3 would seem to have a
  // role in any array of four or more entries.
  const hasRole = ({ roles }: ArticleRecord) =>
    ignoreFeature.init(roles).ownRole !== undefined || (!Array.isArray(roles) && user.get().ID in roles)

  const itemMenu = useItemMenu({
    // The creator is recorded with the version, so it is copied to the top level for the shared
    // item menu.
    item: () => ctrl.article && { ...ctrl.article, createrID: ctrl.article.curentVersion.createrID },
    itemType: 'article',
    isInvolved: (article) => isHelp() || hasRole(article),
    mayMute: () => !isHelp(),
    observe: handbooks.observe,
    reload: ctrl.reload,
    print: ({ ID, zubID, curentVersion }) =>
      openItemPdf('article', { ID, zubID, title: curentVersion.title }),
    // Adds the version under the second spelling and keeps the first, so that receivers can read
    // either.
    announced: (article) => ({ ...article, currentVersion: article.curentVersion }),
  })

  const steps = computed((): DetailStep[] => {
    const { article, proposal, rights, votes, vote, approve, decline, discard, confirmReview } = ctrl
    if (!article || !proposal) return []
    // A member who has already approved is not asked again, even while the proposal still waits
    // for others.
    const mayApprove = proposal.approval === 'pending' && rights?.approve && !ctrl.hasApproved
    // Without loaded votes, as for members who are not administrators, neither voting step
    // appears.
    const mayVote = votes && !votes.voterIDs.includes(user.get().ID)
    // Any approval state that is not empty counts, so authors can also discard a proposal that was
    // declined.
    const isOwnProposal = Boolean(proposal.approval) && proposal.createrID === user.get().ID
    const all: (DetailStep | false | undefined)[] = [
      mayApprove && {
        label: t('Approve', 'handbook'),
        icon: Check,
        isNext: true,
        busy: approve.isBusy,
        // Passes on the article as shown; the controller compares it with the server's state
        // before it approves.
        run: () => approve.run(article),
      },
      mayApprove && { label: t('Decline', 'handbook'), icon: X, run: () => decline.run(article) },
      isOwnProposal && {
        label: t('Discard changes', 'handbook'),
        icon: Undo2,
        danger: true,
        busy: discard.isBusy,
        run: () => discard.run(article),
      },
      mayVote && {
        label: t('Approve deletion', 'handbook'),
        icon: Trash2,
        run: () => vote.run({ shown: article, isFor: true }),
      },
      mayVote && {
        label: t('Decline deletion', 'handbook'),
        icon: Undo2,
        run: () => vote.run({ shown: article, isFor: false }),
      },
      isReviewDue(article) &&
        rights?.edit && {
          label: t('Update not needed', 'handbook'),
          icon: CalendarCheck,
          isNext: true,
          busy: confirmReview.isBusy,
          run: () => confirmReview.run(article),
        },
      isReviewDue(article) &&
        mayEdit(article) && {
          label: t('Update article', 'handbook'),
          icon: Pencil,
          run: () => router.push({ path: editPath(article), query: { editFromArticleReview: 'true' } }),
        },
    ]
    // Conditions that failed have left false or undefined in the list; an empty array in their
    // place makes them vanish.
    return all.flatMap((step) => step || [])
  })

  const placed = computed(() => placeSteps(steps.value))

  const menu = computed(() => {
    const { article, detail } = ctrl
    if (!article || !detail) return undefined
    // Version 1 has no predecessor, and comparing it would ask for version 0.
    const hasPast = article.curentVersion.version > 1
    return [
      ...placed.value.inMenu,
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
          // Offered while a review is planned but not yet due. Once it is due, the step "Update
          // not needed" takes over, with an action of its own.
          run: () => ctrl.review.run(article),
        },
      ...itemMenu.rows.value,
      ctrl.rights?.delete && {
        label: t('Delete', 'handbook'),
        icon: Trash2,
        danger: true,
        run: () => ctrl.deleteItem.run(article),
      },
    ]
  })

  // The item menu is spread first, so that the steps and the menu from here win over entries of
  // the same name.
  return { ...itemMenu, steps: computed(() => placed.value.inBar), menu }
}
