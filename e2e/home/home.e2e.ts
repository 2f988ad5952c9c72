/*
 * Walks through the home screen as different members of staff, from the login to the stream,
 * announcements, new entries, scans, notifications and search. Tests that need special data change
 * the demo server's records before they log in, so that the first answers already contain it.
 * Fakes for the phone or its host are likewise attached before the login. Where one person's
 * action must show on another's screen, phoneOf supplies a second page beside the first. Other
 * tests hold back, refuse or cut off requests to see what the screen does meanwhile.
 */
import { USER } from '../../demo-server/hotel/ids'
import { inboxOf } from '../../demo-server/notifications/notify'
import { settingsOf } from '../../demo-server/settings/seed'
import { PICTURE } from '../support/account'
import { bell, button, screenRows, screenTitle, topDialog } from '../support/locators'
import { attachHost } from '../support/phone/fakeHost'
import { attachPhone } from '../support/phone/fakePhone'
import { pick, stored, titleField } from '../support/taskForm'
import { expect, expectAccessible, logIn, test } from '../support/test'

/**
 * A picture small enough to stand inline. Tests spread it under other file names, because the form
 * lists photos by name and so reveals which of them arrived.
 */
const PHOTO = {
  name: 'leak.svg',
  mimeType: 'image/svg+xml',
  content: '<svg xmlns="http://www.w3.org/2000/svg" width="8" height="8"/>',
}

