/*
 * Follows tasks, repair orders, walks and complaints on their detail screens, from opening and
 * status changes to printing, deleting, parking and linking. Most tests pick a seeded task from
 * the server's store, log in as a suitable member at its address, and work through the screen. The
 * task is the store's live object: changing it before or during a test changes what the server
 * delivers, and reading it afterwards shows what has arrived. Several tests let a request fail, or
 * lose its answer, and check that nothing is done twice or forgotten.
 */
import { readFile } from 'node:fs/promises'
import type { Page } from '@playwright/test'
import { announcementsOf } from '../../demo-server/announcements/seed'
import { checklistOf } from '../../demo-server/checklists/store'
import { addPicture } from '../../demo-server/files/store'
import { zubOf } from '../../demo-server/hotel/hotel'
import { USER, ZUB } from '../../demo-server/hotel/ids'
import type { DemoServer } from '../../demo-server/server'
import { announce } from '../../demo-server/tasks/announce'
import { templatesOf } from '../../demo-server/templates/store'
import { attachmentsOf, createPool } from '../../demo-server/uploads/pools'
import { holdNext } from '../support/holdNext'
import { tapEntry } from '../support/dialogs'
import { button, heading, itemRow, screenRows, statusStep, topDialog } from '../support/locators'
import { loseAnswer } from '../support/lostAnswer'
import { attachPhone } from '../support/phone/fakePhone'
import { addQuest, attachFile, pick, save, stored, titleField } from '../support/taskForm'
import { expect, expectAccessible, logIn, test } from '../support/test'

const head = (page: Page) => page.getByRole('article').locator('header').first()
const quest = (page: Page, name: string) => page.getByRole('checkbox', { name })

/**
 * Gives the last stored task of that title, and stops the test with a clear message if there is
 * none. Later assignments to its fields take effect on the server without any request.
 */
function seeded(server: DemoServer, title: string) {
  const task = stored(server, title).at(-1)
  if (!task) throw new Error(`"${title}" is not stored`)
  return task
}

/**
 * Opens the first menu named "Options", as the screen may have more than one, and taps an entry in
 * it.
 */
async function choose(page: Page, entry: string): Promise<void> {
  await button(page, 'Options').first().tap()
  await tapEntry(page, entry)
}

/** The app ignores a tap on a quest that follows another one within a moment. */
async function tick(page: Page, name: string): Promise<void> {
  // Tap and check are repeated together until the tick shows. The short limit of 500 ms ends a
  // round whose tap was ignored, so that the next one can tap again.
  await expect(async () => {
    await quest(page, name).tap()
    await expect(quest(page, name)).toBeChecked({ timeout: 500 })
  }).toPass()
}

/**
 * Has to be called before the step that raises an alert. The array it returns keeps growing, so
 * tests poll it, and accepting each alert lets the page go on.
 */
function collectAlerts(page: Page): string[] {
  const alerts: string[] = []
  page.on('dialog', (dialog) => {
    alerts.push(dialog.message())
    void dialog.accept()
  })
  return alerts
}

