/*
 * Drives the dashboard in a browser against a demo server: from a figure to the entries behind it,
 * arranging the board, broken or late answers, and the copy that the phone keeps. The tests reach
 * a module by its title, and a helper presses a figure and hands back the number it named, to be
 * held against the rows that open. Where the network must misbehave, the route is set before the
 * step that sends the request.
 */
import type { Page, Route } from '@playwright/test'
import { textOfDay } from '../../demo-server/housekeeping/days'
import { chooseOption } from '../support/dialogs'
import { holdNext } from '../support/holdNext'
import { button, heading, statusStep, topDialog } from '../support/locators'
import { hearOfLostAnswer } from '../support/lostAnswer'
import { item } from '../support/screens'
import { stored } from '../support/taskForm'
import { expect, expectAccessible, logIn, test } from '../support/test'

/**
 * A section that encloses the module's own also contains the heading, and matches come in document
 * order, so the last one is the innermost. Taking the first could widen the search to a whole
 * group of modules.
 */
const card = (page: Page, title: string) =>
  page
    .getByRole('main')
    .locator('section')
    .filter({ has: heading(page, title) })
    .last()
const listRows = (page: Page) => page.getByRole('main').getByRole('article')

/** The keyboard reaches each figure of a chart as a button that names it: "Electrical, 29". */
async function openFigure(page: Page, title: string, figure: RegExp): Promise<number> {
  const control = card(page, title).getByRole('button', { name: figure }).last()
  // The count has to be read before the key press, since the card is gone afterwards. "Electrical,
  // 29" gives 29; a missing label or one without digits at its end gives NaN, which fails the next
  // check just as 0 does.
  const count = Number(/\d+$/.exec((await control.getAttribute('aria-label')) ?? '')?.[0])
  expect(count).toBeGreaterThan(0)
  await control.press('Enter')
  // The board has rows of its own.
  await expect(card(page, title)).toHaveCount(0)
  return count
}

test('a figure opens exactly the entries that it counts, and follows what colleagues do', async ({
  page,
  phoneOf,
  server,
}) => {
  await logIn(page, 'manager')
  await button(page, 'Menu').tap()
  await page.getByRole('navigation', { name: 'Menu' }).getByText('Dashboard').tap()

  // It is due days after it was created.
  const [lift] = stored(server, 'Guest lift stops below the floor')
  const day = textOfDay(lift?.createTime ?? 0)
  for (const [title, figure] of [
    ['Count of repairs by type', /^Water damage/],
    ['Created/Done repairs over time', new RegExp(`^${day}, Created`)],
    ['Status repairs', /^Not accepted/],
    ['Guest requests', /^Discarded/],
  ] as const) {
    const count = await openFigure(page, title, figure)
    await expect(listRows(page), title).toHaveCount(count)
    // The app's own arrow ignores a second tap for a moment, and a fast machine is back here sooner.
    await page.goBack()
  }

  await chooseOption(page, 'Edit dashboard')
  await button(page, 'Create module').tap()
  await button(topDialog(page), /^Complaints/).tap()
  await button(topDialog(page), 'Count of Complaints by type').tap()
  const complaints = await openFigure(page, 'Count of Complaints by type', /^Billing/)
  await expect(listRows(page)).toHaveCount(complaints)
  await page.goBack()

  // The blank before the digit tells this legend entry, such as "Not accepted 12", from a figure,
  // whose name has a comma there.
  const legend = card(page, 'Status repairs').getByRole('button', { name: /^Not accepted \d/ })
  const before = Number(/\d+/.exec(await legend.innerText())?.[0])
  const technician = await phoneOf('technician')
  await technician.goto(`/#!${item('/repair/detail', 'Television has no signal')(server.demo)}`)
  await statusStep(technician, 'Accept').tap()
  // The step goes away once it is taken. Without this wait the manager's page could reload too
  // early and still show, say, 12 where 11 is expected.
  await expect(statusStep(technician, 'Accept')).toBeHidden()
  await page.reload()
  await expect(legend).toContainText(String(before - 1))
})

