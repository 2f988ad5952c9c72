import { t } from '@/i18n/lang'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import { correspondingProductIsActive, hasTemplateRight, templatesEnabled, type TemplateKind } from './kinds'
import type { PickerAnswer, PickerOptions } from './picker/pickerRules'
import TemplateSheet from './picker/TemplateSheet.vue'
import type { TemplateRecord } from './templateRecord'
import { deleteTemplate, getTemplateByID } from './templatesApi'

export const templates = {
  templatesEnabled,
  correspondingProductIsActive,
  getTemplateByID,
  canManageTemplates: templatesEnabled,
  canManageTemplateCategories: (kind: string, zubID?: number | null): boolean =>
    hasTemplateRight(kind, 'editCategoryTree', zubID),

  /** The member's choice; nothing when they go back. */
  openTemplateSelectModal(
    type: TemplateKind,
    options: PickerOptions = {},
    zubID?: number,
    category?: number,
  ): Promise<PickerAnswer | undefined> {
    const sheet: DialogHandle<PickerAnswer> = dialogs.open(TemplateSheet, { type, options, zubID, category })
    return unlessDismissed(sheet)
  },

  /** Whether the template was deleted. Rejects when the server does not confirm that. */
  async openTemplateDeleteModal(kind: TemplateKind, template: TemplateRecord): Promise<boolean> {
    const isConfirmed = await askToConfirm({
      headline: `${t('Delete', 'templates')} ${template.title}`,
      text: t('Do you really want do delete this template?', 'templates'),
      confirm: t('Delete', 'templates'),
      cancel: t('Cancel', 'templates'),
      danger: true,
    })
    if (isConfirmed) await deleteTemplate(kind, template)
    return isConfirmed
  },
}
