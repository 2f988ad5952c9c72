import { nextTick, shallowRef } from 'vue'
import { t } from '@/i18n/lang'
import { scrollToSelector } from '@/shell/screen/scrolling'
import { toast } from '@/ui/toast/toast'

/** The folded parts of a form, of which one is open at a time. */
export function useFormFolds<Name extends string>() {
  const openSection = shallowRef<Name>()

  function switchAccordionTab(name: Name): void {
    openSection.value = openSection.value === name ? undefined : name
  }

  return {
    openSection,
    switchAccordionTab,

    /** The props by which a `FoldSection` is one of them. */
    fold: (name: Name) => ({
      open: openSection.value === name,
      lazy: true,
      'onUpdate:open': () => switchAccordionTab(name),
    }),

    /** Leads to the first field that has to be mended, which may be folded away in `section`. */
    async showErrors(section?: Name, text = t('Please check your input.', 'tasks')): Promise<void> {
      if (section) openSection.value = section
      toast.error(text)
      await nextTick()
      scrollToSelector('.form-screen :is([aria-invalid="true"], [role="alert"])', 120)
    },
  }
}
