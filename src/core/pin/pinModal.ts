import { type DialogHandle, dialogs } from '@/ui/dialogs/dialogs'
import type { PinAnswer, PinChanger, PinConfig } from './pinConfig'
import PinDialog from './PinDialog.vue'

let changePin: PinChanger | undefined

/** The keypad dialog: for unlocking the app, and for entering a new PIN. */
export const pinModal = {
  open: (config: PinConfig = {}): DialogHandle<PinAnswer> =>
    dialogs.open(PinDialog, { config, changePin }, { persistent: config.cannotCancel, rank: config.rank }),

  /** Lets a member who is asked for their PIN set a new one instead. */
  setPinChanger(changer: PinChanger): void {
    changePin = changer
  },
}
