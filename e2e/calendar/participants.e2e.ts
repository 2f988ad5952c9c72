/*
 * Moves one unsaved appointment from calendar to calendar and checks who stays invited.
 * Participants are added through a local helper, and the button that removes a person or group
 * serves as proof that they are invited. The steps build on each other: each calendar is judged by
 * whom the one before it left.
 */
import { button, field, topDialog } from '../support/locators'
import { expect, logIn, test } from '../support/test'

test('whom an appointment invites stays with another calendar, unless that is not for them', async ({
  page,
}) => {
  await logIn(page, 'manager', '/calendar/createApp/1?date=05.05.2031')
  // The member's own calendar has no other subscribers.
  await button(page, 'Participants').tap()
  await topDialog(page).getByRole('searchbox').fill('Kitchen')
  await expect(topDialog(page)).toContainText('Only subscribers of this calendar can be invited.')
  await topDialog(page).getByRole('button', { name: /^Done/ }).tap()

  const calendar = field(page, 'Calendar')
  await calendar.selectOption('Hotel Lindenkai')
  // Needs a calendar whose subscribers include the names, as others are not offered. Each name
  // replaces the search text of the one before, and "Done" closes the dialog for the next step.
  async function invite(...names: string[]) {
    // The names that are there already lie over the middle of the field.
    await button(page, 'Participants').press('Enter')
    for (const name of names) {
      await topDialog(page).getByRole('searchbox').fill(name)
      await topDialog(page).getByText(name, { exact: true }).first().tap()
    }
    await topDialog(page).getByRole('button', { name: /^Done/ }).tap()
  }
  await invite('Kitchen', 'Housekeeping', 'Marek Novak')
  const invited = (name: string) => button(page, new RegExp(`^Remove ${name}`))
  await expect(invited('Marek Novak')).toBeVisible()

  await calendar.selectOption('Training')
  for (const name of ['Kitchen', 'Housekeeping', 'Marek Novak']) await expect(invited(name)).toBeVisible()

  // Only "Kitchen" is dropped here, and the message says so. The other two must stay.
  await calendar.selectOption('Maintenance')
  await expect(page.getByText(/^Removed: Kitchen\./)).toBeVisible()
  await expect(invited('Kitchen')).toHaveCount(0)
  for (const name of ['Housekeeping', 'Marek Novak']) await expect(invited(name)).toBeVisible()
  // Who subscribes to the calendar through a group can be found, too.
  await invited('Marek Novak').tap()
  // Removed and invited again, to show that the search finds them in this calendar.
  await invite('Marek Novak')
  await expect(invited('Marek Novak')).toBeVisible()

  // Takes back the change of calendar as a whole: "Kitchen" returns, and so does "Training" as the
  // calendar, even though participants were edited in between.
  await button(page, 'Undo').tap()
  await expect(invited('Kitchen')).toBeVisible()
  await expect(calendar.locator('option:checked')).toHaveText('Training')
})
