import { userSettings } from '@/core/settings/userSettings'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs } from '@/ui/dialogs/dialogs'
import { lazyDialog } from '@/ui/lazy/lazyDialog'

// Every start has a list, and few members save its filters.
const ManageFiltersSheet = lazyDialog(() => import('./ManageFiltersSheet.vue'))
const SaveFilterSheet = lazyDialog(() => import('./SaveFilterSheet.vue'))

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
