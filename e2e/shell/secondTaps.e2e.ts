import type { Locator, Page } from '@playwright/test'
import { button, topDialog } from '../support/locators'
import { work } from '../support/screens'
import { titleField } from '../support/taskForm'
import { expect, logIn, test } from '../support/test'

const GAP_MS = 250

/** As a hasty thumb does, whatever lies there by the second tap. */
async function tapTwice(page: Page, target: Locator): Promise<void> {
  await target.scrollIntoViewIfNeeded()
  const { x = 0, y = 0, width = 0, height = 0 } = (await target.boundingBox()) ?? {}
  await page.touchscreen.tap(x + width / 2, y + height / 2)
  await page.waitForTimeout(GAP_MS)
  await page.touchscreen.tap(x + width / 2, y + height / 2)
}

test('a double tap opens a sheet, or its next level, and chooses nothing there', async ({ page }) => {
  await logIn(page, 'supervisor')
  await tapTwice(page, button(page, 'New entry'))
  await tapTwice(page, button(topDialog(page), 'Repair order'))
  await expect(titleField(page)).toBeVisible()
  await expect(topDialog(page)).toHaveCount(0)
  await button(page, 'Location').tap()
  await tapTwice(page, button(topDialog(page), '3rd floor'))
  await expect(topDialog(page)).toContainText('Select this level')
})

test('a double tap on "Pass on" gives a room to nobody', async ({ page, server }) => {
  await logIn(page, 'attendant', work('housekeeping', '204')(server.demo))
  await button(page.getByRole('banner'), 'Options').tap()
  await tapTwice(page, button(topDialog(page), 'Pass on'))
  await expect(page.getByRole('dialog', { name: 'Pass on' }).locator('.list-row').first()).toBeVisible()
})
