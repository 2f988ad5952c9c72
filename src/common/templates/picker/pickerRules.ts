import { t } from '@/i18n/lang'
import type { Choice } from '@/ui/fields/choice'
import type { TemplateKind } from '../kinds'
import type { TemplateRecord } from '../templateRecord'
import type { TemplateOrder } from '../templatesApi'

export interface PickerOptions {
  /** No "create" action, whatever the member's rights. */
  cannotCreate?: boolean
  /** Only templates that can be used in the given zub. */
  lockZub?: boolean
  /** The list is for managing: it comes with the member's rights, and offers deleting. */
  isEditing?: boolean
}

export interface PickerProps {
  type: TemplateKind
  options: PickerOptions
  zubID?: number
  category?: number
}

export interface PickerAnswer {
  /** Null with `createTemplate`. */
  template: TemplateRecord | null
  createTemplate?: true
  zubID?: number
  cat?: number
}

export function sortChoices(): Choice<TemplateOrder>[] {
  return [
    { value: 'titleAsc', label: t('Title (ascending)', 'templates') },
    { value: 'titleDesc', label: t('Title (descending)', 'templates') },
    { value: 'createTimeAsc', label: t('Creation (ascending)', 'templates') },
    { value: 'createTimeDesc', label: t('Creation (descending)', 'templates') },
  ]
}
