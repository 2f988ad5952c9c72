/*
 * Checks the lists of repairs, guest requests, complaints and tasks in a browser that talks to a
 * demo server. Each test logs in first and finds entries through shared locators, which are
 * evaluated on use and so follow the list as it is redrawn. Some tests hold back, drop or cut off
 * network answers to see what the list keeps and what it tells the member. Others change the
 * server's store directly or act from a second phone, and then check that the first page catches
 * up.
 */
import { readFile } from 'node:fs/promises'
import type { Page, Route } from '@playwright/test'
import { addTask, tasksOf } from '../../demo-server/tasks/store'
import { sleepDuring } from '../support/hideApp'
import { button, field, topDialog } from '../support/locators'
import { hearOfLostAnswer } from '../support/lostAnswer'
import { expect, expectAccessible, logIn, test } from '../support/test'

const rows = (page: Page) => page.getByRole('article')
/**
 * Matches any row that contains the text, so a title must be unique wherever a single row is
 * clicked or read.
 */
const row = (page: Page, title: string) => rows(page).filter({ hasText: title })
const inSheet = (page: Page, name: string) => button(topDialog(page), name)

async function refresh(page: Page): Promise<void> {
  await button(page.getByRole('banner'), 'Options').click()
  await inSheet(page, 'Refresh').click()
}

/**
 * Sends raw touch events through the Chrome DevTools Protocol, which works in Chromium only. The
 * finger goes down at y = 160 and moves by steps to 420, a pull of 260 pixels at a fixed x.
 * Awaiting each event keeps them in order, and touchEnd passes no heights because its list of
 * points must be empty.
 */
async function pullDown(page: Page): Promise<void> {
  const session = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...heights: number[]) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints: heights.map((y) => ({ x: 200, y })) })
  await touch('touchStart', 160)
  for (const y of [200, 280, 360, 420]) await touch('touchMove', y)
  await touch('touchEnd')
}

test.describe('with many items', () => {
  test.use({ demoOptions: { items: 250 } })

  test('the repair list loads page after page', async ({ page }) => {
    await logIn(page, 'technician', '/repair')
    await expect(rows(page)).toHaveCount(20)
    await rows(page).last().scrollIntoViewIfNeeded()
    // The first load gives 20 rows and the next one adds 19.
    await expect(rows(page)).toHaveCount(39)
  })

  test('a long list stays in its place after a sleep, and is read anew where the member looks', async ({
    page,
    server: { demo },
  }) => {
    // The full stop ends the number, so that a search for "Job 7." does not also find "Job 70.".
    for (const task of tasksOf(demo)) task.title = `Job ${task.taskID}.`
    await logIn(page, 'technician', '/repair')
    // Waiting for the count comes first, because last() would otherwise still be the end of the
    // previous batch. Each scroll brings 19 more rows: 20, 39, 58, 77 and then 96.
    for (const count of [20, 39, 58, 77]) {
      await expect(rows(page)).toHaveCount(count)
      await rows(page).last().scrollIntoViewIfNeeded()
    }
    await expect(rows(page)).toHaveCount(96)
    // Row 0 is the top of the list. Row 70 lies in the fourth batch, which holds indexes 58 to 76,
    // so it is far from what a plain first load would bring back.
    const [top, seen] = await Promise.all([0, 70].map((index) => rows(page).nth(index).textContent()))
    const jobIn = (text?: string | null) => /Job \d+\./.exec(text ?? '')?.[0] ?? ''
    const inSight = row(page, jobIn(seen))
    await inSight.scrollIntoViewIfNeeded()
    const before = await inSight.boundingBox()

    // The listener is added after the five loads above, so it counts only what is read from here
    // on.
    const reads: unknown[] = []
    page.on('request', (request) => request.url().endsWith('v3RepairsListing.json') && reads.push(request))
    await sleepDuring(page, () => {
      // The top task is looked up before the loop, since its title no longer equals "Job N." once
      // " Checked" is appended. Its copy gets a new title and makes the list grow while the
      // member's place must hold.
      const first = tasksOf(demo).find(({ title }) => title === jobIn(top))
      for (const task of tasksOf(demo)) task.title += ' Checked'
      if (first) addTask(demo, { ...first, title: 'A new repair' })
    })
    await expect(inSight).toContainText('Checked')
    await expect(row(page, 'A new repair')).toHaveCount(1)
    // A precision of -1 allows a difference of less than 5 pixels.
    expect((await inSight.boundingBox())?.y).toBeCloseTo(before?.y ?? 0, -1)
    // The 96 rows took five loads, so fewer than five reads means the list was not fetched again
    // in full.
    expect(reads.length).toBeLessThan(5)

    const higher = rows(page).nth(30)
    // This must be checked before the scroll: row 30 still shows its old text and is read anew
    // only when it comes into sight.
    await expect(higher).not.toContainText('Checked')
    await higher.scrollIntoViewIfNeeded()
    await expect(higher).toContainText('Checked')
  })
})