test('a broken shower goes from reception to the technician and comes back done', async ({
  page,
  phoneOf,
}) => {
  // This title is never typed: the form makes it from the type "No hot water" and the place "Room
  // 204".
  const title = 'No hot water in Room 204'
  await logIn(page, 'reception', '/repair/create/1/REPAIR')
  await pick(page, 'Location', 'Room 204')
  await pick(page, 'Type', 'No hot water')
  await attachFile(page, 'shower.svg')
  await button(page, 'Add checklist').click()
  await addQuest(page, /task/i, 'Check the mixer')
  await save(page)
  await expect(heading(page, title)).toBeVisible()
  await button(page, 'Create another repair order').click()
  await expect(button(page, 'Send')).toBeVisible()
  // The form for another order takes over the place of the one just created.
  await expect(page.locator('.task-form')).toContainText('Room 204')
  await page.goto('/#!/home')

  // The technician has a page and a log-in of their own, so both sides of the handover can be
  // watched in one test.
  const technician = await phoneOf('technician')
  await technician.goto('/#!/repair')
  await button(technician, title).click()
  await expect(head(technician)).toContainText('Not accepted')
  // The picture is found by a part of its address, which contains the name of the attached file.
  await expect(technician.locator('img[src*=shower]').first()).toBeVisible()
  await expectAccessible(technician)
  await statusStep(technician, 'Accept').click()
  await expect(head(technician)).toContainText('Open')
  await technician.getByRole('textbox', { name: 'Comment' }).fill('The cartridge was stuck.')
  await technician.getByRole('form', { name: 'Write a comment' }).locator('[type=submit]').click()
  await expect(technician.getByRole('listitem').getByText('The cartridge was stuck.')).toBeVisible()
  // This is the checklist's one item, so ticking it completes the list and the app asks whether
  // the task is done too.
  await quest(technician, 'Check the mixer').click()
  await expect(topDialog(technician)).toContainText('Should the task be marked as done?')
  await button(topDialog(technician), 'Yes').click()
  await expect(head(technician)).toContainText('Done')

  await choose(page, 'Refresh')
  await page.goto('/#!/notifications')
  // Other news may mention the same order, so the row must have both the title and the text about
  // its completion.
  const news = screenRows(page).filter({ hasText: title }).filter({ hasText: 'completed this' })
  await button(news.first(), title).tap()
  await expect(head(page)).toContainText('Done')
  await expect(quest(page, 'Check the mixer')).toBeChecked()
  await expect(page.getByText('The cartridge was stuck.')).toBeVisible()
})

test('answers without network show at once, survive a background reload, and arrive once and in order', async ({
  page,
  server,
}) => {
  const phone = await attachPhone(page, { without: ['Dialog', 'ActionSheet'] })
  const task = seeded(server, 'Tap drips')
  const arrived: unknown[] = []
  let isReachable = false
  // Answers are aborted until the flag is set. Only those let through are noted, so failed
  // attempts do not blur the count at the end.
  await page.route('**/tm2/checklists/respond', (route) => {
    if (!isReachable) return route.abort()
    arrived.push(route.request().postDataJSON())
    return route.continue()
  })
  await logIn(page, 'technician', `/repair/detail/${task.taskID}/0`)
  // The ticks go against the order of the list, the fifth item before the fourth. That way the
  // order of arrival can be told apart from the order on screen.
  await tick(page, 'Leave the bathroom clean and dry')
  await tick(page, 'Run the water for two minutes')
  await expect(page.getByText('Not saved yet', { exact: true })).toHaveCount(2)

  task.title = 'Cold tap drips'
  announce(server.demo, task, { actorID: USER.manager, actionType: 'edit', text: 'changed this' })
  // The push makes the open page load the task again. The new title proves that this has happened
  // before the unsent answers are looked at.
  await phone.receivePush()
  await expect(heading(page, 'Cold tap drips')).toBeVisible()
  await expect(page.getByText('Not saved yet', { exact: true })).toHaveCount(2)
  await expect(quest(page, 'Leave the bathroom clean and dry')).toBeChecked()

  isReachable = true
  await statusStep(page, 'Complete').tap()
  // Two of the items are ticked, so the app asks before it completes the rest of the way.
  await expect(topDialog(page)).toContainText('Incomplete checklist')
  await button(topDialog(page), 'Continue').tap()
  await expect(head(page)).toContainText('Done')
  const questIDs = checklistOf(server.demo, task.checklistID)?.quests.map(({ ID }) => ID) ?? []
  // The array must have exactly these two entries, so an answer sent twice would fail, as would a
  // swapped order. Index 4 is the fifth item, which was ticked first.
  expect(arrived).toMatchObject([{ questID: questIDs[4] }, { questID: questIDs[3] }])
})

test('a repair order with a deadline opens from the stream, and is worked on there', async ({ page }) => {
  await logIn(page, 'technician')
  // No address is given at log-in, so the start screen shows and the order is opened from its row
  // there.
  await screenRows(page).filter({ hasText: 'Key card reader' }).first().getByRole('button').first().tap()
  await expect(heading(page, 'Key card reader does not respond')).toBeVisible()
  await statusStep(page, 'Accept').tap()
  await statusStep(page, 'Start').tap()
  await expect(statusStep(page, 'Complete')).toBeVisible()
})

