import { shallowRef, watch } from 'vue'
import { t } from '@/i18n/lang'
import { dialogs } from '@/ui/dialogs/dialogs'
import { toast } from '@/ui/toast/toast'

/** The folded parts of a form, of which one is open at a time. */
export function useFormFolds<Name extends string>() {
  const openSection = shallowRef<Name>()
  let dropMessage = () => {}
  // What is said about the form would lie over the heading of the sheet.
  watch(
    () => dialogs.top,
    () => dropMessage(),
  )

  function switchAccordionTab(name: Name): void {
    openSection.value = openSection.value === name ? undefined : name
  }

  /** Says that something has to be mended. The first error comes into view by itself, unless `section` hides it. */
  function showErrors(section?: Name, text = t('Please check your input.', 'tasks')): void {
    if (section) openSection.value = section
    dropMessage = toast.error(text)
  }

  return {
    /** The props by which a `FoldSection` is one of them. */
    fold: (name: Name) => ({
      open: openSection.value === name,
      lazy: true,
      'onUpdate:open': () => switchAccordionTab(name),
    }),
    showErrors,
    /** What was said about the last try would be taken for the next one's outcome. */
    dropErrors: (): void => dropMessage(),
  }
}
