/*
 * Drives checklists in a browser against a demo server: answers with and without network, photos,
 * follow-up repair orders, the checklist editor and the linking of tags to checkpoints. A test
 * looks up a seeded task in the server's store, opens its address as a logged-in member, acts by
 * touch, and checks the screen, the store or a request. The server works on that same store, so a
 * test can also change it behind the page's back. Requests are cut or held at chosen moments, and
 * a wait for a request starts before the step that causes it.
 */
import type { Page } from '@playwright/test'
import { checklistOf, checklistsOf, instanceOf } from '../../demo-server/checklists/store'
import { USER } from '../../demo-server/hotel/ids'
import type { DemoServer } from '../../demo-server/server'
import { endApp, offer } from '../support/endApp'
import { hideApp } from '../support/hideApp'
import { holdNext } from '../support/holdNext'
import { button, commentForm, heading, itemRow, statusStep, topDialog } from '../support/locators'
import { bringLineBack, loseLine } from '../support/lostAnswer'
import { attachPhone } from '../support/phone/fakePhone'
import { save, stored, titleField } from '../support/taskForm'
import { expect, expectAccessible, logIn, test } from '../support/test'

/**
 * Takes the last stored task of that title, since repeats share one title. A REPAIR with taskID 12
 * and dayID 0 gives /repair/detail/12/0, and other types go under /tasks. The result has no "/#!",
 * so it suits logIn as it is, while a goto has to put that in front.
 */
function detailOf(server: DemoServer, title: string): string {
  const task = stored(server, title).at(-1)
  if (!task) throw new Error(`"${title}" is not stored`)
  return `/${task.type === 'REPAIR' ? 'repair' : 'tasks'}/detail/${task.taskID}/${task.dayID}`
}

/**
 * Returns once a checklist item is on screen. Callers cut the network or abort requests right
 * afterwards, and without this wait they would stop the checklist itself from loading.
 */
async function openRepair(page: Page, server: DemoServer): Promise<void> {
  await logIn(page, 'technician', detailOf(server, 'Tap drips'))
  await expect(page.getByRole('checkbox', { name: 'Shut off the water' })).toBeVisible()
}

test('answers given without network show at once and reach the server when it returns', async ({
  page,
  context,
  phoneOf,
  server,
}) => {
  await openRepair(page, server)
  // The page is loaded by now, so what fails from here on is the sending of answers.
  await context.setOffline(true)
  await page.getByRole('checkbox', { name: 'Shut off the water' }).tap()
  await page.getByRole('textbox', { name: 'Replace the worn part' }).fill('New cartridge')
  await page.keyboard.press('Enter')
  await button(page, 'Cause').tap()
  await page.getByRole('dialog').getByText('Worn seal').tap()
  await button(page, 'Options for Leave the bathroom clean and dry').tap()
  await button(page, 'Problem').tap()
  // The first Save has no reason to go with the problem, so the field is marked invalid and the
  // dialog stays open for the text below.
  await button(page, 'Save').tap()
  await expect(page.getByRole('dialog').getByRole('textbox')).toHaveAttribute('aria-invalid', 'true')
  await page.getByRole('dialog').getByRole('textbox').fill('The guest is in')
  await button(page, 'Save').tap()

  // Four of the five items are answered here: a tick, a text, a choice and a reported problem. A
  // problem therefore counts towards 4/5 just as a tick does, and each of the four carries its own
  // "Not saved yet".
  await expect(page.getByText('4/5')).toBeVisible()
  await expect(page.getByText('Not saved yet', { exact: true })).toHaveCount(4)
  await expectAccessible(page)
  await context.setOffline(false)
  // Waiting until the retry button has gone keeps the manager below from reading the server before
  // the queued answers have reached it.
  await expect(button(page, 'Retry sending')).toBeHidden()

  // The manager's page shares nothing with the technician's but the server, so what it shows must
  // have been stored there.
  const manager = await phoneOf('manager')
  await manager.goto(`/#!${detailOf(server, 'Tap drips')}`)
  await expect(manager.getByText('4/5')).toBeVisible()
  await expect(manager.getByText('The guest is in')).toBeVisible()
  await expect(manager.getByRole('textbox', { name: 'Replace the worn part' })).toHaveValue('New cartridge')
})

