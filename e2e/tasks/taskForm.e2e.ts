/*
 * Drives the item forms in a real browser and checks the outcome in the demo server's own data. A
 * typical test logs in at a create address, fills the form through the shared helpers and saves
 * it, then finds the record by its title and compares its fields. Edits start from the IDs of that
 * record, so the create step has to finish before the edit address can be built. Some tests change
 * server data or install a fake clock before logging in, so that the page meets the prepared state
 * from its first load. Titles serve as lookup keys throughout, which is why a renamed item is
 * looked up under both its old and its new title.
 */
import type { Page } from '@playwright/test'
import { checklistOf } from '../../demo-server/checklists/store'
import { zubOf } from '../../demo-server/hotel/hotel'
import { GROUP, USER, ZUB } from '../../demo-server/hotel/ids'
import { roomID } from '../../demo-server/reference/locations'
import { REPAIR_TYPE } from '../../demo-server/reference/typeTrees'
import type { DemoServer } from '../../demo-server/server'
import { attachmentsOf, ticketsOf } from '../../demo-server/uploads/pools'
import { isLocked } from '../../demo-server/writeLocks/routes'
import { button } from '../support/locators'
import { attachPhone } from '../support/phone/fakePhone'
import { addQuest, attachFile, photo, pick, save, stored, titleField } from '../support/taskForm'
import { expect, expectAccessible, logIn, test } from '../support/test'

/**
 * The position goes to `at`, so 0 is the first match and -1 the last. A missing match throws with
 * the title in the message, instead of letting undefined fail later in a less readable place. The
 * result is the stored record and not a snapshot: the first test reads `order` again after an edit
 * and expects the new title in it.
 */
function first(server: DemoServer, title: string, position = 0) {
  const task = stored(server, title).at(position)
  if (!task) throw new Error(`"${title}" is not stored`)
  return task
}

/**
 * Waiting for the stored title matters because the form fills itself after the address changes.
 * Typing earlier could be overwritten by the values that arrive. Only the part after the hash
 * differs, so a page that is already open is not reloaded and keeps its state.
 */
async function openEdit(page: Page, address: string, title: string): Promise<void> {
  await page.goto(`/#!${address}`)
  await expect(titleField(page)).toHaveValue(title)
}

/**
 * Call this before the action that raises the alert and await the result afterwards. Once
 * something listens for dialogs, Playwright leaves them open until they are answered, so without
 * `accept` the click that caused the alert would hang.
 */
function nextAlert(page: Page): Promise<string> {
  return page.waitForEvent('dialog').then(async (dialog) => {
    await dialog.accept()
    return dialog.message()
  })
}

test('reception reports a fault with place, photo and checklist, and edits it', async ({ page, server }) => {
  await logIn(page, 'reception', '/repair/create/1/REPAIR')
  await pick(page, 'Location', 'Room 204')
  await pick(page, 'Type', 'No hot water')
  await expect(titleField(page)).toHaveValue('No hot water in Room 204')
  await page.getByLabel('Where exactly?').fill('Shower')
  await attachFile(page, 'shower.svg')
  await button(page, 'Add checklist').click()
  const quests = ['Close the valve', 'Check the mixer', 'Open the valve', 'Let the water run']
  // The keys go to whatever has the focus, not to a named field. This works only while adding the
  // checklist focuses its first entry and Enter moves on to a new one, so the loop tests that
  // behaviour too.
  for (const quest of quests) {
    await page.keyboard.type(quest)
    await page.keyboard.press('Enter')
  }
  await expectAccessible(page)
  await save(page)

  const order = first(server, 'No hot water in Room 204')
  // A function rather than a value, so each call reads the pool and the checklist as they are
  // after the latest save. When no checklist is found, `quests` is undefined, which the last
  // assertion of this test relies on.
  const contents = () => ({
    files: attachmentsOf(server.demo, order.attachementPoolID).map(({ title }) => title),
    quests: checklistOf(server.demo, order.checklistID)?.quests.map(({ quest }) => quest),
  })
  // Entries are stored with markup around the text, such as `<p>Compare prices</p>`, so they are
  // matched by what they contain.
  const attached = { files: ['shower.svg'], quests: quests.map((quest) => expect.stringContaining(quest)) }
  expect(order).toMatchObject({
    locationID: roomID(1, 204),
    locExtra: 'Shower',
    categoryID: REPAIR_TYPE.noHotWater,
    realRecipients: { group: [GROUP.maintenance] },
    options: { needsAcception: true },
  })
  expect(contents()).toEqual(attached)

  await openEdit(page, `/repair/edit/${order.taskID}/0/REPAIR`, 'No hot water in Room 204')
  await pick(page, 'Type', 'Dripping tap')
  await save(page)
  // The title was never typed by hand here, so it follows the new type: "No hot water in Room 204"
  // becomes "Dripping tap in Room 204".
  expect(order).toMatchObject({ title: 'Dripping tap in Room 204', locExtra: 'Shower' })
  expect(contents()).toEqual(attached)

  await openEdit(page, `/repair/edit/${order.taskID}/0/REPAIR`, 'Dripping tap in Room 204')
  await page.getByRole('button', { name: 'Remove checklist' }).click()
  // The confirming button has the same name as the one that opened the dialog, so the search is
  // limited to the dialog.
  await button(page.getByRole('dialog'), 'Remove checklist').click()
  await save(page)
  expect(contents()).toEqual({ files: ['shower.svg'], quests: undefined })
})

