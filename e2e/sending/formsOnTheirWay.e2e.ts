/*
 * Puts forms through failed, refused and held requests, and through being left by Back, by a new
 * address or by a logout, then checks what the member is told and what the demo server has stored.
 * Where a request has to wait or fail, its route is set up before the tap that sends it, because a
 * route catches only what is requested after it. Held requests are released once the member has
 * moved on, so that the answer meets another screen. Counting the stored entries by title shows
 * whether something was sent twice or not at all.
 */
import type { Page, Route } from '@playwright/test'
import { USER, ZUB } from '../../demo-server/hotel/ids'
import { roomID } from '../../demo-server/reference/locations'
import { isHidden } from '../../demo-server/tasks/task'
import { PICTURE } from '../support/account'
import { awaitRequests } from '../support/awaitRequests'
import { chooseOption } from '../support/dialogs'
import { holdNext } from '../support/holdNext'
import { button, heading, itemRow, topDialog } from '../support/locators'
import { tryFailedReadsAgain } from '../support/retries'
import { addressIn, item, type Screen } from '../support/screens'
import { pick, stored, titleField } from '../support/taskForm'
import { expect, logIn, test } from '../support/test'

/**
 * Needs the item's detail screen to be open, and leaves the edit form with a changed title that
 * has not been saved, so that leaving it raises a question.
 */
async function openEdit(page: Page): Promise<void> {
  await chooseOption(page, 'Edit')
  await titleField(page).fill('Tap drips all night')
}

test('a failure gives the field back its focus', async ({ page }) => {
  await logIn(page, 'manager', '/settings/emailSettings')
  const address = page.getByRole('textbox', { name: 'E-mail', exact: true })
  await address.fill('helena@lindenkai.example')
  await page.getByRole('textbox', { name: 'Repeat e-mail' }).fill('helena@lindenkai.example')
  await page.route('**/user/changeEmail', (route) => route.fulfill({ status: 500, json: {} }))
  // `press` puts the focus on this field first, since the repeated address was filled last. The
  // form is thus sent from the field that has to have the focus again once the dialog is closed.
  await address.press('Enter')
  await button(topDialog(page), 'OK').tap()
  await expect(address).toBeFocused()
})