test('a checklist that a colleague has completed meanwhile is not called incomplete', async ({
  page,
  server,
}) => {
  await openRepair(page, server)
  const [task] = stored(server, 'Tap drips')
  const { answers } = checklistsOf(server.demo)
  // The answers go straight into the server's store, so the open page hears nothing of them and
  // still shows the items as unanswered. Completing must then go by the server's state and not by
  // what is on screen.
  for (const { ID } of checklistOf(server.demo, task?.checklistID)?.quests ?? []) {
    const answer = { questID: ID, userID: USER.technician, activeUserID: USER.dispatcher, createTime: 1 }
    answers.push({
      ...answer,
      instance: instanceOf({ taskID: task?.taskID ?? 0, dayID: task?.dayID ?? 0 }),
      state: 'done',
      response: '',
      comment: '',
      meta: {},
    })
  }
  // With the stale page taken at its word, this tap would bring up a question about an incomplete
  // checklist. The step disappears once the task is complete, and the lack of a dialog is checked
  // after that.
  await statusStep(page, 'Complete').tap()
  await expect(statusStep(page, 'Complete')).toHaveCount(0)
  await expect(topDialog(page)).toHaveCount(0)
})

test('an answer without network outlasts its screen and the end of the app, and is then sent from elsewhere', async ({
  page,
  server,
}) => {
  await openRepair(page, server)
  // Aborting this one request, rather than going offline, leaves the page free to reload and to
  // read the task again.
  await page.route('**/respond', (route) => route.abort())
  // No Enter follows, so leaving the screen has to be enough for the text to be kept as an answer.
  await page.getByRole('textbox', { name: 'Replace the worn part' }).fill('New cartridge')
  await page.goto('/#!/guest')
  await expect(page.getByRole('checkbox', { name: 'Shut off the water' })).toBeHidden()
  await page.reload()
  await page.goto(`/#!${detailOf(server, 'Tap drips')}`)
  // The server never got this text, so after a reload it can only come from what the app keeps on
  // the device.
  await expect(page.getByRole('textbox', { name: 'Replace the worn part' })).toHaveValue('New cartridge')
  await expect(page.getByText('Not saved yet', { exact: true })).toBeVisible()

  await page.goto('/#!/guest')
  await page.unroute('**/respond')
  // The wait has to begin before the reload, because the kept answer may go out while the app is
  // still starting. The page is on the guest screen at that point, which shows that sending does
  // not need the checklist to be open.
  const reply = page.waitForResponse('**/respond')
  await page.reload()
  expect((await reply).request().postDataJSON()).toMatchObject({ response: 'New cartridge' })
  await page.goto(`/#!${detailOf(server, 'Tap drips')}`)
  await expect(page.getByRole('textbox', { name: 'Replace the worn part' })).toHaveValue('New cartridge')
  await expect(page.getByText('Not saved yet', { exact: true })).toBeHidden()
})

test('an answer that is still being typed outlasts the end of the app', async ({ page, server }) => {
  await openRepair(page, server)
  await page.route('**/respond', (route) => route.abort())
  await page.getByRole('textbox', { name: 'Replace the worn part' }).fill('New cartridge')
  // Hiding the app is the last thing that happens between typing and its end. The text was neither
  // confirmed with Enter nor left by moving to another screen.
  await hideApp(page, true)
  const next = await endApp(page)
  await next.goto(`/#!${detailOf(server, 'Tap drips')}`)
  await expect(next.getByRole('textbox', { name: 'Replace the worn part' })).toHaveValue('New cartridge')
})

