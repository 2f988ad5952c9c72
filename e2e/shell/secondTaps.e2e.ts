import { button, screenTitle, topDialog } from '../support/locators'
import { work } from '../support/screens'
import { titleField } from '../support/taskForm'
import { GAP_MS, tapTwice } from '../support/tapTwice'
import { expect, logIn, test } from '../support/test'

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

test('a double tap on "Pass on" gives a room to nobody, and one on "Options" leaves them open', async ({
  page,
  server,
}) => {
  await logIn(page, 'attendant', work('housekeeping', '204')(server.demo))
  await tapTwice(page, button(page.getByRole('banner'), 'Options'))
  await tapTwice(page, button(topDialog(page), 'Pass on'))
  await expect(page.getByRole('dialog', { name: 'Pass on' }).locator('.list-row').first()).toBeVisible()
})

test('a double tap in the menu opens a list, and nothing in it', async ({ page }) => {
  // Its rows are stored by then.
  await logIn(page, 'supervisor', '/repair')
  await expect(page.locator('.item-row').first()).toBeVisible()
  await page.goto('/#!/home')
  await expect(screenTitle(page)).toHaveText('Home')
  await button(page, 'Menu').tap()
  await tapTwice(page, page.getByTestId('sideNavigation_repairs'), 3 * GAP_MS)
  await expect(page.locator('.item-row').first()).toBeVisible()
  await page.waitForTimeout(5 * GAP_MS)
  await expect(button(page, 'Menu')).toBeVisible()
})
