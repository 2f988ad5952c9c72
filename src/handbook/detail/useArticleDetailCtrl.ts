/*
 * Controls the detail screen of one article: it decides which version is up for a decision and
 * offers the actions on it. useArticleItem holds the article, its detail and the choice of what is
 * on show; the actions here read that state, send through handbooks and then reload or leave.
 * Approving and declining first read the article again, so that a decision applies to the text the
 * member has seen. Declining, discarding and deleting can leave nothing of the article, in which
 * case its removal is announced and the screen moves on.
 */
import { computed, proxyRefs } from 'vue'
import { ifGone } from '@/common/sending/ifGone'
import { ensureAsShown, readAgain } from '@/common/sending/readAgain'
import { useItemAction } from '@/common/item/useItemAction'
import { useAction } from '@/core/errors/useAction'
import { useLoadOnce } from '@/core/http/useLoad'
import { user } from '@/core/session/user'
import { t } from '@/i18n/lang'
import { rootBus } from '@/lib/rootBus'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import { lazyDialog } from '@/ui/lazy/lazyDialog'
import { hasSameContent, waitsForApproval, type ArticleRecord } from '../article/articleRecord'
import { handbooks } from '../article/handbooks'
import type { VersionsResult } from '../versions/useArticleVersionsCtrl'
import { useArticleItem } from './useArticleItem'

/**
 * Loaded when first needed, so that opening an article does not wait for the sheets.
 */
const DeclineSheet = lazyDialog(() => import('./DeclineSheet.vue'))
const ArticleVersionsSheet = lazyDialog(() => import('../versions/ArticleVersionsSheet.vue'))

interface ArticleRoute {
  ID: number
  isHelpZub: string
  /** Opens the list of versions with the article. */
  showVersions: boolean
}

export type ArticleDetailCtrl = ReturnType<typeof useArticleDetailCtrl>

