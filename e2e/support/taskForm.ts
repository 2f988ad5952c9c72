/*
 * Fills in and submits the app's forms as a member does, and looks up in the demo server what was
 * stored. The helpers for fields, quests and files work on a form that is open already; `save`
 * comes last, and `stored` then reads the tasks by their title.
 */
import type { Locator, Page } from '@playwright/test'
import { drawPicture } from '../../demo-server/files/pictures'
import type { DemoServer } from '../../demo-server/server'
import { tasksOf } from '../../demo-server/tasks/store'
import { button } from './locators'
import { expect } from './test'

export const photo = (name: string) => ({
  name,
  mimeType: 'image/svg+xml',
  content: drawPicture('room', name),
})

export const titleField = (page: Page) => page.getByRole('textbox', { name: 'Title', exact: true })

/** Every stored occurrence of that title, hidden items included, by day. */
export const stored = ({ demo }: DemoServer, title: string) =>
  tasksOf(demo)
    .filter((task) => task.title === title)
    .sort((a, b) => a.dayID - b.dayID)

export async function pick(
  page: Page,
  field: string,
  name: string,
  within: Page | Locator = page,
): Promise<void> {
  await button(within, field).click()
  const sheet = page.getByRole('dialog')
  // The search narrows the list, so that the entry need not be scrolled to.
  await sheet.getByRole('searchbox').fill(name)
  // Until the list has loaded, it has only the words as typed.
  const entry = { has: page.getByText(name, { exact: true }), hasNotText: 'Use as typed' }
  await sheet.locator('button', entry).first().click()
  // Recipients can be several, so a tap on one leaves the sheet open until "Done".
  if (field === 'Recipients') await sheet.getByRole('button', { name: /^Done/ }).click()
  await expect(sheet).toHaveCount(0)
}

export async function addQuest(page: Page, kind: RegExp, text: string): Promise<void> {
  const editor = page.locator('.checklist-editor')
  await editor.getByRole('button', { name: kind }).last().click()
  // The tap before has added a quest at the end, so the last text box is the new one.
  await editor.getByRole('textbox').last().fill(text)
}

export async function attachFile(page: Page, name: string, tap = 'Upload file'): Promise<void> {
  // Listens before the tap, as the event could otherwise pass unheard. It is awaited only after
  // the tap that causes it.
  const chooser = page.waitForEvent('filechooser')
  await button(page, tap).click()
  const { content, ...file } = photo(name)
  await (await chooser).setFiles({ ...file, buffer: Buffer.from(content) })
  await expect(button(page, `Remove ${name}`)).toBeVisible()
}

/** Taps the form's one submit button, and waits until the form has given way to the saved item. */
export async function save(page: Page, label: string | RegExp = /^(Send|Save)$/): Promise<void> {
  await button(page, label).click()
  await expect(page.locator('.form-screen')).toHaveCount(0)
}