test('the login lands on the stream, under announcements that open their item', async ({ page }) => {
  await logIn(page, 'reception')
  await expect(page.getByRole('tab', { selected: true })).toHaveText('Activitystream')
  await expect(screenRows(page)).toHaveCount(20)
  const important = page.getByRole('region', { name: 'Important' })
  await expect(important.getByText('New fire safety instructions')).toBeVisible()
  await expectAccessible(page)

  // They turn by themselves until the first tap, so how many it takes depends on the machine.
  const second = important.getByRole('button', { name: 'Guest lift: mind the step' })
  // The short timeout matters: if the wanted announcement has already passed, the attempt ends
  // after half a second and presses Next again, instead of using up the whole wait on one miss.
  await expect(async () => {
    await important.getByRole('button', { name: 'Next' }).click()
    await expect(second).toBeVisible({ timeout: 500 })
  }).toPass()
  await second.click()
  await expect(page).toHaveURL(/#!\/repair\/detail\/\d+\/0/)
})

test('announcements and tips stand above the stream at once, and a tip that comes later waits', async ({
  page,
}) => {
  await logIn(page)
  await expect(screenRows(page).first()).toBeVisible()
  // The reload below depends on tips kept in localStorage, so the test waits until they are
  // written. The count of zero after that shows that their arrival did not push them in above a
  // stream already on screen.
  await page.waitForFunction(() => Object.keys(localStorage).some((key) => key.endsWith('tipps')))
  const tips = page.getByRole('region', { name: 'Updates and tipps' })
  await expect(tips).toHaveCount(0)

  // A handler that neither answers nor continues leaves the request pending. Whatever stands above
  // the stream after the reload therefore cannot have come from these two calls.
  await page.route(/tipps\/getList|home\/getAnnouncements/, () => undefined)
  await page.reload()
  await expect(screenRows(page).first()).toBeVisible()
  await expect(tips).toContainText('Your house at a glance')
  await expect(page.getByRole('region', { name: 'Important' })).toBeVisible()
})

test('"New entry" says that its code could not be loaded, and opens on the next try', async ({ page }) => {
  await logIn(page)
  // Has to be in place before the first click, which is when the sheet's script is requested. The
  // wildcard leaves room for whatever the build puts between the name and the ending.
  await page.route('**/NewEntrySheet*.js', (route) => route.abort())
  await button(page, 'New entry').click()
  const sheet = page.getByRole('dialog', { name: 'Could not load' })
  await expect(sheet).toBeVisible()
  await expectAccessible(page)
  // The pattern must be the same string as above, or the block would stay and the second try would
  // fail as well.
  await page.unroute('**/NewEntrySheet*.js')
  await button(sheet, 'Try again').click()
  await expect(page.getByRole('dialog', { name: 'New entry' })).toBeVisible()
})

test('an announcement with an uploaded picture shows on a colleague’s home screen', async ({
  page,
  phoneOf,
  server,
}) => {
  // This text becomes the suggested teaser, without its tags: "<p>Mind your hands.</p>" turns into
  // "Mind your hands." It is set before the page loads the order.
  for (const order of stored(server, 'Service lift door closes too fast'))
    order.text = '<p>Mind your hands.</p>'
  await logIn(page, 'manager', '/search?q=Service%20lift%20door')
  await screenRows(page)
    .filter({ hasText: 'To distribute' })
    .getByRole('button', { name: /^Service lift door/ })
    .click()
  await expect(page.getByRole('heading', { name: /^Service lift door/ })).toBeVisible()
  await page.getByRole('banner').getByRole('button', { name: 'Options' }).click()
  await button(page, 'Show on home page').click()
  const editor = page.getByRole('dialog', { name: 'Show on home page' })
  await editor.getByRole('radio', { name: 'Upload' }).check()
  // Registered before the button is pressed, because the chooser opens during the click.
  const chooser = page.waitForEvent('filechooser')
  await button(page, 'Photos').click()
  await (await chooser).setFiles(PICTURE)
  await expect(editor.getByText('A wide picture of at least')).toBeVisible()
  await editor.getByRole('radio', { name: 'Until removed' }).check()
  await editor.getByLabel('Headline').fill('Mind the lift door')
  // The teaser is left unfilled on purpose. The colleague's screen must then show this placeholder
  // text, which the check for "Mind your hands." below confirms.
  await expect(editor.getByLabel('Teaser')).toHaveAttribute('placeholder', 'Mind your hands.')
  await editor.getByRole('switch').check()
  await button(page, 'Save').click()
  await expect(editor).toBeHidden()

  const technician = await phoneOf('technician')
  const important = technician.getByRole('region', { name: 'Important' })
  await expect(important).toContainText('Mind the lift door')
  await expect(important).toContainText('Mind your hands.')
  // An img element exists even when its file cannot be loaded, but its naturalWidth is then 0. A
  // width of 400 proves that the upload was served and decoded.
  await expect(important.locator('img[src*=uploads]')).toHaveJSProperty('naturalWidth', 400)
})

test('settings that come late do not lead to another tab', async ({ page, server }) => {
  const { records } = settingsOf(server.demo)
  const settings = { defaultStream: 'Notifications' }
  // Added before the login, so that the delayed answer names a different tab from the one on
  // screen. Without this record the last check would pass whatever the late settings did.
  records.push({ ID: 99, userID: USER.manager, zubID: null, module: 'home', title: '', settings, default: 1 })
  let letGo: () => void = () => undefined
  // The promise runs its callback at once, so letGo is the real resolver before a request can wait
  // on it. After it is called, later requests for the settings pass straight through.
  const gate = new Promise<void>((resolve) => (letGo = resolve))
  await page.route('**/user/getUserSettings', (route) => gate.then(() => route.continue()))
  await logIn(page)
  // The stream has to appear while the settings are still held back, so the gate opens only after
  // this line.
  await expect(screenRows(page).first()).toBeVisible({ timeout: 20_000 })
  letGo()
  // The menu names the new default only once the late answer has been taken in. Waiting for that
  // keeps the tab check below from passing merely because it ran too early.
  await expect(async () => {
    await button(page, 'Options').click()
    await expect(button(page, 'Default stream: Notifications')).toBeVisible({ timeout: 500 })
  }).toPass()
  await expect(page.getByRole('tab', { selected: true })).toHaveText('Activitystream')
})

test('the chosen default stream opens next time, and a failed save is told', async ({ page }) => {
  // Finds the menu entry by its current value, so it works only while the default is still
  // Activitystream. The second call thus also shows that the refused save changed nothing.
  const chooseNotifications = async () => {
    await page.getByRole('banner').getByRole('button', { name: 'Options' }).click()
    await button(page, 'Default stream: Activitystream').click()
    await page.getByRole('dialog').getByText('Notifications').click()
  }
  await logIn(page)
  // Only the first save is refused; the second goes on to the server.
  await page.route(
    '**/user/saveUserSettings',
    (route) => route.fulfill({ json: { success: false, error: 'Not now' } }),
    { times: 1 },
  )
  await chooseNotifications()
  await expect(page.getByText(/Not now|unexpected error/)).toBeVisible()
  await page.keyboard.press('Escape')

  // Registered before the choice is made, so that a quick answer is not missed.
  const saved = page.waitForResponse('**/user/saveUserSettings')
  await chooseNotifications()
  await saved
  // By then the phone has it, too.
  await expect(async () => {
    await page.getByRole('banner').getByRole('button', { name: 'Options' }).click()
    await expect(button(page, 'Default stream: Notifications')).toBeVisible({ timeout: 500 })
  }).toPass()
  // An address without a hash loads the page anew, so the tab comes from the saved setting and not
  // from the running page's state.
  await page.goto('/')
  await expect(page.getByRole('tab', { selected: true })).toHaveText('Notifications')
})

test('the stream is narrowed to one network, and widened again', async ({ page }) => {
  // A locator is looked up afresh at each use, so this one constant serves before, during and
  // after the narrowing.
  const elsewhere = screenRows(page).filter({ hasText: 'Hotel Lindenkai' })
  await logIn(page)
  await expect(elsewhere.first()).toBeVisible()
  await page.getByRole('banner').getByRole('button', { name: 'Options' }).tap()
  await button(topDialog(page), 'Network').tap()
  await button(page.getByRole('dialog', { name: 'Network' }), 'Silberbucht Resort').tap()
  await expect(elsewhere).toHaveCount(0)
  // A count of zero would also hold for an empty list; this shows that rows of the chosen network
  // are there.
  await expect(screenRows(page).first()).toContainText('Silberbucht Resort')

  await button(page, 'Remove Silberbucht Resort').tap()
  await expect(elsewhere.first()).toBeVisible()
})

test('"New entry" asks for the zub only where there are several', async ({ page, phoneOf }) => {
  // With selectEntry=1 in the address the choice of entries opens without a press on "New entry".
  await logIn(page, 'manager', '/home?selectEntry=1')
  await button(page, 'Complaint').click()
  // The manager has to choose a house, and the choice ends up in the address as create/2. The
  // attendant below gets from "Repair order" straight to create/1.
  await button(page, 'Silberbucht Resort').click()
  await expect(page).toHaveURL(/#!\/tmTool\/complaints\/create\/2\?type=TOOL1$/)
  await expect(screenTitle(page)).toHaveText('New complaint')

  const attendant = await phoneOf('attendant')
  await button(attendant, 'New entry').click()
  // Waits for an entry that must be there before looking for one that must not, since toBeHidden
  // also passes while the sheet is still empty.
  await expect(button(attendant, 'Task')).toBeVisible()
  await expect(button(attendant, 'Guest request')).toBeHidden()
  await expectAccessible(attendant)
  await button(attendant, 'Repair order').click()
  await expect(attendant).toHaveURL(/#!\/repair\/create\/1\/REPAIR$/)
})

test('a photo taken first goes into the form, and that of a dropped entry does not', async ({ page }) => {
  const phone = await attachPhone(page)
  await logIn(page, 'attendant')
  await button(page, 'Start with a photo').click()
  await phone.takePicture({ ...PHOTO, name: 'dropped.svg' })
  await expect(page.getByRole('dialog').getByRole('img', { name: 'Photo' })).toBeVisible()
  // Going back with a photo taken asks first. "Stay" must leave the picture in place, so it is
  // checked again before the second attempt discards it.
  await phone.pressBack()
  await phone.answerDialog('Stay')
  await expect(page.getByRole('dialog').getByRole('img', { name: 'Photo' })).toBeVisible()
  await phone.pressBack()
  await phone.answerDialog('Discard')

  await button(page, 'Start with a photo').click()
  await phone.takePicture({ ...PHOTO, name: 'blurred.svg' })
  const photos = page.getByRole('dialog').getByRole('img', { name: 'Photo' })
  // Exactly one photo means that the discarded entry left nothing behind in the new one.
  await expect(photos).toHaveCount(1)
  await button(page, 'Camera').click()
  await phone.takePicture(PHOTO)
  await expect(photos).toHaveCount(2)
  // The older photo comes first, so this removes blurred.svg and keeps leak.svg, the one name
  // expected in the form.
  await button(page, 'Remove').first().click()
  await expect(photos).toHaveCount(1)
  await button(page, 'Repair order').click()
  await expect(page.getByText(/^leak/)).toBeVisible()
  // Checked after the kept photo is visible, because a form that had not yet taken over its files
  // would pass as well.
  await expect(page.getByText(/^(dropped|blurred)/)).toBeHidden()
})

test('a refused camera is told, a cancelled one is not, and a scanned word is searched for', async ({
  page,
}) => {
  const phone = await attachPhone(page)
  await logIn(page)
  await button(page, 'Start with a photo').click()
  // Cancelling must leave the button ready for another press, and the message read afterwards has
  // to be that of the refusal.
  await phone.cancelPicture()
  await button(page, 'Start with a photo').click()
  await phone.refusePicture()
  expect((await phone.answerDialog()).message).toMatch(/^Access to camera and local file system is required/)

  await button(page, 'Scan QR').click()
  await phone.cancelScan()
  await button(page, 'Scan QR').click()
  await phone.refuseScan()
  expect((await phone.answerDialog()).message).toMatch(/^Access to camera is required/)

  await button(page, 'Scan QR').click()
  // Plain words that are no tag address go to the search; an address such as the ones in the next
  // test opens its tag instead.
  await phone.scanCode('Guest lift')
  await expect(screenRows(page).filter({ hasText: 'Guest lift stops below the floor' })).toBeVisible()
})

test('a native host is told of the login, may answer out of order, and its scans open their tags', async ({
  page,
}) => {
  const host = await attachHost(page)
  await logIn(page)
  expect((await host.nextRequest('SET_AUTH')).payload).toMatchObject({ quivoraApp: 95 })

  // Both requests are open at once, and the camera is answered first although the scan was asked
  // for first. Each answer must find its own request, not the oldest one.
  await button(page, 'Scan QR').click()
  await button(page, 'Start with a photo').click()
  await (await host.nextRequest('OPEN_CAMERA')).answer('file:///host/photo.jpg')
  await expect(page.getByRole('dialog', { name: 'New entry' })).toBeVisible()
  await (await host.nextRequest('SCAN_QR')).answer({ type: 'QR_CODE', data: 'tag.vessup.example/lifts' })
  // The late scan wants to leave for the tag while the sheet still holds a photo, so the user is
  // asked before "Lifts" opens.
  await button(topDialog(page), 'Discard').click()
  await expect(screenTitle(page)).toHaveText('Lifts')

  await host.touchTag([15, 16], 'tag.vessup.example/room204')
  await expect(screenTitle(page)).toHaveText('Room 204')
})

test('a colleague’s work reaches the stream and the bell, and opening it marks it read', async ({
  page,
  phoneOf,
  server,
}) => {
  // Setting the length to 0 empties the array itself, so other holders of it see it empty too. The
  // bell counts below then include only what this test causes.
  for (const userID of [USER.reception, USER.technician]) inboxOf(server.demo, userID).length = 0
  await logIn(page, 'reception', '/repair/create/1/REPAIR')
  await pick(page, 'Type', 'No hot water')
  await titleField(page).fill('Shower stays cold')
  await button(page, 'Send').click()
  await expect(page.getByRole('heading', { name: 'Shower stays cold' })).toBeVisible()

  const technician = await phoneOf('technician')
  await expect(bell(technician)).toHaveAccessibleName('Notifications (1)')
  await technician.getByRole('tab', { name: 'Notifications' }).click()
  await expect(screenRows(technician)).toHaveText([/Shower stays cold/])
  await screenRows(technician).getByRole('button').click()
  await button(technician, 'Accept').click()
  await expect(button(technician, 'Complete')).toBeVisible()
  await technician.getByRole('textbox', { name: /comment/i }).fill('The mixer was stuck')
  await button(technician, 'Comment').click()
  await expect(technician.getByRole('listitem').getByText('The mixer was stuck')).toBeVisible()
  // After the reload the page has lost its own memory, so "Complete" can be offered only if the
  // acceptance was stored.
  await technician.reload()
  await button(technician, 'Complete').click()
  await expect(button(technician, 'Complete')).toBeHidden()

  await page.goto('/')
  // The technician commented and completed, yet the bell says 1: both belong to the same repair
  // and share one row in the list below.
  await expect(bell(page)).toHaveAccessibleName('Notifications (1)')
  // The newest event comes first, so the completion stands above the comment that was made before
  // it.
  await expect(screenRows(page).nth(0)).toContainText(/^Shower stays cold.*completed a repair\./)
  await expect(screenRows(page).nth(1)).toContainText(/commented on a repair.*The mixer was stuck/)

  await page.getByRole('tab', { name: 'Notifications' }).click()
  await expect(screenRows(page)).toHaveText([/Shower stays cold.*commented.*completed this/])
  await screenRows(page).getByRole('button').click()
  await expect(page.getByText('The mixer was stuck')).toBeVisible()
  // A string must match the whole name here, so this fails as long as a number still follows the
  // word.
  await expect(bell(page)).toHaveAccessibleName('Notifications')
})

test('the search finds items and members, narrows them, and keeps its word on the way back', async ({
  page,
}) => {
  await logIn(page)
  await page.getByRole('searchbox').fill('lift')
  await page.keyboard.press('Enter')
  await expect(screenRows(page).filter({ hasText: 'Guest lift stops below the floor' })).toBeVisible()
  await expect(screenRows(page).filter({ hasText: /Lift engineer/i })).toBeVisible()
  await expectAccessible(page)

  await page.getByRole('tab', { name: 'Repair' }).click()
  await expect(page).toHaveURL(/#!\/search\?q=lift&type=10$/)
  // The same count is expected again after going back, which shows that the filter survived the
  // visit to the repair and not just the search word.
  await expect(screenRows(page)).toHaveCount(2)
  await page.getByRole('button', { name: /Service lift door/ }).click()
  await expect(page).toHaveURL(/#!\/repair\/detail\//)
  await page.getByRole('banner').getByRole('button', { name: 'Back' }).click()
  await expect(screenRows(page)).toHaveCount(2)

  await page.goto('/#!/barcode/4006381333931')
  await expect(page.getByRole('searchbox')).toHaveValue('4006381333931')
  await expect(page.getByText('No results')).toBeVisible()
})
