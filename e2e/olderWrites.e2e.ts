/*
 * Writes from a page that still shows an older state, after a colleague has changed the same room
 * or minibar on the server. The colleague's part is played by changing the demo state directly,
 * and the tests hold references to its records to see what was really written. Some tests hold a
 * request back and let it fail later, so that the app offers to try again when the state has moved
 * on. The last tests do the same with comments and chat messages that their author edits twice.
 */
import type { Page } from '@playwright/test'
import { USER } from '../demo-server/hotel/ids'
import { stockOf } from '../demo-server/housekeeping/minibarRoutes'
import { changeStatus } from '../demo-server/housekeeping/stateMachine'
import { housekeepingOf } from '../demo-server/housekeeping/state'
import type { Demo } from '../demo-server/state'
import { awaitRequests } from './support/awaitRequests'
import { chatNamed, choose, message, messageField, openChat } from './support/chat'
import { chooseOption } from './support/dialogs'
import { holdNext } from './support/holdNext'
import { button, commentForm, topDialog } from './support/locators'
import { addressIn, minibar, work } from './support/screens'
import { expect, logIn, test } from './support/test'
import { action, inDialog } from './support/works'

const CHANGED = 'This has just been changed. Please read it again.'

/** A cleaning that is to be inspected, and its inspection. */
function roomIn(demo: Demo) {
  const address = work('housekeeping', '202')(demo)
  // The address ends in the cleaning's ID, and its inspection is the work that names this cleaning
  // as `previous`. The slash keeps ID 7 from matching an address that ends in 17.
  const inspection = housekeepingOf(demo).works.find(({ previous }) => address.endsWith(`/${previous?.ID}`))
  if (!inspection?.previous) throw new Error('Nothing is to be inspected')
  // Both are the server's own records, so their workStatus can be read again after each step.
  return { cleaning: inspection.previous, inspection }
}

/** A colleague passes the room. */
function pass(demo: Demo): void {
  // Times are in whole seconds here, hence the division.
  const change = { userID: USER.manager, createTime: Math.floor(Date.now() / 1000) }
  changeStatus(housekeepingOf(demo), roomIn(demo).inspection, 'done', change)
}

// Each row names who acts, which of the two works is opened and the step that would undo the
// colleague's decision.
for (const [name, member, which, step] of [
  ['made dirty again', 'attendant', 'cleaning', (page: Page) => action(page, 'Dirty').tap()],
  ['no longer inspected', 'supervisor', 'inspection', (page: Page) => chooseOption(page, 'Abort inspection')],
] as const)
  test(`a room that a colleague has passed is not ${name} unread`, async ({ page, server }) => {
    const { demo } = server
    // The computed key picks the cleaning or the inspection, depending on the row.
    const { inspection, [which]: shown } = roomIn(demo)
    await logIn(page, member, `/housekeeping/detail/${shown.ID}`)
    if (which === 'inspection') await action(page, 'Start inspecting').tap()
    // Waits until the page has drawn the room as not yet passed. Without this it could load the
    // new state, and the step would no longer be made unread.
    await expect(action(page, which === 'inspection' ? 'Inspected' : 'Dirty')).toBeEnabled()
    pass(demo)
    await step(page)
    await expect(page.getByText(CHANGED)).toBeVisible()
    // The refused step has left the inspection as the colleague set it.
    expect(inspection.workStatus).toBe('done')
    // Whoever has read it can go on.
    await action(page, which === 'inspection' ? 'Not inspected' : 'Dirty').tap()
    await expect.poll(() => inspection.workStatus).not.toBe('done')
  })

test('an inspection is not offered as done once its room has been sent back', async ({ page, server }) => {
  const { cleaning, inspection } = roomIn(server.demo)
  await logIn(page, 'supervisor', `/housekeeping/detail/${inspection.ID}`)
  await action(page, 'Start inspecting').tap()
  // Waits for the pressed state and for the requests to end, so that each answer is settled before
  // the next step changes the room.
  const answer = async (point: string, text: string) => {
    const choice = button(page.getByRole('group', { name: point }), text)
    await choice.tap()
    await expect(choice).toHaveAttribute('aria-pressed', 'true')
    await awaitRequests(page)
  }
  await answer('Bed and linen', 'OK')
  await answer('Bathroom', 'OK')
  const change = { userID: USER.attendant, createTime: Math.floor(Date.now() / 1000) }
  // The room goes back to open between the second and the third answer, while the page still shows
  // the inspection as running.
  changeStatus(housekeepingOf(server.demo), cleaning, 'open', change)
  await answer('Minibar is stocked', 'Yes')
  await expect(page.getByText('Cleaning pending').first()).toBeVisible()
  // Both dialog roles are checked, since a question about finishing the inspection could come as
  // either.
  await expect(page.getByRole('dialog').or(page.getByRole('alertdialog'))).toHaveCount(0)
})

