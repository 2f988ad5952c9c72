import type { Locator, Page } from '@playwright/test'

type Scope = Page | Locator

// A name given as text has to match in full.
export const button = (within: Scope, name: string | RegExp) =>
  within.getByRole('button', { name, exact: true })
export const field = (within: Scope, label: string) => within.getByLabel(label, { exact: true })
export const heading = (within: Scope, name: string) => within.getByRole('heading', { name, exact: true })

/** The row of an item, by the words that it begins with. */
export const itemRow = (within: Scope, start: string) =>
  within.locator('.item-row').filter({ hasText: new RegExp(`^${start}`) })

/** A row that is one button, by the words that it begins with. */
export const rowButton = (within: Scope, start: string) => button(within, new RegExp(`^${start}`))

export const topDialog = (page: Page) => page.getByRole('dialog').last()
export const screenTitle = (page: Page) => page.getByRole('heading', { level: 1 })
export const screenRows = (page: Page) => page.getByRole('main').getByRole('listitem')
export const bell = (page: Page) => button(page.getByRole('banner'), /^Notifications/)
/** Also that for messages to a guest. */
export const commentForm = (page: Page) => page.getByRole('form', { name: /^Write a (comment|message)$/ })
export const statusStep = (page: Page, name: string) =>
  button(page.getByRole('group', { name: 'Status' }), name)
