import type { LabelRecord } from '@/common/housekeeping/setup/labelRecord'
import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import type { LabelScope } from './labelsApi'
import ManageLabelsDialog from './ManageLabelsDialog.vue'

export const manageLabelsModal = {
  /** For the zub and variant that the screen below has selected. Gives the labels when any has changed. */
  open: (scope: LabelScope): DialogHandle<LabelRecord[] | false> =>
    dialogs.open(ManageLabelsDialog, { scope }),
}