test('a room that a colleague has passed is not sent back unread, also from elsewhere', async ({
  page,
  server,
}) => {
  const { cleaning, inspection } = roomIn(server.demo)
  await logIn(page, 'supervisor', `/housekeeping/detail/${inspection.ID}`)
  await action(page, 'Regress').tap()
  await page.getByRole('textbox', { name: 'What has to be done again?' }).fill('Mirror is smeared')
  // The request is held before it is sent and aborted on release, so the test decides when the app
  // learns of the failure.
  const sent = await holdNext(page, '**/housekeeping/allocatedWork/status', (route) => route.abort())
  await inDialog(page, 'Regress').tap()
  await sent.sent
  await page.goto('/#!/housekeeping')
  // The request is still open, so leaving has to be confirmed.
  await inDialog(page, 'Leave').tap()
  pass(server.demo)
  // Released only after the colleague has passed the room, so the new try meets a newer state than
  // the first one did. An error from the release itself does not matter here.
  await sent.release().catch(() => undefined)
  await inDialog(page, 'Try again').tap()
  const question = page.getByRole('dialog', { name: 'Overwrite this?' })
  await expect(question).toContainText('“Inspection done”')
  // Checked while the question is still open: trying again must not have written anything before
  // the member agrees.
  expect(cleaning.workStatus).toBe('done')
  await button(question, 'Overwrite').tap()
  await expect.poll(() => cleaning.workStatus).toBe('rework')
})

const article = (page: Page, name: string) => page.getByRole('textbox', { name })

async function submit(page: Page): Promise<void> {
  await button(page, 'Submit consumption').tap()
  await inDialog(page, 'Continue').tap()
}

/** A colleague has counted so many beers. */
function book(demo: Demo, beers: number): void {
  // Taken from the same cleaning that the tests open, so that the booking belongs to the minibar
  // and the day on the page.
  const { unit, day } = roomIn(demo).cleaning
  // Replaces the whole list, so a second call corrects the first count instead of adding to it.
  // The minibar's ID is derived from the unit's: unit 12 has minibar 121.
  stockOf(demo).bookings = [{ minibarID: unit.ID * 10 + 1, day, articleID: 3, articleCount: beers }]
}
/**
 * Undefined means that nothing is booked, while 0 is a count of its own, shown as "No
 * consumption". The tests rely on this difference.
 */
const beersIn = (demo: Demo) => stockOf(demo).bookings.find(({ articleID }) => articleID === 3)?.articleCount

test('a stock that a colleague has counted is not reset unread', async ({ page, server: { demo } }) => {
  await logIn(page, 'attendant', addressIn(demo, minibar('202')))
  // The old count has to be on the page before the colleague books, otherwise the reset would not
  // be made unread.
  await expect(article(page, 'Beer')).toHaveValue('0')
  book(demo, 2)
  await button(page, 'Reset stock').tap()
  await inDialog(page, 'Reset').tap()
  await expect(page.getByText(CHANGED)).toBeVisible()
  await expect(page.getByText('2 ×')).toBeVisible()
  // The page now shows the two beers, so the same reset is allowed, and the booking disappears
  // altogether.
  await button(page, 'Reset stock').tap()
  await inDialog(page, 'Reset').tap()
  await expect.poll(() => beersIn(demo)).toBeUndefined()
})

test('a count replaces "No consumption" of a colleague only if its member agrees', async ({
  page,
  server: { demo },
}) => {
  await logIn(page, 'attendant', addressIn(demo, minibar('202')))
  await article(page, 'Beer').fill('3')
  // A colleague's zero is an entry too, and the count of 3 must not replace it without a question.
  book(demo, 0)
  await submit(page)
  const question = page.getByRole('dialog', { name: 'Overwrite this?' })
  await expect(question).toContainText('No consumption')
  expect(beersIn(demo)).toBe(0)
  await button(question, 'Overwrite').tap()
  await expect.poll(() => beersIn(demo)).toBe(3)
})

