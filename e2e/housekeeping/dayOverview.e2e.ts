/*
 * Follows one day of housekeeping and maintenance through the overview: its chart, filters,
 * timeline, activity and the ways into a single work. The locators at the top are shared, and the
 * figure in Amara Okafor's group, such as 2/12, often serves as the sign that the right day's
 * works are on show. Tests that need trouble put it in place before the step that triggers the
 * request: a held or failing answer, or a second phone that changes a room meanwhile.
 */
import type { Page } from '@playwright/test'
import { holdNext } from '../support/holdNext'
import { button, itemRow } from '../support/locators'
import { tryFailedReadsAgain } from '../support/retries'
import { expect, expectAccessible, logIn, submitLogin, test } from '../support/test'
import { action, inDialog, openWork, tab } from '../support/works'

const OVERVIEW = '/housekeeping/overview'
const WORKS = '**/housekeeping/works.json'

const amara = (page: Page) => page.getByRole('group', { name: 'Amara Okafor' })
const tiles = (page: Page) => amara(page).getByRole('button', { name: /^Room/ })
const summary = (page: Page) => page.getByRole('region', { name: 'Progress' })
const series = (page: Page, name: string) => summary(page).getByRole('listitem').getByRole('button', { name })
/**
 * Reads the figure once, without waiting for it to change. Await something else that shows the new
 * data before calling this, or the old number comes back.
 */
const countOf = async (page: Page, name: string) =>
  Number(await series(page, name).locator('b').textContent())

/**
 * Returns after the tap, not after the answer, so callers go on with expectations that retry.
 */
async function refresh(page: Page) {
  await button(page, 'Options').click()
  await inDialog(page, 'Refresh').click()
}

test('whoever has no work of their own sees how the rooms stand', async ({ page }) => {
  const seesRooms = () =>
    expect(page.getByRole('region', { name: 'Rooms' })).toContainText(/Room 105\s*Clean/)
  // The app may start here, before it knows the member's rights.
  await page.goto('/#!/housekeeping')
  await submitLogin(page, 'reception')
  await seesRooms()
  // Leaving for a blank page makes the next goto start the app afresh instead of merely changing
  // what follows the #. This time a member is logged in already.
  await page.goto('about:blank')
  await page.goto('/#!/housekeeping')
  await seesRooms()

  // The third way in is from within the running app, through its menu.
  await page.goto('/#!/tasks')
  await button(page, 'Menu').click()
  await page.getByTestId('sideNavigation_housekeeping').click()
  await seesRooms()

  await button(page, 'My work').click()
  await inDialog(page, 'By room').click()
  await expect(page.getByText('No work for you on this day')).toBeVisible()
})

test('the overview, its chart and the timeline follow a finished room', async ({ page, phoneOf }) => {
  await logIn(page, 'manager', '/housekeeping')
  await button(page, 'Overview').click()
  await page.getByRole('dialog').getByText('Work by user').click()
  await expect(amara(page)).toContainText('2/12')
  await expect(summary(page)).toContainText(/Room 205\s*Amara Okafor/)
  // Taken before the attendant cleans the room, so that the later comparison asks for one more
  // than before and needs no fixed number.
  const cleaned = await countOf(page, 'Cleaning done')
  await expectAccessible(page)

  const attendant = await phoneOf('attendant')
  await openWork(attendant, 'Room 205')
  await action(attendant, 'Clean').click()
  await inDialog(attendant, 'Continue').click()
  // The offer of Dirty shows that the room has changed its state. Only then does the attendant
  // move on to the break.
  await expect(action(attendant, 'Dirty')).toBeVisible()
  await attendant.goto('/#!/housekeeping')
  await button(attendant, 'Take a break').click()
  await expect(button(attendant, 'Take a break')).toBeHidden()

  // Both of the attendant's changes have shown on that phone by now, so a single refresh has to
  // bring them together: the break, and 3 of 12 where 2 were done.
  await refresh(page)
  await expect(amara(page)).toContainText(/On a break.*3\/12/)
  await expect(tiles(page).nth(4)).toContainText(/Room 205\s*Cleaning done/)
  // Safe to read once, because the expectation of 3/12 above has already waited for the new works.
  expect(await countOf(page, 'Cleaning done')).toBe(cleaned + 1)
  await expect(summary(page)).not.toContainText('Room 205')

  await tab(page, 'Completion on timeline').click()
  await amara(page).getByRole('button').click()
  // The two times and the minutes depend on when the test runs, so just their form is checked.
  await expect(amara(page).getByText(/^Room 205: .* - .* \(\d+ minutes\)$/)).toBeVisible()
  await expectAccessible(page)
})

