/*
 * Drives whole housekeeping and maintenance works through the browser, from opening a room to
 * finishing it, sending it back, labelling it or passing it on. Many tests put a fault or a
 * colleague in the way: requests are aborted, held or robbed of their answer, or the demo server's
 * state is changed behind the open page. Such a disturbance has to be in place before the tap that
 * it should meet, and waits for responses, downloads or alerts are likewise set up before the
 * action that causes them. The result is read from the page, from a second phone or from the
 * server's own state.
 */
import { readFile } from 'node:fs/promises'
import type { Page } from '@playwright/test'
import { assetsOf } from '../../demo-server/assets/seed'
import { seedChecklist } from '../../demo-server/checklists/seed'
import { checklistOf } from '../../demo-server/checklists/store'
import { USER } from '../../demo-server/hotel/ids'
import { housekeepingOf } from '../../demo-server/housekeeping/state'
import { attachmentsOf, ticketsOf } from '../../demo-server/uploads/pools'
import { offer } from '../support/endApp'
import { holdNext } from '../support/holdNext'
import { button } from '../support/locators'
import { hearOfChange, hearOfLostAnswer, loseAnswer, lostAnswer } from '../support/lostAnswer'
import { attachPhone } from '../support/phone/fakePhone'
import { work } from '../support/screens'
import { expect, expectAccessible, logIn, test } from '../support/test'
import { chooseOption } from '../support/dialogs'
import { attachFile, photo, pick, save, stored, titleField } from '../support/taskForm'
import { action, inDialog, openWork, sentTo, tab } from '../support/works'

const STATUS = 'housekeeping/allocatedWork/status'

/**
 * A name given as a string matches any part of the accessible name, regardless of case. The
 * beginning of a point such as "Look for things" is therefore enough.
 */
const quest = (page: Page, name: string) => page.getByRole('checkbox', { name })

/** Taps until the answer shows: a tap straight after another one is dropped as a bounce of the thumb. */
async function tick(page: Page, name: string) {
  // If the box is not checked within half a second, the tap counts as dropped and the whole block
  // runs again.
  await expect(async () => {
    await quest(page, name).click()
    await expect(quest(page, name)).toBeChecked({ timeout: 500 })
  }).toPass()
}

test('an attendant cleans a room, and the supervisor passes it', async ({ page, phoneOf }) => {
  await logIn(page, 'attendant')
  await openWork(page, 'Room 207')
  await expect(page.getByText('Allergic to feathers')).toBeVisible()
  await expect(tab(page, 'Minibar')).toBeVisible()
  await expectAccessible(page)

  await button(page.getByRole('main'), 'Translate content').click()
  await inDialog(page, 'Translate content').click()
  await expect(quest(page, '[Translated] Make the bed')).toBeVisible()
  await button(page.getByRole('main'), 'Show original').click()
  await inDialog(page, 'Show original').click()
  await expect(quest(page, '[Translated] Make the bed')).toBeHidden()

  await action(page, 'Start cleaning').click()
  await action(page, 'Pause').click()
  await expect(action(page, 'Start cleaning')).toBeEnabled()
  // The room is paused at this point. Answering a point sets it going again by itself, which is
  // why "Pause" returns without a tap on "Start cleaning".
  await tick(page, 'Make the bed')
  await expect(action(page, 'Pause')).toBeEnabled()

  // One of the three points is answered, so finishing asks first. "Cancel" leaves the room open
  // for the other two.
  await action(page, 'Clean').click()
  await expect(page.getByText('Incomplete checklist')).toBeVisible()
  await inDialog(page, 'Cancel').click()
  await tick(page, 'Empty the bins')
  await tick(page, 'Replace the towels')
  // Nobody taps "Clean" this time: the last answer makes the app ask whether the room is done.
  await inDialog(page, 'Yes').click()
  await expect(action(page, 'Dirty')).toBeVisible()

  const supervisor = await phoneOf('supervisor')
  await openWork(supervisor, 'Room 207')
  // The supervisor opens a different work on the same room; its "Cleaning" tab shows what the
  // attendant has ticked.
  await tab(supervisor, 'Cleaning').click()
  await expect(quest(supervisor, 'Empty the bins')).toBeChecked()
  await action(supervisor, 'Start inspecting').click()
  await action(supervisor, 'Inspected').click()
  await inDialog(supervisor, 'Continue').click()
  await expect(supervisor.getByText('Occupied, clean & inspected')).toBeVisible()
})

