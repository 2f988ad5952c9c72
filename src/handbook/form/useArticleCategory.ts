import { computed } from 'vue'
import { templatesEnabled } from '@/common/templates/kinds'
import { handbookCategories } from '@/core/reference/handbookCategories'
import { t } from '@/i18n/lang'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import type { ArticleRecord } from '../article/articleRecord'
import type { ArticleForm } from './model/articleForm'
import { approversOf, categoryInvalid } from './model/categoryRules'

type CategoryID = number | null

const pathTo = (ID: CategoryID) => (ID && handbookCategories.getPath(ID)) || []

/** The root of a handbook is no category to choose. */
export const chosenCategory = (ID: CategoryID): CategoryID => (pathTo(ID).length > 1 ? ID : null)

/** Where a stored article lies. A category that has yet to reach this phone counts: an edit must not move the article. */
export const categoryOf = ({ categoryID }: Pick<ArticleRecord, 'categoryID'>): CategoryID =>
  pathTo(categoryID).length === 1 ? null : categoryID || null

export const defaultTemplateOf = (ID: CategoryID): CategoryID =>
  (ID && handbookCategories.findDefaultTemplateID(ID)) || null

interface CategoryOptions {
  /** Where the article lies so far. */
  stored: () => CategoryID
  /** Fills a new article from a template, in place of all that the member has entered. */
  startAnew?: (templateID: number) => Promise<void>
}

/** Where the article belongs, and what comes with the place. */
export function useArticleCategory(form: ArticleForm, { stored, startAnew }: CategoryOptions) {
  const path = computed(() => pathTo(form.category))

  /** A category may bring a template of its own, which the member can start anew from. */
  async function setCategory(category: CategoryID): Promise<void> {
    const before = defaultTemplateOf(form.category)
    form.category = category
    const templateID = defaultTemplateOf(category)
    const isOffered = templateID !== before && templatesEnabled('article', form.zubID)
    if (!startAnew || !templateID || !isOffered) return
    const isSure = await askToConfirm({
      headline: t('Switch category', 'handbook'),
      text: t(
        'You have changed the category to another one that has a different default template. Do you want to load the content of this default template? Warning! In that case, all your inputs will be overwritten!',
        'templates',
      ),
      cancel: t('Keep inputs', 'handbook'),
      confirm: t('Overwrite inputs with default template', 'handbook'),
      danger: true,
    })
    if (isSure) await startAnew(templateID)
  }

  return {
    approvers: computed(() => approversOf(path.value)),
    /** Whoever may edit an article may leave it where it is. */
    isCategoryInvalid: computed(() => form.category !== stored() && categoryInvalid(path.value, form.zubID)),
    setCategory,
  }
}
