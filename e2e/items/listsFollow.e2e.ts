import type { Page } from '@playwright/test'
import { button, heading, openOption, topDialog } from '../support/locators'
import { expect, logIn, test } from '../support/test'

/** From now on the list shows only what the phone knows. */
const holdBack = (page: Page, listing: string) => page.route(listing, () => undefined)
const inList = (page: Page, text: string) => page.getByRole('main').getByText(text, { exact: true })

type Gone = [
  what: string,
  member: string,
  list: string,
  row: string,
  listing: string,
  detail: string | RegExp,
]

const gone: Gone[] = [
  ['post', 'manager', '/news', 'Fire drill on Thursday', '**/news.json', '**/news.json/*'],
  ['chat', 'manager', '/chat', 'Heads of department', '**/v2/chat', '**/v2/chat/*'],
  ['asset', 'technician', '/assets', 'Combi steamer', '**/assetManagement/assets', '**/detail'],
  ['appointment', 'manager', '/calendar', 'Fire safety training', '**/calendar2.json', '**/calendar2/detail'],
  ['member', 'manager', '/user', 'Samuel Adeyemi', '**/userslisting', /\/user\/\d+\.json/],
]

for (const [what, member, list, row, listing, detail] of gone) {
  test(`what has gone leaves its list: ${what}`, async ({ page }) => {
    await logIn(page, member, list)
    await inList(page, row).first().waitFor()
    await holdBack(page, listing)
    await page.route(detail, (route) => route.fulfill({ status: 404, json: { success: false } }))

    await inList(page, row).first().tap()
    await expect(page.getByText(/This entry was not found|does not exist/)).toBeVisible()
    await button(page.getByRole('banner'), 'Back').tap()
    await expect(page.getByRole('main').locator('li, .item-row').first()).toBeVisible()
    await expect(inList(page, row)).toHaveCount(0)
  })
}

test('what has been changed in a form shows in its list at once', async ({ page }) => {
  await logIn(page, 'technician', '/assets')
  await inList(page, 'Combi steamer').tap()
  await heading(page, 'Combi steamer').waitFor()
  await openOption(page, 'Edit asset')
  await page.getByLabel(/^Name/).last().fill('Old steamer')
  await holdBack(page, '**/assetManagement/assets')
  await button(page, 'Save').last().tap()
  await expect(inList(page, 'Old steamer')).toBeVisible()

  await page.goto('/#!/moments')
  const text = page.getByRole('textbox', { name: /moment$/ })
  await text.fill('First snow')
  await button(page, 'Post').tap()
  const moment = page.getByRole('main').getByRole('article').filter({ hasText: 'First' })
  await button(moment, 'Change moment').tap()
  await button(topDialog(page), 'Edit').tap()
  await text.fill('First frost')
  await holdBack(page, '**/moments.json')
  await button(page, 'Save').tap()
  await expect(moment).toContainText('First frost')
})