test('a type brings its fields and its dispatcher, and an edit keeps their values', async ({
  page,
  server,
}) => {
  await logIn(page, 'reception', '/repair/create/1/REPAIR')
  await pick(page, 'Type', 'Lift')
  // The `\w` requires a character right before the phrase, so the text does not pass with the
  // dispatcher's name left blank.
  await expect(page.getByText(/\w will distribute this/)).toBeVisible()
  await titleField(page).fill('Lift is stuck')
  await page.getByLabel('Error code').fill('E17')
  // This first attempt is meant to be refused, because the field for the lift is still empty. The
  // item is stored only after the radio button is checked.
  await button(page, 'Send').click()
  await expect(page.getByText('Which lift is required')).toBeVisible()
  await page.getByRole('radio', { name: 'Service' }).check()
  await save(page)
  const order = first(server, 'Lift is stuck')
  expect(order).toMatchObject({ priority: 'high', isInDispatch: true })

  await openEdit(page, `/repair/edit/${order.taskID}/0/REPAIR`, 'Lift is stuck')
  await expect(page.getByLabel('Error code')).toHaveValue('E17')
  await pick(page, 'Location', 'Room 204')
  // A title typed by hand stays when a place is picked, in contrast to the generated one in the
  // test above.
  await expect(titleField(page)).toHaveValue('Lift is stuck')
})

/**
 * Each entry supplies what differs between the kinds: the address to create at, a function for the
 * edit address, and the steps that fill the required fields. The test below passes both IDs to
 * `edit`; the guest and complaint forms ignore the day, while the two walk kinds put it into the
 * address.
 */
const kinds = [
  {
    type: 'GUEST',
    create: '/guest/create/1/GUEST',
    edit: (taskID: number) => `/guest/edit/${taskID}/0/GUEST`,
    fill: (page: Page) => pick(page, 'Type', 'Baby cot'),
  },
  {
    type: 'TOOL1',
    create: '/tmTool/complaints/create/1?type=TOOL1',
    edit: (taskID: number) => `/tmTool/complaints/edit/${taskID}/0?type=TOOL1`,
    fill: async (page: Page) => {
      await pick(page, 'Type', 'Billing')
      await page.getByRole('textbox', { name: 'Guest name' }).fill('Ms Okafor')
    },
  },
  ...[
    { type: 'WALK', quest: /checkpoint/i },
    { type: 'INSPECTION', quest: /inspection/i },
  ].map(({ type, quest }) => ({
    type,
    create: `/walk/create/1?type=${type}`,
    edit: (taskID: number, dayID: number) => `/walk/edit/${taskID}/${dayID}?type=${type}`,
    fill: async (page: Page) => {
      await addQuest(page, quest, 'Garage')
      await page.getByLabel('All members').check()
      await page.getByRole('radio', { name: 'Each recipient' }).check()
    },
  })),
]

