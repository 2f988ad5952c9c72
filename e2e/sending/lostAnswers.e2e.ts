/*
 * Browser tests of forms whose answer gets lost and which are then sent again: one entry has to
 * result, or two where the member means two. The usual course is to log in, fill the form, arm a
 * fault for one endpoint, send, wait for the report of the lost answer and send again. Playwright
 * drives the page, while many expectations read the state of the demo server directly. After
 * `loseRequest` the tests find nothing of that attempt in the store, after `loseLine` they find
 * its entry there. A fault has to be armed before the tap that it is to hit.
 */
import type { Page } from '@playwright/test'
import { checklistOf } from '../../demo-server/checklists/store'
import { findArticle } from '../../demo-server/handbook/store'
import { momentsOf } from '../../demo-server/moments/store'
import { USER, ZUB } from '../../demo-server/hotel/ids'
import { addTask, tasksOf } from '../../demo-server/tasks/store'
import { creations } from '../support/creations'
import { chooseOption } from '../support/dialogs'
import { button, commentForm, heading, statusStep, topDialog } from '../support/locators'
import {
  hearOfLostAnswer,
  loseLine,
  loseRequest,
  sayItIsNew,
  sayItIsThere,
  sentQuestion,
} from '../support/lostAnswer'
import { tryFailedReadsAgain } from '../support/retries'
import { addressIn, article, item, post } from '../support/screens'
import { addQuest, photo, pick, save, stored, titleField } from '../support/taskForm'
import { expect, logIn, test } from '../support/test'

/**
 * Resolves with the tap, not with the outcome, so a caller has to wait for a message, a screen or
 * the store next.
 */
const send = (page: Page) => button(page, 'Send').tap()

async function enterTask(page: Page): Promise<void> {
  await titleField(page).fill('Oil the gate')
  await page.getByLabel('All members').check()
}

async function reportBulb(page: Page, room: string): Promise<void> {
  await page.goto('/#!/repair/create/1/REPAIR')
  await pick(page, 'Type', 'Toilet')
  await pick(page, 'Location', room)
  await titleField(page).fill('Bulb is broken')
}

// A department may share its login.
for (const [fault, room, words] of [
  ['the same fault in the next room', 'Room 204', ''],
  ['a fault of the same title and place, told in other words,', 'Room 201', 'Over the mirror'],
] as const) {
  test(`${fault} is a repair order of its own`, async ({ page, server, phoneOf }) => {
    await logIn(page, 'manager')
    await reportBulb(page, 'Room 201')
    await loseRequest(page, 'tasks2/edit')

    const other = await phoneOf('manager')
    await reportBulb(other, room)
    await other.getByRole('textbox', { name: 'Description', exact: true }).fill(words)
    await save(other)
    // One, not two: only the colleague's order is there, as the request of the first phone got
    // lost. The repeat therefore meets an order with its own title that somebody else has sent.
    await expect.poll(() => stored(server, 'Bulb is broken')).toHaveLength(1)

    await send(page)
    await hearOfLostAnswer(page)
    await send(page)
    // The quoted words are those of this phone, so they name Room 201 in both cases. The group
    // shows the order that was found, which is in Room 204 in the first case.
    await expect(sentQuestion(page)).toContainText('“Bulb is broken, Room 201”')
    await expect(sentQuestion(page).getByRole('group')).toContainText(room)
    await sayItIsNew(page)
    await expect.poll(() => stored(server, 'Bulb is broken')).toHaveLength(2)
  })
}

test('a new repair order that is sent again in other words keeps what a colleague has made of it', async ({
  page,
  server,
}) => {
  await logIn(page, 'manager')
  await reportBulb(page, 'Room 201')
  await loseLine(page, 'tasks2/edit')
  await send(page)
  await hearOfLostAnswer(page)
  // `order` is the server's own record. Changing it plays the colleague, and the expectations
  // below read the same object after the second send.
  const [order] = stored(server, 'Bulb is broken')
  if (!order) throw new Error('It has not arrived')
  order.priority = 'high'
  order.realRecipients = { ...order.realRecipients, user: [USER.technician] }

  await titleField(page).fill('Both bulbs are broken')
  await save(page)
  // The title comes from the second send, the priority and the recipient from the colleague. A
  // repeat that replaced the whole record would lose the latter two.
  expect(order).toMatchObject({ title: 'Both bulbs are broken', priority: 'high' })
  expect(order.realRecipients.user).toEqual([USER.technician])
})

/**
 * In milliseconds and by the `name` of a creation: the clock of the phone is three minutes fast
 * for an item and three minutes slow for an idea. Creations without an entry here get no test.
 */
const CLOCK_ERRORS: Record<string, number> = { 'an item': 180_000, 'an idea': -180_000 }

