/*
 * Puts template lookups and the template picker behind one object; the picker opens as a dialog
 * whose handle is turned into a promise for the answer.
 */
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import { templatesEnabled, type TemplateKind } from './kinds'
import type { PickerAnswer, PickerOptions } from './picker/pickerRules'
import TemplateSheet from './picker/TemplateSheet.vue'
import { getTemplateByID } from './templatesApi'

export const templates = {
  templatesEnabled,
  getTemplateByID,
  canManageTemplates: templatesEnabled,

  /** The member's choice; nothing when they go back. */
  openTemplateSelectModal(
    type: TemplateKind,
    options: PickerOptions = {},
    zubID?: number,
    category?: number,
  ): Promise<PickerAnswer | undefined> {
    const sheet: DialogHandle<PickerAnswer> = dialogs.open(TemplateSheet, { type, options, zubID, category })
    // Going back resolves instead of rejecting, so callers have to check for `undefined`.
    return unlessDismissed(sheet)
  },
}
