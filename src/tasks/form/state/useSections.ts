import { shallowRef } from 'vue'
import { t } from '@/i18n/lang'
import { toast } from '@/ui/toast/toast'
import type { FormErrors } from '../model/validate'

export type SectionName =
  | 'accordionDeadline'
  | 'accordionRemind'
  | 'accordionOptional'
  | 'accordionObservers'
  | 'accordionNotifications'
  | 'accordionEscalation'

/** Of the folded parts of the form one is open at a time. */
export function useSections() {
  const openSection = shallowRef<SectionName>()

  return {
    openSection,

    switchAccordionTab: (name: SectionName): void => {
      openSection.value = openSection.value === name ? undefined : name
    },

    showErrors: (errors: FormErrors): void => {
      if (errors.publishTime) openSection.value = 'accordionOptional'
      else if (errors.deadline) openSection.value = 'accordionDeadline'
      toast.error(t('Please check your input.', 'tasks'))
    },
  }
}