for (const { type, create, edit, fill } of kinds) {
  test(`an item of the kind ${type} is created, and an edit changes only what was touched`, async ({
    page,
    server,
  }) => {
    await logIn(page, 'manager', create)
    await titleField(page).fill('Before')
    await fill(page)
    await save(page)
    // The values are taken out before the edit. The record can change in place, so comparing it
    // with itself afterwards would prove nothing.
    const { taskID, dayID, categoryID, deadline, realRecipients, additionalFields, priority } = first(
      server,
      'Before',
    )

    await openEdit(page, edit(taskID, dayID), 'Before')
    await titleField(page).fill('After')
    await save(page)
    expect(stored(server, 'Before')).toEqual([])
    // Matching against an array also checks its length, so exactly one item may carry the new
    // title. Together with the empty list for the old title and the same `taskID`, this shows that
    // the edit renamed the item and did not add a second one.
    expect(stored(server, 'After')).toMatchObject([
      { type, taskID, categoryID, deadline, realRecipients, additionalFields, priority },
    ])
  })
}

test('a series is created, and edited for one repeat or from one on', async ({ page, server }) => {
  await logIn(page, 'manager', '/tasks/create/1')
  await titleField(page).fill('Water the plants')
  await page.getByLabel('All members').check()
  await page.getByRole('switch', { name: 'Repeat' }).check()
  await page.getByLabel('Repetition', { exact: true }).selectOption('daily')
  await button(page, 'More options').click()
  // Brings the lower end of the opened options into view before the accessibility check runs.
  await button(page, 'Add follow-up template').evaluate((end) => end.scrollIntoView())
  await expectAccessible(page)
  await save(page)
  await button(page, 'Do not include').click()
  expect(stored(server, 'Water the plants')).toHaveLength(22)

  const second = first(server, 'Water the plants', 1)
  await openEdit(page, `/tasks/edit/${second.taskID}/${second.dayID}/onlyMe`, 'Water the plants')
  await titleField(page).fill('Only the palms')
  await save(page)
  expect(stored(server, 'Only the palms')).toHaveLength(1)

  // Index 2 is the fourth repeat of the original series. The second one has been renamed, so the
  // title now matches the first, third, fourth and so on, and position 2 falls on the fourth.
  // Editing from there on leaves the first and the third under the old title, hence the 2 expected
  // below.
  const fourth = first(server, 'Water the plants', 2)
  await openEdit(page, `/tasks/edit/${fourth.taskID}/${fourth.dayID}/future`, 'Water the plants')
  await titleField(page).fill('Water and feed')
  await save(page)
  expect(stored(server, 'Water the plants')).toHaveLength(2)
  expect(first(server, 'Water and feed')).toMatchObject({
    eventID: fourth.eventID,
    repeat: { type: 'daily' },
  })

  await openEdit(page, `/tasks/edit/${second.taskID}/${second.dayID}/onlyMe`, 'Only the palms')
  // The form itself is left as it is; the collision is made in the request. The deadline of the
  // second repeat is swapped for that of the fourth, which now belongs to "Water and feed", so two
  // repeats of one series would share a moment. A string pattern makes `replace` change only its
  // first occurrence. The route has to be in place before Save is clicked.
  await page.route('**/tasks2/edit', (route) => {
    const body = route.request().postData()?.replace(`@${second.deadline}`, `@${fourth.deadline}`)
    return route.continue({ postData: body })
  })
  await button(page, 'Save').click()
  await expect(page.getByRole('dialog', { name: 'Colliding repeats' })).toContainText('Water and feed (')
})

test('the last repeat of a series is saved with all that follow', async ({ page, server }) => {
  const title = 'Count the cash float'
  const last = first(server, title, -1)
  const day = new Date(last.deadline * 1000)
  // Deadlines are in seconds, dates in milliseconds. The end of the series is midnight UTC of the
  // local calendar day of the last deadline: for 5 March at 14:00 local time it is 5 March, 00:00
  // UTC. With the series ending on that day, the last repeat has none after it.
  const end = Date.UTC(day.getFullYear(), day.getMonth(), day.getDate()) / 1000
  // Writes straight into the server's records, and does so before the login, so the page loads
  // items that already form a daily series.
  for (const task of stored(server, title))
    task.repeat = { type: 'daily', rate: 1, end, isAllDay: false, dayOfWeek: [] }
  await logIn(page, 'manager')
  await openEdit(page, `/tasks/edit/${last.taskID}/${last.dayID}/future`, title)
  await titleField(page).fill('Count the float twice')
  await save(page)
  expect(stored(server, 'Count the float twice')).toHaveLength(1)
})