test('an attendant looks at what is open in a room, reports a repair from it and finishes', async ({
  page,
}) => {
  await logIn(page, 'attendant')
  await openWork(page, 'Room 204')
  await action(page, 'Start cleaning').click()
  await page.getByRole('button', { name: /^Tap drips/ }).click()
  await expect(page.getByRole('dialog').getByText('The washbasin')).toBeVisible()
  await inDialog(page, 'Close').click()

  await button(page.getByRole('banner'), 'Options').click()
  await expect(inDialog(page, 'New task')).toBeVisible()
  // Which an attendant may not create.
  await expect(inDialog(page, 'New guest request')).toBeHidden()
  await page.keyboard.press('Escape')

  await button(page, 'Report a repair').click()
  await expect(button(page, 'Remove 2nd floor > Room 204')).toBeVisible()
  await button(page, 'Type').click()
  // The search field of this dialog may have either role, so both are accepted.
  await page
    .getByRole('dialog')
    .getByRole('searchbox')
    .or(page.getByRole('dialog').getByRole('combobox'))
    .fill('Dripping')
  await page.getByRole('dialog').getByText('Dripping tap').first().click()
  // The title that the app has proposed makes way for their own.
  await page.getByLabel('Title').tap()
  // Typed key by key into whatever has the focus. `fill` would replace the proposed title in any
  // case, and so could not show that the tap has made way for a new one.
  await page.keyboard.type('Shower head leaks')
  await expect(page.getByLabel('Title')).toHaveValue('Shower head leaks')
  // Waited for from before the tap, since an answer that came sooner would be missed. The request
  // shows that the repair is tied to the room's work group as a follow-up.
  const reference = page.waitForResponse('**/housekeeping/attachement/addRef')
  await button(page, 'Send').click()
  expect((await reference).request().postDataJSON()).toMatchObject({
    role: 'REPAIR/followUp',
    directlyAddTo: { type: 'workGroup' },
  })
  await expect(page.getByRole('heading', { name: 'Shower head leaks' })).toBeVisible()

  await button(page, 'Back').click()
  await expect(page.getByRole('button', { name: /^Shower head leaks/ })).toBeVisible()
  // Points of the checklist are still open, so the app asks, and "Continue" finishes the room
  // regardless.
  await action(page, 'Clean').click()
  await inDialog(page, 'Continue').click()
  await expect(action(page, 'Dirty')).toBeVisible()
})

test('a room whose last point leads to a repair order is offered as done after that', async ({ page }) => {
  await logIn(page, 'attendant')
  await openWork(page, 'Room 211')
  for (const name of ['Air the room', 'Look for things', 'Make the bed', 'Clean shower', 'Replace towels'])
    await tick(page, name)
  // Right after an answer the checklist takes no other.
  await expect(async () => {
    // "Not OK" on the last point opens the form for a repair order. The question whether the room
    // is done has to wait until the attendant comes back from there.
    await button(page, 'Not OK').tap()
    await expect(page.getByText('New repair order')).toBeVisible({ timeout: 2000 })
  }).toPass()
  await page.goBack()
  await inDialog(page, 'Yes').tap()
  await expect(action(page, 'Dirty')).toBeVisible()
})

