/*
 * Opens the dialog for one label after reading what it needs: the zub's setting groups and its
 * set-up with the routines. Both must have arrived first, because the room types on offer are
 * worked out from the groups that belong to those routines.
 */
import { qvFinishSetup } from '@/common/housekeeping/qvFinishSetup'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import { settingGroups } from '../../resources/settingGroups'
import EditLabelDialog from './EditLabelDialog.vue'
import type { EditLabelOptions } from './labelDraft'
import { roomTypesOf } from './roomTypes'
import type { EditLabelResult } from './useEditLabel'

async function open(options: EditLabelOptions): Promise<EditLabelResult> {
  // The reads run side by side. If either fails, open rejects and no dialog appears.
  const [handle, { routines }] = await Promise.all([
    settingGroups.getForZub(options.zubID),
    qvFinishSetup.read(options),
  ])
  const groups = handle.getByRoutineIDs(routines.map(({ ID }) => ID))
  const editor: DialogHandle<EditLabelResult> = dialogs.open(EditLabelDialog, {
    options,
    roomTypes: roomTypesOf(groups, options.basicSettingsType),
    // Goes through the whole of open again, with reads and a dialog of its own, for the same label
    // options.
    openCopy: () => open({ ...options, makeCopy: true }),
  })
  // A dismissed dialog is no failure: the caller gets a result that says nothing has changed.
  return (await unlessDismissed(editor)) ?? { labelsChanged: false }
}

/** Creates, edits or copies one label. Rejects when the zub's room types cannot be read. */
export const editLabelModal = { open }
