import type { Page } from '@playwright/test'
import { button, topDialog } from './locators'
import { look } from './lookFirst'

/** The names of the buttons that lead to a dialog. Each after the first stands in the dialog before it. */
export type Taps = (string | RegExp)[]

/** The main dialogs, by the name of the screen that they open from. */
export const dialogsOf: Record<string, Taps[]> = {
  home: [['Options'], ['New entry']],
  member: [['Options', 'Moderation']],
  settings: [['Blocked users']],
  tasks: [['Filter'], ['Change status'], ['Create'], ['Options', 'Print as PDF'], ['Options', 'Export']],
  'repair orders': [['Sort'], ['Options', 'Manage repair types'], ['Options', 'Manage data types']],
  'profile settings': [['Crop image'], ['Change password']],
  task: [['Options', 'Memorize'], ['Comment options']],
  'repair order': [
    ['Above the bed.svg'],
    ['Options', 'Park repair'],
    ['Options', 'Report content'],
    ['Options', 'Show on home page'],
  ],
  news: [['Filter'], ['Sort']],
  ideas: [
    ['Options', 'Manage categories'],
    ['Options', 'Export ideas'],
  ],
  moments: [['Change moment']],
  'news post': [['4 persons liked this news.'], ['Options', 'Print as PDF']],
  idea: [['Change status']],
  'handover of a partner': [['Reply to the review']],
  handbook: [
    ['Options', 'Manage categories'],
    ['Options', 'Import articles'],
    ['Options', 'Import from the wiki'],
  ],
  'new article': [['Category']],
  'proposed article': [['Decline'], ['Options', 'Article versions']],
  'new task': [['Select template'], ['Location'], ['Recipients'], ['Deadline']],
  'new repair order': [['Type']],
  reports: [['Options', 'Finished reports']],
  report: [['Edit']],
  'housekeeping overview': [['Filter'], ['Today'], ['Options', 'Manage labels']],
  assets: [['Filter'], ['Options', 'Manage asset types']],
  asset: [['Edit measurement']],
  analytics: [['Filter'], ['Options', 'New cluster']],
  'repair statistics': [['Filter']],
  conversation: [['Message options']],
  cleanings: [['End work']],
  cleaning: [[/^Options for Air the room/]],
}

/**
 * Taps an entry of the menu that is open, and waits until the menu has gone. A busy machine may take the tap later, and the
 * question that follows often has a button of the same name.
 */
export async function tapEntry(page: Page, entry: string | RegExp): Promise<void> {
  const target = button(topDialog(page), entry)
  await look(target)
  const pressed = await target.elementHandle()
  await pressed.tap()
  await pressed.waitForElementState('hidden')
}

/** An entry of the menu in the screen's header. */
export async function chooseOption(page: Page, entry: string | RegExp): Promise<void> {
  await button(page.getByRole('banner'), 'Options').tap()
  await tapEntry(page, entry)
}

export async function openDialog(page: Page, taps: Taps): Promise<void> {
  for (const [index, name] of taps.entries()) {
    const within = index ? topDialog(page) : page
    const opener = button(within, name).first()
    await look(opener)
    const pressed = await opener.elementHandle()
    // A message shows its button only once it has the focus.
    await opener.focus()
    await opener.click()
    // A menu has to be gone before the dialog that it opens can be told from it.
    if (index) await pressed.waitForElementState('hidden')
    await topDialog(page).waitFor()
  }
}
