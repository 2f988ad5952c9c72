import type { Page } from '@playwright/test'
import { chooseOption } from '../support/dialogs'
import { button, heading, topDialog } from '../support/locators'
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
  ['chat', 'manager', '/chat', 'Heads of department', '**/v2/chat?*', '**/v2/chat/*'],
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
    await expect(page.getByText(/This entry was not found/)).toBeVisible()
    await button(page.getByRole('banner'), 'Back').tap()
    await expect(page.getByRole('main').locator('li, .item-row').first()).toBeVisible()
    await expect(inList(page, row)).toHaveCount(0)
  })
}

test('an asset that has been changed in its form shows so in its list at once', async ({ page }) => {
  await logIn(page, 'technician', '/assets')
  await inList(page, 'Combi steamer').tap()
  await heading(page, 'Combi steamer').waitFor()
  await chooseOption(page, 'Edit asset')
  await page.getByLabel(/^Name/).last().fill('Old steamer')
  await holdBack(page, '**/assetManagement/assets')
  await button(page, 'Save').last().tap()
  await expect(inList(page, 'Old steamer')).toBeVisible()
})

test('a moment that has been changed in its form shows so in the feed at once', async ({ page }) => {
  await logIn(page, 'manager', '/moments')
  const moments = page.getByRole('main').getByRole('article')
  await button(moments.filter({ hasText: 'Ten years' }), 'Change moment').tap()
  await button(topDialog(page), 'Edit').tap()
  await page.getByRole('textbox', { name: /moment$/ }).fill('Eleven years')
  await holdBack(page, '**/moments.json')
  await button(page, 'Save').tap()
  await expect(moments.filter({ hasText: 'Eleven years' })).toBeVisible()
})
