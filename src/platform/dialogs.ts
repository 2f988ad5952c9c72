import { appLock } from '@/lib/appLock'
import { hasPlugin } from './bridge'
import { PhoneExtras } from './phoneExtras'

interface NativeAlert {
  message: string
  title?: string
  button?: string
}

interface NativeConfirm {
  message: string
  title?: string
  buttons: string[]
}

interface DialogsPort {
  /** Whether the phone's own dialogs are there. Without them the page's blocking ones stand in. */
  isAvailable: boolean
  /** Resolves when the alert has been closed. */
  alert(options: NativeAlert): Promise<void>
  /** The position of the chosen button, counted from 1; 0 when the dialog was closed without a choice. */
  confirm(options: NativeConfirm): Promise<number>
}

const phone: DialogsPort = {
  isAvailable: true,
  async alert({ message, title = '', button }) {
    const { Dialog } = await import('@capacitor/dialog')
    await Dialog.alert({ message, title, buttonTitle: button })
  },
  // The dialog plugin's own confirm has two buttons only, and reports the back key as the first of them.
  async confirm({ message, title = '', buttons }) {
    return (await PhoneExtras.confirm({ message, title, buttons })).position
  },
}

const browser: DialogsPort = {
  isAvailable: false,
  alert({ message }) {
    window.alert(message)
    return Promise.resolve()
  },
  confirm: ({ message, buttons }) => Promise.resolve(window.confirm(message) ? buttons.length : 0),
}

const adapter = hasPlugin('Dialog') && hasPlugin('PhoneExtras') ? phone : browser

export const dialogs: DialogsPort = {
  isAvailable: adapter.isAvailable,
  alert: (options) => appLock.ask(() => adapter.alert(options), undefined),
  confirm: (options) => appLock.ask(() => adapter.confirm(options), 0),
}
