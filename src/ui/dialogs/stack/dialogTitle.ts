import type { OpenDialog } from '../dialogs'

export const titleIdOf = (dialog: OpenDialog | undefined) => `dialog-title-${dialog?.id ?? 0}`

/** What the dialog is headed with on screen. */
export const titleOf = (dialog: OpenDialog): string | undefined =>
  document.getElementById(titleIdOf(dialog))?.textContent.trim() || undefined

/** What it is about: it says so below its title, or stands over the detail of an item. */
export const subjectOf = (dialog: OpenDialog): string | undefined =>
  document.querySelector(`#${titleIdOf(dialog)} + p`)?.textContent.trim() ||
  document.querySelector('#container .item-head h2')?.textContent.trim()
