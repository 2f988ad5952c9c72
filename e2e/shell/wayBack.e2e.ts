import { button } from '../support/locators'
import { expect, logIn, test } from '../support/test'

const screens: [screen: string, member: string, address: string, row: string][] = [
  ['my work', 'attendant', '/housekeeping', '.item-row:has(button) >> nth=-1'],
  ['the rooms of the day', 'manager', '/housekeeping/overview?overviewType=user', '.status-tile >> nth=-1'],
  [
    'its activity',
    'manager',
    '/housekeeping/overview?overviewType=activity',
    // The last one is another once the next page is there.
    '.item-row:has(button) >> nth=20',
  ],
  ['the directory', 'manager', '/user', 'li:has(a) >> nth=40'],
]

for (const [screen, member, address, selector] of screens) {
  test(`a step back to ${screen} leads to where the member was`, async ({ page }) => {
    await logIn(page, member, address)
    const row = page.getByRole('main').locator(selector)
    const next = page.getByRole('main').locator('.load-more')
    while (!(await row.isVisible())) {
      await expect(row.or(next).first()).toBeVisible()
      if (await next.isVisible()) await next.scrollIntoViewIfNeeded()
    }
    await expect(row).not.toBeInViewport()
    await row.scrollIntoViewIfNeeded()

    await row.locator('a, button').or(row).first().click()
    // The room has an inspection, too.
    if (address.includes('overview')) await button(page, 'Cleaning task').click()
    await expect(page).toHaveURL(/\/detail\/\d+/)
    await button(page.getByRole('banner'), 'Back').click()
    await expect(page).not.toHaveURL(/\/detail\//)
    // A notice that comes late above the list may move it by its height.
    await expect(row).toBeInViewport()
  })
}
