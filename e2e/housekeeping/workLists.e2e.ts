/*
 * Drives the housekeeping and maintenance work lists in a browser under several log-ins, and
 * checks rows, filters, shifts, claims and changes of day. The state comes from a demo server,
 * which one test alters directly before it logs in. Where slowness or failure matters, a test
 * intercepts the request with a Playwright route or holdNext, set up before the step that triggers
 * it, and then reads the outcome from the page.
 */
import type { Page } from '@playwright/test'
import { housekeepingOf } from '../../demo-server/housekeeping/state'
import { awaitRequests } from '../support/awaitRequests'
import { holdNext } from '../support/holdNext'
import { button, itemRow, topDialog } from '../support/locators'
import { tryFailedReadsAgain } from '../support/retries'
import { expect, expectAccessible, logIn, test } from '../support/test'

/**
 * Playwright matches a glob against the whole URL, so a query string behind getByUser would keep
 * this from matching.
 */
const LIST = '**/housekeeping/allocatedWork/getByUser'
const SETUP = '**/housekeeping/getSetupState.json'

/**
 * A string name matches as a substring regardless of case, so a second group whose label contains
 * it would make a strict assertion fail.
 */
const section = (page: Page, name: string) => page.getByRole('group', { name })

test('an attendant sees her rooms with their guest facts, and filters them', async ({ page, server }) => {
  // Set before log-in, so that the first list loaded already carries the status. If no unit is
  // found, nothing is set here, and the row's expectation below is left to notice.
  const closed = housekeepingOf(server.demo).units.find(({ name }) => name === 'Room 207')
  if (closed) closed.housekeepingStatus = 'out_of_order'
  await logIn(page, 'attendant')
  await page.getByRole('button', { name: 'Menu' }).click()
  await button(page, 'Housekeeping').click()

  // Taking the first row also pins the order of the list: the room in progress heads it. The
  // pattern fixes the order of the facts within the row.
  await expect(itemRow(page, 'Room').first()).toContainText(
    /Room 205.*Stayover.*Cleaning in progress.*Continue/,
  )
  await expect(itemRow(page, 'Room 204')).toContainText(
    /Vacant.*Departure.*Arrival.*Cot next to.*Early check-in/,
  )
  await expect(itemRow(page, 'Room 207')).toContainText('Out of order')
  await expect(section(page, 'Cleaning (all)')).toContainText('Lobby')
  await expectAccessible(page)

  await button(page, 'Filter').click()
  await button(page, 'Cleaning pending').click()
  await button(page, 'Pickup').click()
  await button(page, 'Show results').click()
  // An array asks for exactly as many rows as it has entries, so Room 203 has to be the one room
  // left.
  await expect(itemRow(page, 'Room')).toHaveText([/Room 203/])
  await itemRow(page, 'Room 203').getByRole('button').first().click()
  await expect(page).toHaveURL(/detail/)
  await button(page, 'Back').click()
  // The filter has to outlive the trip to the detail page and back; removing it then restores the
  // twelve rooms of the demo data.
  await expect(itemRow(page, 'Room')).toHaveText([/Room 203/])
  await page.getByRole('button', { name: /^Remove/ }).click()
  await expect(itemRow(page, 'Room')).toHaveCount(12)
})

