import type { OpenDialog } from '../dialogs'

export const titleIdOf = (dialog: OpenDialog | undefined) => `dialog-title-${dialog?.id ?? 0}`

const textAt = (selector: string) => document.querySelector(selector)?.textContent.trim()

/** What the dialog is headed with on screen. */
export const titleOf = (dialog: OpenDialog): string | undefined =>
  textAt(`#${titleIdOf(dialog)}`) || undefined

/** That of the item whose page is open. */
export const itemTitle = () => textAt('#container .item-head h2')

/** What it is about: the item over whose detail it stands, as many have the same points, and what it says below its title. */
export function subjectOf(dialog: OpenDialog): string | undefined {
  const names = new Set([itemTitle(), textAt(`#${titleIdOf(dialog)} + p`)])
  return [...names].filter(Boolean).join(': ') || undefined
}
