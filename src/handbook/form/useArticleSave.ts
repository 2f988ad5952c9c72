import { computed, shallowRef, watch } from 'vue'
import type { FormUploads } from '@/common/form/formUploads'
import { openSaved } from '@/common/form/openSaved'
import { useFormErrors } from '@/common/form/useFormErrors'
import { useFormSubmit } from '@/common/form/useFormSubmit'
import type { DraftHost } from '@/common/templates/form/useDraftSaving'
import type { FormTemplates } from '@/common/templates/form/useFormTemplates'
import { defaultTemplateID } from '@/common/templates/kinds'
import { routeParams } from '@/core/navigation/routeParams'
import { zubs } from '@/core/zubs/zubs'
import { t } from '@/i18n/lang'
import { toNumber } from '@/lib/wire'
import { announceSave } from '@/shell/items/itemEvents'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import type { ArticleRecord } from '../article/articleRecord'
import { handbooks } from '../article/handbooks'
import type { ArticleForm } from './model/articleForm'
import { saveBodyOf } from './model/saveBody'
import { validateArticle, type ArticleErrors } from './model/validate'

/** What every save of the form sends, besides its own flags. */
function bodyOf(form: ArticleForm, templates: FormTemplates) {
  const templateID = templates.templateID.value ?? defaultTemplateID('article', form.zubID)
  return { ...saveBodyOf(form), templateID: templateID || undefined }
}

/**
 * Saves the form, unchecked, as the hidden item of its draft. `templates` is a getter, because it can be made only
 * after this function, which it takes.
 */
export function articleDraftSaver(
  form: ArticleForm,
  { isEdit, templates }: { isEdit: boolean; templates: () => FormTemplates },
): DraftHost['submitForTemplate'] {
  return async ({ hiddenItemID, ticket }) => {
    const { template, lastSavedDraft } = templates()
    const isFromItem = isEdit && !(template.value && lastSavedDraft.value)
    const { ID, zubID, categoryID } = await handbooks.save(hiddenItemID, {
      ...bodyOf(form, templates()),
      ...{ ticket, type: 'TEMPLATE', isDraft: true },
      ...(isFromItem && { createFromArticle: true }),
    })
    return { item: { ID, zubID, categoryID, title: form.title } }
  }
}

interface SaveOptions {
  /** The article that the address names: for a draft of an edit, its hidden item. */
  editID: number | undefined
  files: FormUploads
  templates: FormTemplates
  categoryInvalid: () => boolean
  /** Whether the form says anything else than the version in force. */
  hasChanged: () => boolean
  /** Leads the member to what has to be mended. */
  onInvalid: (errors: ArticleErrors, text: string) => void
}

/** Checks and saves the article, and opens it in the form's place. */
export function useArticleSave(form: ArticleForm, options: SaveOptions) {
  const { editID, files, templates, categoryInvalid, hasChanged, onInvalid } = options
  const originalID = toNumber(templates.originalPostID) || editID
  const changedID = templates.draftMergeConflict ? undefined : originalID

  const needsComment = computed(
    () => editID !== undefined && zubs.get()[form.zubID]?.versionCommentsRequired === 'Y',
  )
  const editFromArticleReview = routeParams.get('editFromArticleReview')

  const { errors, isValid, tellFailure } = useFormErrors<keyof ArticleErrors>({
    input: [() => form, files.uploadApi],
    validate: () =>
      validateArticle(form, {
        hasFiles: files.uploadApi.value.visibleCount > 0,
        needsComment: needsComment.value,
        categoryInvalid: categoryInvalid(),
      }),
    serverFields: { title: 'title', text: 'text', tags: 'tags' },
    invalidText: () => t('The form is not valid. Please check the highlighted areas.', 'news'),
    onInvalid,
  })

  /** A new version without any change is mostly a mistake, so the first try only says so. The second one saves it. */
  const isUnchanged = shallowRef(false)
  let hasChecked = false
  watch(
    () => form,
    () => (isUnchanged.value = false),
    { deep: true },
  )
  function mayBecomeVersion(): boolean {
    const isChecked = form.newVersion && !hasChecked && !templates.originalPostID
    if (!isChecked) return true
    hasChecked = true
    isUnchanged.value = !hasChanged()
    return !isUnchanged.value
  }

  let isRootMeant = false
  async function mayLieInRoot(): Promise<boolean> {
    if (editID || form.category || isRootMeant) return true
    isRootMeant = await askToConfirm({
      headline: t('No category', 'handbook'),
      text: t(
        'Warning! This article doesnt have a category selected. Do you want to save it to the main category?',
        'handbook',
      ),
      confirm: t('Save in main category', 'handbook'),
      danger: true,
    })
    return isRootMeant
  }

  async function send(): Promise<ArticleRecord> {
    const ticket = await files.ticketFor({ isDraft: false })
    return handbooks.save(changedID, {
      ...bodyOf(form, templates),
      ...{ ticket, editFromArticleReview },
      ...(originalID && form.newVersion && { newVersion: true }),
    })
  }

  const saving = useFormSubmit({
    isValid: () => isValid() && mayBecomeVersion() && mayLieInRoot(),
    uploads: files.uploadApi,
    templates,
    send,
    onFailure: tellFailure,
    onSaved: (article) => announceSave(article, { isNew: !changedID }),
    leave: ({ ID }) => openSaved({ itemType: 'article', ID }, { isNew: !originalID }),
  })

  return { errors, needsComment, isUnchanged, ...saving }
}
