/*
 * Lets a page write from a state that the server has already left behind, and checks that a
 * colleague's newer change is not lost unread. The page acts for the member who is logged in,
 * while the colleague's part is done by changing the demo server's state directly in the test. The
 * order of steps matters: the page shows the old state, then the state changes, then the page
 * writes. What follows is a notice, the question whether to overwrite, or silence where the write
 * had already arrived. The assertions read the same demo state that the helpers change.
 */
import type { Page } from '@playwright/test'
import { USER } from '../../demo-server/hotel/ids'
import { stockOf } from '../../demo-server/housekeeping/minibarRoutes'
import type { DemoWork } from '../../demo-server/housekeeping/model'
import { changeStatus, type RequestedStatus } from '../../demo-server/housekeeping/stateMachine'
import { housekeepingOf } from '../../demo-server/housekeeping/state'
import type { Demo } from '../../demo-server/state'
import { stateOf } from '../../demo-server/tasks/states'
import { tasksOf } from '../../demo-server/tasks/store'
import { perform } from '../../demo-server/tasks/workflow'
import { awaitRequests } from '../support/awaitRequests'
import { chatNamed, choose, message, messageField, openChat } from '../support/chat'
import { chooseOption } from '../support/dialogs'
import { holdNext } from '../support/holdNext'
import { button, commentForm, statusStep, topDialog } from '../support/locators'
import { hearOfChange } from '../support/lostAnswer'
import { addressIn, minibar, work } from '../support/screens'
import { expect, logIn, test } from '../support/test'
import { action, inDialog } from '../support/works'

/** A cleaning that is to be inspected, and its inspection. */
function roomIn(demo: Demo) {
  // The address of room 202's cleaning ends in its ID, so its inspection is the work whose
  // `previous` has that ID. The slash belongs to the comparison: without it, ID 2 would also match
  // an address ending in /12.
  const address = work('housekeeping', '202')(demo)
  const inspection = housekeepingOf(demo).works.find(({ previous }) => address.endsWith(`/${previous?.ID}`))
  if (!inspection?.previous) throw new Error('Nothing is to be inspected')
  return { cleaning: inspection.previous, inspection }
}

/** A member moves a work on, on another phone. */
function move(
  demo: Demo,
  moved: DemoWork,
  status: RequestedStatus,
  by: keyof typeof USER,
  result?: string,
): void {
  const change = { userID: USER[by], createTime: Math.floor(Date.now() / 1000), result }
  changeStatus(housekeepingOf(demo), moved, status, change)
}
/**
 * Finishes the inspection, not the cleaning. The manager does so, who is not the one logged in on
 * the page in the tests that call this.
 */
const pass = (demo: Demo) => move(demo, roomIn(demo).inspection, 'done', 'manager')

// `which` names the work of the pair that the member has open, and `step` is the tap that is
// outdated once the inspection is done. The literal types let `which` serve as a key of what
// `roomIn` returns.
for (const [name, member, which, step] of [
  ['made dirty again', 'attendant', 'cleaning', (page: Page) => action(page, 'Dirty').tap()],
  ['no longer inspected', 'supervisor', 'inspection', (page: Page) => chooseOption(page, 'Abort inspection')],
] as const)
  test(`a room that a colleague has passed is not ${name} unread`, async ({ page, server }) => {
    const { demo } = server
    const { inspection, [which]: shown } = roomIn(demo)
    await logIn(page, member, `/housekeeping/detail/${shown.ID}`)
    if (which === 'inspection') await action(page, 'Start inspecting').tap()
    // Proves that the page has drawn the state from before the pass. If the pass came earlier, the
    // page could open with it, and the step would not be outdated.
    await expect(action(page, which === 'inspection' ? 'Inspected' : 'Dirty')).toBeEnabled()
    pass(demo)
    await step(page)
    await hearOfChange(page, 'Room 202')
    expect(inspection.workStatus).toBe('done')
    // Whoever has read it can go on.
    await action(page, which === 'inspection' ? 'Not inspected' : 'Dirty').tap()
    await expect.poll(() => inspection.workStatus).not.toBe('done')
  })

