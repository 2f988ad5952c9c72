/*
 * Lets two phones of the same login edit one item at once: each changes a different field, both
 * save, and both changes must be there afterwards. The second phone then deletes the item, and the
 * first has to hear of it on saving, yet keep what was typed. KINDS picks the screens from the
 * shared list, and a test is made for each.
 */
import type { Page } from '@playwright/test'
import { button, openOption, topDialog } from '../support/locators'
import { screens } from '../support/screens'
import { save } from '../support/taskForm'
import { expect, logIn, test } from '../support/test'

const titleIn = (form: Page) => form.locator('.form-screen').getByRole('textbox').first()
const textIn = (form: Page) => form.locator('.form-screen [contenteditable="true"]').first()

const KINDS = /^edit (appointment|task|repair order|guest request|complaint|news|idea|handover|article)$/

for (const { name, address } of screens.filter((screen) => KINDS.test(screen.name))) {
  test(`two members ${name}, and one of them then deletes it`, async ({ page, server, phoneOf }) => {
    const form = typeof address === 'string' ? address : address(server.demo)
    await logIn(page, 'manager', form)
    const other = await phoneOf('manager')
    await other.goto(`/#!${form}`)
    await titleIn(page).fill('By the one')
    await textIn(other).fill('By the other')
    // The other saves first, so the form on page still holds the old text when its turn comes. If
    // it sent that along, the check for "By the other" would fail.
    await save(other)
    await save(page)

    await page.goto(`/#!${form}`)
    await expect(titleIn(page)).toHaveValue('By the one')
    await expect(textIn(page)).toHaveText('By the other')

    await openOption(other, 'Delete')
    await button(topDialog(other), /^Delete/)
      .last()
      .tap()
    await expect(topDialog(other)).toHaveCount(0)
    await textIn(page).fill('Too late')
    await button(page, /^(Send|Save)$/).tap()
    await expect(topDialog(page)).toContainText('Maybe it has been moved or deleted')
    await button(topDialog(page), 'OK').tap()
    await expect(textIn(page)).toHaveText('Too late')
  })
}
