import type { NewEntry } from '@/common/sending/newEntry'
import type { SaveDraft } from '@/common/form/item/saveAsDraft'
import type { SavedItem, SaveExtras } from '@/common/form/item/useItemSave'
import { readMoved } from '@/common/sending/movedItems'
import { defaultTemplateID } from '@/common/templates/kinds'
import { routeParams } from '@/core/navigation/routeParams'
import { handbookCategories } from '@/core/reference/handbookCategories'
import { user } from '@/core/session/user'
import { t } from '@/i18n/lang'
import { isListedAs, textOnOneLine } from '@/ui/markup/inert'
import type { ArticleRecord } from '../article/articleRecord'
import { handbooks } from '../article/handbooks'
import type { ArticleForm } from './model/articleForm'
import { saveBodyOf } from './model/saveBody'

/** What every save of the form sends, besides its own flags. */
function bodyOf(form: ArticleForm, { ticket, templateID }: SaveExtras) {
  const usedID = templateID ?? defaultTemplateID('article', form.zubID)
  return { ...saveBodyOf(form), ticket, templateID: usedID || undefined }
}

export const toSaved = (article: ArticleRecord): SavedItem => ({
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

/** The member's own in the article's category, or moved to another one since. */
export const newestArticles: NewEntry<SavedItem, ArticleForm> = {
  kind: 'article',
  async read(said, newestID) {
    const categoryID = said.category ?? handbookCategories.get(said.zubID)?.ID
    const listed = await handbooks.newestIn({ zubID: said.zubID, categoryID }, newestID)
    const moved = await readMoved({
      route: '/handbooks/detail',
      newestID,
      besides: listed.map(({ ID }) => ID),
      read: async (ID) => (await handbooks.detail(ID)).article,
    })
    return [...listed, ...moved].flatMap((article) => {
      const { title, text, createrID, createTime } = article.pendingVersion ?? article.curentVersion
      const isSame = (other: ArticleForm) =>
        title.trim() === other.title.trim() && isListedAs(other.text, text)
      if (createrID !== user.get().ID || (moved.includes(article) && !isSame(said))) return []
      return {
        ID: article.ID,
        isSame,
        title,
        words: textOnOneLine(text),
        place: handbookCategories.find(article.categoryID)?.name,
        time: createTime,
        saved: toSaved(article),
      }
    })
  },
}

/** The versions that the member has made of an article since the form was filled with what `known` says. */
export const newestVersions = (
  article: { ID: number },
  known: ArticleRecord | undefined,
): NewEntry<SavedItem> => ({
  // The hidden article of a draft has versions of its own.
  newestID: known?.ID === article.ID ? (known.pendingVersion ?? known.curentVersion).version : undefined,
  async read() {
    const [detail, versions] = await Promise.all([
      handbooks.detail(article.ID),
      handbooks.getArticleVersions(article),
    ])
    return versions
      .filter(({ createrID }) => createrID === user.get().ID)
      .map(({ version, title, createTime }) => ({
        ID: version,
        isSame: () => true,
        title,
        place: t('Version %number', 'handbook', { '%number': version }),
        date: createTime,
        saved: toSaved(detail.article),
      }))
  },
})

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