/** Begins a work of the room, as its member finds it on their phone. */
function begin(demo: Demo, member: 'attendant' | 'supervisor'): DemoWork {
  const { cleaning, inspection } = roomIn(demo)
  const begun = member === 'attendant' ? cleaning : inspection
  // The cleaning already awaits its inspection, so it is taken up again through 'open' before it
  // is in progress. An inspection goes straight to 'in_progress'.
  if (begun === cleaning) move(demo, cleaning, 'open', member)
  move(demo, begun, 'in_progress', member)
  return begun
}

for (const [name, member, step, takeBack, told] of [
  [
    'a cleaning that was sent back',
    'attendant',
    'Clean',
    (demo: Demo, shown: DemoWork) => {
      // A cleaning is sent back after it was finished, hence two moves. The result given with the
      // second is the text that the attendant must get to read.
      move(demo, shown, 'done', 'attendant')
      move(demo, shown, 'rework', 'supervisor', 'Mirror is smeared')
    },
    'Mirror is smeared',
  ],
  [
    'a cleaning that was aborted',
    'attendant',
    'Clean',
    (demo: Demo, shown: DemoWork) => move(demo, shown, 'abort', 'supervisor'),
    'Start cleaning',
  ],
  [
    'an inspection whose room is cleaned again',
    'supervisor',
    'Inspected',
    (demo: Demo) => move(demo, roomIn(demo).cleaning, 'open', 'attendant'),
    'Cleaning pending',
  ],
] as const)
  test(`${name} is not finished unread`, async ({ page, server: { demo } }) => {
    const shown = begin(demo, member)
    await logIn(page, member, `/housekeeping/detail/${shown.ID}`)
    await expect(action(page, step)).toBeEnabled()
    takeBack(demo, shown)
    // Read after the colleague's change, so that the check at the end compares with what the
    // colleague left behind, whichever of the three cases is running.
    const status = shown.workStatus
    await action(page, step).tap()
    await hearOfChange(page, 'Room 202')
    await expect(page.getByText(told).first()).toBeVisible()
    await expect(page.getByRole('dialog')).toHaveCount(0)
    expect(shown.workStatus).toBe(status)
  })

test('a room that is cleaned again while its inspector is asked about open points is not passed unread', async ({
  page,
  server: { demo },
}) => {
  const shown = begin(demo, 'supervisor')
  await logIn(page, 'supervisor', `/housekeeping/detail/${shown.ID}`)
  await action(page, 'Inspected').tap()
  // The question has to be open before the cleaning is reopened, so that the answer to it rests on
  // the older state.
  await expect(inDialog(page, 'Continue')).toBeVisible()
  move(demo, roomIn(demo).cleaning, 'open', 'attendant')
  await inDialog(page, 'Continue').tap()
  await hearOfChange(page, 'Room 202')
  // Nobody moves the inspection itself after it has begun: it falls back to 'waiting' because its
  // cleaning is open again.
  expect(shown.workStatus).toBe('waiting')
})

const lift = (demo: Demo) => {
  const order = tasksOf(demo).find(({ title }) => title === 'Guest lift stops below the floor')
  if (!order) throw new Error('There is no such order')
  return order
}

/** Each arrives, and a colleague takes the next step before its member's phone has heard of it. */
const overtaken = [
  {
    name: '"Clean"',
    member: 'attendant',
    // Asking for this address also starts the cleaning, so the test calls it once, before the page
    // opens.
    addressOf: (demo: Demo) => `/housekeeping/detail/${begin(demo, 'attendant').ID}`,
    endpoint: 'housekeeping/allocatedWork/status',
    take: (page: Page) => action(page, 'Clean').tap(),
    goOn: (demo: Demo) => move(demo, roomIn(demo).cleaning, 'rework', 'supervisor', 'Mirror is smeared'),
    told: 'Mirror is smeared',
    stateIn: (demo: Demo) => roomIn(demo).cleaning.workStatus,
  },
  {
    name: '"Regress"',
    member: 'supervisor',
    addressOf: (demo: Demo) => `/housekeeping/detail/${roomIn(demo).inspection.ID}`,
    endpoint: 'housekeeping/allocatedWork/status',
    take: async (page: Page) => {
      await action(page, 'Regress').tap()
      await page.getByRole('textbox', { name: 'What has to be done again?' }).fill('Mirror is smeared')
      await inDialog(page, 'Regress').tap()
    },
    goOn: (demo: Demo) => move(demo, roomIn(demo).cleaning, 'done', 'attendant'),
    told: 'Cleaning done',
    // The page shows the inspection, but "Regress" acts on the cleaning, so the cleaning's status
    // is compared.
    stateIn: (demo: Demo) => roomIn(demo).cleaning.workStatus,
  },
  {
    name: 'an order with its result',
    member: 'outside',
    addressOf: (demo: Demo) => `/repair/detail/${lift(demo).taskID}/0`,
    endpoint: 'tasks2/doAction',
    take: async (page: Page) => {
      await statusStep(page, 'Complete').tap()
      await page.getByRole('textbox', { name: 'Result' }).fill('Levelled the cabin')
      await inDialog(page, 'Complete').tap()
    },
    goOn: (demo: Demo) => perform(lift(demo), { action: 'regress', actorID: USER.dispatcher }),
    told: 'Open',
    stateIn: (demo: Demo) => stateOf(lift(demo)),
  },
] as const