test('a failed inspection item leads to a repair order, which stays linked to it', async ({
  page,
  server,
}) => {
  // The type is checked as well as the title, so another kind of task with the same title cannot
  // be picked.
  const inspection = stored(server, 'Room inspection').find(({ type }) => type === 'INSPECTION')
  // Holding the repair types shows that the form opens without them. Its title depends on them:
  // "Light in Room 305" is expected after the release.
  const types = await holdNext(page, '**/repairTypes/get')
  await logIn(page, 'manager', `/tasks/detail/${inspection?.taskID}/${inspection?.dayID}`)
  await button(page.getByRole('group', { name: 'Lamps work' }), 'Not OK').tap()
  await expect(titleField(page)).toBeVisible()
  await types.release()
  await expect(titleField(page)).toHaveValue('Light in Room 305')
  await save(page)
  // The link is checked from both ends: the new order names the inspection as its origin, and the
  // inspection lists the order as its follow-up.
  await expect(itemRow(page, 'Room inspection')).toContainText('Origin')

  await button(page, 'Back').tap()
  await expect(itemRow(page, 'Light in Room 305')).toContainText('Follow-up')
  await expect(button(page, 'Repair order')).toBeVisible()
})

test('the form for a failed inspection item does not come between its member and what they write', async ({
  page,
  server,
}) => {
  const inspection = stored(server, 'Room inspection').find(({ type }) => type === 'INSPECTION')
  await logIn(page, 'manager', `/tasks/detail/${inspection?.taskID}/${inspection?.dayID}`)
  // The reply to "Not OK" is held so that the comment can be written before the app learns that
  // the answer was stored. Releasing it in the middle of writing is the moment at which the repair
  // form could get in the way.
  const answer = await holdNext(page, '**/respond')
  await button(page.getByRole('group', { name: 'Lamps work' }), 'Not OK').tap()
  // Without this wait the comment might be written before the request is even out, and the test
  // would miss the overlap it is about.
  await answer.sent
  const comment = commentForm(page).getByRole('textbox')
  await comment.fill('Both bedside lamps')
  await answer.release()
  await button(commentForm(page), 'Comment').tap()
  // Once all is written, the field gives up the focus by itself.
  await expect(titleField(page)).toBeVisible()
  await button(page, 'Back').tap()
  await expect(
    page.getByRole('article', { name: 'Helena Brandt' }).filter({ hasText: 'Both bedside' }),
  ).toBeVisible()
})

test('a photo is waited for, ticks its quest off and stays with the answer', async ({ page, server }) => {
  const phone = await attachPhone(page, { without: ['Dialog'] })
  await openRepair(page, server)
  // The upload is held so that the task can be completed while the photo is still on its way.
  const upload = await holdNext(page, '**/attachement/add')
  await button(page, 'Options for Shut off the water').tap()
  await button(page.getByRole('dialog'), 'Add attachment').tap()
  await button(topDialog(page), 'Take picture').tap()
  await phone.takePicture({ name: 'valve.jpg', mimeType: 'image/jpeg', content: 'picture' })
  await upload.sent
  await statusStep(page, 'Complete').tap()
  await expect(topDialog(page)).toContainText('Upload not completed')
  // After "Wait" the upload is let through, and the tick shows that the photo alone answers the
  // item.
  await button(topDialog(page), 'Wait').tap()
  await upload.release()
  await expect(page.getByRole('checkbox', { name: 'Shut off the water' })).toBeChecked()
  await expect(page.getByText('valve.jpg')).toBeVisible()
})

