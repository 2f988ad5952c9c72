import type { ReadNewest } from '@/common/form/sendOnce'
import type { SaveDraft } from '@/common/form/saveAsDraft'
import type { SavedItem, SaveExtras } from '@/common/form/useItemSave'
import { defaultTemplateID } from '@/common/templates/kinds'
import { routeParams } from '@/core/navigation/routeParams'
import { handbookCategories } from '@/core/reference/handbookCategories'
import { user } from '@/core/session/user'
import { t } from '@/i18n/lang'
import type { ArticleRecord } from '../article/articleRecord'
import { handbooks } from '../article/handbooks'
import type { ArticleForm } from './model/articleForm'
import { saveBodyOf } from './model/saveBody'

/** What every save of the form sends, besides its own flags. */
function bodyOf(form: ArticleForm, { ticket, templateID }: SaveExtras) {
  const usedID = templateID ?? defaultTemplateID('article', form.zubID)
  return { ...saveBodyOf(form), ticket, templateID: usedID || undefined }
}

const toSaved = (article: ArticleRecord): SavedItem => ({
  answer: article,
  saved: { record: article, ref: { itemType: 'article', ID: article.ID } },
})

/** Changes the article with that ID, or makes a new one. */
export async function saveArticle(
  form: ArticleForm,
  ID: number | undefined,
  { isEdit, ...extras }: SaveExtras & { isEdit: boolean },
): Promise<SavedItem> {
  const article = await handbooks.save(ID, {
    ...bodyOf(form, extras),
    editFromArticleReview: routeParams.get('editFromArticleReview'),
    // If it is still in doubt by now, the version is there, and only changes.
    ...(isEdit && form.newVersion && !extras.isInDoubt && { newVersion: true }),
  })
  return article ? toSaved(article) : { answer: {} }
}

/** The member's own in the article's category. */
export function newestArticles({ zubID, category }: ArticleForm): ReadNewest<SavedItem> {
  const categoryID = category ?? handbookCategories.get(zubID)?.ID
  return async () =>
    (await handbooks.newestIn({ zubID, categoryID })).flatMap((article) => {
      const { title, createrID, createTime } = article.pendingVersion ?? article.curentVersion
      const isOwn = createrID === user.get().ID
      return isOwn ? { ID: article.ID, title, time: createTime, saved: toSaved(article) } : []
    })
}

/** The versions that the member has made of an article. */
export const newestVersions =
  (article: { ID: number }): ReadNewest<SavedItem> =>
  async () => {
    const [detail, versions] = await Promise.all([
      handbooks.detail(article.ID),
      handbooks.getArticleVersions(article),
    ])
    return versions
      .filter(({ createrID }) => createrID === user.get().ID)
      .map(({ version, title, createTime }) => ({
        ID: version,
        title,
        place: t('Version %number', 'handbook', { '%number': version }),
        time: createTime,
        saved: toSaved(detail.article),
      }))
  }

/** Saves the form as the hidden item of its draft. */
export async function saveArticleDraft(
  form: ArticleForm,
  ...[ID, { isOfItem, ...extras }]: Parameters<SaveDraft>
): ReturnType<SaveDraft> {
  const article = await handbooks.save(ID, {
    ...bodyOf(form, extras),
    type: 'TEMPLATE',
    isDraft: true,
    ...(isOfItem && { createFromArticle: true }),
  })
  if (!article) throw new Error('The answer names no draft')
  return { item: { ID: article.ID, zubID: article.zubID, categoryID: article.categoryID, title: form.title } }
}
