/*
 * Tests how minibar counts travel from the text box to a booking, and what becomes of them when
 * something comes between: a reload, a lost answer, the end of the app or a colleague's booking.
 * The usual path is to fill in a count, submit, continue and wait for Booked. Routes and holds are
 * set up before the tap whose request they catch. Where the screen is not proof enough, the tests
 * look at the request that was sent or at the bookings in the demo server's own state.
 */
import type { Page, Route } from '@playwright/test'
import { dayFromToday } from '../../demo-server/clock'
import { ZUB } from '../../demo-server/hotel/ids'
import { textOfDay } from '../../demo-server/housekeeping/days'
import { stockOf } from '../../demo-server/housekeeping/minibarRoutes'
import { housekeepingOf } from '../../demo-server/housekeeping/state'
import { awaitRequests } from '../support/awaitRequests'
import { endApp, offer } from '../support/endApp'
import { sleepDuring } from '../support/hideApp'
import { holdNext } from '../support/holdNext'
import { button } from '../support/locators'
import { addressIn, minibar } from '../support/screens'
import { expect, expectAccessible, logIn, test } from '../support/test'
import { chooseOption } from '../support/dialogs'
import { action, inDialog, openWork, sentTo, tab } from '../support/works'

const DEBIT = 'minibar/debitMinibarStock'

const count = (page: Page, article: string) => page.getByRole('textbox', { name: article })

test('counts outlast a reload of the work and a failure, and are then charged', async ({ page }) => {
  await logIn(page, 'attendant')
  await openWork(page, 'Room 204')
  await tab(page, 'Minibar').click()
  await count(page, 'Beer').fill('3')
  await expectAccessible(page)

  // Starting the cleaning makes the app read the minibar again, and the 3 beers typed before must
  // not be overwritten. The wait is set up together with the tap, so a quick answer is not missed.
  await Promise.all([
    page.waitForResponse('**/minibar/searchMinibar'),
    action(page, 'Start cleaning').click(),
  ])
  // A request that breaks off leaves open whether the charge arrived, hence the careful wording of
  // the message. The route works once, so the second try gets through.
  await page.route(`**/${DEBIT}`, (route) => route.abort(), { times: 1 })
  await button(page, 'Submit consumption').click()
  await inDialog(page, 'Continue').click()
  await expect(page.getByText('this may have been done')).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(count(page, 'Beer')).toHaveValue('3')

  await button(page, 'Submit consumption').click()
  const charge = await sentTo(page, DEBIT, () => inDialog(page, 'Continue').click())
  // Beer is article 3, and articles left at 0 are not part of the charge.
  expect(charge).toMatchObject({ charges: [{ articleID: 3, count: 3 }] })
  await expect(page.getByText('Booked')).toBeVisible()

  await chooseOption(page, 'Minibar')
  await expect(button(page, 'Reset stock')).toBeVisible()
  await button(page, 'Edit consumption').click()
  await inDialog(page, 'Edit consumption').click()
  await expect(count(page, 'Beer')).toHaveValue('3')
  // The booking says 3, so 0 is an unsaved change and Back has to ask first.
  await count(page, 'Beer').fill('0')
  await button(page, 'Back').click()
  await expect(page.getByText('without saving your minibar charges')).toBeVisible()
  await inDialog(page, 'Stay').click()

  await button(page, 'Submit consumption').click()
  // Taking the count back to 0 sends an empty list of charges. This differs from No consumption,
  // which sends no charges field at all, as the suite's test below shows.
  expect(await sentTo(page, DEBIT, () => inDialog(page, 'Continue').click())).toMatchObject({ charges: [] })
  await expect(page.getByText('Booked')).toBeVisible()

  await button(page, 'Reset stock').click()
  // Other reads of the minibar go to the same address, so the one that follows the reset is told
  // apart by its missing date.
  await Promise.all([
    page.waitForRequest(
      (request) =>
        request.url().endsWith('minibar/searchMinibar') && !('date' in (request.postDataJSON() as object)),
    ),
    inDialog(page, 'Reset').click(),
  ])
  await expect(count(page, 'Beer')).toHaveValue('0')
})