test('a label that was made since the app was opened can be set, and comes with its checklist', async ({
  page,
  phoneOf,
  server,
}) => {
  await logIn(page, 'attendant', '/housekeeping')
  // Waits until the list stands, so that the app has loaded its data before the label exists. The
  // manager's phone is opened early for the same reason.
  await expect(page.getByText('Room 210')).toBeVisible()
  const manager = await phoneOf('manager')
  await openWork(manager, 'Suite 405')
  const { labels, works } = housekeepingOf(server.demo)
  const [label] = labels
  const cleaning = works.find(({ unit, userID }) => unit.name === 'Room 210' && userID === USER.attendant)
  if (!label || !cleaning) throw new Error('The demo has no such label or room')
  const checklistID = seedChecklist(server.demo, 'cot')
  const checklist = checklistOf(server.demo, checklistID)
  // Copies an existing label to get its remaining fields and overrides what makes it a label of
  // its own. The ID 9001 has to be the same in the list of labels and in the room's entry below,
  // for that is what joins the two.
  labels.push({ ...label, ID: 9001, name: 'Rose petals', role: null, checklistID, checklist })
  cleaning.entries[0]?.labelIDs.push(9001)

  await openWork(page, 'Room 210')
  // A point that comes from a label carries the label's name in front of its own.
  await tick(page, 'Rose petals Set up the cot')
  await expect(action(page, 'Pause')).toBeVisible()

  // A change after the # does not load the page anew, so the manager's app is still the one opened
  // before the label was made.
  await manager.goto(`/#!${work('housekeeping', '211')(server.demo)}`)
  await expect(manager.getByRole('heading', { name: 'Room 211' })).toBeVisible()
  await chooseOption(manager, 'Edit labels')
  await expect(manager.getByRole('switch', { name: 'Rose petals' })).toBeVisible()
})

test("a room offers the zub's own kinds of entry, and keeps what was created from it", async ({ page }) => {
  await logIn(page, 'supervisor')
  await openWork(page, 'Room 202')
  await chooseOption(page, 'New complaint')
  await expect(page.getByRole('heading', { name: 'New complaint' })).toBeVisible()
  await expect(button(page, 'Remove 2nd floor > Room 202')).toBeVisible()
  // Not by the arrow, which would take its next tap, below, for the second half of a double tap.
  await openWork(page, 'Room 202')

  await chooseOption(page, 'New task')
  await page.getByLabel('Title').fill('Swap the mattress')
  await page.getByLabel('All members are recipients').check()
  const reference = page.waitForResponse('**/housekeeping/attachement/addRef')
  await button(page, 'Send').click()
  // Going back before the reference is stored could show the room without its new task.
  await reference
  await expect(page.getByRole('heading', { name: 'Swap the mattress' })).toBeVisible()
  await button(page, 'Back').click()
  await expect(page.getByText('Created from this work')).toBeVisible()
  await expect(page.getByRole('button', { name: /^Swap the mattress/ })).toBeVisible()
})

test('the supervisor sends a room back, and keeps the reason through a failure', async ({
  page,
  phoneOf,
}) => {
  await logIn(page, 'supervisor')
  await openWork(page, 'Room 202')
  await action(page, 'Regress').click()
  // Sent without a reason first, which the dialog refuses. This refusal gives the second attempt
  // below its meaning.
  await inDialog(page, 'Regress').click()
  await expect(page.getByText('This field is required!')).toBeVisible()
  await expectAccessible(page)

  await page.getByRole('textbox', { name: 'What has to be done again?' }).fill('Mirror is smeared')
  // Fails a single time: the first sending is aborted and the next one reaches the server.
  await page.route(`**/${STATUS}`, (route) => route.abort(), { times: 1 })
  await inDialog(page, 'Regress').click()
  await inDialog(page, 'OK').click()
  // The reason is not typed again. Had the failure emptied the field, the dialog would refuse as
  // it did above and stay open.
  await inDialog(page, 'Regress').click()
  await expect(page.getByRole('dialog')).toBeHidden()

  const attendant = await phoneOf('attendant')
  await openWork(attendant, 'Room 202')
  await expect(attendant.getByText('Mirror is smeared')).toBeVisible()
  await expect(action(attendant, 'Start cleaning')).toBeVisible()
})