// Only the manager sees the resort, too, where nobody inspects. Tomorrow, some rooms are clean though their work waits.
for (const [login, day] of [
  ['supervisor', 'today'],
  ['supervisor', 'tomorrow'],
  ['manager', 'today'],
] as const)
  test(`each status finds the rows that say it: ${day}'s for the ${login}`, async ({ page }) => {
    // Gives pairs of chip text and whole row text, with '' for a row without a chip. Sorting takes
    // the order on screen out of the comparison, and a filtered part of a sorted list is still
    // sorted.
    const rows = async () => {
      const texts = await itemRow(page, '').evaluateAll((all) =>
        all.map((row) => [row.querySelector('.status-chip')?.textContent.trim() ?? '', row.textContent]),
      )
      return texts.sort()
    }
    await logIn(page, login, '/housekeeping')
    await expect(itemRow(page, '').first()).toBeVisible()
    if (day === 'tomorrow') await button(page, 'Next day').click()
    // The list has to be complete here, because the snapshot taken next is the measure for each
    // status below.
    await awaitRequests(page)
    const all = await rows()
    await button(page, 'Filter').click()
    const choices = page.getByRole('group', { name: 'Work status' }).getByRole('button')
    await expect(choices.first()).toBeVisible()
    // The first choice is left out. The others must include each chip text seen in the rows, but
    // may also hold statuses that no row has; the loop then expects the message for an empty
    // result.
    const statuses = (await choices.allTextContents()).map((text) => text.trim()).slice(1)
    expect(statuses).toEqual(expect.arrayContaining(all.map(([status]) => status)))
    for (const status of statuses) {
      await button(topDialog(page), status).click()
      // Holds the rows of this one status, so a choice has to replace the one before it, not add
      // to it.
      const found = all.filter(([said]) => said === status)
      if (!found.length) await expect(page.getByText('Nothing matches these filters.')).toBeVisible()
      await expect.poll(rows, status).toEqual(found)
    }
  })

test('a shift has a break, and its end hands the untouched rooms over', async ({ page }) => {
  await logIn(page, 'attendant', '/housekeeping')
  await button(page, 'Take a break').click()
  await button(page, 'End break').click()
  await button(page, 'End work').click()
  // Looked up inside the dialog, because the button that opened it has the same name.
  await page.getByRole('dialog').getByRole('button', { name: 'End work' }).click()

  await expect(button(page, 'Start work')).toBeVisible()
  await expect(section(page, 'Cleaning (all)')).toContainText('Room 209')
})

test('without a network, the shift waits for it in silence', async ({ page }) => {
  await page.route('**/workTime/workTime.json', (route) => route.abort())
  await logIn(page, 'attendant', '/housekeeping')
  await expect(itemRow(page, 'Room').first()).toBeVisible()
  // A check for no dialog passes at once if none has come up yet, so the failed read must be over
  // first.
  await awaitRequests(page)
  await expect(topDialog(page)).toHaveCount(0)
  // The abort has no limit on its uses, so it has to be lifted before another try can succeed.
  await page.unroute('**/workTime/workTime.json')
  await tryFailedReadsAgain(page)
  await expect(button(page, 'Take a break')).toBeVisible()
})

test('a technician claims maintenance work', async ({ page }) => {
  await logIn(page, 'technician', '/ppm')
  await expect(section(page, 'Change air filter (Mine)')).toContainText('Room 201')
  await expectAccessible(page)
  await page.getByRole('button', { name: /^Claim\s+Guest lift/ }).click()
  await expect(page.getByRole('dialog')).toContainText('Claim Guest lift: Test emergency call')
  await button(page, 'Claim').click()

  await expect(section(page, 'Test emergency call (Mine)')).toContainText('Guest lift')
})

for (const area of ['housekeeping', 'ppm']) {
  test(`whoever has looked at another day begins with today when they enter ${area} anew`, async ({
    page,
  }) => {
    // Today is called that, and has no date.
    const date = button(page, /^\w+ \d\d\.\d\d\./)
    // Both halves count: the word is there and a date such as "Mon 03.06." is not.
    const isToday = async () => {
      await expect(button(page, 'Today')).toBeVisible()
      await expect(date).toBeHidden()
    }
    const isAnotherDay = () => expect(date).toBeVisible()
    const openTasks = async () => {
      // Changing just the fragment does not reload the page, so what the app remembers in memory
      // stays.
      await page.goto('/#!/tasks')
      await expect(page.getByRole('heading', { name: 'Tasks', exact: true })).toBeVisible()
    }
    await logIn(page, 'manager', `/${area}`)
    await isToday()
    await button(page, 'Next day').click()
    await isAnotherDay()

    await button(page, 'Overview').click()
    await topDialog(page).getByRole('button').nth(1).click()
    await expect(page).toHaveURL(/overview/)
    await isAnotherDay()
    await openTasks()
    // Going back returns to a place already visited and keeps its day, whereas the menu below is a
    // new entry and starts with today.
    await page.goBack()
    await isAnotherDay()

    await openTasks()
    await button(page, 'Menu').click()
    await page.getByTestId(`sideNavigation_${area}`).click()
    await expect(page).toHaveURL(new RegExp(area))
    await isToday()
  })
}