for (const { name, address, endpoint, enter, title = '' } of creations) {
  const error = CLOCK_ERRORS[name]
  if (!error) continue

  test(`${name}: a wrong clock does not let its draft be sent twice`, async ({ page, server }) => {
    // The clock has to be wrong before the app loads, so this comes ahead of the login.
    // `Date.now()` is the right time, taken from the test process.
    await page.clock.install({ time: Date.now() + error })
    await logIn(page, 'manager', addressIn(server.demo, address))
    await enter?.(page)
    await page.clock.fastForward(40_000)
    await loseLine(page, endpoint)
    await send(page)
    await hearOfLostAnswer(page)
    await button(page, 'Back').tap()
    await button(topDialog(page), 'Save draft').tap()
    await expect(page).toHaveURL(/#!\/home/)

    await page.goto('/#!/drafts')
    // A change of the hash alone loads no document. The reload starts the app anew, so the form
    // can come only from what was kept as a draft and not from memory.
    await page.reload()
    await page.getByText(title).tap()
    await expect(titleField(page)).toHaveValue(title)
    await send(page)
    await expect(titleField(page)).toHaveCount(0)
  })
}

test('what is added to or taken from a task after a lost answer reaches all of its days', async ({
  page,
  server,
}) => {
  await logIn(page, 'manager', '/tasks/create/1')
  await enterTask(page)
  await page.getByRole('switch', { name: 'Repeat' }).check()
  await loseLine(page, 'tasks2/edit')
  await send(page)
  await hearOfLostAnswer(page)
  // The lost send has arrived and made several tasks of the same title, one for each day of the
  // repetition.
  expect(stored(server, 'Oil the gate').length).toBeGreaterThan(1)

  // The second send now has to do two things to what is already stored: reduce the series to one
  // task and give that one the checklist.
  await page.getByRole('switch', { name: 'Repeat' }).uncheck()
  await button(page, 'Add checklist').tap()
  await addQuest(page, /task/i, 'Find the oil')
  await send(page)
  await expect(page.getByRole('heading', { name: 'Oil the gate' })).toBeVisible()
  const [task, ...others] = stored(server, 'Oil the gate')
  expect(others).toEqual([])
  expect(checklistOf(server.demo, task?.checklistID)?.quests).toHaveLength(1)
})

test.describe('in another time zone', () => {
  // Holds for the tests of this group alone and changes the zone of the browser, not that of the
  // server.
  test.use({ timezoneId: 'Asia/Tokyo' })

  test('a task is found though the hotel has another date', async ({ page }) => {
    await logIn(page, 'manager', '/tasks/create/1')
    await enterTask(page)
    const time = page.getByRole('textbox', { name: 'Time', exact: true }).first()
    // At 01:00 in Tokyo it is 16:00 UTC on the day before, so the same moment has two dates. A
    // search for the lost task by the date of the phone alone could look at the wrong day.
    await time.fill('01:00')
    await time.blur()
    await loseLine(page, 'tasks2/edit')
    await send(page)
    await hearOfLostAnswer(page)
    await send(page)
    await expect(heading(page, 'Oil the gate')).toBeVisible()
  })
})

test('a result that is corrected after a lost answer closes with the step that was taken, and can be copied', async ({
  page,
  server,
}) => {
  const title = 'Guest lift stops below the floor'
  await logIn(page, 'outside', item('/repair/detail', title)(server.demo))
  await statusStep(page, 'Complete').tap()
  const result = page.getByRole('textbox', { name: 'Result' })
  await result.fill('Leveled the cabin')
  await loseLine(page, 'tasks2/doAction')
  await button(topDialog(page), 'Complete').tap()
  await hearOfLostAnswer(page, 'done')
  // The first spelling has already reached the server and completed the order, so this one comes
  // too late to be part of the step.
  await result.fill('Levelled the cabin')
  await button(topDialog(page), 'Complete').tap()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(statusStep(page, 'Complete')).toHaveCount(0)
  // The second wording is not dropped silently: a notice shows it and says that it was not saved.
  // The last result in the history keeps "Leveled".
  const notice = page.getByRole('status').filter({ hasText: 'Levelled the cabin' })
  await expect(notice).toContainText('This has not been saved.')
  await expect(button(notice, 'Show')).toBeVisible()
  const results = stored(server, title).flatMap(({ history }) => history.map(({ result }) => result))
  expect(results.at(-1)).toContain('Leveled the cabin')
})

test('two moments of a photo alone are two', async ({ page, server, phoneOf }) => {
  // Moments without text cannot be told apart by their words. The count is taken relative to
  // `before`, as the demo data may hold some already.
  const photoCount = () => momentsOf(server.demo).list.filter(({ text }) => !text).length
  const before = photoCount()
  const postPhoto = async (phone: Page) => {
    await phone.goto('/#!/moments/create/1')
    // The wait has to begin before the tap that opens the chooser, and is awaited only after it.
    // Awaiting it here would block for ever.
    const chooser = phone.waitForEvent('filechooser')
    await button(phone, 'Photos').tap()
    const { content, ...file } = photo('snow.svg')
    await (await chooser).setFiles({ ...file, buffer: Buffer.from(content) })
    await expect(button(phone, 'Remove snow.svg')).toBeVisible()
  }
  const other = await phoneOf('manager')
  await postPhoto(other)
  await button(other, 'Post').tap()
  await expect.poll(photoCount).toBe(before + 1)
  await logIn(page, 'manager')
  await postPhoto(page)
  await loseRequest(page, 'moments/save')
  await button(page, 'Post').tap()
  await hearOfLostAnswer(page)
  await button(page, 'Post').tap()
  // One from the colleague and one from this phone. If the app took the colleague's moment for its
  // own lost one, the count would stay at `before + 1`.
  await expect.poll(photoCount).toBe(before + 2)
})

test('a form that is sent while the network returns is not believed to have stayed on the phone', async ({
  page,
  server,
}) => {
  await logIn(page, 'manager', '/tasks/create/1')
  await enterTask(page)
  await page.route(
    '**/tasks2/edit',
    async (route) => {
      // This fetch is made by Playwright and not by the page, so it reaches the server although
      // the browser is offline. The task is stored, but the page never gets the answer.
      await route.fetch()
      await page.context().setOffline(false)
      // The page has to know that it is online before the request fails. Otherwise the app could
      // see the failure while still offline and rightly conclude that nothing was sent.
      await page.waitForFunction(() => navigator.onLine)
      await route.abort()
    },
    { times: 1 },
  )
  await page.context().setOffline(true)
  await send(page)
  // There is a single tap in this test, so the app has to find out by itself that the task has
  // arrived, and close the form.
  await expect(titleField(page)).toHaveCount(0)
  expect(stored(server, 'Oil the gate')).toHaveLength(1)
})

for (const [title, address, endpoint] of [
  ['Prepare the suite for Mrs Lindqvist', '/tasks/edit', 'tasks2/edit'],
  ['Fire safety training', '/calendar/edit', 'calendar2/edit'],
] as const) {
  test(`${title}: can be saved again after an edit has moved it to another day`, async ({ page, server }) => {
    const [{ taskID, dayID } = { taskID: 0, dayID: 0 }] = stored(server, title)
    // Read afresh at each call, by the `taskID`, which stays the same when the edit moves the task
    // and its `dayID` changes.
    const days = () => tasksOf(server.demo).filter((task) => task.taskID === taskID)
    await logIn(page, 'manager', item(address, title, '/onlyMe')(server.demo))
    await expect(titleField(page)).toHaveValue(title)
    // Past midnight it is one of the next day.
    const time = page.getByRole('textbox', { name: 'Time', exact: true }).first()
    // 33 − 24 = 9, so this is 09:00 on the following day.
    await time.fill('33:00')
    await time.blur()
    await loseLine(page, endpoint)
    await button(page, 'Save').tap()
    await hearOfLostAnswer(page)
    expect(days()).not.toMatchObject([{ dayID }])

    // The list of that day begins with the newest.
    const newer = { type: 'TASK', zubID: ZUB.city, createrID: USER.manager, title: 'Air the rooms' }
    // These 25 share the deadline of the moved entry and are newer, so they stand before it. A
    // search that looks only at the beginning of that day's list would miss it.
    for (let count = 0; count < 25; count++) addTask(server.demo, { ...newer, deadline: days()[0]?.deadline })

    await titleField(page).fill('In better words')
    await button(page, 'Save').tap()
    await expect(page.getByRole('heading', { name: 'In better words' })).toBeVisible()
    expect(days()).toMatchObject([{ title: 'In better words' }])
  })
}

test('a new task is found again after a change without an answer has moved it, too', async ({
  page,
  server,
}) => {
  await logIn(page, 'manager', '/tasks/create/1')
  await enterTask(page)
  const time = page.getByRole('textbox', { name: 'Time', exact: true }).first()
  // The first round creates the task at 10:00, the second moves it to 09:00 of the next day. Both
  // arrive without an answer, so the last send has to find a task that is no longer where it was
  // created.
  for (const hours of ['10:00', '33:00']) {
    await time.fill(hours)
    await time.blur()
    await loseLine(page, 'tasks2/edit')
    await send(page)
    await hearOfLostAnswer(page)
  }
  await titleField(page).fill('Oil the door')
  await send(page)
  await expect(heading(page, 'Oil the door')).toBeVisible()
  // Nothing is left under the old title, so the stored task was renamed and no second one was
  // made.
  expect(stored(server, 'Oil the gate')).toEqual([])
})

test('an article that is saved as a new version gets one', async ({ page, server }) => {
  const address = article('Lost property', '/handbooks/edit')(server.demo)
  // The address ends in the id of the article. The list is read at each call, and is empty if
  // there is no such article.
  const versions = () => findArticle(server.demo, Number(address.split('/').at(-1)))?.versions ?? []
  const before = versions().length
  await logIn(page, 'manager', address)
  await titleField(page).fill('Lost and found')
  await page.getByRole('radio', { name: 'New version' }).check()
  await page.getByRole('textbox', { name: 'Please comment about your changes' }).fill('The new name')
  await loseLine(page, 'article/change/*')
  await button(page, 'Save').tap()
  await hearOfLostAnswer(page)
  await button(page, 'Save').tap()
  await expect(heading(page, 'Lost and found')).toBeVisible()
  // The first save has already added the version, so the second must not add another.
  expect(versions()).toHaveLength(before + 1)
})

test('a comment and a poll are there once', async ({ page, server }) => {
  await logIn(page, 'manager', post('/ideas/detail', 'Motion sensors for the corridor lights')(server.demo))
  const written = page.getByRole('listitem').getByText('I will ask him')
  await commentForm(page).getByRole('textbox').fill('I will ask him')
  await loseLine(page, 'comments/create')
  await button(commentForm(page), 'Comment').tap()
  await hearOfLostAnswer(page)
  await commentForm(page).getByRole('textbox').fill('I will ask him today')
  await tryFailedReadsAgain(page)
  await expect(written).toHaveCount(1)
  await button(commentForm(page), 'Comment').tap()
  // It may be the next one.
  await sayItIsThere(page, 'Yes')
  await expect(commentForm(page).getByRole('textbox')).toHaveText('')
  // The array demands exactly one match with exactly this text: the stored comment was changed,
  // and no second one stands beside it.
  await expect(written).toHaveText(['I will ask him today'])

  await chooseOption(page, 'Add poll')
  await page.getByLabel('Question').fill('Which floor first?')
  await page.getByRole('textbox', { name: 'Answer 1' }).fill('The fourth')
  await page.getByRole('textbox', { name: 'Answer 2' }).fill('The first')
  await loseLine(page, 'poll/create')
  await button(page, 'Create').tap()
  await hearOfLostAnswer(page)
  await button(page, 'Create').tap()
  // An expectation on a locator with two matches fails in Playwright, so this also shows that
  // there is only one such poll.
  await expect(page.locator('.app-card', { hasText: 'Which floor first?' })).toBeVisible()
})

/** Somebody who has no patience, whatever comes to lie under their thumb. */
async function hammer(page: Page, name: string | RegExp): Promise<void> {
  // Measured once, while the control is there. The taps go to this point of the screen and not to
  // the control, so they hit whatever has taken its place.
  const box = await button(page, name).boundingBox()
  if (!box) throw new Error('The control has gone')
  // Six taps with 400 ms after each, about 2.4 seconds in all, enough for the screen to change in
  // between.
  for (let tap = 0; tap < 6; tap++) {
    await page.touchscreen.tap(box.x + box.width / 2, box.y + box.height / 2)
    await page.waitForTimeout(400)
  }
}

test('an impatient thumb neither sends a repair order twice nor accepts it', async ({ page, server }) => {
  await logIn(page, 'manager')
  await reportBulb(page, 'Room 201')
  await loseLine(page, 'tasks2/edit')
  await send(page)
  await hearOfLostAnswer(page)
  await hammer(page, 'Send')
  await expect(heading(page, 'Bulb is broken')).toBeVisible()
  expect(stored(server, 'Bulb is broken')).toHaveLength(1)

  await reportBulb(page, 'Room 204')
  await hammer(page, 'Send')
  await expect(heading(page, 'Bulb is broken')).toBeVisible()
  // Two empty histories: there are two orders, so the six taps sent the second one once, and none
  // of them took a step in the order that opened under the thumb.
  expect(stored(server, 'Bulb is broken').map(({ history }) => history)).toEqual([[], []])
})

test('"Send" lies ready under the thumb that has just closed a sheet', async ({ page, server }) => {
  await logIn(page, 'manager')
  await reportBulb(page, 'Room 201')
  await button(page, 'Recipients').tap({ position: { x: 8, y: 8 } })
  await topDialog(page).getByText('Kitchen', { exact: true }).tap()
  // The first tap closes the sheet and the following ones fall on "Send", which is why this test
  // never calls `send` itself.
  await hammer(page, /^Done/)
  await expect(heading(page, 'Bulb is broken')).toBeVisible()
  expect(stored(server, 'Bulb is broken').map(({ history }) => history)).toEqual([[]])
})
