/*
 * Checks where the focus lands when the screen changes under the reader. A new screen focuses its
 * heading, going back focuses the entry that was opened, a removal moves the focus to a neighbour
 * or, without one, to the heading, and a refused form focuses its first invalid field. The last
 * test checks that chat messages begin with their author.
 */
import { button, heading, screenRows, screenTitle, topDialog } from '../support/locators'
import { goTo, item } from '../support/screens'
import { expect, logIn, test } from '../support/test'

test('a new screen tells of itself by its heading, and a list by the entry that was opened', async ({
  page,
}) => {
  await logIn(page)
  await expect(screenTitle(page)).toBeFocused()
  await expect(screenTitle(page)).toHaveCSS('outline-style', 'none')

  await button(page, 'Menu').tap()
  await page.getByRole('navigation', { name: 'Menu' }).getByText('Repairs', { exact: true }).tap()
  await expect(screenTitle(page)).toHaveText('Repairs')
  await expect(screenTitle(page)).toBeFocused()

  const row = button(page, /Key card reader does not respond/)
  await row.tap()
  await expect(heading(page, 'Key card reader does not respond')).toBeVisible()
  await expect(screenTitle(page)).toBeFocused()
  await button(page, 'Back').tap()
  // The locator is resolved anew, so this holds even if the list has been rendered again.
  await expect(row).toBeFocused()
})

test('when a row has gone, its neighbour has the focus', async ({ page }) => {
  await logIn(page, 'manager', '/memorized')
  const rows = screenRows(page)
  const titleOf = (index: number) => rows.nth(index).locator('.title')
  // Read before the removal, because the second row is expected to move up to index 0.
  const next = (await titleOf(1).textContent()) ?? ''
  await button(rows.first(), 'Options').tap()
  await button(topDialog(page), 'Remove').tap()
  // Waits until the gap has closed, so that the focus is checked on the neighbour and not on the
  // row about to go.
  await expect(titleOf(0)).toHaveText(next)
  await expect(titleOf(0)).toBeFocused()
})

test('when something smaller has gone, or the last of its kind, the focus stays near it', async ({
  page,
  server,
}) => {
  await logIn(page, 'manager', '/drafts')
  await button(page, 'Delete draft').tap()
  await button(topDialog(page), 'Delete').tap()
  await expect(button(page, 'Delete draft')).toHaveCount(0)
  // No draft is left to take the focus, so it goes to the heading.
  await expect(screenTitle(page)).toBeFocused()

  await goTo(page, server.demo, { address: item('/calendar/edit', 'Fire safety training') })
  await button(page, 'Remove Maintenance').tap()
  await expect(button(page, 'Remove Management')).toBeFocused()
})

test('a form that lacks something puts the focus into the first field to mend', async ({ page }) => {
  await logIn(page, 'manager', '/tasks/create/1')
  await button(page, 'Send').tap()
  await expect(page.locator('[aria-invalid=true]').first()).toBeFocused()
})

test('each message of a private chat names its author', async ({ page }) => {
  await logIn(page, 'manager', '/chat')
  await page.getByRole('main').getByText('Marek Novak').first().tap()
  const messages = page.getByRole('log').getByRole('article')
  await expect(messages.filter({ hasText: /^Marek Novak/ })).not.toHaveCount(0)
  await expect(messages.filter({ hasText: /^You/ })).not.toHaveCount(0)
  // The two checks before this one make sure that messages have loaded, as a count of 0 would also
  // hold for an empty log.
  await expect(messages.filter({ hasNotText: /^(Marek Novak|You)/ })).toHaveCount(0)
})