for (const [slow, url] of Object.entries({ list: LIST, 'set-up': SETUP })) {
  test(`a slow ${slow} of one day never shows under another`, async ({ page }) => {
    await logIn(page, 'attendant', '/housekeeping')
    await expect(itemRow(page, 'Room 205')).toContainText('Cleaning in progress')

    // Armed once today's rows are there, so that the request it catches is the one for the
    // previous day.
    const yesterday = await holdNext(page, url)
    await button(page, 'Previous day').click()
    await yesterday.sent
    await expect(itemRow(page, 'Room 205').filter({ hasText: 'Cleaning in progress' })).toHaveCount(0)
    await button(page, 'Today').click()
    await expect(itemRow(page, 'Room 205')).toContainText('Cleaning in progress')
    await yesterday.release()
    // The late answer for yesterday has now arrived and must not replace today's status.
    await expect(itemRow(page, 'Room 205')).toContainText('Cleaning in progress')

    await button(page, 'Previous day').click()
    // Shows that yesterday really differs, without which the checks above could not tell the days
    // apart.
    await expect(itemRow(page, 'Room 205')).toContainText('Inspection done')
  })
}

test('a slow list of one zub never shows under another', async ({ page }) => {
  await logIn(page, 'manager', '/housekeeping')
  // This label is the resort's own.
  await expect(page.getByRole('region', { name: 'Silberbucht Resort' })).toContainText(
    /Early check-in.*Sauna|Sauna.*Early check-in/,
  )

  const resort = await holdNext(page, LIST)
  await button(page, 'Silberbucht Resort').click()
  await resort.sent
  // The city hotel's rows have to go while the resort's list is still awaited.
  await expect(itemRow(page, 'Suite')).toHaveCount(0)
  await button(page, 'Hotel Lindenkai').click()
  await expect(itemRow(page, 'Suite 401')).toBeVisible()
  await resort.release()

  // The label and the work-time button come from the city hotel's set-up.
  await expect(itemRow(page, 'Suite 405').filter({ hasText: 'Linen change' })).toBeVisible()
  await expect(button(page, 'Start work')).toBeVisible()
  await expect(itemRow(page, 'Sauna')).toHaveCount(0)
})

test('failed loads end, are told, and can be tried again', async ({ page }) => {
  await logIn(page, 'attendant')
  // The two requests fail differently: this one gets an error answer, the list gets none. Both
  // routes work once, so trying again reaches the server.
  await page.route(SETUP, (route) => route.fulfill({ status: 500, json: { hash: '<b>7f3</b>' } }), {
    times: 1,
  })
  await page.route(LIST, (route) => route.abort(), { times: 1 })
  await page.goto('/#!/housekeeping')

  await page.getByText('Click here to show the error information').click()
  // The tags are part of the text looked for, so the code has to be shown literally and not as
  // bold type.
  await expect(page.getByText('Error code: <b>7f3</b>')).toBeVisible()
  await button(page, 'Close').click()
  await button(page, 'Try again').click()
  await expect(itemRow(page, 'Room 209')).toContainText('Rush')
})

test('a member without the right is told so', async ({ page }) => {
  await logIn(page, 'outside', '/housekeeping')
  await expect(page.getByText('No access')).toBeVisible()
})

test("another hotel's room opens although its settings are still on their way", async ({ page }) => {
  await logIn(page, 'manager', '/housekeeping')
  const room = page.getByRole('button', { name: /^Bungalow/ }).first()
  await room.waitFor()
  // The handler neither continues nor answers, so the request stays open and the heading must
  // appear without it. It is set up after the list has loaded, which lets the earlier set-up
  // through.
  await page.route('**/housekeeping/getSetupState.json', () => undefined)
  await room.tap()
  await expect(page.getByRole('heading', { name: /^Bungalow/ })).toBeVisible()
})