test('the repair list is accessible', async ({ page }) => {
  await logIn(page, 'technician', '/repair')
  await expect(row(page, 'Water stain')).toBeVisible()
  await expectAccessible(page)
})

test('a status action in a row reaches a colleague when they pull their list down', async ({
  page,
  phoneOf,
}) => {
  await logIn(page, 'reception', '/repair')
  await expect(row(page, 'Water stain')).toContainText('Not accepted')

  const technician = await phoneOf('technician')
  await technician.goto('/#!/repair')
  const stain = row(technician, 'Water stain')
  await stain.getByRole('button', { name: 'Accept' }).click()
  await stain.getByRole('button', { name: 'Change status' }).click()
  await inSheet(technician, 'Start').click()
  await expect(stain).toContainText('In progress')

  // The page pulled down is the one that showed "Not accepted" before the technician acted on the
  // other phone.
  await pullDown(page)
  await expect(row(page, 'Water stain')).toContainText('In progress')
})

test('what is done in a list from the store holds when the answer from before comes', async ({ page }) => {
  await logIn(page, 'technician', '/repair')
  const reader = row(page, 'Key card reader')
  await expect(reader).toBeVisible()
  // The list has to be in localStorage before the page is left, or there would be no stored row to
  // click while the server's answer is held back.
  await page.waitForFunction(() => Object.keys(localStorage).some((key) => key.endsWith('list/repair')))
  await page.goto('/#!/home')
  await expect(reader).toBeHidden()

  // The promise runs its callback at once, so letGo is the real resolve before the route can use
  // it. The empty function only gives the variable a first value.
  let letGo: () => void = () => undefined
  const gate = new Promise<void>((resolve) => (letGo = resolve))
  await page.route('**/v3RepairsListing.json', async (route) => {
    // The answer is fetched before the wait, so it describes the repair as it was before Accept.
    // Fetching after the gate would return the accepted state and prove nothing.
    const response = await route.fetch()
    await gate
    await route.fulfill({ response })
  })
  await page.goto('/#!/repair')
  const accept = reader.getByRole('button', { name: 'Accept' })
  // The list's answer is still waiting at the gate, so this row comes from the store.
  await accept.click()
  await expect(accept).toBeHidden()
  // Listening starts before the gate opens, so that the answer can't slip past.
  const answered = page.waitForResponse('**/v3RepairsListing.json')
  letGo()
  await (await answered).finished()
  // The button is hidden already, so the last check would pass too early. Waiting for the body and
  // for the end of loading gives the old answer time to do its damage.
  await expect(page.locator('.load-more [aria-busy=true]')).toHaveCount(0)
  await expect(accept).toBeHidden()
})

test('an action that fails is told, and can be tried again', async ({ page, phoneOf }) => {
  await logIn(page, 'technician', '/repair')
  const accept = row(page, 'Key card reader').getByRole('button', { name: 'Accept' })
  // Only the first request is aborted, and it never reaches the server, so the repair is still
  // open for the colleague.
  await page.route('**/tasks2/doAction', (route) => route.abort(), { times: 1 })
  await accept.click()
  await hearOfLostAnswer(page, 'done')

  const colleague = await phoneOf('dispatcher')
  await colleague.goto('/#!/repair')
  await row(colleague, 'Key card reader').getByRole('button', { name: 'Accept' }).click()
  await expect(row(colleague, 'Key card reader')).toContainText('Tobias Reuter')

  // This page still offers Accept although the colleague has taken the repair. The second try
  // reaches the server, is refused, and the row then names the colleague.
  await accept.click()
  await expect(page.getByText('This action failed. Maybe someone already did it.')).toBeVisible()
  await expect(row(page, 'Key card reader')).toContainText('Tobias Reuter')
})

