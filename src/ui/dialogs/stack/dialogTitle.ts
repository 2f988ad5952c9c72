import type { OpenDialog } from '../dialogs'

export const titleIdOf = (dialog: OpenDialog | undefined) => `dialog-title-${dialog?.id ?? 0}`

const textAt = (selector: string) => document.querySelector(selector)?.textContent.trim()

/** What the dialog is headed with on screen. */
export const titleOf = (dialog: OpenDialog): string | undefined =>
  textAt(`#${titleIdOf(dialog)}`) || undefined

/** What it is about: the item over whose detail it stands, as many have the same points, and what it says below its title. */
export function subjectOf(dialog: OpenDialog): string | undefined {
  const names = new Set([textAt('#container .item-head h2'), textAt(`#${titleIdOf(dialog)} + p`)])
  return [...names].filter(Boolean).join(': ') || undefined
}
