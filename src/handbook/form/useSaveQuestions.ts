import { shallowRef, watch } from 'vue'
import { t } from '@/i18n/lang'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import type { ArticleForm } from './model/articleForm'

interface Surroundings {
  isEdit: boolean
  /** A new version is checked for changes. */
  isChecked: boolean
  /** Whether the form says anything else than the version in force. */
  hasChanged: () => boolean
}

/** What may be a mistake, although nothing is missing. */
export function useSaveQuestions(form: ArticleForm, { isEdit, isChecked, hasChanged }: Surroundings) {
  /** A new version without any change is mostly a mistake, so the first try only says so. The second one saves it. */
  const isUnchanged = shallowRef(false)
  let hasChecked = false
  watch(
    () => form,
    () => (isUnchanged.value = false),
    { deep: true },
  )
  function mayBecomeVersion(): boolean {
    if (!form.newVersion || hasChecked || !isChecked) return true
    hasChecked = true
    isUnchanged.value = !hasChanged()
    return !isUnchanged.value
  }

  let isRootMeant = false
  async function mayLieInRoot(): Promise<boolean> {
    if (isEdit || form.category || isRootMeant) return true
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

  return { isUnchanged, mayGoOn: () => mayBecomeVersion() && mayLieInRoot() }
}