test('nobody is asked about a count that is back to what it was', async ({ page, server }) => {
  await logIn(page, 'attendant', addressIn(server.demo, minibar('204')))
  const beer = page.getByRole('group', { name: 'Beer' })
  // From 0 to 1 and back to 0: what counts is the difference from the start, not that something
  // was touched.
  await button(beer, 'Increase').tap()
  await button(beer, 'Decrease').tap()
  await expect(count(page, 'Beer')).toHaveValue('0')
  await button(page, 'Back').tap()
  // Wait until the minibar has gone, so that the absence of a question is checked after leaving
  // and not before.
  await expect(beer).toHaveCount(0)
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('a count that is corrected while the first charge is in doubt still has to be sent', async ({
  page,
}) => {
  await logIn(page, 'attendant')
  await openWork(page, 'Room 204')
  await tab(page, 'Minibar').click()
  await count(page, 'Beer').fill('3')
  await count(page, 'Cola').fill('1')
  let search: Awaited<ReturnType<typeof holdNext>> | undefined
  // Lets the server book the 3 beers but keeps its answer from the app. The hold on the next
  // search must be in place before the abort, because the app learns of the failure through the
  // abort and may read the minibar at once.
  const loseAnswer = async (route: Route) => {
    await route.fetch()
    search = await holdNext(page, '**/minibar/searchMinibar')
    await route.abort()
  }
  await page.route(`**/${DEBIT}`, loseAnswer, { times: 1 })
  await button(page, 'Submit consumption').click()
  await inDialog(page, 'Continue').click()
  await expect(page.getByText('this may have been done')).toBeVisible()
  await page.keyboard.press('Escape')
  // The correction from 3 to 2 is made while that search is still held. Its answer then arrives
  // with the server's view, and must not put the 3 back.
  await count(page, 'Beer').fill('2')
  await search?.release()

  await expect(count(page, 'Beer')).toHaveValue('2')
  await button(page, 'Submit consumption').click()
  const charge = await sentTo(page, DEBIT, () => inDialog(page, 'Continue').click())
  // The first charge did reach the server, so Beer has to be sent again with 2. Whether Cola is
  // sent along is left open.
  expect(charge).toMatchObject({ charges: expect.arrayContaining([{ articleID: 3, count: 2 }]) })
  await expect(page.getByText('Booked')).toBeVisible()
})

test('whoever leaves while the consumption is being sent hears that, and it is booked', async ({ page }) => {
  await logIn(page, 'attendant')
  await openWork(page, 'Room 204')
  await tab(page, 'Minibar').click()
  await count(page, 'Beer').fill('3')
  const charge = await holdNext(page, `**/${DEBIT}`)
  await button(page, 'Submit consumption').click()
  await inDialog(page, 'Continue').click()
  // The request must be under way before leaving, or there would be nothing still being saved to
  // tell about.
  await charge.sent
  await button(page, 'Back').click()
  await expect(page.getByRole('dialog', { name: 'Minibar: Room 204' })).toContainText('still being saved')
  await inDialog(page, 'Leave').click()
  // Released after leaving, so the booking has to complete although its screen is gone.
  await charge.release()
  await openWork(page, 'Room 204')
  await tab(page, 'Minibar').click()
  await expect(page.getByText('Booked')).toBeVisible()
})

test("booking one of a suite's minibars leaves the other open, with its counts", async ({ page }) => {
  await logIn(page, 'attendant')
  await openWork(page, 'Suite')
  await tab(page, 'Minibar').click()
  // Belongs to the suite's other minibar and is not sent in this test.
  await count(page, 'White wine').fill('1')

  await button(page, 'No consumption').click()
  expect(await sentTo(page, DEBIT, () => inDialog(page, 'Continue').click())).not.toHaveProperty('charges')
  // Exactly one of the two may be booked, and the wine in the other stays as typed.
  await expect(page.getByText('Booked')).toHaveCount(1)
  await expect(count(page, 'White wine')).toHaveValue('1')

  // The count was never sent, so after the reload it can only come from what the app keeps on the
  // phone.
  await page.reload()
  await tab(page, 'Minibar').click()
  await expect(page.getByText('Booked')).toHaveCount(1)
  await expect(count(page, 'White wine')).toHaveValue('1')
})

test('what depends on rights comes with them, however late they are', async ({ page, server }) => {
  let isLost = true
  // One route serves both phases: it breaks off while the flag is set, and lets requests through
  // afterwards.
  await page.route('**/user/rightInfo.json', (route) => (isLost ? route.abort() : route.fallback()))
  await logIn(page, 'manager', addressIn(server.demo, minibar('204')))
  await expect(page.getByText('No minibar')).toBeVisible()
  isLost = false
  // Tells the app that the connection is back. The minibar then has to appear without a reload.
  await page.evaluate(() => dispatchEvent(new Event('online')))
  await expect(count(page, 'Beer')).toBeVisible()
})

test("another hotel's minibar is not there for a member who has no business with it", async ({
  page,
  server,
}) => {
  // Takes its room from the demo state, so the address names a unit that does exist, though in
  // another house.
  const room = housekeepingOf(server.demo).units.find(({ zubID }) => zubID === ZUB.resort)
  await logIn(page, 'attendant', `/housekeeping/minibar/${room?.ID}/0`)
  await expect(page.getByText('This entry was not found.')).toBeVisible()
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test("a colleague's booking shows after a sleep and behind its tab, and nobody replaces it unseen", async ({
  page,
  phoneOf,
  server,
}) => {
  const address = `/#!${addressIn(server.demo, minibar('204'))}`
  // Three views of one minibar: the colleague books, the cleaner has the work open with the
  // minibar behind its tab, and the manager's page shows it directly.
  const [colleague, cleaner] = [await phoneOf('attendant'), await phoneOf('attendant')]
  await openWork(cleaner, 'Room 204')
  await expect(tab(cleaner, 'Minibar')).toBeVisible()
  await colleague.goto(address)
  // Cuts off the three characters /#! because the login takes the address without them.
  await logIn(page, 'manager', address.slice(3))
  await expect(count(page, 'Beer')).toHaveValue('0')
  async function book(beers: string): Promise<void> {
    await count(colleague, 'Beer').fill(beers)
    await button(colleague, 'Submit consumption').click()
    await inDialog(colleague, 'Continue').click()
    await expect(colleague.getByText('Booked')).toBeVisible()
  }

  // Neither of the other two is told. The cleaner sees the 2 beers on opening the tab, whereas the
  // manager's page still shows 0.
  await book('2')
  await tab(cleaner, 'Minibar').click()
  await expect(cleaner.getByText('2 ×')).toBeVisible()
  await button(page, 'No consumption').click()
  await inDialog(page, 'Continue').click()
  // The manager acts on an outdated 0, so the app must name what would be replaced. Cancelling
  // keeps the colleague's booking and brings it onto the page.
  await expect(page.getByRole('dialog')).toContainText('“2 × Beer”')
  await inDialog(page, 'Cancel').click()
  await expect(page.getByText('2 ×')).toBeVisible()

  // Reads the server's state directly, so it also tells when nothing was written.
  const bookedBeers = () =>
    stockOf(server.demo).bookings.find(({ articleID }) => articleID === 3)?.articleCount
  const reopen = async (phone: Page) => {
    await button(phone, 'Edit consumption').click()
    await inDialog(phone, 'Edit consumption').click()
  }
  await reopen(colleague)
  // Booked while the manager's page is asleep, so the 3 has to appear through waking up alone.
  await sleepDuring(page, () => book('3'))
  await expect(page.getByText('3 ×')).toBeVisible()

  await reopen(page)
  // The manager starts from a booking of 3 and has 5 typed in when the colleague makes it 4.
  // Waking up must neither drop the 5 nor hide the 4.
  await count(page, 'Beer').fill('5')
  await count(page, 'Chocolate').fill('1')
  await reopen(colleague)
  await sleepDuring(page, () => book('4'))
  // The question has to come both times, as cancelling settles nothing. The server still holds 4
  // whenever it is asked, so no charge was sent ahead of the answer.
  for (const answer of ['Cancel', 'Overwrite']) {
    await button(page, 'Submit consumption').click()
    await inDialog(page, 'Continue').click()
    await expect(page.getByRole('dialog')).toContainText('“4 × Beer”')
    expect(bookedBeers()).toBe(4)
    await inDialog(page, answer).click()
  }
  // Polled, since the booking reaches the server some time after the tap.
  await expect.poll(bookedBeers).toBe(5)
})

test('a minibar is not called missing before the rights are known, nor unsaved once it is booked', async ({
  page,
  server,
}) => {
  // While the rights are held back, the page has to say that it is loading instead of claiming
  // that there is no minibar.
  const rights = await holdNext(page, '**/user/rightInfo.json')
  await logIn(page, 'attendant', addressIn(server.demo, minibar('Room 204')))
  await expect(page.getByRole('main').getByRole('status', { name: 'Loading' })).toBeVisible()
  await rights.release()
  await count(page, 'Beer').fill('3')

  // The hold on the search is set before the charge goes on, so the read that follows the booking
  // stays unanswered. Booked then has to appear on the strength of the charge alone.
  await page.route(`**/${DEBIT}`, async (route) => {
    // The minibar is read again, and nobody answers.
    await holdNext(page, '**/minibar/searchMinibar')
    await route.continue()
  })
  await button(page, 'Submit consumption').click()
  await inDialog(page, 'Continue').click()
  await expect(page.getByText('Booked')).toBeVisible()
  // Ends the app while that read is still open. The next start must not treat the booked count as
  // one in doubt.
  const next = await endApp(page)
  await next.goto('/')
  // Lets the new start finish its requests, since the message checked for below might otherwise
  // just be late.
  await awaitRequests(next)
  await expect(next.getByRole('heading', { name: 'Home' })).toBeVisible()
  await expect(next.getByText('this may have been done')).toHaveCount(0)
})

test('counts that the phone has kept are in the room again, and are booked once', async ({
  page,
  server,
}) => {
  await logIn(page, 'attendant')
  await openWork(page, 'Room 204')
  await tab(page, 'Minibar').tap()
  await count(page, 'Beer').fill('3')
  const next = await endApp(page)
  await next.goto('/')
  // The new start offers the kept counts by room and article.
  await expect(offer(next)).toContainText('Minibar: Room 204: 3 × Beer')
  await openWork(next, 'Room 204')
  // Opening the room takes up the counts, so the offer has to go. Otherwise the same beers could
  // be booked a second time from there.
  await expect(offer(next)).toHaveCount(0)
  await tab(next, 'Minibar').tap()
  await expect(count(next, 'Beer')).toHaveValue('3')
  // Added to the restored count, so that both old and new entries have to go out in one charge.
  await count(next, 'Chocolate').fill('1')
  await button(next, 'Submit consumption').tap()
  await inDialog(next, 'Continue').tap()
  await expect(next.getByText('Booked')).toBeVisible()
  await expect(offer(next)).toHaveCount(0)
  // Bookings with a count of 0 are set aside. The comparison also requires the same length, so a
  // beer booked twice would fail.
  const booked = stockOf(server.demo).bookings.filter(({ articleCount }) => articleCount)
  expect(booked).toMatchObject([
    { articleID: 3, articleCount: 3 },
    { articleID: 5, articleCount: 1 },
  ])
})

test('what is submitted on a later day says for which one it is booked', async ({ page, server }) => {
  // The address ends in the day, which is replaced by yesterday's to open the minibar as if it had
  // been left open overnight.
  const address = addressIn(server.demo, minibar('204')).replace(/\d+$/, String(dayFromToday(-1)))
  await logIn(page, 'attendant', address)
  await count(page, 'Beer').fill('3')
  await button(page, 'Submit consumption').tap()
  const today = textOfDay(dayFromToday(0))
  await expect(page.getByRole('dialog')).toContainText(`booked for today, ${today}`)
  await inDialog(page, 'Continue').tap()
  // The page has to move on to the day that was booked, and show the 3 beers there.
  await expect(page.getByRole('heading', { name: `Minibar · ${today}` })).toBeVisible()
  await expect(page.getByText('Booked')).toBeVisible()
  await expect(page.getByText('3 ×')).toBeVisible()
})
