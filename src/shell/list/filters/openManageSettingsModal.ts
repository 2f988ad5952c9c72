import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs } from '@/ui/dialogs/dialogs'
import ManageFiltersSheet from './ManageFiltersSheet.vue'
import SaveFilterSheet from './SaveFilterSheet.vue'
import { userSettings } from '@/core/settings/userSettings'

interface ManageOptions {
  module: string
  /** The payload to save under a new name. Without it the dialog manages the existing records. */
  settings?: unknown
}

/** The saved-filter dialog. Resolves, once it has closed, when `userSettings` shows what was changed. */
export async function openManageSettingsModal({ module, settings }: ManageOptions): Promise<void> {
  await unlessDismissed(
    settings
      ? dialogs.open(SaveFilterSheet, { module, settings })
      : dialogs.open(ManageFiltersSheet, { module }),
  )
  await userSettings.refresh()
}