// No fake phone is attached here, so there is nothing to scan with and the reason is the way past
// the checkpoint.
test('where nothing can be scanned, a checkpoint is passed with a reason', async ({ page, server }) => {
  const { taskID, dayID } = seeded(server, 'Night round')
  await logIn(page, 'manager', `/tasks/detail/${taskID}/${dayID}`)
  await button(page, 'Options for Lobby · Main entrance').tap()
  await button(topDialog(page), 'Not needed').tap()
  await topDialog(page).getByRole('textbox').fill('It is being painted')
  await button(topDialog(page), 'Save').tap()
  // The reason settles the checkpoint, which lets the walk move on: the next item can be ticked,
  // and the checkpoint after it offers its menu.
  await tick(page, 'Side doors are locked')
  await expect(button(page, 'Options for Kitchen · Back door')).toBeVisible()
  await expect(button(page, 'Scan QR code')).toHaveCount(0)
})

test('the checkpoints of a walk are passed in their order, by NFC and by QR code', async ({
  page,
  server,
}) => {
  const phone = await attachPhone(page)
  const { taskID, dayID } = seeded(server, 'Night round')
  await logIn(page, 'manager', `/tasks/detail/${taskID}/${dayID}`)
  await expect(page.getByText('0/8')).toBeVisible()

  // A known tag held out of turn is refused, and the count does not move until the tag of the
  // first checkpoint follows.
  await phone.touchTag([9], 'tag.vessup.example/kitchen-door')
  await expect(page.getByText('This tag does not belong to the next checkpoint.')).toBeVisible()
  await phone.touchTag([0x04, 0x1a, 0x2b, 0x3c])
  await expect(page.getByText('1/8')).toBeVisible()
  await tick(page, 'Side doors are locked')
  // Further up, the scan panel would half cover a row.
  await page.getByRole('button', { name: 'History' }).scrollIntoViewIfNeeded()
  await expectAccessible(page)

  await button(page, 'Scan QR code').tap()
  // A code that belongs to no tag is turned down in a dialog of the phone and not on the page, so
  // it is answered through the fake phone.
  await phone.scanCode('4006381333931')
  expect(await phone.answerDialog()).toMatchObject({ message: 'Tag not supported!' })

  // The server refuses the next answer once. The app then has to say why and take the checkpoint
  // back, so the count stays at 2/8: one checkpoint and one tick.
  await page.route(
    '**/respond',
    (route) => route.fulfill({ status: 403, json: { errors: [{ key: 'expired' }] } }),
    {
      times: 1,
    },
  )
  await button(page, 'Scan QR code').tap()
  await phone.scanCode('https://tag.vessup.example/kitchen-door')
  await expect(page.getByText('Task has expired')).toBeVisible()
  await expect(page.getByText('2/8')).toBeVisible()

  // The reply is awaited before the reload, which could otherwise cut off the request. After it,
  // 3/8 comes from the server and not from the page's memory.
  const reply = page.waitForResponse('**/respond')
  await button(page, 'Scan QR code').tap()
  await phone.scanCode('https://tag.vessup.example/kitchen-door')
  await reply
  await page.reload()
  await expect(page.getByText('3/8')).toBeVisible()
})

test.describe('with many items', () => {
  // With so many items the list is far longer than the screen, so the place in it can really be
  // lost.
  test.use({ demoOptions: { items: 200 } })

  for (const list of ['/repair', '/tasks?filter=all']) {
    test(`the list ${list} returns to the entry that was opened`, async ({ page }) => {
      await logIn(page, 'manager', list)
      const rows = page.getByRole('article')
      // Scrolling to the twentieth row brings the following ones near, and the twenty-fourth is
      // the one opened. Its title is read first, because the list is gone afterwards.
      await rows.nth(19).scrollIntoViewIfNeeded()
      const title = (await rows.nth(23).getByRole('button').first().textContent())?.trim() ?? ''
      await rows.nth(23).getByRole('button').first().tap()
      await expect(heading(page, title)).toBeInViewport()
      await page.goBack()
      await expect(page).toHaveURL(/lastEntry/)
      await expect(heading(page, title)).toBeHidden()
      // Titles can occur more than once, so one matching row in view is enough. The check is
      // polled because the list may still be loading or scrolling after the address has changed.
      await expect
        .poll(() =>
          rows.filter({ hasText: title }).evaluateAll((all) =>
            all.some((row) => {
              // The upper edge has to lie within the window: in a window 800 high, 300 counts,
              // while -20 or 900 does not.
              const { top } = row.getBoundingClientRect()
              return top > 0 && top < innerHeight
            }),
          ),
        )
        .toBe(true)
    })
  }
})