test('a member arranges the board, and gets the usual one back', async ({ page }) => {
  await logIn(page, 'manager', '/dashboard')
  await chooseOption(page, 'Edit dashboard')

  // The category is chosen before the name. The closing check asks for more than visibility: the
  // board has to bring the new module into the viewport.
  async function add(category: string, name: string) {
    await button(page, 'Create module').tap()
    await topDialog(page).getByRole('radio', { name: category }).tap()
    await button(topDialog(page), name).tap()
    await expect(heading(page, name)).toBeInViewport()
  }
  await add('Statistics', 'Comparison of repairs by priority')
  await add('Listings of entries', 'Recently completed repairs')
  await add('Listings of entries', 'Newest news')
  await expect(card(page, 'Newest news')).toContainText('Fire drill on Thursday')
  await add('Daily utilities', 'Memorized')
  await expect(card(page, 'Memorized')).toContainText('Kettle does not heat')
  await add('Daily utilities', 'Current appointments')
  await expect(card(page, 'Current appointments')).toContainText('Pool and boiler service')

  await button(page, 'Edit module: Memorized').tap()
  await topDialog(page).getByLabel('Title').fill('To do today')
  await button(page, 'Save').tap()
  await expect(heading(page, 'To do today')).toBeVisible()

  const chart = card(page, 'Guest requests').locator('canvas')
  // A chart is drawn once it comes into view.
  const heightOf = async () => {
    // Scrolling is repeated with each poll, because the page may have moved or been reloaded
    // since. A canvas without a box counts as 0, so the poll goes on instead of throwing.
    await chart.scrollIntoViewIfNeeded()
    return (await chart.boundingBox())?.height ?? 0
  }
  await expect.poll(heightOf).toBe(180)
  // The first change of height stays unanswered while the second tap follows, so 220 and 260 must
  // both appear without waiting for the server. Each tap adds 40 to the 180 at the start.
  const held = await holdNext(page, '**/dashboard/editModuleHeight')
  await button(card(page, 'Guest requests'), 'Larger').tap()
  await expect.poll(heightOf).toBe(220)
  await button(card(page, 'Guest requests'), 'Larger').tap()
  await expect.poll(heightOf).toBe(260)
  await held.release()
  const grip = await card(page, 'Guest requests').locator('.grip').boundingBox()
  if (!grip) throw new Error('There is no edge to drag')
  // The pointer takes hold 20 pixels inside the grip and moves from 20 to 50, that is down by 30,
  // which turns 260 into 290.
  await page.mouse.move(grip.x + 20, grip.y + 20)
  await page.mouse.down()
  await page.mouse.move(grip.x + 20, grip.y + 50, { steps: 3 })
  // Listening starts before the button is let go, or a quick answer could be missed. The body is
  // searched for 290 so that an answer to the earlier 220 or 260 does not count.
  const isStored = page.waitForResponse(
    (answer) => answer.request().postData()?.includes('"height":290') ?? false,
  )
  await page.mouse.up()
  await expect.poll(heightOf).toBe(290)
  await isStored
  await page.reload()
  await expect.poll(heightOf).toBe(290)

  await chooseOption(page, 'Edit dashboard')
  await button(page, 'Delete this module: To do today').tap()
  await button(topDialog(page), 'Delete').tap()
  await expect(heading(page, 'To do today')).toBeHidden()

  const text = page.getByLabel('Dashboard as text')
  await chooseOption(page, 'Import/Export')
  // Incomplete JSON has to be refused with a message while the dialog stays open, because the
  // export is then started from the same dialog.
  await text.fill('{"columns":')
  await button(page, 'Import').tap()
  await expect(page.getByText('This is not an exported dashboard.')).toBeVisible()
  await button(page, 'Export').tap()
  await expect(text).toHaveValue(/Comparison|compare_priority/i)
  // The text is held here over the reset, so that importing it later shows that an export brings
  // the board back. The check above has waited for the export to fill the field.
  const exported = await text.inputValue()
  await page.keyboard.press('Escape')

  await chooseOption(page, 'Restore factory settings')
  await button(topDialog(page), 'Reset my dashboard').tap()
  await expect(heading(page, 'Comparison of repairs by priority')).toBeHidden()
  await expect(heading(page, 'Status repairs')).toBeVisible()

  await chooseOption(page, 'Edit dashboard')
  await chooseOption(page, 'Import/Export')
  await text.fill(exported)
  await button(page, 'Import').tap()
  await expect(heading(page, 'Comparison of repairs by priority')).toBeVisible()
  await expectAccessible(page)
})

test('a module that fails or never answers costs only its own card', async ({ page }) => {
  await page.route('**/tmStatistic/getTmStates', (route) => route.fulfill({ status: 500 }))
  // A handler that neither answers, continues nor aborts leaves the request pending, so this card
  // must go on showing its status while others fill.
  await page.route('**/tmStatistic/typeCountExport', () => undefined)
  await logIn(page, 'manager', '/dashboard')
  await expect(button(card(page, 'Status repairs'), 'Try again')).toBeVisible()
  await expect(card(page, 'Guest requests').locator('canvas')).toBeVisible()
  await expect(card(page, 'Newest repair orders')).toContainText('Water stain')
  await expect(card(page, 'Count of repairs by type').getByRole('status')).toBeVisible()

  // The route has to go first, or the second attempt would get the same 500.
  await page.unroute('**/tmStatistic/getTmStates')
  await button(card(page, 'Status repairs'), 'Try again').tap()
  await expect(card(page, 'Status repairs').getByRole('button', { name: /^Done \d/ })).toBeVisible()

  // Another phone has deleted it meanwhile.
  await page.route('**/dashboard/getModule?*', (route) => route.fulfill({ status: 404 }))
  await chooseOption(page, 'Edit dashboard')
  await button(page, 'Edit module: Status repairs').tap()
  await expect(topDialog(page)).toContainText('Maybe it has been moved or deleted.')
})