test('a failed save keeps the input and says why, and a double tap creates one item', async ({
  page,
  server,
}) => {
  await logIn(page, 'reception', '/repair')
  // Visiting the list first gives Back a place to return to, which the end of this test checks.
  await page.getByRole('article').first().waitFor()
  await page.goto('/#!/repair/create/1/REPAIR')
  await titleField(page).waitFor()
  await button(page, 'Send').click()
  await expect(page.getByText('This field is required!')).toHaveCount(2)
  await pick(page, 'Type', 'Toilet')
  await titleField(page).fill('x'.repeat(300))
  await button(page, 'Send').click()
  await expect(page.getByText('The title is too long.')).toBeVisible()
  await titleField(page).fill('Flush runs on')

  // Pairs of a faked answer and the alert it should cause. The second has no status, so it is sent
  // as 200 and tests a refusal in the body of a successful response. The third carries an error
  // code that has its own message. `as const` keeps the pairs as tuples, so both halves keep their
  // types when unpacked.
  const failures = [
    [{ status: 500, json: {} }, 'saving the entry failed'],
    [{ json: { success: false } }, 'saving the entry failed'],
    [{ status: 400, json: { errors: ['NO_VALID_USER_LEFT'] } }, 'All recipient accounts are deactivated.'],
  ] as const
  for (const [answer, text] of failures) {
    // Limited to one use, so the route is spent after its own round. Otherwise it would still
    // answer the double click below, which has to reach the server.
    await page.route('**/tasks2/edit', (route) => route.fulfill(answer), {
      times: 1,
    })
    // Started before the click and awaited after it, since the alert opens while the click is
    // still running.
    const alert = nextAlert(page)
    await button(page, 'Send').click()
    expect(await alert).toContain(text)
    await expect(titleField(page)).toHaveValue('Flush runs on')
  }

  await button(page, 'Send').dblclick()
  await expect(page).toHaveURL(/repair\/detail/)
  expect(stored(server, 'Flush runs on')).toHaveLength(1)
  await button(page, 'Back').click()
  // The pattern allows only a query or the end after "repair", so neither the form nor the detail
  // page would match.
  await expect(page).toHaveURL(/#!\/repair(\?|$)/)
})

test('an edit holds its lock, asks before input is lost, and gives the lock back', async ({
  page,
  server,
  phoneOf,
}) => {
  // Installed before the login so that the timers the page starts run on the fake clock.
  // `fastForward` then moves the page's time only; the polling of the assertions still runs in
  // real time.
  await page.clock.install()
  await logIn(page)
  const { taskID, title } = first(server, 'Tap drips')
  // Gives 1 while the form holds the lock and 0 once it is returned. It is polled because the
  // server learns of both steps a moment after the page has moved on.
  const lock = () => isLocked(server.demo, 'task', taskID, USER.technician)
  await openEdit(page, `/repair/edit/${taskID}/0/REPAIR`, title)
  await expect.poll(lock).toBe(1)

  // A second session meets the lock and cancels, so the release checked at the end comes from the
  // first page discarding its edit.
  const other = await phoneOf('dispatcher')
  await other.goto(`/#!/repair/edit/${taskID}/0/REPAIR`)
  await button(other.getByRole('dialog', { name: 'Post is already being edited' }), 'Cancel').click()

  await titleField(page).fill('Tap runs')
  await page.clock.fastForward(31_000)
  await button(page, 'Back').click()
  await button(page, 'Stay').click()
  await expect(titleField(page)).toHaveValue('Tap runs')
  // Two taps on Back in quick succession count as one.
  await page.clock.fastForward(2000)
  await button(page, 'Back').click()
  await button(page, 'Discard').click()
  await expect.poll(lock).toBe(0)
  expect(stored(server, 'Tap runs')).toEqual([])
})

test('a template fills the form, and stays as it is', async ({ page, server }) => {
  await logIn(page, 'manager', '/tasks/create/1')
  await button(page, 'Select template').click()
  await page.getByRole('dialog').getByText('Prepare a VIP arrival').click()
  await expect(titleField(page)).toHaveValue('Prepare a VIP arrival')
  await titleField(page).fill('VIP in 204')
  await save(page)

  const task = first(server, 'VIP in 204')
  expect(task).toMatchObject({
    type: 'TASK',
    priority: 'high',
    realRecipients: { group: [GROUP.frontOffice] },
  })
  // The hour comes from the template, as the test sets no deadline. `getHours` uses the time zone
  // of the test process.
  expect(new Date(task.deadline * 1000).getHours()).toBe(14)
  expect(task.passed.templateID).toBeGreaterThan(0)
  // The new task was renamed, so the template's own title must still lead to a record of the
  // template type.
  expect(stored(server, 'Prepare a VIP arrival').map(({ type }) => type)).toContain('TASK_TEMPLATE')
})

for (const form of ['a new task', 'a draft'])
  test(`what was typed and attached to ${form} outlasts the choice of one template after another`, async ({
    page,
    server,
  }) => {
    await logIn(page, 'manager', '/tasks/create/1')
    await page.getByRole('textbox', { name: 'Description' }).fill('Ask Mara first')
    await attachFile(page, 'offer.svg')
    await button(page, 'Add checklist').click()
    await addQuest(page, /task/i, 'Compare prices')
    // The second variant leaves the form and reopens it from the list of drafts, so the same
    // checks then run on input that was stored in between.
    if (form === 'a draft') {
      await titleField(page).fill('Order linen')
      await button(page, 'Back').click()
      await save(page, 'Save draft')
      await page.goto('/#!/drafts')
      await page.getByText('Order linen').click()
    }
    for (const title of ['Prepare a VIP arrival', 'Count the linen stock']) {
      // The button's name changes once a template is chosen, so the pattern covers both the first
      // round and the second.
      await page.getByRole('button', { name: /^(Select template|Template:)/ }).click()
      await page.getByRole('dialog').getByText(title).click()
      await expect(titleField(page)).toHaveValue(title)
    }
    await expect(button(page, 'Remove offer.svg')).toBeVisible()
    await titleField(page).fill('Linen')
    await save(page)

    const { text, attachementPoolID, checklistID = 0 } = first(server, 'Linen')
    expect(text).toContain('Ask Mara first')
    // The second template must also take away what the first one brought. The member's own text
    // stays, but the first template's description may not remain beside it.
    expect(text).not.toContain(first(server, 'Prepare a VIP arrival').text)
    expect(attachmentsOf(server.demo, attachementPoolID).map(({ title }) => title)).toEqual(['offer.svg'])
    expect(checklistOf(server.demo, checklistID)?.quests.at(-1)?.quest).toContain('Compare prices')
  })

test('a complaint keeps its input while one of its fields leads to another form', async ({
  page,
  server,
}) => {
  const zub = zubOf(server.demo, ZUB.city)
  const field = { name: 'repair', label: 'Repair order', type: 'post', meta: { type: 'repair' } }
  // Gives the tools a single extra field that leads to a repair form. This has to happen before
  // the login, so that the page gets the changed tools.
  zub.tmTools = zub.tmTools?.map((tool) => ({ ...tool, additionalFields: [field] }))
  await page.clock.install()
  await logIn(page, 'manager', '/tmTool/complaints/create/1?type=TOOL1')
  await titleField(page).fill('Cold shower')
  await pick(page, 'Type', 'Billing')
  await attachFile(page, 'shower.svg')
  await page.clock.fastForward(40_000)

  // The way out is taken twice: once returning with Back and nothing sent, once after sending the
  // inner form. The complaint's title must be there both times. Waiting for Send makes sure that
  // the inner form is open before the test goes on.
  await button(page, 'Repair order').click()
  await expect(button(page, 'Send')).toBeVisible()
  await button(page, 'Back').click()
  await expect(titleField(page)).toHaveValue('Cold shower')

  await button(page, 'Repair order').click()
  await expect(button(page, 'Send')).toBeVisible()
  await pick(page, 'Type', 'Dripping tap')
  await titleField(page).fill('Look at the mixer')
  await button(page, 'Send').click()
  await expect(titleField(page)).toHaveValue('Cold shower')
  await save(page)

  const { additionalFields, attachementPoolID } = first(server, 'Cold shower')
  // The extra field holds the ID of the repair order made on the way, converted because its value
  // may be text.
  expect(Number(additionalFields.repair)).toBe(first(server, 'Look at the mixer').taskID)
  expect(attachmentsOf(server.demo, attachementPoolID).map(({ title }) => title)).toEqual(['shower.svg'])
})

test("a tool's own fields take a type and members, and an edit shows them", async ({ page, server }) => {
  const zub = zubOf(server.demo, ZUB.city)
  const additionalFields = [
    { name: 'cause', label: 'Cause', type: 'tree', meta: { key: 'complaintTypes' } },
    { name: 'told', label: 'Told', type: 'user_group', meta: { selectUsers: true, maxSelect: 1 } },
  ]
  zub.tmTools = zub.tmTools?.map((tool) => ({ ...tool, additionalFields }))
  await logIn(page, 'manager', '/tmTool/complaints/create/1?type=TOOL1')
  await titleField(page).fill('Loud pipes')
  await pick(page, 'Type', 'Billing')
  await pick(page, 'Cause', 'Noise')
  await pick(page, 'Told', 'Marek Novak')
  await save(page)
  const { taskID, additionalFields: values } = first(server, 'Loud pipes')
  // Both values are stored as JSON text, not as objects. A cause looks like
  // `[{"treeID":3,"ID":12}]`. For the member the text is compared exactly, so even the order of
  // the keys counts.
  expect(values).toEqual({
    cause: expect.stringMatching(/^\[\{"treeID":\d+,"ID":\d+\}\]$/),
    told: JSON.stringify([{ type: 'user', ID: USER.technician }]),
  })

  await openEdit(page, `/tmTool/complaints/edit/${taskID}/0?type=TOOL1`, 'Loud pipes')
  await expect(page.locator('.task-form')).toContainText('Noise')
  await expect(page.locator('.task-form')).toContainText('Marek Novak')
})

test('the complaint about an empty checklist is gone once that is filled, or removed', async ({ page }) => {
  await logIn(page, 'manager', '/tasks/create/1')
  await titleField(page).fill('Count the candles')
  await pick(page, 'Recipients', 'Marek Novak')
  const complaint = page.getByText('Please check your input.')
  async function sendEmpty() {
    await button(page, 'Add checklist').click()
    await button(page, 'Send').click()
    await expect(complaint).toBeVisible()
  }
  async function remove() {
    await button(page, 'Remove checklist').click()
    await button(page.getByRole('dialog'), 'Remove checklist').click()
    await expect(complaint).toBeHidden()
  }
  // Each round checks one way of clearing the message. In the first, filling the checklist does
  // it, and `remove` merely resets the form. In the second the checklist is still empty, so the
  // removal itself has to clear the message.
  await sendEmpty()
  await addQuest(page, /Subtask/, 'In the bar')
  await expect(complaint).toBeHidden()
  await remove()
  await sendEmpty()
  await remove()
})

test('a draft is saved, listed and taken up again with its file and checklist', async ({ page, server }) => {
  await page.clock.install()
  await logIn(page, 'manager', '/tasks/create/1')
  await titleField(page).fill('Order')
  await attachFile(page, 'offer.svg')
  await button(page, 'Add checklist').click()
  await addQuest(page, /task/i, 'Compare prices')
  await page.clock.fastForward(40_000)
  await page.getByRole('switch', { name: 'Repeat' }).check()
  // No save button has been pressed so far. After 40 and then 21 seconds of page time, with a
  // change in between, the form has stored a draft by itself.
  await page.clock.fastForward(21_000)
  await expect.poll(() => stored(server, 'Order')).toHaveLength(1)

  await titleField(page).fill('Order candles')
  await button(page, 'Back').click()
  await button(page, 'Save draft').click()
  await expect(page).toHaveURL(/#!\/home/)
  // Saving under the new title must update the draft that was stored automatically. A record left
  // under "Order" would mean there were two.
  expect(stored(server, 'Order')).toEqual([])

  await page.goto('/#!/drafts')
  await page.getByText('Order candles').click()
  await expect(titleField(page)).toHaveValue('Order candles')
  await expect(page.getByRole('switch', { name: 'Repeat' })).toBeChecked()
  await page.getByLabel('All members').check()
  await save(page)

  // Polled because the draft may disappear only after the save is reported. An empty list would
  // pass as well, so the lookup on the next line matters: it throws if the finished task is
  // missing.
  await expect.poll(() => stored(server, 'Order candles').some(({ isDraft }) => isDraft)).toBe(false)
  const task = first(server, 'Order candles')
  // No repetition was chosen after switching Repeat on, so this is the form's preset, carried
  // through the draft.
  expect(task.repeat?.type).toBe('weekly')
  expect(attachmentsOf(server.demo, task.attachementPoolID)).toMatchObject([{ title: 'offer.svg' }])
  expect(checklistOf(server.demo, task.checklistID)?.quests).toHaveLength(1)
})

test('a draft holds each file once, and its checklist, after the upload ticket has expired', async ({
  page,
  server,
}) => {
  await page.clock.install()
  await logIn(page, 'manager', '/tasks/create/1')
  await titleField(page).fill('Order')
  await attachFile(page, 'offer.svg')
  await button(page, 'Add checklist').click()
  await addQuest(page, /task/i, 'Compare prices')
  await page.clock.fastForward(40_000)
  await page.getByRole('switch', { name: 'Repeat' }).check()
  // The wait begins before the clock is moved, as the response could otherwise arrive unnoticed.
  // The draft must be stored before the tickets are cleared below.
  const drafted = page.waitForResponse('**/templates/editTemplate_task')
  await page.clock.fastForward(21_000)
  await drafted

  // Emptying the server's tickets stands in for their expiry. The next upload then has to work
  // without the ticket that was used for the first file.
  ticketsOf(server.demo).clear()
  await attachFile(page, 'prices.svg')
  await expect(button(page, 'Remove offer.svg')).toBeVisible()
  await titleField(page).fill('Order candles')
  await button(page, 'Back').click()
  await save(page, 'Save draft')

  const { attachementPoolID, checklistID } = first(server, 'Order candles')
  const files = attachmentsOf(server.demo, attachementPoolID).map(({ title }) => title)
  // An exact list, so a file that was copied twice, lost or put in another order fails the test.
  expect(files).toEqual(['prices.svg', 'offer.svg'])
  expect(checklistOf(server.demo, checklistID)?.quests.map(({ quest }) => quest)).toContain(
    '<p>Compare prices</p>',
  )
})

for (const key of ["the browser's Back", "the phone's key"]) {
  test(`${key} leads from a saved item past its form`, async ({ page }) => {
    // Yields false for the browser variant and the fake phone otherwise; the choice of the way
    // back below depends on it. The phone is attached before the page is first loaded by the
    // login.
    const phone = key === "the phone's key" && (await attachPhone(page))
    await logIn(page, 'manager', '/tasks')
    await expect(page.getByText('Order new key cards')).toBeVisible()
    await page.goto('/#!/tasks/create/1')
    await titleField(page).fill('Order candles')
    await page.getByLabel('All members').check()
    await save(page)
    await expect(page.getByRole('heading', { name: 'Order candles' })).toBeVisible()
    // One step back from the saved item has to reach the list. If the form were still in the
    // history, this step would open it again.
    await (phone ? phone.pressBack() : page.goBack())
    await expect(page).toHaveURL(/#!\/tasks(\?|$)/)
  })
}

test('the draft of an edit is saved onto its item', async ({ page, server }) => {
  await page.clock.install()
  await logIn(page, 'manager', '/tasks/create/1')
  await button(page, 'Select template').click()
  await page.getByRole('dialog').getByText('Prepare a VIP arrival').click()
  await expect(titleField(page)).toHaveValue('Prepare a VIP arrival')
  await titleField(page).fill('VIP in 204')
  await save(page)

  const { taskID, dayID } = first(server, 'VIP in 204')
  await openEdit(page, `/tasks/edit/${taskID}/${dayID}`, 'VIP in 204')
  await titleField(page).fill('VIP in 401')
  await page.clock.fastForward(40_000)
  await button(page, 'Back').click()
  await save(page, 'Save draft')

  await page.goto('/#!/drafts')
  await page.getByText('VIP in 401').click()
  await expect(page.getByText('This draft changes an existing entry.')).toBeVisible()
  await save(page)
  // Exactly one record with the original IDs: the draft changed its item and left no copy of its
  // own under that title.
  await expect.poll(() => stored(server, 'VIP in 401')).toMatchObject([{ taskID, dayID }])
})

test('a photo that was shared before the form opened is attached', async ({ page, server }) => {
  const phone = await attachPhone(page)
  await logIn(page)
  await phone.share(photo('crack.svg'))
  await phone.pick('Comment')
  await phone.answerDialog()

  // The resort has a default template, which replaces the form's uploads when it arrives.
  await page.goto('/#!/tasks/create/2')
  await expect(button(page, 'Remove crack.svg')).toBeVisible()
  await titleField(page).fill('Cracked lounger')
  await save(page)
  const { attachementPoolID } = first(server, 'Cracked lounger')
  expect(attachmentsOf(server.demo, attachementPoolID)).toMatchObject([{ title: 'crack.svg' }])
})

test('a hint shows what is open at that place already, without leaving the form', async ({
  page,
  server,
}) => {
  // Place and type are borrowed from an existing open entry, so the form starts with a combination
  // for which the hint has something to show.
  const { locationID, categoryID } = first(server, 'Tap drips')
  await logIn(page, 'reception', `/repair/create/1/REPAIR/${locationID}?categoryID=${categoryID}`)
  await expect(page.getByText('One open entry of this type exists here.')).toBeVisible()
  await titleField(page).fill('Still drips')
  await button(page, 'Show').click()
  await page.getByText('Tap drips', { exact: true }).click()
  await expect(page.getByRole('dialog').getByRole('heading', { name: 'Tap drips' })).toBeVisible()
  await button(page.getByRole('dialog'), 'Close').last().click()
  await expect(titleField(page)).toHaveValue('Still drips')
})

test('a follow-up is made from its template, and linked to its origin', async ({ page, server }) => {
  await logIn(page, 'manager', '/tasks/create/1')
  await titleField(page).fill('Confirm the booking')
  await page.getByLabel('All members').check()
  await button(page, 'More options').click()
  await button(page, 'Add follow-up template').click()
  await page.getByRole('dialog').getByText('Prepare a VIP arrival').click()
  await expect(button(page, 'Remove Prepare a VIP arrival')).toBeVisible()
  await save(page)

  await page.getByRole('button', { name: /Prepare a VIP arrival/ }).click()
  await expect(titleField(page)).toHaveValue('Prepare a VIP arrival')
  await titleField(page).fill('VIP follows')
  await save(page)
  const { taskID, dayID } = first(server, 'Confirm the booking')
  // Polled because the link may be written shortly after the new item is saved.
  await expect.poll(() => first(server, 'VIP follows').origin).toEqual({ taskID, dayID })
  const { attachementPoolID } = first(server, 'VIP follows')
  expect(attachmentsOf(server.demo, attachementPoolID)).toMatchObject([
    { role: expect.stringContaining('/origin') },
  ])
})

test('a task with an escalation becomes a walk, whose checkpoints are then set up', async ({
  page,
  server,
}) => {
  await logIn(page, 'manager', '/tasks/create/1')
  await titleField(page).fill('Cellar round')
  await page.getByLabel('All members').check()
  await button(page, 'Add checklist').click()
  await addQuest(page, /task/i, 'Lights off')
  await button(page, 'Turn into a walkthrough').click()
  await addQuest(page, /checkpoint/i, 'Wine cellar')
  await button(page, 'Escalation').click()
  await button(page, 'Add escalation level').click()
  await save(page)

  const { taskID, dayID } = first(server, 'Cellar round')
  await page.goto(`/#!/walk/setup/${taskID}/${dayID}?type=WALK&mode=setup`)
  // Seeing the checkpoint first proves that the setup page has loaded. Without this, the check for
  // a missing title field would also pass on a page that is still empty.
  await expect(button(page, 'Wine cellar NFC tag required')).toBeVisible()
  await expect(titleField(page)).toHaveCount(0)
  await save(page)
  const walk = first(server, 'Cellar round')
  expect(walk).toMatchObject({
    type: 'WALK',
    passed: { escalationSettings: [{ escalationType: 'deadline' }] },
  })
  // The subtask entered before the change of kind stays in front, and the checkpoint follows it.
  // The array match also rules out further entries.
  expect(checklistOf(server.demo, walk.checklistID)?.quests).toMatchObject([
    { quest: expect.stringContaining('Lights off') },
    { questType: 'checkpoint' },
  ])
})

test("another type asks before it replaces the member's description", async ({ page }) => {
  await logIn(page, 'reception', `/repair/create/1/REPAIR?categoryID=${REPAIR_TYPE.tooCold}`)
  const description = page.getByRole('textbox', { name: 'Description' })
  // The description starts with a text that comes with the type. Waiting for it keeps it from
  // arriving late and replacing what is typed next.
  await expect(description).toContainText('Temperature on the display:')
  await description.fill('Only 16 degrees')
  // The type is chosen step by step here because a question follows the choice and has to be
  // answered before the new type is settled.
  await button(page, 'Type').click()
  await page.getByRole('searchbox').fill('Toilet')
  await page.getByRole('dialog').getByText('Toilet', { exact: true }).first().click()
  await button(page, 'Keep changes').click()
  await expect(description).toHaveText('Only 16 degrees')
})