test('an edit that is left by the browser’s Back is not stepped back to', async ({ page }) => {
  await logIn(page, 'manager', '/repair')
  await itemRow(page, 'Tap drips').tap()
  await openEdit(page)
  await page.goBack()
  await button(topDialog(page), /^Discard|^Delete draft/).tap()
  await expect(heading(page, 'Tap drips')).toBeVisible()
  // The way here was list, item, edit. If the discarded form were still in the history behind the
  // item, this Back would open it again instead of the list.
  await button(page, 'Back').tap()
  await expect(page).toHaveURL(/#!\/repair(\?|$)/)
})

test('a saved form says so while the next screen cannot be loaded, and leads on by itself', async ({
  page,
  server,
}) => {
  await logIn(page, 'manager', '/repair/create/1/REPAIR')
  await pick(page, 'Type', 'Toilet')
  await titleField(page).fill('The flush runs on')
  // The login opened the form directly, so the script of the detail screen is first needed after
  // the save. Aborting it lets the save succeed while the screen that follows cannot open.
  const code = '**/*DetailScreen*.js'
  await page.route(code, (route) => route.abort())
  await button(page, 'Send').tap()
  await expect(page.getByRole('status')).toContainText('Your changes have been saved.')

  // The route has to go first, or the new attempt would be aborted like the one before.
  await page.unroute(code)
  await tryFailedReadsAgain(page)
  await expect(heading(page, 'The flush runs on')).toBeVisible()
  // A single entry shows that trying again fetched the screen and did not send the form a second
  // time.
  expect(stored(server, 'The flush runs on')).toHaveLength(1)
})

/** Holds back what fills a new task's form, until `letGo`. */
async function holdFilling(page: Page) {
  // A room remembered here could fill the form without the request that is held below. Local
  // storage belongs to the origin, so the app must already be open, which is why the callers log
  // in at the home screen first.
  await page.evaluate(() => localStorage.removeItem('roomLocation'))
  // The promise runs its function at once, so `letGo` is already the real resolver when it is
  // returned. The empty function only gives the variable a value until then.
  let letGo: () => void = () => undefined
  const gate = new Promise<void>((resolve) => (letGo = resolve))
  // Once the gate has opened it stays open, and later requests pass straight through. It is
  // returned as well, so that a test can tie a route of its own to the same moment.
  await page.route(/roomLocation\/get|tasks2\/detail|templates\//, (route) =>
    gate.then(() => route.continue()),
  )
  return { gate, letGo }
}

test('a task that is sent before its form is filled has its room, and all that the member has chosen', async ({
  page,
  server,
}) => {
  const room = roomID(ZUB.resort, 302)
  await logIn(page, 'manager', '/home')
  // The resort's default template has recipients and a priority of its own.
  const { letGo } = await holdFilling(page)
  // Playwright asks the newest route first, so the first two reads of the room fail at once and
  // only later ones come to the gate. Set up before `holdFilling`, this route would not be
  // reached, as the gate's route answers by itself.
  await page.route(/roomLocation\/get/, (route) => route.abort(), { times: 2 })
  await page.goto(`/#!/tasks/create/${ZUB.resort}?locationID=${room}`)
  await titleField(page).fill('Air the sauna')
  await pick(page, 'Recipients', 'Helena Brandt')
  await page.getByRole('radio', { name: 'High' }).check()
  await button(page, 'Send').tap()
  // The tap has been taken, but the form is not filled yet, so the button has to show that it is
  // still at work.
  await expect(button(page, 'Send')).toHaveAttribute('aria-busy', 'true')
  letGo()
  // Opening the gate is not enough, because the aborted reads of the room have to be made again.
  await tryFailedReadsAgain(page)
  await expect(heading(page, 'Air the sauna')).toBeVisible()
  // The template arrives after the member's choices and must not replace them, while the room
  // comes from the address. `toMatchObject` also compares the length of the array, so a second
  // task would fail here.
  expect(stored(server, 'Air the sauna')).toMatchObject([
    { locationID: room, priority: 'high', realRecipients: { user: [USER.manager] } },
  ])
})

for (const outcome of ['saved', 'refused'] as const) {
  test(`"Save draft" calls off the "Send" before it, also if the draft is ${outcome}`, async ({
    page,
    server,
  }) => {
    await logIn(page, 'manager', '/home')
    const { gate, letGo } = await holdFilling(page)
    await page.goto('/#!/tasks/create/1')
    await titleField(page).fill('Air the sauna')
    await pick(page, 'Recipients', 'Helena Brandt')
    // It waits until the form is filled.
    await button(page, 'Send').tap()
    // Back brings up the dialog that offers "Save draft", while the "Send" before it is still
    // waiting.
    await button(page, 'Back').tap()
    const isSaved = outcome === 'saved'
    // Only the first save is dealt with here, and it waits for the same gate as the filling. A
    // further one, from the "Send" that was called off, would go on to the server and show up in
    // the check at the end.
    await page.route(
      '**/tasks2/edit',
      (route) => gate.then(() => (isSaved ? route.continue() : route.fulfill({ status: 500, json: {} }))),
      { times: 1 },
    )
    await button(topDialog(page), 'Save draft').tap()
    // The alert can come as soon as the gate opens, so the wait for it begins before `letGo`. It
    // has to be accepted, because an open alert blocks the page.
    const told = isSaved ? undefined : page.waitForEvent('dialog').then((alert) => alert.accept())
    letGo()
    await told
    if (isSaved) await expect(page).toHaveURL(/#!\/home/)
    await awaitRequests(page)
    // A saved draft is one hidden task, hence `[true]`. A task that was sent after all would add
    // `false`, also in the refused case, where the list must be empty.
    expect(stored(server, 'Air the sauna').map(isHidden)).toEqual(isSaved ? [true] : [])
  })
}

test('"Save draft" asks before it leaves out a photo that could not be sent', async ({ page }) => {
  await logIn(page, 'manager', '/tasks/create/1')
  await titleField(page).fill('Loose tile')
  await page.route('**/attachement/add', (route) => route.fulfill({ status: 500, json: {} }))
  // The chooser opens during the tap, so the wait for it has to begin earlier and is awaited only
  // afterwards.
  const chooser = page.waitForEvent('filechooser')
  await button(page, 'Upload file').tap()
  await (await chooser).setFiles(PICTURE)
  await expect(button(page, 'Send me.svg again')).toBeVisible()

  await button(page, 'Back').tap()
  await button(topDialog(page), 'Save draft').tap()
  await expect(topDialog(page)).toContainText('the file will not be attached')
  await expect(button(topDialog(page), 'Save draft')).toBeVisible()
  // With the route gone, the photo can be sent. "Try again" leads back to the open form, so the
  // photo can then be cropped and the title is still there.
  await page.unroute('**/attachement/add')
  await button(topDialog(page), 'Try again').tap()
  await expect(button(page, 'Crop me.svg')).toBeVisible()
  await expect(titleField(page)).toHaveValue('Loose tile')
})

test('whoever has left a form is told why it was refused', async ({ page }) => {
  await logIn(page, 'technician', '/asset/add/measurement/111')
  await page.getByLabel(/^Value/).fill('1100')
  // The refusal comes with status 200, so it can be told only from `success`, and the server's own
  // words have to reach the member.
  const refusal = { json: { success: false, error: 'The last reading was higher.' } }
  const request = await holdNext(page, '**/saveMeasurement', (route) => route.fulfill(refusal))
  await button(page, 'Save').tap()
  await button(page, 'Back').tap()
  await button(topDialog(page), 'Leave').tap()
  // The answer arrives when the form is no longer on the screen, so the message has to appear
  // wherever the member is by then.
  await request.release()
  await expect(topDialog(page)).toContainText('The last reading was higher.')
})

test('whoever has left a sheet hears that its action has failed', async ({ page }) => {
  await logIn(page, 'technician', '/assets/detail/111')
  await button(page, 'Edit measurement').first().tap()
  const refusal = { json: { success: false, error: 'It is on the bill.' } }
  const request = await holdNext(page, '**/modifyMeasurement', (route) => route.fulfill(refusal))
  // The two taps meet different dialogs: the first is in the sheet, the second in the question
  // that has come on top of it.
  await button(topDialog(page), 'Delete').tap()
  await button(topDialog(page), 'Delete').tap()
  // Going back before the request is under way would test a deletion that was not sent.
  await request.sent
  await page.goBack()
  // With no dialog left, the one expected below can come only from the failed action.
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await request.release()
  await expect(topDialog(page)).toContainText('This action failed.')
})

test('forms that are refused after the member has left can be mended one after the other', async ({
  page,
  server,
}) => {
  await logIn(page, 'manager', '/repair')
  await itemRow(page, 'Tap drips').tap()
  await openEdit(page)
  const request = await holdNext(page, '**/tasks2/edit', (route) => route.fulfill({ status: 400 }))
  await button(page, 'Save').tap()
  await button(page, 'Back').tap()
  await button(topDialog(page), 'Leave').tap()
  await page.goto('/#!/assets')
  await expect(itemRow(page, 'Boiler 1')).toBeVisible()
  // A second form is begun before the first is refused, so that the refusal interrupts something
  // unsaved.
  await page.goto('/#!/assets/create/1')
  await page.getByLabel(/^Name/).fill('Ladder')
  await request.release()
  await expect(topDialog(page)).toContainText('“Tap drips all night, Room 204”')
  await button(topDialog(page), 'Edit').tap()
  // What is being written there can be finished first.
  await button(topDialog(page), 'Stay').tap()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await button(page, 'Back').tap()
  await button(topDialog(page), 'Discard').tap()
  // The refused form has not been lost by staying: a notice still offers it, found by the title
  // that was typed.
  await button(page.getByRole('status').filter({ hasText: 'Tap drips all night' }), 'Edit').tap()
  await expect(titleField(page)).toHaveValue('Tap drips all night')
  await titleField(page).fill('Tap drips at night')
  await button(page, 'Save').tap()
  await expect(heading(page, 'Tap drips at night')).toBeVisible()
  expect(stored(server, 'Tap drips at night')).toHaveLength(1)
  // The mended form was opened from the assets, so Back leads there and not to the repairs where
  // it was first written.
  await button(page, 'Back').tap()
  await expect(page).toHaveURL(/#!\/assets(\?|$)/)
})

/** Small forms that were once gone after a single tap. */
const small: [
  name: string,
  address: Screen['address'],
  field: RegExp,
  open?: (page: Page) => Promise<unknown>,
][] = [
  ['feedback', '/feedback', /^Please describe the error/, (page) => page.getByText('Report error').tap()],
  ['the name of a new group', '/chat/creation/add-info?networkFilter=1&participants=u7', /^Group name/],
  ['a new e-mail address', '/settings/emailSettings', /^E-mail/],
  [
    'the note to a checkpoint',
    item('/repair/detail', 'Tap drips'),
    /^Note/,
    (page) => chooseForQuest(page, 'Add note'),
  ],
  [
    'the reason for a problem',
    item('/repair/detail', 'Tap drips'),
    /^Please describe the problem/,
    (page) => chooseForQuest(page, 'Problem'),
  ],
]

/**
 * Needs an open item with the step "Replace the worn part", which is why the rows that use it open
 * "Tap drips". The options come up as a dialog, and the action is tapped in there.
 */
async function chooseForQuest(page: Page, action: string): Promise<void> {
  await button(page, /^Options for Replace the worn part/).tap()
  await button(topDialog(page), action).tap()
}

for (const [name, address, label, open] of small) {
  test(`${name} is not thrown away unasked`, async ({ page, server }) => {
    await logIn(page, 'technician', addressIn(server.demo, address))
    // Rows without `open` have their field on the screen from the start.
    await open?.(page)
    const field = page.getByRole('textbox', { name: label }).first()
    // The text has the shape of an e-mail address, so that one value suits all the fields in the
    // list.
    await field.fill('written@hotel.example')
    await page.goBack()
    await button(topDialog(page), 'Stay').tap()
    await expect(field).toHaveValue('written@hotel.example')
  })
}

for (const [name, answer] of [
  ['is saved', (route: Route) => route.continue()],
  ['fails, and is tried again', (route: Route) => route.fulfill({ status: 500, json: {} })],
] as const) {
  test(`a form that is left while it is being sent ${name}`, async ({ page, server }) => {
    await logIn(page, 'manager', '/repair/create/1/REPAIR')
    await pick(page, 'Type', 'Toilet')
    await titleField(page).fill('The flush runs on')
    // `answer` goes to the held request alone. In the failing case the second attempt therefore
    // reaches the server, and both cases end with one stored task.
    const request = await holdNext(page, '**/tasks2/edit', answer)
    await button(page, 'Send').tap()

    await button(page, 'Back').tap()
    await expect(topDialog(page)).toContainText('still being saved')
    await button(topDialog(page), 'Wait').tap()
    await expect(titleField(page)).toHaveValue('The flush runs on')
    // A screen that cannot be loaded shows the "saved" notice once a save is through, as an
    // earlier test expects. Here the save is still held, so only the loading error may be seen.
    await page.route('**/*DetailScreen*.js', (route) => route.abort())
    await page.goto('/#!/assets/detail/111')
    await expect(page.getByText('This page could not be loaded.')).toBeVisible()
    await expect(page.getByText('Your changes have been saved.')).toBeHidden()
    await page.goto('/#!/tasks')
    await button(topDialog(page), 'Leave').tap()
    await expect(page).toHaveURL(/#!\/tasks/)
    await request.release()
    // Only the failing answer raises a question. The successful one has to be reported without a
    // tap.
    if (name.startsWith('fails')) await button(topDialog(page), 'Try again').first().tap()
    await expect(page.getByText('Saved', { exact: true })).toBeVisible()
    // The late answer must not pull the member away to the new task's own screen.
    await expect(page).toHaveURL(/#!\/tasks/)
    expect(stored(server, 'The flush runs on')).toHaveLength(1)
  })
}

test('a logout asks before it gives up a form that has been left to be saved', async ({ page, server }) => {
  await logIn(page, 'manager', '/repair/create/1/REPAIR')
  await pick(page, 'Type', 'Toilet')
  await titleField(page).fill('The flush runs on')
  const request = await holdNext(page, '**/tasks2/edit')
  await button(page, 'Send').tap()
  await button(page, 'Back').tap()
  await button(topDialog(page), 'Leave').tap()
  await expect(page).toHaveURL(/#!\/home/)
  // The button is where "Back" was, and ignores a second tap there.
  const logOut = () =>
    expect(async () => {
      // A tap that the app ignores does not fail by itself. "Logout" is then missing, its short
      // timeout runs out, and both taps are repeated from the menu on.
      await button(page.getByRole('banner'), 'Menu').tap({ timeout: 1000 })
      await page.getByText('Logout').tap({ timeout: 1000 })
    }).toPass()
  await logOut()
  // "Wait" calls the logout off, so the member is still logged in when the save goes through.
  await button(topDialog(page), 'Wait').tap()
  await request.release()
  await expect(page.getByText('Saved', { exact: true })).toBeVisible()
  expect(stored(server, 'The flush runs on')).toHaveLength(1)
  // Nothing is waiting to be saved any more, so the same steps lead to the login without a
  // question.
  await logOut()
  await expect(button(page, 'Login')).toBeVisible()
})

test('a form that has been left waits for the network before it asks again', async ({ page, server }) => {
  await logIn(page, 'manager', '/repair/create/1/REPAIR')
  await pick(page, 'Type', 'Toilet')
  await titleField(page).fill('The flush runs on')
  const request = await holdNext(page, '**/tasks2/edit', (route) => route.abort())
  await button(page, 'Send').tap()
  await button(page, 'Back').tap()
  await button(topDialog(page), 'Leave').tap()
  await expect(page.getByText('Your house at a glance')).toBeVisible()
  // The network has to be gone before the request is released, so that "Try again" is tapped while
  // offline.
  await page.context().setOffline(true)
  await request.release()
  await button(topDialog(page), 'Try again').tap()
  // While offline, the new attempt must not fail and ask once more.
  await expect(page.getByRole('dialog')).toBeHidden()
  await page.context().setOffline(false)
  // No further tap is made: the return of the network alone has to send the form.
  await expect(page.getByText('Saved', { exact: true })).toBeVisible()
  expect(stored(server, 'The flush runs on')).toHaveLength(1)
})