test('an item is printed, and deleted only when the server agrees', async ({ page, server }) => {
  const alerts = collectAlerts(page)
  const { taskID } = seeded(server, 'Tap drips')
  await logIn(page, 'manager', '/repair')
  await button(page, 'Tap drips').tap()
  await expect(heading(page, 'Tap drips')).toBeVisible()
  await choose(page, 'Print as PDF')
  // The wait begins before the tap, or a quick download could be missed.
  const download = page.waitForEvent('download')
  await button(page, 'Create PDF').tap()
  expect(await readFile(await (await download).path(), 'utf8')).toContain('Tap drips')

  // The first deletion gets a refusal in an otherwise good reply. The route serves once, so the
  // second attempt reaches the server.
  await page.route('**/tasks2/delete', (route) => route.fulfill({ json: { success: false } }), { times: 1 })
  await choose(page, 'Delete')
  await expect(topDialog(page)).toContainText('Tap drips - Delete this repair order for ALL users?')
  await button(topDialog(page), 'Delete').tap()
  // Taking the alert out of the array keeps it from being mistaken for the one expected at the
  // end.
  await expect.poll(() => alerts.pop()).toContain('Sorry, something went wrong.')
  await choose(page, 'Delete')
  await expect(topDialog(page)).toContainText('ALL users?')
  await button(topDialog(page), 'Delete').tap()
  // Another order has to be visible first. In a list that is still empty, the absence of the
  // deleted one would mean nothing.
  await expect(button(page, 'Reading lamp flickers')).toBeVisible()
  await expect(page.getByText('Tap drips')).toHaveCount(0)

  // An address that no longer leads anywhere gives a message and returns to the list, with or
  // without a query behind it.
  await page.goto(`/#!/repair/detail/${taskID}/0`)
  await expect.poll(() => alerts.pop()).toBe('This entry was not found. Maybe it has been moved or deleted.')
  await expect(page).toHaveURL(/#!\/repair(\?|$)/)
})

test('a repeat is edited or deleted with those that follow it', async ({ page, server }) => {
  const series = stored(server, 'Night round')
  // The last repeat but one is opened, so that exactly one follows it.
  const { taskID, dayID } = series.at(-2) ?? seeded(server, 'Night round')
  await logIn(page, 'manager', `/tasks/detail/${taskID}/${dayID}`)
  await expect(heading(page, 'Night round')).toBeVisible()
  await choose(page, 'Edit')
  await button(topDialog(page), 'Edit only this task').tap()
  await expect(titleField(page)).toHaveValue('Night round')
  // The choice in the dialog travels in the address: onlyMe limits the edit to this day.
  expect(page.url()).toContain(`/walk/edit/${taskID}/${dayID}/onlyMe?type=WALK`)

  await page.goBack()
  await expect(heading(page, 'Night round')).toBeVisible()
  await choose(page, 'Delete')
  await button(topDialog(page), 'Delete all repeats').tap()
  await expect(page).toHaveURL(/#!\/tasks(\?|$)/)
  // The opened repeat and the one after it are gone while the earlier ones stay. A series of seven
  // would have five left.
  expect(stored(server, 'Night round')).toHaveLength(series.length - 2)
})

test('a tapped push opens the item, and another one for it brings it up to date', async ({
  page,
  server,
}) => {
  const phone = await attachPhone(page)
  const task = seeded(server, 'Two extra towels')
  const push = { itemType: 'guestEvent', itemID: task.eventID, info: { taskID: task.taskID, dayID: 0 } }
  await logIn(page)
  await phone.tapPush(push)
  await expect(heading(page, 'Two extra towels')).toBeVisible()
  task.title = 'Three extra towels'
  // The item is already on screen and its address does not change, so the second push has to load
  // it again by itself.
  await phone.tapPush(push)
  await expect(heading(page, 'Three extra towels')).toBeVisible()
})

test('a result is required, stays in its sheet when sending fails, and leaves the photos of the report', async ({
  page,
  server,
}) => {
  const order = seeded(server, 'Guest lift stops below the floor')
  const { taskID } = order
  // The order starts with a picture of its own, to show later that the files of the result are
  // added to the pool and do not replace it.
  order.attachementPoolID = createPool(server.demo, [addPicture(server.demo, 'Gap')])
  await logIn(page, 'outside', `/repair/detail/${taskID}/0`)
  await statusStep(page, 'Complete').tap()
  await expect(heading(page, 'Submit result')).toBeVisible()
  // Without a result the order cannot be completed, and the sheet stays open with a message at the
  // field.
  await button(topDialog(page), 'Complete').tap()
  await expect(page.getByText('This field is required!')).toBeVisible()
  await page.getByRole('textbox', { name: 'Result' }).fill('Levelled the cabin.')
  await attachFile(page, 'level.svg')
  await expectAccessible(page)

  // One request fails. After the error is confirmed the text must still be there, so that the
  // second attempt needs no new input.
  await page.route('**/tasks2/doAction', (route) => route.abort(), { times: 1 })
  await button(topDialog(page), 'Complete').tap()
  await button(page, 'OK').tap()
  await expect(page.getByRole('textbox', { name: 'Result' })).toHaveText('Levelled the cabin.')
  await button(topDialog(page), 'Complete').tap()
  await expect(page.getByRole('status').filter({ hasText: 'Levelled the cabin.' })).toBeVisible()
  const files = attachmentsOf(server.demo, order.attachementPoolID)
  // The earlier picture is still there, and the file of the result was added once in spite of two
  // attempts.
  expect(files.map(({ title }) => title)).toEqual(['Gap.svg', 'level.svg'])
})

test('a repair order is parked with its reason, and taken up again', async ({ page, server }) => {
  const task = seeded(server, 'Tap drips')
  // The limit is for comments and descriptions.
  zubOf(server.demo, ZUB.city).editorOptions = { charCount: 5 }
  await logIn(page, 'technician', `/repair/detail/${task.taskID}/0`)
  await expect(heading(page, 'Tap drips')).toBeVisible()
  await choose(page, 'Park repair')
  // Parking without a reason is refused before anything is sent.
  await button(page, 'Park').tap()
  await expect(page.getByText('Please select a reason')).toBeVisible()
  await topDialog(page).getByRole('combobox').selectOption({ label: 'Waiting for parts' })
  // The text has 16 characters and would not fit the limit of 5 set above. It is typed key by key,
  // so a limit on the keys would show as well.
  await page.getByRole('textbox', { name: 'Additional information' }).pressSequentially('Seal is ordered.')
  // Two kinds of failure follow each other. Here the server declines and the sheet reports an
  // error; in the next attempt the answer is lost, and the order must show as parked all the same.
  await page.route('**/setSecondaryState', (route) => route.fulfill({ json: { success: false } }), {
    times: 1,
  })
  await button(page, 'Park').tap()
  await expect(page.getByText('Error sending information')).toBeVisible()
  await loseAnswer(page, 'tasks2/setSecondaryState')
  await button(page, 'Park').tap()
  await expect(page.getByRole('status').filter({ hasText: 'Waiting for parts' })).toContainText(
    'Seal is ordered.',
  )

  await choose(page, 'Park repair')
  // Taking the order up again must cope with a lost answer too, and the reason has to disappear.
  await loseAnswer(page, 'tasks2/setSecondaryState')
  await button(page, 'Unpark').tap()
  await expect(page.getByText('Waiting for parts')).toHaveCount(0)
})

test('a compensation is recorded once, and nobody is asked, although the answer was lost', async ({
  page,
  server,
}) => {
  const task = seeded(server, 'Charged twice for parking')
  await logIn(page, 'manager', `/tmTool/complaints/detail/${task.taskID}/0`)
  await button(page, 'Record compensation').tap()
  await topDialog(page)
    .getByRole('textbox', { name: /^Compensation/ })
    .fill('80')
  await loseAnswer(page, 'tasks2/doAction')
  await button(page, 'Submit').tap()
  // Neither the sheet nor a question about trying again may remain, as the app has to find out for
  // itself that the amount was recorded.
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(page.getByText('80', { exact: true }).first()).toBeVisible()
  // The stored value is turned into a number first, so it does not matter whether it is kept as
  // text.
  expect(Number(task.additionalFields.compensation)).toBe(80)
})

test('a complaint gets its corrective action through the form and shows it on return', async ({
  page,
  server,
}) => {
  const task = seeded(server, 'Noise from the bar after midnight')
  await logIn(page, 'manager', `/tmTool/complaints/detail/${task.taskID}/0`)
  await button(page, 'Add corrective action').tap()
  await button(topDialog(page), 'Repair order').tap()
  await pick(page, 'Type', 'Dripping tap')
  // The title is filled after the type has been picked, because picking a type can suggest a title
  // of its own.
  await titleField(page).fill('Seal the bar door')
  await save(page)
  // Saving leads back to the complaint and not to the new order, and the order is listed there.
  await expect(heading(page, task.title)).toBeVisible()
  await expect(page.getByRole('button', { name: /Seal the bar door/ }).first()).toBeVisible()
  // The link in the store is polled, as it need not be there at the moment the screen shows the
  // order.
  await expect.poll(() => task.additionalFields.correctiveRepair).toMatchObject({ type: 'repair', dayID: 0 })
})

// A repair order and a calendar entry stand for two detail screens that offer the same menu entry.
for (const [title, detail] of [
  ['Tap drips', '/repair/detail'],
  ['Fire safety training', '/calendar/detail'],
] as const) {
  test(`"${title}" is put on the home page and taken off again`, async ({ page, server }) => {
    const { taskID, dayID } = seeded(server, title)
    // Looks the announcement up afresh on each call, so it can be polled both for its arrival and
    // for its removal, when it gives undefined.
    const announced = () => announcementsOf(server.demo).list.find(({ headline }) => headline === title)
    await logIn(page, 'manager', `${detail}/${taskID}/${dayID}`)
    await expect(heading(page, title)).toBeVisible()
    await choose(page, 'Show on home page')
    // Saving is refused until a picture has been chosen. The pictures offered have names, and
    // "Team 2" is stored as team2.
    await button(page, 'Save').tap()
    await expect(page.getByText('Please choose a picture.')).toBeVisible()
    await button(page, 'Team 2').tap()
    await expect(page.locator('.announcement-card img')).toBeVisible()
    await page.getByRole('radio', { name: 'Until removed' }).check()
    await expectAccessible(page)
    await button(page, 'Save').tap()
    await expect.poll(announced).toMatchObject({ imgKey: 'team2', teaser: null })

    await choose(page, 'Show on home page')
    await button(page, 'Remove').tap()
    await expect.poll(announced).toBeUndefined()
  })
}

test('another open repair order at the place is shown in a dialog that leaves the screen alone', async ({
  page,
  server,
}) => {
  const task = seeded(server, 'Tap drips')
  // Both orders are put at the same place in the store before the log-in, so the screen finds the
  // second one when it loads.
  seeded(server, 'Reading lamp flickers').locationID = task.locationID
  await logIn(page, 'technician', `/repair/detail/${task.taskID}/0`)
  await page.getByRole('button', { name: /Also open at this location/ }).tap()
  await page.getByRole('button', { name: /Reading lamp flickers/ }).tap()
  await expect(heading(topDialog(page), 'Reading lamp flickers')).toBeVisible()
  // The status steps must be in view within the dialog, and not somewhere below its edge.
  await expect(topDialog(page).getByRole('group', { name: 'Status' })).toBeInViewport()
  await button(topDialog(page), 'Close').tap()
  await expect(heading(page, 'Tap drips')).toBeAttached()
  // The address still names the first order, so the dialog did not navigate and closing it needs
  // no way back.
  expect(page.url()).toContain(`/repair/detail/${task.taskID}/0`)
})

test('the creator reminds one recipient and then all, and mutes the task', async ({ page, server }) => {
  const task = seeded(server, 'Read the new fire safety instructions')
  await logIn(page, 'manager', `/tasks/detail/${task.taskID}/${task.dayID}`)
  const alerts = collectAlerts(page)
  await button(page, 'Change status: Marek Novak').tap()
  await button(topDialog(page), 'Remind').tap()
  await expect(page.getByText('Reminded')).toHaveCount(1)
  // Once reminded, the recipient offers nothing more to do, so the same tap raises an alert in
  // place of the menu. The list is compared as a whole, which also rules out an alert from the
  // first reminder.
  await button(page, 'Change status: Marek Novak').tap()
  await expect.poll(() => alerts).toEqual(['No action available to you'])
  // The wait for the reply and the tap start together, so a quick reply is not missed. The button
  // is then expected to stay disabled.
  await Promise.all([page.waitForResponse('**/tasks2/remindAll'), button(page, 'Remind all').tap()])
  await expect(button(page, 'Remind all')).toBeDisabled()

  await choose(page, 'Turn off notifications')
  await expect(page.getByRole('button', { name: /Muted by/ })).toBeVisible()
  await choose(page, 'Turn on notifications')
  // Muting puts the member on a list in the task, and the store shows that turning notifications
  // on again empties it.
  await expect.poll(() => task.ignorerIDs).toEqual([])
})

test('a follow-up is made from an attached template and linked to its origin', async ({ page, server }) => {
  const origin = seeded(server, 'Tap drips')
  const title = 'Prepare a VIP arrival'
  const template = [...templatesOf(server.demo).records.values()].find((one) => one.title === title)
  // Each file of the order is copied and turned into a hidden reference to the template. Role,
  // hidden and item are written after the spread so that they replace values the file may have
  // had.
  const references = attachmentsOf(server.demo, origin.attachementPoolID).map((file) => ({
    ...file,
    role: 'template',
    hidden: 1,
    item: { ID: template?.ID, title, itemType: 'TASK_TEMPLATE' },
  }))
  // The references go into a new pool, which takes the place of the old one before the page loads
  // the order.
  origin.attachementPoolID = createPool(server.demo, references)

  await logIn(page, 'manager', `/repair/detail/${origin.taskID}/0`)
  await page.getByRole('button', { name: title }).tap()
  await expect(titleField(page)).toHaveValue(title)
  // The link is made by a request of its own after the save. Holding it lets the new task be read
  // once without a link, and the origin must still appear when the link follows.
  const link = await holdNext(page, '**/tasks2/addTaskLink')
  // The wait is set up before the save, because the read may start as soon as the form closes.
  const firstRead = page.waitForResponse((answer) => answer.url().endsWith('/tasks2/detail'))
  await save(page)
  await firstRead
  await link.release()
  await expect(itemRow(page, 'Tap drips')).toContainText('Origin')
  await expect
    .poll(() => attachmentsOf(server.demo, origin.attachementPoolID).map(({ role }) => role))
    .toEqual(['template', 'TASK/followUp'])
})

test('a new series is offered for the analytics, and a failed save shows no more than its reason', async ({
  page,
  server,
}) => {
  await logIn(page, 'manager', '/tasks/create/1')
  await titleField(page).fill('Water the plants')
  await page.getByLabel('All members').check()
  await page.getByRole('switch', { name: 'Repeat' }).check()
  await page.getByLabel('Repetition', { exact: true }).selectOption('daily')
  await save(page)

  // The failure applies to one request, so the second tap on "Include" goes through to the server.
  await page.route(
    '**/includeInAnalytics',
    (route) => route.fulfill({ status: 500, json: { error: 'Locked' } }),
    {
      times: 1,
    },
  )
  await button(page, 'Include').tap()
  // The pattern covers the whole text from start to end, so details beyond the status and the
  // reason would fail it.
  await expect(topDialog(page).getByRole('alert')).toHaveText(/^Error saving!\s*500 Locked$/)
  await button(page, 'Include').tap()
  // The series is looked up again on each poll, by its last repeat, until the flag has reached the
  // store.
  await expect.poll(() => seeded(server, 'Water the plants').includeInAnalytics).toBe(true)
})