test('a segment of the chart filters work, and rooms', async ({ page }) => {
  await logIn(page, 'manager', OVERVIEW)
  await expect(tiles(page)).toHaveCount(12)
  // The first slice begins at twelve o'clock: what is still to be cleaned.
  const canvas = summary(page).locator('canvas')
  // A canvas has no elements to look for, so the tap goes by position: in a chart of 200 by 200 it
  // lands on 180, 100, at three o'clock. That is a quarter of the way round, so the first slice
  // must be larger than that. The whole step is repeated until the filter appears, as the chart
  // may not be drawn yet, and the short timeout keeps each try brief.
  await expect(async () => {
    const { width = 0, height = 0 } = (await canvas.boundingBox()) ?? {}
    await canvas.click({ position: { x: width * 0.9, y: height / 2 } })
    await expect(button(page, 'Remove Cleaning pending / In progress')).toBeVisible({ timeout: 500 })
  }).toPass()
  await expect(tiles(page).first()).toContainText('Room 204')

  await tiles(page).first().click()
  await inDialog(page, 'Cleaning task').click()
  await expect(page.getByRole('heading', { name: 'Room 204' })).toBeVisible()
  // The filter has to survive the visit to the work and come back with the list.
  await page.goBack()
  await expect(button(page, 'Remove Cleaning pending / In progress')).toBeVisible()
  await expect(tiles(page).first()).toContainText('Room 204')

  await series(page, 'Pickup').click()
  // A list with one pattern also demands that there be exactly one tile.
  await expect(tiles(page)).toHaveText([/Room 203/])

  // This view charts rooms instead of works, which is where Out of order can be chosen.
  await tab(page, 'Rooms compact').click()
  await series(page, 'Out of order').click()
  // The anchors leave no space for a second room: the heading, its count of 1 and Room 305 are the
  // whole text.
  await expect(page.getByRole('region', { name: 'Rooms', exact: true })).toHaveText(
    /^Rooms\s*1\s*Room 305\s*Out of order$/,
  )
  await expectAccessible(page)
})

test('a work status rests where rooms are listed, which have none', async ({ page }) => {
  await logIn(page, 'manager', `${OVERVIEW}?overviewType=compact&workStatus=done&roomStatus=clean`)
  // Awaited first, since the check for a hidden button would also pass on a page that has not been
  // drawn.
  await expect(button(page, 'Remove Clean')).toBeVisible()
  await expect(button(page, 'Remove Done')).toBeHidden()
  // The status was merely set aside: the same address parameter takes effect again as soon as
  // works are listed.
  await tab(page, 'Work by room').click()
  await expect(button(page, 'Remove Done')).toBeVisible()
})

test('the day shows room by room, and in numbers', async ({ page }) => {
  await logIn(page, 'manager', `${OVERVIEW}?overviewType=room`)
  await expect(itemRow(page, 'Room 205')).toContainText(/Occupied.*Cleaning: Amara Okafor/)
  await button(page, 'Find').click()
  // The search for Room 999 is undone by the reset, after which the row of Room 205 must be there
  // to tap.
  await page.getByRole('searchbox').fill('Room 999')
  await page.keyboard.press('Enter')
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await button(page, 'Reset filters').click()
  await itemRow(page, 'Room 205').getByRole('button').click()
  await inDialog(page, 'Cleaning task').click()
  await expect(page.getByRole('heading', { name: 'Room 205' })).toBeVisible()

  await page.goto(`/#!${OVERVIEW}?taskAmountOverviewID=1`)
  const numbers = page.locator('.app-card', {
    has: page.getByRole('heading', { name: 'Cleaning', exact: true }),
  })
  // Both numbers must start with a digit from 1 to 9, so a total or a done count of 0 fails.
  await expect(numbers).toHaveText(/Total\s*[1-9]\d*\s*Stayover.*Done\s*[1-9]/)
})

test("a slow answer never shows under another day's or zub's name", async ({ page }) => {
  await logIn(page, 'manager', OVERVIEW)
  await expect(amara(page)).toContainText('2/12')

  // The hold is in place before the tap, and the test waits until the request is under way before
  // it turns back. Otherwise the day could change again with no slow answer left to arrive late.
  const yesterday = await holdNext(page, WORKS)
  await button(page, 'Previous day').click()
  await yesterday.sent
  await expect(amara(page)).toBeHidden()
  await button(page, 'Next day').click()
  await expect(amara(page)).toContainText('2/12')
  // Yesterday's answer arrives while today is on show, and today's 2/12 must stand.
  await yesterday.release()
  await expect(amara(page)).toContainText('2/12')

  // The same race once more, this time between two houses on the same day.
  const resort = await holdNext(page, WORKS)
  await page.getByRole('button', { name: /Resort/ }).click()
  await resort.sent
  await expect(summary(page)).toBeHidden()
  // Picks the button that is not pressed, which leads back to the hotel.
  await page.getByRole('button', { pressed: false, name: /Hotel/ }).click()
  await expect(amara(page)).toContainText('2/12')
  await resort.release()
  await expect(amara(page)).toContainText('2/12')
})

