/*
 * Exercises the pickers for recipients, places, tags and assets, along with filters, escalation
 * levels and people lists. Most tests log in straight to a gallery page, open a picker by its
 * button, narrow the list through search, and read the outcome from the page behind it. The two
 * groups at the end start the demo with many members, to see how the picker copes with long lists
 * and with names it cannot fetch.
 */
import type { Page } from '@playwright/test'
import { button, topDialog } from '../support/locators'
import { expect, expectAccessible, logIn, test } from '../support/test'

test.use({ client: 'gallery' })

/**
 * A locator is resolved anew at each use, so this finds the search box of whichever dialog is on
 * top at that moment.
 */
const search = (page: Page) => topDialog(page).getByRole('searchbox')

test('recipients are found, ticked and joined by a substitute', async ({ page }) => {
  await logIn(page, 'manager', '/gallery/PickerFields')
  await button(page, 'Recipients').click()
  await topDialog(page).getByLabel('Zub').selectOption('Hotel Lindenkai')
  await search(page).fill('tract')
  await topDialog(page)
    .getByRole('checkbox', { name: /^Contractors/ })
    .click()
  await search(page).fill('sofia march')
  // An array in toHaveText also fixes the number of matches: the search must leave this one row,
  // which Enter then ticks.
  await expect(topDialog(page).getByRole('checkbox')).toHaveText([/Sofia Marchetti.*Absent from/])
  await search(page).press('Enter')
  await expectAccessible(page)

  // Leaving without "Done" keeps what was ticked.
  await page.keyboard.press('Escape')
  await expect(page.getByText('Attention! There are external users among the recipients.')).toBeVisible()
  await expectAccessible(page)
  await button(page, 'Confirm').click()
  // Two entries were ticked, yet three are counted, as the substitute for the absent Sofia
  // Marchetti has joined them. The group Contractors counts as one, so removing it leaves two.
  await expect(page.getByText('3 recipients')).toBeVisible()
  await button(page, 'Remove Contractors').click()
  await expect(page.getByText('2 recipients')).toBeVisible()
})

test('a failed member list can be loaded again', async ({ page }) => {
  await logIn(page, 'manager', '/gallery/PickerFields')
  await page.route('**/user.json?*', (route) => route.abort())
  await button(page, 'Recipients').click()
  await expect(button(page, 'Try again')).toBeVisible()
  // The pattern has to equal the one given to route. Otherwise the abort would stay in place and
  // the second try would fail as well.
  await page.unroute('**/user.json?*')
  await button(page, 'Try again').click()
  await expect(topDialog(page).getByRole('checkbox', { name: /^Contractors/ })).toBeVisible()
})

test('a room takes three taps, and a place can also be typed', async ({ page }) => {
  await logIn(page, 'manager', '/gallery/PickerFields')
  for (const name of ['Location', '2nd floor', 'Room 204']) await button(page, name).click()
  await expect(button(page, 'Remove 2nd floor > Room 204')).toBeVisible()

  await button(page, 'Location').click()
  await expectAccessible(page)
  // This text matches no known place by itself: Enter takes it as typed, and the button then shows
  // it in its description while its name stays "Location".
  await search(page).fill('Behind the bins')
  await search(page).press('Enter')
  await expect(button(page, 'Location')).toHaveAccessibleDescription(/^Behind the bins/)
})

test('tags are picked by the keyboard, and one still being typed is kept', async ({ page }) => {
  await logIn(page, 'manager', '/gallery/PickerFields')
  await button(page, 'Tags').click()
  await search(page).fill('reno')
  // Typing "reno" is not enough for the tag "renovation": the arrow key moves to the suggestion
  // and Enter takes it.
  for (const key of ['ArrowUp', 'Enter']) await search(page).press(key)
  // The text is typed key by key, and the comma ends the tag. Its "<b>" has to show up as plain
  // characters in the name of the remove button.
  await search(page).pressSequentially('<b>wrong,')
  await expect(button(page, 'Remove <b>wrong')).toBeVisible()
  // In the emptied search field, Backspace takes back the last tag, "<b>wrong". "lobby" is then
  // left without a comma or Enter, so it is "Done" that adds it, which makes two tags with
  // "renovation".
  await search(page).press('Backspace')
  await search(page).fill('lobby')
  await button(page, 'Done').click()
  await expect(page.getByRole('button', { name: /^Remove / })).toHaveCount(2)
  for (const tag of ['renovation', 'lobby']) await expect(button(page, `Remove ${tag}`)).toBeVisible()
})

test('filters take a member or a group, and a place', async ({ page }) => {
  await logIn(page, 'manager', '/gallery/PickerFilters')
  const filters = page.locator('output')
  await button(page, 'Assigned to').click()
  await search(page).fill('marek novak')
  await topDialog(page)
    .getByRole('button', { name: /^Marek Novak/ })
    .click()
  await expect(filters).toHaveText('userID=3')
  await button(page, 'Assigned to').click({ position: { x: 300, y: 20 } })
  await topDialog(page)
    .getByRole('button', { name: /^Contractors/ })
    .click()
  // A string in toHaveText must match the whole text, so this also proves that userID=3 is gone:
  // the group has replaced the member.
  await expect(filters).toHaveText('groupID=10')
  await button(page, 'Remove Contractors').click()

  for (const name of ['Location', 'Spa', 'Sauna']) await button(page, name).click()
  await expect(filters).toHaveText('locationID=2032')
})