for (const { name, member, addressOf, endpoint, take, goOn, told, stateIn } of overtaken)
  test(`${name} counts as taken also if a colleague has gone on from there`, async ({
    page,
    server: { demo },
  }) => {
    await logIn(page, member, addressOf(demo))
    let state = ''
    await page.route(
      `**/${endpoint}`,
      async (route) => {
        // `fetch` lets the server carry out the write, and the `abort` below keeps the answer from
        // the page. The page sees a failure although the write has taken effect.
        await route.fetch()
        goOn(demo)
        // The state after both steps, such as 'rework' once "Clean" has been sent back. If the
        // page repeated its write and the server applied it, the final comparison would show a
        // different state.
        state = stateIn(demo)
        await route.abort()
      },
      { times: 1 },
    )
    await take(page)
    await expect(page.getByText(told).first()).toBeVisible()
    await expect(page.getByRole('dialog')).toHaveCount(0)
    expect(stateIn(demo)).toBe(state)
  })

test('an inspection is not offered as done once its room has been sent back', async ({ page, server }) => {
  const { cleaning, inspection } = roomIn(server.demo)
  await logIn(page, 'supervisor', `/housekeeping/detail/${inspection.ID}`)
  await action(page, 'Start inspecting').tap()
  // Gives one answer and waits for it to be marked and for the requests, so that the cleaning is
  // reopened between the second answer and the third.
  const answer = async (point: string, text: string) => {
    const choice = button(page.getByRole('group', { name: point }), text)
    await choice.tap()
    await expect(choice).toHaveAttribute('aria-pressed', 'true')
    await awaitRequests(page)
  }
  await answer('Bed and linen', 'OK')
  await answer('Bathroom', 'OK')
  move(server.demo, cleaning, 'open', 'attendant')
  await answer('Minibar is stocked', 'Yes')
  await expect(page.getByText('Cleaning pending').first()).toBeVisible()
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
  // The next status request is held back and ends in `abort`, so this first attempt never reaches
  // the server.
  const sent = await holdNext(page, '**/housekeeping/allocatedWork/status', (route) => route.abort())
  await inDialog(page, 'Regress').tap()
  await sent.sent
  await page.goto('/#!/housekeeping')
  await inDialog(page, 'Leave').tap()
  pass(server.demo)
  await sent.release().catch(() => undefined)
  // Sends the same write again from another page of the app, now that the inspection is done. The
  // cleaning must keep its status until the question is answered.
  await inDialog(page, 'Try again').tap()
  const question = page.getByRole('dialog', { name: 'Overwrite this?' })
  await expect(question).toContainText('“Room 202: Inspection done”')
  expect(cleaning.workStatus).toBe('done')
  await button(question, 'Overwrite').tap()
  await expect.poll(() => cleaning.workStatus).toBe('rework')
})

const article = (page: Page, name: string) => page.getByRole('textbox', { name })

async function submit(page: Page): Promise<void> {
  await button(page, 'Submit consumption').tap()
  await inDialog(page, 'Continue').tap()
}

const [BEER, CHOCOLATE] = [3, 5]
/** A colleague has counted so much. */
function book(demo: Demo, articleCount: number, articleID = BEER): void {
  // The list of bookings is replaced by a single one, not added to. The minibar's ID is derived
  // from the room's unit: unit 12 gives 12 * 10 + 1 = 121.
  const { unit, day } = roomIn(demo).cleaning
  stockOf(demo).bookings = [{ minibarID: unit.ID * 10 + 1, day, articleID, articleCount }]
}
/**
 * Undefined means that no beer is booked at all, whereas 0 is a booking that was made with that
 * count.
 */