test('a work opens after the choice of its task, and Back does not open it again', async ({ page }) => {
  await logIn(page, 'manager')
  await page.goto(`/#!${OVERVIEW}?workid=1`)
  await inDialog(page, 'Inspection task').click()
  // The address named work 1, but the inspection chosen in the dialog is a work of its own, number
  // 2.
  await expect(page).toHaveURL(/housekeeping\/detail\/2$/)
  await button(page, 'Back').click()
  await expect(amara(page)).toBeVisible()
  // With workid still in the address, coming back would ask for the task again. The overview is
  // awaited above, so the absence of the question below means something.
  await expect(page).not.toHaveURL(/workid/)
  await expect(page.getByText('Select task type')).toBeHidden()
})

test('a failed load can be tried again, and maintenance is shown by task', async ({ page }) => {
  // The answer arrives properly but reports failure, and does so once, so the second try reaches
  // the demo server.
  await page.route(WORKS, (route) => route.fulfill({ json: { success: false } }), { times: 1 })
  await logIn(page, 'manager', '/ppm/overview?overviewType=task')
  await button(page, 'Try again').click()
  await expect(page.getByRole('group', { name: 'Change air filter' })).toContainText('0/3')
  await tab(page, 'PPM Calendar').click()
  const calendar = page.locator('.calendar-picker')
  // The 15th of next month can never be today, so the later tap on Today has a real change to
  // make.
  await button(calendar, 'Next').click()
  // The commas and spaces around 15 keep the pattern from matching other digits in a day's name.
  await button(calendar, /, 15 /).click()
  await expect(button(calendar, /, 15 /)).toHaveAttribute('aria-pressed', 'true')
  await button(page, 'Today').click()
  // The pressed day has to be the very one marked as the current date.
  await expect(calendar.locator('[aria-pressed="true"]')).toHaveAttribute('aria-current', 'date')
  await tab(page, 'Work by task').click()
  await expect(calendar).toBeHidden()
  await expect(page.getByRole('group', { name: 'Change air filter' })).toContainText('0/3')
  // Today none of the three is done, while the day before all are, so the group goes from 0/3 to
  // 3/3.
  await button(page, 'Previous day').click()
  await series(page, 'Done').click()
  await expect(page.getByRole('group', { name: 'Change air filter' })).toContainText('3/3')
})

test('the activity tells who changed which room to what', async ({ page }) => {
  await logIn(page, 'manager', OVERVIEW)
  await expect(amara(page)).toContainText('2/12')
  const changes = '**/housekeeping/workStatusChange.json'
  // Fails every read of the activity until the route is taken away. The failure is looked at
  // twice: as a message during a refresh, and after a reload in place of the list itself.
  await page.route(changes, (route) => route.fulfill({ status: 500 }))
  await refresh(page)
  await expect(page.getByText('Error loading activity stream')).toBeVisible()
  await page.reload()
  await tab(page, 'Activity').click()
  await expect(page.getByText('Could not load')).toBeVisible()
  await expect(button(page, 'Try again')).toBeVisible()
  // The route must go first, or the next try would fail like those before.
  await page.unroute(changes)
  await tryFailedReadsAgain(page)

  // The text narrows the rows of Room 203 to the change that sent it back.
  const sentBack = itemRow(page, 'Room 203').filter({ hasText: 'Pickup' })
  await expect(sentBack).toContainText(/Hair in the shower tray/)
  await expect(page.getByRole('button', { name: '2 PMS fields to confirm' })).toBeVisible()
  await expectAccessible(page)
  await button(page, 'New labels to set up').click()
  await expect(page.getByRole('dialog')).toContainText('Travels with pets')
  await inDialog(page, 'Close').click()

  await button(page, 'Filter').click()
  await inDialog(page, 'Paused').click()
  await inDialog(page, 'Show results').click()
  // Room 203 was sent back and not paused, so its row has to leave the list while that of Room 202
  // stays.
  await expect(sentBack).toBeHidden()
  await expect(itemRow(page, 'Room 202')).toContainText(/Amara Okafor\s*Cleaning paused/)
  await itemRow(page, 'Room 202').getByRole('button').click()
  await inDialog(page, 'Cleaning task').click()
  await expect(page.getByRole('heading', { name: 'Room 202' })).toBeVisible()
})