test('an asset is found by its zub and its name', async ({ page }) => {
  await logIn(page, 'manager', '/gallery/PickerFields')
  await button(page, 'Asset').click()
  await topDialog(page)
    .getByRole('button', { name: /^Main water meter/ })
    .scrollIntoViewIfNeeded()
  // Being attached is enough here: the row must be in the list but may lie outside the visible
  // part.
  await expect(topDialog(page).getByRole('button', { name: /^Washing machine/ })).toBeAttached()
  await topDialog(page).getByLabel('Zub').selectOption('Silberbucht Resort')
  await search(page).fill('meter')
  // "meter" would fit "Main water meter" too, but the array allows a single row, so the chosen
  // resort must still narrow the search.
  await expect(topDialog(page).getByRole('button', { name: / · / })).toHaveText([
    /^Pool water meter.*Grounds > Outdoor pool/,
  ])
  await expectAccessible(page)
  await topDialog(page)
    .getByRole('button', { name: /^Pool water meter/ })
    .click()
  await expect(button(page, 'Asset')).toHaveAccessibleDescription(/^Pool water meter/)
})

test('an escalation level keeps its recipients when the one above it is removed', async ({ page }) => {
  await logIn(page, 'manager', '/gallery/EscalationEditor')
  await button(page, 'Add escalation level').click()
  await page.getByRole('group', { name: 'Escalation level 2' }).getByLabel('To others').check()
  await button(page, 'Other recipients').click()
  await topDialog(page)
    .getByRole('checkbox', { name: /^Contractors/ })
    .click()
  await topDialog(page).getByRole('button', { name: /^Done/ }).click()
  // The first "Remove" belongs to level 1. Level 2 then moves up and takes its number, and must
  // bring Contractors along instead of showing what the removed level had.
  await button(page, 'Remove').first().click()
  await expect(page.getByRole('group', { name: 'Escalation level 1' })).toContainText('Contractors')
  await expectAccessible(page)

  await page.getByLabel('Read-only').check()
  await expect(page.getByRole('button', { name: /^(Add|Remove)/ })).toHaveCount(0)
  await expect(button(page, 'Other recipients')).toBeDisabled()
})

test('the reminder list holds only the allowed members, by what they have read', async ({ page }) => {
  await logIn(page, 'manager', '/gallery/PeopleLists')
  const list = page.locator('section', { hasText: 'reminder' }).last()
  await expect(list.getByRole('checkbox')).toHaveText([/Amara Okafor/, /Sofia Marchetti/])
  await list.getByRole('combobox').selectOption('Read since the last change')
  await expect(list.getByRole('checkbox')).toHaveCount(3)
  await expect(page.getByText('Georg Falk')).toHaveCount(1)
  await expectAccessible(page)
})

test.describe('with 5,000 members', () => {
  test.use({ demoOptions: { members: 5000 } })

  test('the sheet draws only what is near the screen', async ({ page }) => {
    await logIn(page, 'manager', '/gallery/PickerFields')
    await button(page, 'Recipients').click()
    await search(page).fill('a')
    const rows = topDialog(page).getByRole('checkbox')
    // Scrolling to the 15th row must bring further rows into the page, such as the 21st, while the
    // total stays below 100 of the 5,000 members.
    await rows.nth(14).scrollIntoViewIfNeeded()
    await expect(rows.nth(20)).toBeAttached()
    expect(await rows.count()).toBeLessThan(100)
  })
})

test.describe('in a large hotel', () => {
  test.use({ demoOptions: { members: 1500 } })

  test('the names are stored by a worker, and found again when they cannot be fetched', async ({ page }) => {
    const openPicker = async () => {
      await button(page, 'Recipients').click()
      await page.getByRole('dialog').getByRole('searchbox').fill('Marek Novak')
      await expect(page.getByRole('dialog').getByText('Marek Novak').first()).toBeVisible()
    }
    const storedKeys = () => page.evaluate(() => Object.keys(localStorage).join())

    await logIn(page, 'manager', '/tasks/create/1')
    // The wait for the worker has to begin before the picker opens, or the event could pass
    // unnoticed.
    await Promise.all([page.waitForEvent('worker'), openPicker()])
    // The name can be visible before it is stored, so the keys are polled. Reloading too early
    // would leave nothing to find.
    await expect.poll(storedKeys).toContain('user.json?slimVersion=true&limit=5000')

    await page.route(/user\.json\?slimVersion=true&limit=5000/, (route) => route.abort())
    // The reload clears what the page holds in memory but not localStorage. With the request
    // aborted, the picker has to fill itself from there.
    await page.reload()
    await openPicker()
  })
})