test('a photo whose answer was lost is there once', async ({ page, server }) => {
  const phone = await attachPhone(page, { without: ['Dialog'] })
  await openRepair(page, server)
  await loseLine(page, 'checklists/respond')
  await button(page, 'Options for Shut off the water').tap()
  await button(topDialog(page), 'Add attachment').tap()
  await button(topDialog(page), 'Take picture').tap()
  await phone.takePicture({ name: 'valve.jpg', mimeType: 'image/jpeg', content: 'picture' })
  const waits = page.locator('.unsaved.queued')
  await expect(waits).toBeVisible()
  await bringLineBack(page)
  // The queue has to be empty before the photos are counted. Otherwise a second copy that arrives
  // late would go unnoticed.
  await expect(waits).toHaveCount(0)
  await expect(page.getByText('valve.jpg')).toHaveCount(1)
})

// The cases differ in where the photo is taken up again. After the end of the app, or on another
// screen, the member gets an offer and follows it with "Edit". Back at the checklist no offer is
// used, and the photo has to go out by itself.
for (const moment of ['the app has ended', 'its checklist is left', 'the member is back at its checklist']) {
  test(`a photo that has not arrived once ${moment} is sent again there`, async ({ page, server }) => {
    const phone = await attachPhone(page, { without: ['Dialog'] })
    const picture = { contentType: 'image/jpeg', body: 'picture' }
    // The route is set on the context and not on the page, so it also covers further pages of that
    // context. It stands in for the picture file when the photo is read again.
    await page.context().route('**/_capacitor_file_/**', (route) => route.fulfill(picture))
    await openRepair(page, server)
    const address = page.url()
    // The handler makes the held upload fail once it is released, so the first attempt does not
    // deliver the photo.
    const upload = await holdNext(page, '**/attachement/add', (route) => route.abort())
    await button(page, 'Options for Shut off the water').tap()
    await button(page.getByRole('dialog'), 'Add attachment').tap()
    await button(topDialog(page), 'Take picture').tap()
    await phone.takePicture({ name: 'valve.jpg', mimeType: 'image/jpeg', content: 'picture' })
    await upload.sent

    const hasEnded = moment === 'the app has ended'
    const next = hasEnded ? await endApp(page) : page
    // After the end of the app the test goes on with another page, which needs a fake phone of its
    // own.
    if (hasEnded) await attachPhone(next, { without: ['Dialog'] })
    await next.goto('/#!/home')
    if (moment.startsWith('the member')) await next.goto(address)
    else {
      // The held upload is let go, and fails, just where the app runs on and the checklist has
      // been left. In the other two cases it stays held.
      if (!hasEnded) await upload.release()
      await expect(offer(next)).toContainText('Shut off the water: valve.jpg')
      await button(offer(next), 'Edit').tap()
    }
    await expect(next.getByRole('checkbox', { name: 'Shut off the water' })).toBeChecked()
    await expect(next.getByText('valve.jpg')).toBeVisible()
    // An offer that stayed after the photo had arrived would invite the member to send it twice.
    await expect(offer(next)).toHaveCount(0)
  })
}

