import { computed, proxyRefs, reactive } from 'vue'
import { ignoreFeature } from '@/common/ignoring/ignoreFeature'
import { useAction } from '@/core/errors/useAction'
import { useLoad } from '@/core/http/useLoad'
import { user } from '@/core/session/user'
import { t } from '@/i18n/lang'
import { rootBus } from '@/lib/rootBus'
import { useMemorize } from '@/shell/watchList/useMemorize'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import { lazyDialog } from '@/ui/lazy/lazyDialog'
import type { ArticleRecord } from '../article/articleRecord'
import { handbooks } from '../article/handbooks'
import type { VersionsResult } from '../versions/useArticleVersionsCtrl'
import { useArticleItem } from './useArticleItem'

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
  const memorize = useMemorize('article', article)
  const ignoring = computed(() => reactive(ignoreFeature.init(article.value?.roles)))
  const rights = computed(() => detail.value?.rights)

  /** Acts on the article on show, which may be another language than the address names. */
  function onArticle(act: (shown: ArticleRecord) => Promise<unknown>) {
    return proxyRefs(useAction(async () => article.value && act(article.value)))
  }
  const thenReload = (change: (shown: ArticleRecord) => Promise<unknown>) =>
    onArticle((shown) => change(shown).then(reload))

  /** The version that the member may have to decide on: the one on show, or the one whose changes are on show. */
  const proposal = computed(() => {
    const { isPending, comparison } = choice.value
    if (isPending) return article.value?.pendingVersion
    return comparison === undefined ? version.value : undefined
  })

  /** The article is gone. Another language of it takes its place. */
  async function leaveRemoved(removed: ArticleRecord): Promise<void> {
    const group = langGroup.value ?? []
    rootBus.emit('itemRemoved', { ...removed, langGroupArr: group })
    const other = group.find(({ ID }) => ID !== removed.ID)
    if (other) await source.openLanguage(other)
    else await close(removed.categoryID)
  }

  const decline = onArticle(async (shown) => {
    const sheet: DialogHandle<true> = dialogs.open(DeclineSheet, { article: shown })
    if (!(await unlessDismissed(sheet))) return
    // Nothing is left of an article whose only version was declined.
    if (shown.currentVersionID === shown.approvalVersion) await leaveRemoved(shown)
    else await reload()
  })

  const discard = onArticle(async (shown) => {
    const isWhole = ['pending', 'declined'].includes(shown.curentVersion.approval)
    const isSure = await askToConfirm({
      headline: isWhole ? t('Discard article', 'handbook') : t('Discard changes', 'handbook'),
      text: isWhole
        ? t('This article will be deleted. Continue?', 'handbook')
        : t('Changes to the article will be deleted. Continue?', 'handbook'),
      cancel: t('No', 'handbook'),
      confirm: t('Yes', 'handbook'),
    })
    if (!isSure) return
    const { articleDeleted } = await handbooks.finallyDecline(shown)
    await (articleDeleted ? leaveRemoved(shown) : reload())
  })

  const deleteItem = onArticle(async (shown) => {
    const isSure = await askToConfirm({
      headline: t('Delete "%title"?', 'handbook', { '%title': shown.curentVersion.title }),
      text: t('Really delete this article for EVERYONE?', 'handbook'),
      confirm: t('Delete', 'handbook'),
      danger: true,
    })
    if (!isSure) return
    await handbooks.delete(shown)
    await leaveRemoved(shown)
  })

  /** Only administrators have a say in whether a marked article goes. */
  const votes = useLoad(async () => {
    const shown = article.value
    if (!shown?.trashUserID || shown.trash) return undefined
    if (!user.getUserIsAdmin(user.get(), shown.zubID)) return undefined
    return handbooks.deletionVotes(shown)
  }, detail)
  const vote = useAction(async (isFor: boolean) => {
    if (!article.value) return
    const { categoryID } = article.value
    await handbooks.voteOnDeletion(article.value, isFor)
    await close(categoryID)
  })

  /** Shows what a version has changed: the proposed one, or the one in force against an earlier one. */
  const compare = useAction(async (how: 'pending' | 'previous' | 'parent') => {
    const shown = article.value
    if (!shown) return
    const { version: number } = shown.curentVersion
    const comparison =
      how === 'parent'
        ? await handbooks.compareToParentVersion(shown, number)
        : await handbooks.compareArticleVersions(
            shown,
            number,
            how === 'pending' ? (shown.pendingVersion?.version ?? number) : number - 1,
          )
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
    if (result === 'changed') await reload()
    else if (result) choice.value = result
  }

  return proxyRefs({
    load: source,
    detail,
    article,
    version,
    view: source.view,
    choice,
    rights,
    langGroup,
    isMemorized: memorize.isMemorized,
    isFavored: memorize.isFavored,
    memorizeActions: memorize.actions,
    ignoring,
    proposal,
    hasApproved: computed(() => proposal.value?.approverIDs.includes(user.get().ID) ?? false),
    votes: votes.data,
    vote,
    compare: proxyRefs(compare),
    showCurrentVersion: source.showCurrentVersion,
    openVersions,
    openLanguage: proxyRefs(useAction(source.openLanguage)),
    approve: thenReload(handbooks.approve),
    decline,
    discard,
    deleteItem,
    confirmReview: thenReload(handbooks.updateReview),
    review: thenReload(handbooks.review),
    observe: thenReload(handbooks.observe),
    ignore: useAction((how: 'ignore' | 'unignore') =>
      ignoreFeature[how](ignoring.value, 'article', { ID: article.value?.ID }),
    ),
  })
}