test('a count that is tried again later does not replace a corrected one unread', async ({
  page,
  server: { demo },
}) => {
  await logIn(page, 'attendant', addressIn(demo, minibar('202')))
  await article(page, 'Beer').fill('3')
  const charge = await holdNext(page, '**/minibar/debitMinibarStock', (route) => route.abort())
  await submit(page)
  await charge.sent
  await page.goto('/#!/housekeeping')
  await inDialog(page, 'Leave').tap()
  // Booked after the first try has gone out and before it fails, so the count of 3 is older than
  // this one.
  book(demo, 1)
  await charge.release().catch(() => undefined)
  await inDialog(page, 'Try again').tap()
  const question = page.getByRole('dialog', { name: 'Overwrite this?' })
  await expect(question).toContainText('1 × Beer')
  // Cancelling leads back to the failed write, which then has to be discarded. The colleague's
  // single beer stays.
  await button(question, 'Cancel').tap()
  await inDialog(page, 'Discard').tap()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  expect(beersIn(demo)).toBe(1)
})

/**
 * Limited to articles inside list items, so the same words in the comment form do not match.
 */
const comment = (page: Page, text: string) =>
  page.getByRole('listitem').getByRole('article').filter({ hasText: text })

/** Whoever has edited the same again hears nothing more of the first edit, which has failed. */
const edits = {
  comment: {
    open: (page: Page) => page.goto('/#!/repair/detail/8/0'),
    field: (page: Page) => commentForm(page).getByRole('textbox'),
    entry: comment,
    write: (page: Page) => button(commentForm(page), 'Comment').tap(),
    // Two taps chained into one promise, so that this entry can be awaited just like the one for
    // messages.
    edit: (page: Page, text: string) =>
      button(comment(page, text), 'Comment options')
        .tap()
        .then(() => button(topDialog(page), 'Edit').tap()),
    endpoint: '**/comments/saveComment',
  },
  message: {
    open: (page: Page, demo: Demo) => openChat(page, chatNamed(demo, 'Rooms of the day')),
    field: messageField,
    entry: message,
    write: (page: Page) => button(page, 'Send').tap(),
    edit: (page: Page, text: string) => choose(page, text, 'Edit'),
    endpoint: '**/chat/*/messages/*',
  },
}

for (const [name, { open, field, entry, write, edit, endpoint }] of Object.entries(edits))
  test(`an edited ${name} that has failed is not asked about once its author has edited it again`, async ({
    page,
    server: { demo },
  }) => {
    await logIn(page, 'manager', '/repair')
    await open(page, demo)
    await field(page).fill('Gate 1 is shut')
    await write(page)
    await expect(entry(page, 'Gate 1')).toBeVisible()
    await edit(page, 'Gate 1')
    await field(page).fill('Gate 2 is shut')
    const first = await holdNext(page, endpoint, (route) => route.abort())
    await button(page, 'Save').tap()
    // The first edit has to be on its way before the page is left, or there would be no write that
    // can fail later.
    await first.sent
    await page.goto('/#!/tasks')
    const leave = inDialog(page, 'Leave')
    // Whether the app asks before leaving is left open. Waiting for either outcome comes first,
    // because isVisible answers at once and would say no to a question that is about to appear.
    await expect(leave.or(page.getByRole('heading', { name: 'Tasks' })).first()).toBeVisible()
    if (await leave.isVisible()) await leave.tap()
    await open(page, demo)
    // Only "Gate" is given, as the entry may show the first or the second text while that edit is
    // undecided.
    await edit(page, 'Gate')
    await field(page).fill('Gate 3 is shut')
    await button(page, 'Save').tap()
    await expect(entry(page, 'Gate 3')).toBeVisible()
    // The first edit fails after the second one has been saved. Its text is outdated by then, so
    // its failure must not lead to a question.
    await first.release().catch(() => undefined)
    // Leaving and coming back draws the entry anew, which shows that the third text has lasted and
    // that no dialog turns up late.
    await page.goto('/#!/tasks')
    await open(page, demo)
    await expect(entry(page, 'Gate 3')).toBeVisible()
    await expect(page.getByRole('dialog')).toHaveCount(0)
  })