test('filters live in the address, and a saved default opens the list', async ({ page }) => {
  await logIn(page, 'technician', '/repair')
  await button(page, 'Filter').click()
  await inSheet(page, 'Waiting for parts').click()
  await expect(page).toHaveURL(/#!\/repair\?parkingState=waitingForParts$/)
  await inSheet(page, 'Save current filter').click()
  await page.getByLabel('Name').fill('Parts on order')
  await page.getByLabel('Use as default').check()
  // It is there once, although the first answer is lost.
  const lose = (route: Route) => route.fetch().then(() => route.abort())
  // The server saves the filter before the answer is dropped. The second Save therefore sends one
  // that already exists, and the count of 1 shows that it was not doubled.
  await page.route('**/user/saveUserSettings', lose, { times: 1 })
  await inSheet(page, 'Save').click()
  await inSheet(page, 'OK').click()
  await inSheet(page, 'Save').click()
  await expect(inSheet(page, 'Parts on order')).toHaveCount(1)

  await page.reload()
  await expect(rows(page)).toHaveText([/Window handle is broken/])

  await page.goto('/#!/guest')
  await expect(row(page, 'Two extra towels')).toBeVisible()
  // This address carries no filter, so finding parkingState in it afterwards shows that the saved
  // default was applied.
  await page.goto('/#!/repair')
  await expect(page).toHaveURL(/parkingState=waitingForParts/)
  await expect(rows(page)).toHaveText([/Window handle is broken/])
})

test('the list of complaints says whose they are, and has each order', async ({ page }) => {
  await logIn(page, 'manager', '/tmTool/complaints?filter=byMe')
  await expect(page.getByRole('banner')).toContainText('Mine - by me')
  await button(page, 'Sort').click()
  await inSheet(page, 'By priority, oldest first').click()
  await expect(page).toHaveURL(/sort=priority_old/)
})

test('a saved filter is renamed and deleted', async ({ page }) => {
  // Reloading closes the sheets left open by the round before, and the second round then shows the
  // saved name rather than one the page merely remembered.
  const manage = async () => {
    await page.reload()
    await button(page, 'Filter').click()
    await inSheet(page, 'Manage saved filters').click()
  }
  await logIn(page, 'technician', '/repair')
  await manage()
  await inSheet(page, 'Mine by location').click()
  await page.getByLabel('Name').fill('My round')
  await inSheet(page, 'Save').click()
  await expect(inSheet(page, 'My round')).toBeVisible()

  await manage()
  await inSheet(page, 'Remove My round').click()
  await inSheet(page, 'Delete').click()
  await expect(topDialog(page)).toContainText('Nothing here yet')
  await expect(button(page, 'My round')).toHaveCount(0)
})

test('without a network a list keeps its entries, and one that has none loads when it is back', async ({
  page,
  context,
}) => {
  await logIn(page, 'technician', '/repair')
  await expect(row(page, 'Water stain')).toBeVisible()
  await context.setOffline(true)
  await refresh(page)
  await expect(page.getByText('Could not refresh. This may be out of date.')).toBeVisible()
  await expect(row(page, 'Water stain')).toBeVisible()
  // It is said once, and not at the end of the list as well.
  await expect(page.getByText('No connection')).toHaveCount(0)

  // Only the part after the # changes, so this works offline without loading the document again.
  // The guest list has not been opened in this test and has no entries to fall back on.
  await page.goto('/#!/guest')
  await expect(page.getByRole('alert').filter({ hasText: 'No connection' })).toBeVisible()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await context.setOffline(false)
  // Nothing is tapped after the network returns: the list has to load by itself.
  await expect(row(page, 'Two extra towels')).toBeVisible()
})

test('each list searches its own kind of item', async ({ page }) => {
  await logIn(page, 'manager')
  // Some of the texts are not in the title they find: "guest is out" leads to the air
  // conditioning, so the search must cover more than titles.
  for (const [address, text, found] of [
    ['/tasks', 'passport', /Return the lost passport/],
    ['/repair', 'guest is out', /Air conditioning does not cool/],
    ['/guest', 'taxi', /Taxi to the airport/],
    ['/tmTool/complaints', 'room guest', /Noise from the bar/],
  ] as const) {
    await page.goto(`/#!${address}`)
    // A second row shows that the list is loaded and not yet narrowed, so the single row further
    // down is the work of the search.
    await expect(rows(page).nth(1)).toBeVisible()
    await page.getByRole('group', { name: 'List options' }).getByRole('button', { name: 'Find' }).click()
    await page.getByRole('dialog').getByRole('searchbox').fill(text)
    await inSheet(page, 'Show results').click()
    await expect(rows(page)).toHaveText([found])
    await expect(page.getByText(`Search "${text}"`)).toBeVisible()
  }

  await page.goto('/#!/tmTool/unknown')
  await expect(page).toHaveURL(/#!\/home/)
})

test('a period is picked from the calendar, and its start takes the end along', async ({ page }) => {
  await logIn(page, 'supervisor', '/tasks?periodStart=10.03.2031&periodEnd=12.03.2031')
  await button(page, /^Filter/).click()
  await field(page, 'From').click()
  // The exact match keeps "20" from also finding a text such as "2031". Day 20 lies after the
  // period's end on the 12th, so the end has to move to the 20th as well.
  await page.getByRole('dialog', { name: 'From' }).getByText('20', { exact: true }).click()
  await button(page, 'Confirm').click()

  await expect(page).toHaveURL(/periodStart=20\.03\.2031/)
  await expect(field(page, 'Until')).toContainText('20.03.2031')
})

test('the task list folds its sections and goes on past its period', async ({ page }) => {
  await logIn(page, 'supervisor', '/tasks')
  await expect(row(page, 'Shampoo the corridor carpet')).toBeVisible()
  await expectAccessible(page)
  await button(page, /^Overdue/).click()
  await expect(row(page, 'Shampoo the corridor carpet')).toBeHidden()

  await expect(row(page, 'Kitchen hygiene inspection')).toHaveCount(1)
  await button(page, /^Show tasks after/).click()
  // The same title turns up a second time once the list goes past its period, and nth(1) is that
  // second row.
  await expect(row(page, 'Kitchen hygiene inspection').nth(1)).toBeVisible()
})

test("a member's items are listed under their name, and narrowed to a place", async ({ page }) => {
  await logIn(page, 'manager', '/repair')
  await button(page, 'Filter').click()
  // Inside the loop, field is the name of a filter entry and hides the imported helper.
  for (const [field, name] of [
    ['Member or group', 'Marek Novak'],
    ['Location', 'Room 307'],
  ] as const) {
    await inSheet(page, field).click()
    const picker = page.getByRole('dialog', { name: field })
    await picker.getByRole('searchbox').fill(name)
    await picker.getByText(name, { exact: true }).first().click()
    // The picker must be gone before the next turn, because inSheet looks in the topmost dialog
    // and needs the filter sheet there.
    await expect(picker).toBeHidden()
  }
  await page.keyboard.press('Escape')
  await expect(page.getByRole('banner')).toContainText('Marek Novak')
  await expect(rows(page)).toHaveText([/Air conditioning does not cool/])

  await page.reload()
  await expect(page.getByRole('banner')).toContainText('Marek Novak')
})

test('a list is printed and exported', async ({ page }) => {
  await logIn(page, 'manager', '/repair?state=inProcess')
  await expect(rows(page).first()).toBeVisible()
  async function fileOf(menuEntry: string, confirm: string) {
    await page
      .getByRole('banner')
      .getByRole('button', { name: /options/i })
      .click()
    await inSheet(page, menuEntry).click()
    // The wait is set up before the click and awaited after it. Awaiting it here would hang, and
    // starting it later could miss a quick download.
    const download = page.waitForEvent('download')
    await page
      .getByRole('dialog', { name: /PDF options|Export/ })
      .getByRole('button', { name: confirm })
      .click()
    return readFile(await (await download).path(), 'utf8')
  }

  const printed = await fileOf('Print as PDF', 'Create PDF')
  expect(printed).toContain('Air conditioning does not cool | Room 307')
  // The list was opened with state=inProcess, and the print has to keep to that filter.
  expect(printed).not.toContain('Tap drips')
  await page.goto('/#!/tasks')
  expect(await fileOf('Export', 'Export')).toContain('"Prepare the suite for Mrs Lindqvist"')

  // The server can't print the entries of one hotel alone, as a figure opens them.
  await page.goto('/#!/repair?zubID=1')
  await button(page.getByRole('banner'), 'Options').click()
  await inSheet(page, 'Print as PDF').click()
  await expect(page.getByRole('dialog', { name: 'PDF options' })).toContainText('All properties')
})
