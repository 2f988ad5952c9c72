import type { OpenDialog } from '../dialogs'

export const titleIdOf = (dialog: OpenDialog | undefined) => `dialog-title-${dialog?.id ?? 0}`

/** What the dialog is headed with on screen. */
export const titleOf = (dialog: OpenDialog): string | undefined =>
  document.getElementById(titleIdOf(dialog))?.textContent.trim() || undefined