/** The detail of one article. `close` leaves to the listing of a category. */
export function useArticleDetailCtrl(route: ArticleRoute, close: (categoryID?: number) => unknown) {
  const source = useArticleItem(route.ID, route.isHelpZub, close)
  const { article, detail, version, choice, langGroup, reload } = source
  const rights = computed(() => detail.value?.rights)

  /** The version that the member may have to decide on: the one on show, or the one whose changes are on show. */
  const proposal = computed(() => {
    // While the pending changes are on show, the pending version is up for a decision. Any other
    // comparison offers none, and without a comparison it is the version on show.
    const { isPending, comparison } = choice.value
    if (isPending) return article.value?.pendingVersion
    return comparison === undefined ? version.value : undefined
  })

  const hasGone = ({ ID }: ArticleRecord) => ifGone(handbooks.detail(ID))
  const tellRemoved = (removed: ArticleRecord) =>
    rootBus.emit('itemRemoved', { ...removed, langGroupArr: langGroup.value ?? [] })
  /** Another language of an article that is gone takes its place. */
  async function leaveRemoved(removed: ArticleRecord): Promise<void> {
    const toListing = () => close(removed.categoryID)
    // Before the language group is loaded there is no other language to go to, and the listing
    // opens instead.
    const other = langGroup.value?.find(({ ID }) => ID !== removed.ID)
    // The article is gone even if the other one cannot be read just now.
    if (other) await source.openLanguage(other).catch(toListing)
    else await toListing()
  }
  /** What follows a change that may have left nothing of the article. */
  const afterChange = {
    // isGone is what send resolved to. When it is true a reload would find nothing, so the removal
    // is announced instead.
    after: (shown: ArticleRecord, isGone: boolean) => (isGone ? tellRemoved(shown) : reload()),
    leave: (shown: ArticleRecord, isGone: boolean) => isGone && leaveRemoved(shown),
  }

  const ensureRead = (shown: ArticleRecord): Promise<void> =>
    ensureAsShown(readAgain(handbooks.detail(shown.ID, detail.value?.isHelpZub)), {
      // Both conditions are needed: the text can be unchanged although a colleague has decided,
      // and it can have changed while still waiting.
      isSame: ({ article: now }) => waitsForApproval(now) && hasSameContent(shown, now),
      show: reload,
      // Gives a reason only when the article no longer waits. For a changed text, undefined leaves
      // the wording to ensureAsShown.
      reasonOf: ({ article: now }) =>
        waitsForApproval(now) ? undefined : t('This action failed. Maybe someone already did it.', 'tasks'),
    })

  const decline = useItemAction({
    ask(shown: ArticleRecord): Promise<true | undefined> {
      // The article that the member has read last, which moves on while the sheet is open.
      let known = shown
      const sheet: DialogHandle<true> = dialogs.open(DeclineSheet, {
        article: shown,
        // Runs after a failed check too: the reload has then put the new text on show, and the
        // next attempt compares with that. Were known to stay at the article first shown, a
        // changed text could never be declined from this sheet.
        catchUp: () => ensureRead(known).finally(() => (known = article.value ?? known)),
        // Read anew at each call, so the sheet loses its proposal once a reload shows that nothing
        // waits any more.
        proposal: () => (article.value && waitsForApproval(article.value) ? version.value : undefined),
      })
      return unlessDismissed(sheet)
    },
    // The sheet has sent it. Nothing is left of an article whose only version was declined.
    send: (shown) => Promise.resolve(shown.currentVersionID === shown.approvalVersion),
    ...afterChange,
  })

  const discard = useItemAction({
    ask({ curentVersion }: ArticleRecord) {
      // If the current version itself is pending or declined, no approved one stands behind it,
      // and discarding takes the whole article. Otherwise only the changes go.
      const isWhole = ['pending', 'declined'].includes(curentVersion.approval)
      return askToConfirm({
        headline: isWhole ? t('Discard article', 'handbook') : t('Discard changes', 'handbook'),
        text: isWhole
          ? t('This article will be deleted. Continue?', 'handbook')
          : t('Changes to the article will be deleted. Continue?', 'handbook'),
        cancel: t('No', 'handbook'),
        confirm: t('Yes', 'handbook'),
      })
    },
    // The server's answer says whether the article went too; afterChange receives it as isGone.
    send: (shown) => handbooks.finallyDecline(shown).then(({ articleDeleted }) => articleDeleted),
    findOut: hasGone,
    ...afterChange,
  })

  const deleteItem = useItemAction({
    ask: ({ curentVersion }: ArticleRecord) =>
      askToConfirm({
        headline: t('Delete "%title"?', 'handbook', { '%title': curentVersion.title }),
        text: t('Really delete this article for EVERYONE?', 'handbook'),
        confirm: t('Delete', 'handbook'),
        danger: true,
      }),
    send: handbooks.delete,
    findOut: hasGone,
    after: tellRemoved,
    leave: leaveRemoved,
  })

  /** Only administrators have a say in whether a marked article goes. */
  const votes = useLoadOnce(async () => {
    const shown = article.value
    // Votes matter between the marking for deletion and the deletion itself. Undefined keeps the
    // voting steps away.
    if (!shown?.trashUserID || shown.trash) return undefined
    if (!user.getUserIsAdmin(user.get(), shown.zubID)) return undefined
    return handbooks.deletionVotes(shown)
  }, detail)
  const vote = useItemAction({
    isRepeatable: true,
    send: ({ shown, isFor }: { shown: ArticleRecord; isFor: boolean }) =>
      handbooks.voteOnDeletion(shown, isFor),
    // Leaves for the listing whether the vote was for or against.
    leave: ({ shown }) => close(shown.categoryID),
  })

  /** Shows what a version has changed: the proposed one, or the one in force against an earlier one. */
  const compare = useAction(async (how: 'pending' | 'previous' | 'parent') => {
    const shown = article.value
    if (!shown) return
    const { version: number } = shown.curentVersion
    // With version 4 in force, "previous" compares 4 with 3, and "pending" compares 4 with the
    // number of the pending version. If there is none, 4 is compared with itself.
    const comparison =
      how === 'parent'
        ? await handbooks.compareToParentVersion(shown, number)
        : await handbooks.compareArticleVersions(
            shown,
            number,
            how === 'pending' ? (shown.pendingVersion?.version ?? number) : number - 1,
          )
    // Keeps the version in force as the one on show and lays the marked text over it. isPending is
    // what lets proposal offer the pending version for a decision.
    choice.value = { version: shown.curentVersion, comparison, isPending: how === 'pending' }
  })

  async function openVersions(showAllVersions = false): Promise<void> {
    if (!article.value) return
    const sheet: DialogHandle<VersionsResult> = dialogs.open(ArticleVersionsSheet, {
      article: article.value,
      hasDeleteRights: rights.value?.delete ?? false,
      showAllVersions,
    })
    const result = await unlessDismissed(sheet)
    // The sheet answers either with "changed", after which the loaded article is out of date, or
    // with a choice to put on show. Without a result the screen stays as it is.
    if (result === 'changed') await reload()
    else if (result) choice.value = result
  }

  // proxyRefs unwraps just the top level, so callers read ctrl.article without .value, while
  // compare and openLanguage need a wrapping of their own.
  return proxyRefs({
    load: source,
    unread: source.unread,
    detail,
    article,
    version,
    attachments: source.attachments,
    translation: source.translation,
    choice,
    rights,
    langGroup,
    proposal,
    hasApproved: computed(() => proposal.value?.approverIDs.includes(user.get().ID) ?? false),
    votes: votes.data,
    vote,
    compare: proxyRefs(compare),
    showCurrentVersion: source.showCurrentVersion,
    openVersions,
    openLanguage: proxyRefs(useAction(source.openLanguage)),
    reload,
    approve: useItemAction({ catchUp: ensureRead, send: handbooks.approve, after: reload }),
    decline,
    discard,
    deleteItem,
    confirmReview: useItemAction({ send: handbooks.updateReview, after: reload }),
    review: useItemAction({ send: handbooks.review, after: reload }),
  })
}
