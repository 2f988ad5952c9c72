/*
 * Loads one article, keeps it current and works out what of it is on show. The ID is a ref that
 * the reading, the matching of references and the marking as read all use, so another language can
 * take over without a new screen. A choice can replace the version that the member would see
 * first; version, attachments and translation follow it. Each new detail clears the choice.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import { useItemDetail } from '@/common/item/useItemDetail'
import { absenceOf, type Absence } from '@/core/http/meansNotFound'
import { HttpFailure } from '@/core/http/request'
import { useLoadOnce } from '@/core/http/useLoad'
import { user } from '@/core/session/user'
import { toNumber } from '@/lib/wire'
import { disableNotifications } from '@/shell/items/itemRead'
import { idOf, typeOf } from '@/shell/items/itemRef'
import { openActivity } from '@/shell/items/openActivity'
import { alert } from '@/shell/screen/alert'
import { useTranslation } from '@/shell/translation/useTranslation'
import { absenceText, NoArticleError, versionFor, type ArticleDetail } from '../article/articleAnswer'
import { hasPendingVersion, type ArticleRecord, type ArticleVersionRecord } from '../article/articleRecord'
import { handbooks } from '../article/handbooks'

export function absenceIn(failure: unknown): Absence | undefined {
  // The server's own refusals are told apart by their info: a missing article counts as gone, any
  // other as forbidden.
  if (failure instanceof NoArticleError) return failure.info === 'article_not_found' ? 'gone' : 'forbidden'
  return failure instanceof HttpFailure && failure.status === 401 ? 'forbidden' : absenceOf(failure)
}

/** What is on show in place of the version that the member would see first. */
export interface Choice {
  version?: ArticleVersionRecord
  /** Markup in which the changes are marked. */
  comparison?: string
  /** The changes are those that wait for an approval. */
  isPending?: boolean
}

/** One article, kept current. Another language may take its place: from then on that is the article. */
export function useArticleItem(routeID: number, isHelpZub: string, close: () => unknown) {
  const ID = ref(routeID)
  // The loaded detail takes precedence over the route's value. As detail is declared further down,
  // this must not be called before setup has passed that line.
  const origin = (): boolean | string => detail.value?.isHelpZub ?? (isHelpZub || false)
  const source = useItemDetail<ArticleDetail>({
    read: () => handbooks.detail(ID.value, origin()),
    everyReadCounts: true,
    // Uses the route's value directly instead of origin, and so does not depend on detail.
    cachedRead: () => handbooks.cachedDetail(ID.value, isHelpZub || false),
    isAbout: (reference) => typeOf(reference) === 'article' && toNumber(idOf(reference)) === ID.value,
    markRead: () => disableNotifications('article', ID.value),
    onFailure(failure) {
      const absence = absenceIn(failure)
      // Failures that do not mean absence end here: the screen stays open and no alert appears.
      if (!absence) return
      void alert(absenceText(absence === 'gone'))
      close()
    },
  })
  const detail = source.data
  const article = computed(() => detail.value?.article)

  const choice = shallowRef<Choice>({})
  // The choice belongs to the answer it was made from. Clearing it synchronously keeps an old
  // version from being read with a new detail, and a choice made straight after the answer from
  // being wiped by a late reset.
  watch(detail, () => (choice.value = {}), { flush: 'sync' })
  const version = computed(
    () => choice.value.version ?? (detail.value && versionFor(detail.value, user.get().ID)),
  )
  /** Only the version in force may leave its files to the article. */
  const attachments = computed(() => {
    // An older version without files shows none, since the article's files might not have belonged
    // to it.
    const own = version.value?.attachements ?? []
    const isInForce = version.value?.version === article.value?.curentVersion.version
    return isInForce && !own.length ? (detail.value?.attachements ?? []) : own
  })
  const translation = useTranslation({
    item() {
      if (!article.value || !version.value) return undefined
      const { title, text, tags } = version.value
      // A comparison replaces the text here as well, so the translation covers what is on show.
      const showVersion = { title, text: choice.value.comparison ?? text }
      return { ID: ID.value, zubID: article.value.zubID, showVersion, tags }
    },
    itemType: 'article',
    isHelpZub: () => detail.value?.isHelpZub ?? false,
  })

  /** Ends a comparison, or the look at an old version. */
  function showCurrentVersion(): void {
    if (!detail.value) return
    const { curentVersion, pendingVersion } = detail.value.article
    // Those who may approve and the author of the pending version get to see it; everyone else
    // gets the version in force.
    const isConcerned = detail.value.rights.approve || pendingVersion?.createrID === user.get().ID
    const isShown = hasPendingVersion(detail.value.article) && isConcerned
    choice.value = { version: isShown ? pendingVersion : curentVersion }
  }

  const { data: langGroup } = useLoadOnce(
    () =>
      article.value?.langGroup && !detail.value?.isHelpZub
        ? handbooks.langGroup(article.value)
        : Promise.resolve([]),
    // With each answer: one of them may be gone by then.
    detail,
  )

  async function openLanguage(other: ArticleRecord): Promise<void> {
    // An article in another category is opened as an item of its own, and this one keeps its ID.
    if (other.categoryID !== article.value?.categoryID) {
      await openActivity({ itemType: 'article', itemID: other.ID })
      return
    }
    // Read before anything is switched: if this fails, the present article stays whole. The ID
    // then changes before the new detail is shown, so that whatever reacts to the detail already
    // finds the matching ID.
    const loaded = await handbooks.detail(other.ID, origin())
    ID.value = other.ID
    source.show(loaded)
  }

  return {
    ...source,
    detail,
    article,
    choice,
    version,
    attachments,
    translation,
    showCurrentVersion,
    langGroup,
    openLanguage,
  }
}