test('an important product update opens once, and leaves when the member has taken note', async ({
  page,
}) => {
  const update = page.getByRole('dialog', { name: 'Guest requests move to a new server tonight' })
  await logIn(page, 'resort')
  await expect(update).toContainText('There is nothing you have to do.')
  // Escape closes the update without taking note of it. That keeps the dialog from opening after
  // the reload, but its line stays until "Got it" is tapped and another update takes its place.
  await page.keyboard.press('Escape')

  await page.reload()
  const line = page.getByRole('region', { name: 'Updates and tipps' })
  await expect(line).toContainText('Guest requests move')
  await expect(update).toBeHidden()
  await line.getByRole('button', { name: /^Guest requests move/ }).tap()
  await button(update, 'Got it').tap()
  await expect(line).toContainText('Your house at a glance')
})

test('a new module is there once, although its answer or the board could not be read', async ({ page }) => {
  await logIn(page, 'manager', '/dashboard')
  await chooseOption(page, 'Edit dashboard')
  async function add(name: string) {
    await button(page, 'Create module').tap()
    await topDialog(page).getByRole('radio', { name: 'Daily utilities' }).tap()
    await button(topDialog(page), name).tap()
  }
  const lose = async (route: Route) => {
    // Fetching lets the server carry out the request; aborting then withholds the answer. The page
    // sees a failure although the change is made, which is where a blind repetition would add the
    // module twice.
    await route.fetch()
    await route.abort()
  }
  await page.route('**/dashboard/editModule', lose, { times: 1 })
  await add('Memorized')
  await hearOfLostAnswer(page, 'done')
  await expect(heading(page, 'Memorized')).toHaveCount(1)

  await page.route('**/dashboard/getModulesForContainer', lose, { times: 1 })
  await add('Current appointments')
  await expect(heading(page, 'Current appointments')).toHaveCount(1)
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('a board that was asked for before a change does not undo it', async ({ page }) => {
  // The listener is set before logging in, since the board is requested on the way. Its body,
  // still with Status repairs, is the outdated answer played back later.
  const first = page.waitForResponse('**/dashboard/getDashboard')
  await logIn(page, 'manager', '/dashboard')
  const before: unknown = await (await first).json()
  const module = heading(page, 'Status repairs')
  await expect(module).toBeVisible()

  // The phone shows the board that it has kept.
  const held = await holdNext(page, '**/dashboard/getDashboard', (route) => route.fulfill({ json: before }))
  await page.reload()
  // The old request must be on its way before the module is deleted, otherwise it would not be one
  // from before the change.
  await held.sent
  await chooseOption(page, 'Edit dashboard')
  await button(page, 'Delete this module: Status repairs').tap()
  await button(topDialog(page), 'Delete').tap()
  await expect(module).toBeHidden()
  // Now the outdated board arrives, with the deleted module in it, and has to be disregarded.
  await held.release()
  await expect(module).toBeHidden()
  await expect(heading(page, 'Guest requests')).toBeVisible()
})

test('a changed board is also the one that the phone keeps', async ({ page }) => {
  await logIn(page, 'manager', '/dashboard')
  await chooseOption(page, 'Edit dashboard')
  await button(page, 'Delete this module: Status repairs').tap()
  // A change is followed by a fresh reading of the board. Both readings are awaited, because the
  // phone needs the changed board before the server falls silent below.
  const read = page.waitForResponse('**/dashboard/getDashboard')
  await button(topDialog(page), 'Delete').tap()
  await read
  await button(page, 'Create module').tap()
  await topDialog(page).getByRole('radio', { name: 'Listings of entries' }).tap()
  const readAgain = page.waitForResponse('**/dashboard/getDashboard')
  await button(topDialog(page), 'Overdue tasks').tap()
  await readAgain
  const overdue = card(page, 'Overdue tasks').getByRole('article')
  await expect(overdue.first()).toBeVisible()
  // Some become so in the course of the day.
  const count = await overdue.count()

  // From here the board's request gets no answer, so what appears after the reload has to come
  // from the phone's own copy.
  await page.route('**/dashboard/getDashboard', () => undefined)
  await page.reload()
  await expect(heading(page, 'Guest requests')).toBeVisible()
  await expect(heading(page, 'Status repairs')).toBeHidden()

  await button(card(page, 'Overdue tasks'), 'Show all').tap()
  await expect(button(page, 'Remove Overdue')).toBeVisible()
  await expect(listRows(page)).toHaveCount(count)
})
