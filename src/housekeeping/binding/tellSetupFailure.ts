import type { BasicSettingsType } from '@/common/housekeeping/variant'
import { dialogs } from '@/ui/dialogs/dialogs'
import SetupErrorDialog from './SetupErrorDialog.vue'

let isOpen = false

/** For the screens that can't do without the set-up state. Of several failures at once the first is told. */
export function tellSetupFailure(type: BasicSettingsType, failure: unknown): void {
  if (isOpen) return
  isOpen = true
  const close = () => (isOpen = false)
  dialogs.open(SetupErrorDialog, { type, failure }).result.then(close, close)
}