const beersIn = (demo: Demo) => stockOf(demo).bookings.find(({ articleID }) => articleID === 3)?.articleCount

test('a stock that a colleague has counted is not reset unread', async ({ page, server: { demo } }) => {
  await logIn(page, 'attendant', `${addressIn(demo, minibar('202'))}?unit=Room+202`)
  await expect(article(page, 'Beer')).toHaveValue('0')
  book(demo, 2)
  await button(page, 'Reset stock').tap()
  await inDialog(page, 'Reset').tap()
  await hearOfChange(page, 'Minibar: Room 202')
  await expect(page.getByText('2 ×')).toBeVisible()
  // The colleague's 2 is on show by now, so the same taps go through and the booking disappears.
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
  // A count of 0 is a booking too, so replacing it with 3 needs the member's consent.
  book(demo, 0)
  await submit(page)
  const question = page.getByRole('dialog', { name: 'Overwrite this?' })
  await expect(question).toContainText('No consumption')
  expect(beersIn(demo)).toBe(0)
  await button(question, 'Overwrite').tap()
  await expect.poll(() => beersIn(demo)).toBe(3)
})

test('a count leaves what a colleague has booked beside it, once that is on show', async ({
  page,
  server: { demo },
}) => {
  await logIn(page, 'attendant', addressIn(demo, minibar('202')))
  await article(page, 'Beer').fill('2')
  await article(page, 'Beer').blur()
  book(demo, 1, CHOCOLATE)
  await page.reload()
  await expect(article(page, 'Chocolate')).toHaveValue('1')
  await expect(article(page, 'Beer')).toHaveValue('2')
  await submit(page)
  await expect.poll(() => beersIn(demo)).toBe(2)
  // The submitted count touches its own article only, so the chocolate keeps its 1.
  expect(stockOf(demo).bookings).toContainEqual(
    expect.objectContaining({ articleID: CHOCOLATE, articleCount: 1 }),
  )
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
  book(demo, 1)
  await charge.release().catch(() => undefined)
  await inDialog(page, 'Try again').tap()
  const question = page.getByRole('dialog', { name: 'Overwrite this?' })
  await expect(question).toContainText('1 × Beer')
  // Cancelling leads back to the failed charge, which is then discarded, so that the colleague's 1
  // remains and the 3 is never booked.
  await button(question, 'Cancel').tap()
  await inDialog(page, 'Discard').tap()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  expect(beersIn(demo)).toBe(1)
})

const comment = (page: Page, text: string) =>
  page.getByRole('listitem').getByRole('article').filter({ hasText: text })

/** Whoever has edited the same again hears nothing more of the first edit, which has failed. */
const edits = {
  comment: {
    open: (page: Page) => page.goto('/#!/repair/detail/8/0'),
    field: (page: Page) => commentForm(page).getByRole('textbox'),
    entry: comment,
    write: (page: Page) => button(commentForm(page), 'Comment').tap(),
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

// Both kinds of entry go through the same steps with their own functions and endpoint: written as
// Gate 1, edited to Gate 2, which fails, then edited to Gate 3, which is saved.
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
    // Set up only after the entry has been written, so that the edit is what gets caught.
    const first = await holdNext(page, endpoint, (route) => route.abort())
    await button(page, 'Save').tap()
    await first.sent
    await page.goto('/#!/tasks')
    const leave = inDialog(page, 'Leave')
    // Leaving may or may not bring up a question. Waiting for either outcome comes first, because
    // `isVisible` answers at once and would miss a question that is still to open.
    await expect(leave.or(page.getByRole('heading', { name: 'Tasks' })).first()).toBeVisible()
    if (await leave.isVisible()) await leave.tap()
    await open(page, demo)
    // Just 'Gate', so that the entry is found whether it shows the first text or that of the
    // pending edit.
    await edit(page, 'Gate')
    await field(page).fill('Gate 3 is shut')
    await button(page, 'Save').tap()
    await expect(entry(page, 'Gate 3')).toBeVisible()
    // The older edit fails only now, after the newer one is saved, when a question about it would
    // be outdated.
    await first.release().catch(() => undefined)
    await page.goto('/#!/tasks')
    await open(page, demo)
    await expect(entry(page, 'Gate 3')).toBeVisible()
    await expect(page.getByRole('dialog')).toHaveCount(0)
  })