test('a checklist is written, pasted, dragged into order, saved and deleted in its dialog', async ({
  page,
}) => {
  const dialog = topDialog(page)
  await logIn(page, 'manager', '/housekeeping/overview')
  await expect(page.getByRole('region', { name: 'Progress' })).toBeVisible()
  for (const step of ['Options', 'Manage labels', 'Add label']) await button(page, step).tap()
  await dialog.getByRole('switch', { name: 'Cleaning' }).check()
  await button(page, 'Add checklist: Stayover').tap()
  await expect(page.locator('.checklist-editor')).toBeVisible()
  // A checklist without any text is refused, and the message has to go away again as soon as there
  // are rows, which the paste below brings about.
  await button(dialog, 'Save').tap()
  await expect(page.getByText('Please add a task or remove the checklist.')).toBeVisible()

  const rows = dialog.getByRole('textbox')
  await rows.first().focus()
  // A paste event is built by hand, which avoids the system clipboard and its permissions. It is
  // cancelable so that the editor can replace the browser's own insertion, and the two lines
  // become rows of their own.
  await rows.first().evaluate((field) => {
    const clipboardData = new DataTransfer()
    clipboardData.setData('text/plain', 'Doors\nLights')
    field.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  })
  await expect(page.getByText('Please add a task or remove the checklist.')).toBeHidden()
  // The paste leaves an empty row at the end: Doors is row 0, Lights row 1, and Safe goes into row
  // 2. Tab from there must lead to a new row, which is why index 3 is expected to have the focus.
  await rows.last().fill('Safe')
  await page.keyboard.press('Tab')
  await expect(rows.nth(3)).toBeFocused()
  await page.keyboard.type('Keys')

  await page.locator('.drag-handle').first().hover()
  await page.mouse.down()
  const second = await rows.nth(1).boundingBox()
  // The target lies 40 pixels below the top of the second row. The ten steps send moves in
  // between, which a drag needs to follow the pointer, and the rows swap before the button is
  // released.
  await page.mouse.move(40, (second?.y ?? 0) + 40, { steps: 10 })
  await expect(rows.first()).toHaveText('Lights')
  await page.mouse.up()
  await expect(rows).toHaveText(['Lights', 'Doors', 'Safe', 'Keys'])
  // The numbers in the names follow the order on screen, so "Subtask 1" now means Lights.
  await expect(page.getByRole('textbox', { name: 'Subtask 1' })).toHaveText('Lights')
  await expectAccessible(page)

  await button(dialog, 'Save').tap()
  await button(page, 'Edit checklist: Stayover').tap()
  await expect(rows).toHaveText(['Lights', 'Doors', 'Safe', 'Keys'])

  // The first tap asks and the second confirms. The button then says "Add" again in place of
  // "Edit".
  await button(dialog, 'Delete checklist').tap()
  await button(dialog, 'Delete').tap()
  await expect(button(page, 'Add checklist: Stayover')).toBeVisible()
})

test('the tags of a walk are set up by QR code and NFC, and a cancelled scan unbinds nothing', async ({
  page,
  server,
}) => {
  const phone = await attachPhone(page)
  // The last two repeats are taken: one to set up, and the one after it to see what reaches a
  // later day.
  const [walk, later] = stored(server, 'Fire safety walk').slice(-2)
  if (!walk || !later) throw new Error('The walk does not repeat')
  // The new title marks the later day as changed on its own, so that it can be seen whether the
  // setup overwrites it.
  later.title = 'Walk with the fire brigade'
  await logIn(page, 'manager', `/tasks/detail/${walk.taskID}/${walk.dayID}`)
  await button(page, 'Start setup').tap()
  const linked = page.getByText('Tag linked')

  await button(page, 'Scan QR code').first().tap()
  await phone.scanCode('https://tag.vessup.example/panel')
  await expect(linked).toHaveCount(1)
  // The second scan is opened and cancelled, then a tag is held to the phone. The count goes from
  // 1 to 2, so the cancelled scan took nothing away and the setup still listens for tags. The
  // third tag completes it.
  await button(page, 'Scan QR code').first().tap()
  await phone.cancelScan()
  await phone.touchTag([1, 2, 3])
  await expect(linked).toHaveCount(2)
  await expectAccessible(page)
  await phone.touchTag([4, 5, 6])
  await expect(page.getByText('Tag setup completed')).toBeVisible()

  await save(page)
  await expect(page.getByText('0/6')).toBeVisible()
  await expect(button(page, 'Start setup')).toBeHidden()
  // The same tag that was linked during setup now passes its checkpoint, taking the count from 0/6
  // to 1/6.
  await phone.touchTag([1, 2, 3])
  await expect(page.getByText('1/6')).toBeVisible()

  // What was changed for a single later day stays, and its tags are there.
  await page.goto(`/#!/tasks/detail/${later.taskID}/${later.dayID}`)
  await expect(heading(page, 'Walk with the fire brigade')).toBeVisible()
  await expect(page.getByText('0/6')).toBeVisible()
  await expect(button(page, 'Start setup')).toBeHidden()
})
