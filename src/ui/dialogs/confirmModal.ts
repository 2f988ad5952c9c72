import { dialogs as nativeDialogs } from '@/platform/dialogs'
import type { ConfirmButton, ConfirmDialogConfig } from './confirmConfig'
import ConfirmDialog from './ConfirmDialog.vue'
import { DialogDismissed } from './DialogDismissed'
import { dialogs } from './dialogs'

export interface ConfirmHandle<Button extends ConfirmButton = ConfirmButton> {
  /** The very object of `buttons` that was chosen. Rejects with `DialogDismissed` when none was. */
  readonly result: Promise<Button>
  /** The chosen button, once there is one. */
  btn?: Button
  /** The phone's own dialog cannot be taken off the screen: there, these two only settle the result. */
  close(button: Button): void
  dismiss(reason?: string): void
}

function openNative<Button extends ConfirmButton>(
  config: ConfirmDialogConfig<Button>,
): ConfirmHandle<Button> {
  let close: (button: Button) => void
  let fail: (reason: unknown) => void
  const result = new Promise<Button>((...settlers) => ([close, fail] = settlers))
  const handle: ConfirmHandle<Button> = {
    result,
    close: (button) => close(button),
    dismiss: (reason = 'dialog canceled') => fail(new DialogDismissed(reason)),
  }

  const lines = (config.description ?? []).map(({ content }) => `${content} `)
  nativeDialogs
    .confirm({
      message: (config.text ?? '') + lines.join(''),
      title: config.title ?? config.headline,
      buttons: config.buttons.map(({ text }) => text),
    })
    .then((position) => {
      const button = config.buttons[position - 1]
      if (button) handle.close(button)
      else handle.dismiss()
    })
    .catch((error: unknown) => fail(error))
  return handle
}

function openInApp<Button extends ConfirmButton>(config: ConfirmDialogConfig<Button>): ConfirmHandle<Button> {
  const { outlivesScreen, rank } = config
  const options = { outlivesScreen, rank }
  const dialog = dialogs.open<typeof ConfirmDialog, Button>(ConfirmDialog, { config }, options)
  return {
    result: dialog.result.catch((error: unknown) => {
      // Back and Escape are this dialog's cancel.
      const cancelled =
        error instanceof DialogDismissed && ['backPressed', 'escape key press'].includes(error.reason)
      throw cancelled ? new DialogDismissed('x clicked') : error
    }),
    close: (button) => void dialog.close(button),
    dismiss: (reason = 'x clicked') => void dialog.dismiss(reason),
  }
}

function noteChoice<Button extends ConfirmButton>(handle: ConfirmHandle<Button>): ConfirmHandle<Button> {
  handle.result.then(
    (button) => (handle.btn = button),
    () => undefined,
  )
  return handle
}

/** Asks the member a question with a set of buttons. */
export const confirmModal = {
  /** In the phone's own dialog where there is one; that shows no markup, styles or check box. */
  open<Button extends ConfirmButton>(config: ConfirmDialogConfig<Button>): ConfirmHandle<Button> {
    return noteChoice(nativeDialogs.isAvailable && !config.rank ? openNative(config) : openInApp(config))
  },

  /** For what cannot do without its check box or markup, and for what the app may take off the screen again. */
  openInApp<Button extends ConfirmButton>(config: ConfirmDialogConfig<Button>): ConfirmHandle<Button> {
    return noteChoice(openInApp(config))
  },
}
