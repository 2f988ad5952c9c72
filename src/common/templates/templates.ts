import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import { correspondingProductIsActive, hasTemplateRight, templatesEnabled, type TemplateKind } from './kinds'
import type { PickerAnswer, PickerOptions } from './picker/pickerRules'
import TemplateSheet from './picker/TemplateSheet.vue'
import { getTemplateByID } from './templatesApi'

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
}
