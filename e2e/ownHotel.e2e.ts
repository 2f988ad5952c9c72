/*
 * Checks that the app keeps two hotels apart when one user works in both. The tests first bring
 * the user to something of one hotel, then look at figures, asset choices, handbook targets or
 * forms that have to follow the right hotel. Addresses are built from the demo server's own IDs
 * and items, so a test names an entry by its title.
 */
import { ZUB } from '../demo-server/hotel/ids'
import { chooseOption } from './support/dialogs'
import { button, field, itemRow, topDialog } from './support/locators'
import { goTo, item, work } from './support/screens'
import { expect, logIn, test } from './support/test'

test("the figures about rooms go by their own hotel's set-up, whichever one was looked at before", async ({
  page,
  server,
}) => {
  await logIn(page)
  const before = ['/ppm/overview', '/assets/detail/111', `/housekeeping/overview?selectedZub=${ZUB.resort}`]
  for (const address of before) {
    await goTo(page, server.demo, { address })
    // Waits for the content, so that the earlier screen has really been loaded before the figures
    // are opened. Leaving sooner would not put the order of visits to the test.
    await expect(page.getByText(/Boiler 1|Main water meter|Bungalow/).first()).toBeVisible()
    await goTo(page, server.demo, { address: '/analytics?type=housekeeping&area=1' })
    // Only the city hotel inspects its rooms.
    await expect(page.getByRole('main')).toContainText('Inspection done')
  }
})

test('an entry that is edited is offered the assets of its own hotel', async ({ page, server }) => {
  await logIn(page)
  const address = item('/repair/edit', 'Shower drains slowly', '/REPAIR')
  await goTo(page, server.demo, { address })
  await button(page, /^(More|Further) options|^Options/)
    .first()
    .tap()
  await button(page, 'Asset').tap()
  await expect(field(topDialog(page), 'Zub')).toHaveValue(String(ZUB.resort))
  await field(topDialog(page), 'Zub').selectOption('0')
  await expect(
    topDialog(page)
      .getByText(/^Silberbucht Resort · /)
      .first(),
  ).toBeVisible()
})

test("an article that was found in a search is moved within its own hotel's handbook", async ({ page }) => {
  await logIn(page, 'manager', '/handbooks')
  await button(page, 'Find').tap()
  await topDialog(page).getByRole('searchbox').fill('pool')
  await page.keyboard.press('Enter')
  await itemRow(page, 'Pool water checks').waitFor()
  await chooseOption(page, 'Select entries')
  await itemRow(page, 'Pool water checks').getByRole('button').tap()
  await button(page, 'Move selection').tap()
  await expect(topDialog(page)).toContainText('Silberbucht Resort')
  // A dialog that offered both hotels would pass the line above, so the other name is ruled out
  // too.
  await expect(topDialog(page)).not.toContainText('Hotel Lindenkai')
})

test('a room, a new asset and an unsaved form say which of two hotels they are in', async ({
  page,
  server,
}) => {
  await logIn(page)
  await goTo(page, server.demo, { address: work('housekeeping', 'Bungalow 301') })
  await expect(page.getByRole('main')).toContainText('Silberbucht Resort')
  await goTo(page, server.demo, { address: `/assets/create/${ZUB.resort}` })
  await expect(page.getByRole('banner')).toContainText('Silberbucht Resort')
  await page.getByRole('textbox', { name: /^Name/ }).fill('Boiler 7')
  // Nothing was submitted, and the reload throws away what the page held in memory. The entry on
  // the home screen therefore shows that the form was kept beyond the page.
  await page.reload()
  await goTo(page, server.demo, { address: '/home' })
  await expect(page.getByText('New asset: Boiler 7 · Silberbucht Resort')).toBeVisible()
})