test('a room that was sent back without an answer shows so', async ({ page }) => {
  await logIn(page, 'supervisor')
  await openWork(page, 'Room 202')
  await action(page, 'Regress').click()
  await page.getByRole('textbox', { name: 'What has to be done again?' }).fill('Mirror is smeared')
  // The page gets no answer to go by, yet the heading has to end up with the status that the room
  // has after the regress.
  await loseAnswer(page, STATUS)
  await inDialog(page, 'Regress').click()
  await expect(page.getByRole('dialog')).toBeHidden()
  await expect(page.locator('.item-head')).toContainText('Occupied & pickup')
})

test('a room that cannot be sent back any more shows how it stands now', async ({ page, phoneOf }) => {
  await logIn(page, 'supervisor')
  await openWork(page, 'Room 202')
  await action(page, 'Regress').click()
  await page.getByRole('textbox', { name: 'What has to be done again?' }).fill('Mirror is smeared')

  // The attendant makes the room dirty while the supervisor's dialog is already open, so the
  // regress starts from a status that no longer holds.
  const attendant = await phoneOf('attendant')
  await openWork(attendant, 'Room 202')
  await action(attendant, 'Dirty').click()
  await expect(action(attendant, 'Start cleaning')).toBeVisible()

  await inDialog(page, 'Regress').click()
  await expect(page.getByText('This action failed. Maybe someone already did it.')).toBeVisible()
  // The refusal also brings the page up to date: it shows the attendant's "dirty", not the
  // "pickup" that a regress would have left.
  await expect(page.locator('.item-head')).toContainText('Occupied & dirty')
})

test('a room that was started before is not refused to the one who has started it', async ({ page }) => {
  await logIn(page, 'attendant')
  await openWork(page, 'Room 204')
  // The server does start the room, but the page is told of a failure, just as if an earlier
  // request had already done the work. The app has to look at the room itself and find that the
  // attendant is the one who started it.
  await page.route(`**/${STATUS}`, async (route) => {
    await route.fetch()
    await route.fulfill({ json: { success: false } })
  })
  await action(page, 'Start cleaning').tap()
  await expect(action(page, 'Clean')).toBeEnabled()
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('whoever sends a room back hears that the photo has gone with its ticket', async ({ page, server }) => {
  await logIn(page, 'supervisor')
  await openWork(page, 'Room 202')
  await action(page, 'Regress').click()
  await page.getByRole('textbox', { name: 'What has to be done again?' }).fill('Mirror is smeared')
  await attachFile(page, 'mirror.svg')
  // The photo has been uploaded by now, and its ticket vanishes before the regress can refer to
  // it.
  ticketsOf(server.demo).clear()
  // This is the browser's own alert, not an element with the role of dialog. Playwright would
  // dismiss it unseen if nobody were listening, and once somebody listens it has to be accepted
  // for the page to go on.
  const told = page.waitForEvent('dialog')
  await inDialog(page, 'Regress').tap()
  const alert = await told
  expect(alert.message()).toContain('mirror.svg')
  await alert.accept()
})

test('a photo that has not arrived is offered once its room has been left, and leads back there', async ({
  page,
}) => {
  const phone = await attachPhone(page, { without: ['Dialog'] })
  await logIn(page, 'attendant')
  await openWork(page, 'Room 207')
  // The route stays in force to the end, so the picture remains unsent even after the way back to
  // the room.
  await page.route('**/attachement/add', (route) => route.abort())
  await button(page, 'Options for Make the bed').tap()
  await inDialog(page, 'Add attachment').tap()
  await inDialog(page, 'Take picture').tap()
  await phone.takePicture(photo('bed.svg'))
  await expect(button(page, 'Send bed.svg again')).toBeVisible()
  await button(page, 'Back').tap()
  // The offer names the room, the point and the file, which is what the attendant needs to
  // recognise it from elsewhere.
  await expect(offer(page)).toContainText('Room 207: Make the bed: bed.svg')
  await button(offer(page), 'Edit').tap()
  await expect(button(page, 'Send bed.svg again')).toBeVisible()
})

test('a room with a tag starts only by its tag, also after a pause', async ({ page }) => {
  const phone = await attachPhone(page)
  await logIn(page, 'attendant')
  await openWork(page, 'Room 212')

  // Both ways of starting have to be stopped. The second one clicks directly because `tick` would
  // go on tapping until the box was checked, which must not happen here.
  for (const tryToStart of [action(page, 'Start cleaning'), quest(page, 'Make the bed')]) {
    await tryToStart.click()
    await expect(page.getByText('NFC tag needed')).toBeVisible()
    await inDialog(page, 'OK').click()
  }
  await expect(quest(page, 'Make the bed')).not.toBeChecked()
  // A readable tag is not enough: room211 does not open Room 212.
  await phone.touchTag([1], 'tag.vessup.example/room211')
  await expect(page.getByText('Wrong NFC tag')).toBeVisible()

  // The notice goes with the next scan.
  await phone.touchTag([2], 'tag.vessup.example/room212')
  await action(page, 'Pause').click()
  await action(page, 'Start cleaning').click()
  // The scan before the pause does not count for the new start, so the same tag is touched a
  // second time.
  await phone.touchTag([2], 'tag.vessup.example/room212')
  await expect(action(page, 'Clean')).toBeVisible()
})

test('answers given without a network are sent before the room is finished', async ({ page }) => {
  await logIn(page, 'attendant')
  await openWork(page, 'Room 205')
  await page.route('**/housekeeping/checklists/respond', (route) => route.abort())
  await tick(page, 'Empty the bins')
  await expect(button(page, 'Retry sending')).toBeVisible()

  // Leaves the room and comes back while the answer is still unsent. The tick has to survive that
  // without the server knowing of it.
  await openWork(page, 'Room 204')
  await openWork(page, 'Room 205')
  await expect(quest(page, 'Empty the bins')).toBeChecked()
  await page.unroute('**/housekeeping/checklists/respond')
  // The network is open again and nobody has tapped "Retry sending", so finishing the room has to
  // take the waiting answer along.
  await action(page, 'Clean').click()
  await inDialog(page, 'Continue').click()
  await expect(action(page, 'Dirty')).toBeVisible()

  await page.reload()
  await expect(quest(page, 'Empty the bins')).toBeChecked()
})

test('a room whose points were answered without a network is started once it returns, and offered as done', async ({
  page,
  context,
}) => {
  await logIn(page, 'attendant')
  await openWork(page, 'Room 207')
  await context.setOffline(true)
  for (const point of ['Make the bed', 'Empty the bins', 'Replace the towels on the floor'])
    await tick(page, point)
  // The ticks are kept offline, but the room has not been started, as that needs the server. When
  // the network returns, the start catches up and the app asks whether the room is done.
  await expect(action(page, 'Start cleaning')).toBeVisible()
  await context.setOffline(false)
  await inDialog(page, 'Yes').click()
  await expect(action(page, 'Dirty')).toBeVisible()
})

test('answers left behind without a network go out when it returns', async ({ page, context, phoneOf }) => {
  await logIn(page, 'attendant')
  await openWork(page, 'Room 205')
  await expect(quest(page, 'Empty the bins')).toBeVisible()
  await page.route('**/housekeeping/checklists/respond', (route) => route.abort())
  await tick(page, 'Empty the bins')
  await expect(button(page, 'Retry sending')).toBeVisible()
  await openWork(page, 'Room 204')

  // Offline comes before the route is lifted, so that the return of the network is what sends the
  // answer. The order also lets the wait for the response begin while nothing can get through.
  await context.setOffline(true)
  const accepted = page.waitForResponse('**/housekeeping/checklists/respond')
  await page.unroute('**/housekeeping/checklists/respond')
  await context.setOffline(false)
  await accepted

  // A second phone of the same user knows nothing of what the first one has stored, so its tick
  // must come from the server.
  const otherPhone = await phoneOf('attendant')
  await openWork(otherPhone, 'Room 205')
  await expect(quest(otherPhone, 'Empty the bins')).toBeChecked()
})

test('a manager labels a room and passes it on, and makes a clean one dirty again', async ({
  page,
  phoneOf,
}) => {
  const attendant = await phoneOf('attendant')
  // The manager takes over the address from the attendant's phone and so lands on the very same
  // work.
  const openCleaning = async (room: string) => {
    await openWork(attendant, room)
    await page.goto(attendant.url())
    await expect(page.getByRole('heading', { name: room })).toBeVisible()
  }
  await logIn(page, 'manager')
  await openCleaning('Room 210')

  await button(page, 'Rush').click()
  await expect(button(page, 'Cancel Rush')).toBeEnabled()
  await sentTo(page, 'housekeeping/unitStatus/addLabel', () => button(page, 'Green option').click())
  await expect(button(page, 'Cancel Green option')).toBeEnabled()
  await chooseOption(page, 'Edit labels')
  // Neither of these two is offered as a switch in the dialog; "Green option" has a button of its
  // own, used above.
  await expect(page.getByRole('switch', { name: /VIP|Green option/ })).toHaveCount(0)
  await page.getByRole('switch', { name: 'Baby cot' }).click()
  await inDialog(page, 'Close').click()
  await expect(quest(page, 'Baby cot Set up the cot')).toBeVisible()

  const passOn = async (phone: Page) => {
    await chooseOption(phone, 'Pass on')
    await phone
      .getByRole('button', { name: /Credits: \d+ \/ 360/ })
      .first()
      .click()
  }
  await passOn(page)
  // The former holder's name disappears from the page once the room belongs to somebody else.
  await expect(page.getByText('Amara Okafor')).toBeHidden()
  await attendant.reload()
  await expect(attendant.getByText('Work not found')).toBeVisible()
  await openWork(attendant, 'Room 211')
  await passOn(attendant)
  // After passing on their own room, attendants are led back to the list. The end of the pattern
  // rules out the address of a single work.
  await expect(attendant).toHaveURL(/#!\/housekeeping(\?|$)/)

  await openCleaning('Room 201')
  await expect(tab(page, 'Overview')).toHaveAttribute('aria-selected', 'true')
  await expectAccessible(page)
  const finishedWork = page.url()
  await chooseOption(page, 'Change room status')
  // Without `exact`, "Dirty" would also match longer texts that contain the word.
  await page.getByRole('dialog').getByText('Dirty', { exact: true }).click()
  // A finished work is not reopened: the room gets another work, which has an address of its own.
  await expect(page).not.toHaveURL(finishedWork)
  await expect(action(page, 'Clean')).toBeVisible()

  await tab(page, 'History').click()
  await expect(page.getByText('Room set to dirty')).toBeVisible()
  await button(page, 'Export').click()
  const [download] = await Promise.all([page.waitForEvent('download'), inDialog(page, 'Export').click()])
  expect(download.suggestedFilename()).toBe('Room History Report.csv')
  // The file begins with a byte order mark, by which spreadsheet programs recognise UTF-8, and its
  // columns are parted by semicolons.
  expect(await readFile(await download.path(), 'utf8')).toMatch(/^\uFEFFDate;Event;By/)
})

test('a technician claims maintenance work and does it, and gives other work up, though answers are lost', async ({
  page,
}) => {
  await logIn(page, 'technician', '/ppm')
  // The star stands for the ID of the work group. Claiming and giving up both lose their answers,
  // and the page still has to show the result without a warning.
  for (const endpoint of ['accept', 'unassign'])
    await loseAnswer(page, `housekeeping/workGroups/*/${endpoint}`)
  await page.getByRole('button', { name: /^Claim\sRoom 203/ }).click()
  await inDialog(page, 'Claim').click()
  await expect(page.getByRole('button', { name: /^Claim\sRoom 203/ })).toBeHidden()

  await openWork(page, 'Room 203', '/ppm')
  await expect(page.getByText('Change air filter')).toBeVisible()
  await expect(tab(page, 'Minibar')).toBeHidden()
  await action(page, 'Start').click()
  await action(page, 'Done').click()
  await inDialog(page, 'Continue').click()
  await expect(action(page, 'Open')).toBeVisible()

  await openWork(page, 'Boiler', '/ppm')
  await chooseOption(page, 'Unassign')
  await expect(page.getByText('Saved')).toBeVisible()
  await expect(page.getByText('Unassigned')).toBeVisible()
  await expect(lostAnswer(page)).toHaveCount(0)
})

test('a problem that maintenance finds at an asset becomes a repair order for that asset', async ({
  page,
  server,
}) => {
  await logIn(page, 'technician', '/ppm')
  await openWork(page, 'Boiler 1', '/ppm')
  await action(page, 'Start').click()
  await button(page, 'Not OK').click()
  await button(page, 'More options').click()
  await expect(page.getByRole('main').getByText('Boiler 1', { exact: true })).toBeVisible()
  await pick(page, 'Type', 'Dripping tap')
  await titleField(page).fill('Valve leaks')
  await save(page)
  // Compares with the server's own data: the stored order must carry the ID of the boiler, and its
  // sole reference must name the work it came from.
  const boiler = assetsOf(server.demo).assets.find(({ name }) => name === 'Boiler 1')
  const [order] = stored(server, 'Valve leaks')
  expect(order?.assetID).toBe(boiler?.ID)
  const references = attachmentsOf(server.demo, order?.attachementPoolID)
  expect(references.map(({ role }) => role)).toEqual(['workSetting/origin'])
})

test('whoever has gone on to the next room hears which one may not have been done', async ({ page }) => {
  await logIn(page, 'attendant')
  await openWork(page, 'Room 205')
  // Holds the request back until `release`, which then aborts it. The attendant can thus be in
  // Room 209 before the pause of Room 205 fails, and the message has to name the room that was
  // left.
  const pausing = await holdNext(page, `**/${STATUS}`, (route) => route.abort())
  await action(page, 'Pause').click()
  await pausing.sent
  await openWork(page, 'Room 209')
  await pausing.release()
  await hearOfLostAnswer(page, 'done', 'Room 205')
  await openWork(page, 'Room 205')
  // The pause never reached the server, so the room is still running.
  await expect(action(page, 'Pause')).toBeEnabled()
})

test('whoever starts a room that has just been passed on reads what has happened', async ({
  page,
  server,
}) => {
  const address = work('housekeeping', '204')(server.demo)
  await logIn(page, 'attendant', address)
  await expect(action(page, 'Start cleaning')).toBeVisible()
  const cleaning = housekeepingOf(server.demo).works.find(({ ID }) => address.endsWith(`/${ID}`))
  // Takes the room away behind the page, which goes on offering "Start cleaning" until the tap is
  // refused.
  Object.assign(cleaning ?? {}, { userID: USER.supervisor })
  await action(page, 'Start cleaning').click()
  await expect(page.getByText('This action failed. Maybe someone already did it.')).toBeVisible()
  await expect(page.getByText('It may have been removed or passed on to somebody else.')).toBeVisible()
})

// Each row gives the words for the title, the change made on the server and the sentence that the
// page should show. The first row expects no particular sentence.
for (const [what, change, told] of [
  ['given to somebody', { userID: USER.supervisor }, undefined],
  ['started', { workStatus: 'in_progress' }, 'Amara Okafor has started this work.'],
] as const) {
  test(`a room that a colleague has ${what} is not passed on unseen`, async ({ page, server }) => {
    const address = work('housekeeping', '204')(server.demo)
    await logIn(page, 'manager', address)
    const cleaning = housekeepingOf(server.demo).works.find(({ ID }) => address.endsWith(`/${ID}`))
    // The change is made between opening the list of colleagues and tapping one, so the manager
    // decides on an outdated view. On the second run the same values are assigned again, which
    // brings nothing the manager has not read.
    const passOn = async () => {
      await chooseOption(page, 'Pass on')
      await expect(button(page, /Credits: \d+ \/ 360/).first()).toBeVisible()
      Object.assign(cleaning ?? {}, change)
      await button(page, /Credits: \d+ \/ 360/)
        .first()
        .tap()
    }
    await passOn()
    await hearOfChange(page, 'Room 204', told)
    const holder = cleaning?.userID
    // The refused attempt must not have moved the room: it is with the supervisor in the first
    // case and still with the attendant in the second.
    expect(holder).toBe('userID' in change ? change.userID : USER.attendant)
    // Whoever has read it can go on.
    await passOn()
    // The tap returns before the server has done its part, hence the poll.
    await expect.poll(() => cleaning?.userID).not.toBe(holder)
  })
}

test('a room that a colleague has closed is not opened again unseen', async ({ page, server }) => {
  const address = work('housekeeping', '204')(server.demo)
  await logIn(page, 'manager', address)
  const room = housekeepingOf(server.demo).works.find(({ ID }) => address.endsWith(`/${ID}`))?.unit
  const setClean = async () => {
    await chooseOption(page, 'Change room status')
    await button(page.getByRole('dialog'), 'Clean').tap()
  }
  await expect(page.locator('.item-head')).toContainText('Vacant & dirty')
  // Changed on the server while the page still shows "Vacant & dirty". The first `setClean` is
  // therefore held up and shows the new status; the second one, made with that in view, goes
  // through.
  Object.assign(room ?? {}, { housekeepingStatus: 'out_of_order' })
  await setClean()
  await hearOfChange(page, 'Room 204')
  await expect(page.locator('.item-head')).toContainText('Out of order')
  await setClean()
  await expect(page.locator('.item-head')).toContainText('Vacant & clean')
})

test('what has arrived without an answer is no failure, and a cleaning that begins keeps nobody from passing on its inspection', async ({
  page,
  phoneOf,
  server,
}) => {
  const address = work('housekeeping', '204')(server.demo)
  // Finds the work that has this cleaning as its predecessor. A work without one yields
  // "/undefined", which ends no address here.
  const inspection = housekeepingOf(server.demo).works.find(({ previous }) =>
    address.endsWith(`/${previous?.ID}`),
  )
  const supervisor = await phoneOf('supervisor')
  await supervisor.goto(`/#!/housekeeping/detail/${inspection?.ID}`)
  await chooseOption(supervisor, 'Pass on')
  const colleague = button(supervisor, /Credits: \d+ \/ 360/).first()
  // The supervisor's list stands open before the cleaning begins, so the pass-on below is made
  // after its predecessor has changed.
  await expect(colleague).toBeVisible()

  await loseAnswer(page, STATUS)
  await logIn(page, 'attendant', address)
  await action(page, 'Start cleaning').tap()
  await expect(action(page, 'Clean')).toBeEnabled()
  await expect(lostAnswer(page)).toHaveCount(0)

  await loseAnswer(supervisor, 'housekeeping/work/passOnWork')
  await colleague.tap()
  await expect(supervisor.getByText('Saved')).toBeVisible()
  await expect(lostAnswer(supervisor)).toHaveCount(0)
  // The object is the server's own, so this shows that the inspection really has changed hands
  // although the answer was lost.
  expect(inspection?.userID).not.toBe(USER.supervisor)

  // The attendant may not read what is no longer hers.
  await loseAnswer(page, 'housekeeping/work/passOnWork')
  await chooseOption(page, 'Pass on')
  await button(page, /Credits: \d+ \/ 360/)
    .first()
    .tap()
  await expect(page.getByText('Saved')).toBeVisible()
  // With neither an answer nor the right to read the room, the app still has to take the pass-on
  // as done and return to the list.
  await expect(page).toHaveURL(/housekeeping\/?(\?|$)/)
  await expect(lostAnswer(page)).toHaveCount(0)
})
