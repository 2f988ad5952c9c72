/*
 * Checks the directory of members and the settings that belong to an account: profile, picture,
 * language, absence, password, PIN, push and e-mail. Many tests make a request fail on purpose, by
 * refusing, holding or aborting it or by losing its answer, and then watch that the form keeps
 * what was typed and can be sent again. Such a failure is set up just before the step that sends
 * the request. Changes to the demo server's data come before the login, so that the app loads with
 * them, and results are read back from the same data.
 */
import { preferencesOf } from '../../demo-server/account/preferences'
import { dayFromToday } from '../../demo-server/clock'
import { memberOf, zubOf } from '../../demo-server/hotel/hotel'
import { GROUP, USER, ZUB } from '../../demo-server/hotel/ids'
import { referenceOf } from '../../demo-server/reference/seed'
import { enterPin, PICTURE, refuseOnce } from '../support/account'
import { holdNext } from '../support/holdNext'
import { button, field, topDialog } from '../support/locators'
import { hearOfLostAnswer, loseAnswer } from '../support/lostAnswer'
import { attachPhone } from '../support/phone/fakePhone'
import { tryFailedReadsAgain } from '../support/retries'
import { expect, expectAccessible, logIn, test } from '../support/test'

const profileOf = (userID: number) => `/settings/profileSettings?userID=${userID}`

test('the directory pages, survives a failed page, searches, and leads to a member', async ({ page }) => {
  let hasFailed = false
  await page.route('**/zub/userslisting', (route) => {
    // Lets everything pass but the first request for page two. That one sets the flag and is
    // aborted, so "Try again" gets through with the same request.
    if (hasFailed || !route.request().postData()?.includes('"pageNumber":2')) return route.continue()
    hasFailed = true
    return route.abort()
  })
  await logIn(page, 'manager', '/user')
  const rows = page.getByRole('main').getByRole('listitem')
  await expect(rows).toHaveCount(25)
  await expectAccessible(page)

  // Two characters are one short of the minimum, so the member is told so and the full list stays,
  // ready for the paging that follows.
  await page.getByRole('searchbox').fill('no')
  await page.keyboard.press('Enter')
  await expect(page.getByText('Please type at least 3 characters.')).toBeVisible()
  // Bringing the last row into view is what asks for the next page, and that request is the one to
  // fail.
  await rows.last().scrollIntoViewIfNeeded()
  await button(page, 'Try again').click()
  // The 25 rows of the first page and 24 more from the second, with none lost or doubled by the
  // failed attempt.
  await expect(rows).toHaveCount(49)

  await page.getByRole('searchbox').fill('novak')
  await page.keyboard.press('Enter')
  await expect(rows).toHaveCount(1)
  await page.getByRole('link', { name: /Marek Novak/ }).click()
  await expect(page.getByText('marek.novak@hotel.example')).toBeVisible()
  // Looks for a sentence about the member: the name, at least one more word, and a full stop at
  // the end.
  await expect(page.getByText(/^Marek Novak \w.*\.$/).first()).toBeVisible()
  await expectAccessible(page)

  await button(page, 'Back').click()
  await expect(page.getByRole('searchbox')).toHaveValue('novak')
  await expect(rows).toHaveCount(1)
})

test('a crafted member ID reaches no request', async ({ page }) => {
  await logIn(page)
  const asked: string[] = []
  page.on('request', (request) => asked.push(request.url()))
  // %3F and %26 are an encoded question mark and ampersand. Decoded and put into a request, the
  // first ID would make it a call to user/logout.
  for (const address of ['/user/detail/logout%3F', '/settings/profileSettings?userID=1%26x']) {
    await page.goto(`/#!${address}`)
    await expect(page.getByText('Unknown user')).toBeVisible()
  }
  // Looked at only after the page has said that the user is unknown, when it is done with the
  // address.
  expect(asked.filter((url) => /user\/(logout|settings)/.test(url))).toEqual([])
})

test('a member crops a new picture, changes their name, and is told of a refusal', async ({
  page,
  server,
}) => {
  await logIn(page, 'reception', '/settings')
  await page.getByRole('link', { name: /Profile settings/ }).click()
  const chooser = page.waitForEvent('filechooser')
  await button(page, 'Photos').click()
  // Cropping needs the picture on the server, so the answer to the upload is awaited before the
  // button is used.
  const uploaded = page.waitForResponse('**/user/image/add')
  await (await chooser).setFiles(PICTURE)
  await uploaded
  await button(page, 'Crop image').click()
  await button(page.getByRole('dialog'), 'Save').click()
  await expect(page.locator('img[src*=cropped]')).toBeVisible()
  await expectAccessible(page)

  await page.getByLabel('Surname').fill('Berg')
  await button(page, 'Save').click()
  // A changed surname changes the login name too, so the form asks first. Cancelling must leave
  // the stored name as it was.
  await expect(page.getByRole('dialog')).toContainText('Login name changed to: Jonas Berg')
  await button(page, 'Cancel').click()
  expect(memberOf(server.demo, USER.reception).record.name).toBe('Jonas Weller')

  await refuseOnce(page, 'user/changeUserSettings', { errors: ['Not now.', 'Try later.'] })
  await button(page, 'Save').click()
  await button(page, 'Confirm').click()
  // Several messages from the server are joined into one alert, parted by a space.
  await expect(page.getByRole('alert')).toHaveText('Not now. Try later.')
  // Nothing is typed again: the form has kept the new name through the refusal.
  await button(page, 'Save').click()
  await button(page, 'Confirm').click()
  await expect(page.getByRole('heading', { name: 'Jonas Berg' })).toBeVisible()
  await expect(page.getByRole('main').locator('img[src*=member]').first()).toBeVisible()
})

test('a change of language shows without a reload, and so does the way back to the default', async ({
  page,
}) => {
  await logIn(page, 'reception')
  let reloads = 0
  // Attached after the login, whose own load must not count. A goto that changes only the part
  // after the # loads no document, so the count stays at 0 unless the app reloads itself.
  page.on('load', () => reloads++)

  for (const [language, firstTab] of [
    ['English (Vorlane)', 'Activity Stream'],
    ['Default', 'Activitystream'],
  ] as const) {
    await page.goto(`/#!${profileOf(USER.reception)}`)
    await page.getByRole('button', { name: /Language and app/ }).click()
    await field(page, 'Language').selectOption(language)
    await button(page, 'Save').click()
    // The form leads to the member's page once it has saved. Going on earlier could show the
    // stream in the old language.
    await expect(page).toHaveURL(/user\/detail\/2/)
    await page.goto('/#!/home')
    await expect(page.getByRole('tab', { selected: true })).toHaveText(firstTab)
  }
  expect(reloads).toBe(0)
})

test('whoever will be absent is no substitute of their own', async ({ page, server }) => {
  const { absences } = referenceOf(server.demo)
  // An absence from tomorrow to the third day from now, with nobody standing in yet.
  absences.set(USER.reception, { startTime: dayFromToday(1), endTime: dayFromToday(3), standInList: [] })
  await logIn(page, 'reception', profileOf(USER.reception))
  await button(page, /^Absence/).click()
  await button(page, 'Substitutes').click()
  const search = topDialog(page).getByRole('searchbox')
  const offered = (name: string) => topDialog(page).getByText(name, { exact: true })
  await search.fill('Marek Novak')
  // Shows first that the search does offer colleagues, so a missing name further down means
  // something.
  await expect(offered('Marek Novak')).toBeVisible()
  await search.fill('Jonas Weller')
  // Waits until the earlier hit is gone. Only then does the list belong to the second search, and
  // the member's own name is missing for the right reason.
  await expect(offered('Marek Novak')).toBeHidden()
  await expect(offered('Jonas Weller')).toBeHidden()
})

test("the zub's locked and hidden fields cannot be changed, and a hidden address outlasts a save", async ({
  page,
  server,
}) => {
  const member = memberOf(server.demo, USER.technician)
  // The lock on the surname is set up together with memberships that count as synced.
  for (const membership of member.memberships) membership.isSynced = true
  const city = zubOf(server.demo, ZUB.city)
  city.userProfileRestrictions = { lockedProfileFields: { surName: true } }
  // Spreads the settings there are, so that only the hidden fields are added.
  city.settings = { ...city.settings, hideProfileInfos: { hideEmail: true, hideBirthDate: true } }
  await logIn(page, 'manager', profileOf(USER.technician))
  await expect(field(page, 'Surname')).toBeDisabled()
  await page.getByRole('button', { name: /Contact and dates/ }).click()
  await field(page, 'Phone').fill('555 0142')
  await expect(field(page, 'Birthday')).toBeDisabled()
  await expect(field(page, 'E-mail')).toBeHidden()

  const saving = page.waitForRequest('**/user/changeUserSettings')
  await button(page, 'Save').click()
  // The form never had the hidden address, so it sends "N/A" in its place, next to the phone
  // number that was really changed.
  expect((await saving).postDataJSON()).toMatchObject({ email: 'N/A', telefon: '555 0142' })
})

test('a new external member gets their restrictions and a welcome', async ({ page, server }) => {
  const city = zubOf(server.demo, ZUB.city)
  // Changes the server's own record of the zub and keeps the products it already has.
  Object.assign(city, { products: [...city.products, 'welcomeMessage', 'handovers'], welcomeTemplate: 1 })
  // The address already says which groups to suggest, so "Kitchen" is offered without a department
  // being typed.
  await logIn(page, 'manager', '/settings/profileSettings?suggestGroupsBy=kitchen')
  await page.getByLabel('First name').fill('Ada')
  await page.getByLabel('Surname').fill('Quist')
  await field(page, 'Gender identity').selectOption('Female')
  await field(page, 'Salutation').selectOption('Ms')
  await button(page, 'Kitchen').click()
  await button(page, 'Generate password').click()
  await page.getByRole('button', { name: /External access/ }).click()
  await field(page, 'External').click()
  await field(page, 'Lock Repairs').check()
  await button(page, 'Save').click()

  const welcome = field(page, 'Your own words')
  await welcome.fill('Glad you are here')
  // Only the first registration fails. The member is not created then, and the same form has to
  // serve for the second attempt.
  await page.route('**/user/register', (route) => route.fulfill({ json: { success: false } }), { times: 1 })
  await button(page, 'Send').click()
  await expect(page.getByText(/^Something went wrong changing the settings/)).toBeVisible()
  // A tap right after the other would be dropped.
  await expect(async () => {
    await button(page, 'Save').click()
    await expect(welcome).toHaveValue('Glad you are here', { timeout: 500 })
  }).toPass()
  const registering = page.waitForRequest('**/user/register')
  await button(page, 'Send').click()
  // "Lock Repairs" goes out as noRepair in the list under isExternal, and the welcome text travels
  // with the registration.
  expect((await registering).postDataJSON()).toMatchObject({
    isExternal: ['noRepair'],
    sendWelcomeMessage: true,
    customWelcomeMessageInfos: { text: 'Glad you are here' },
  })
  await expect(page.getByRole('heading', { name: 'Ada Quist' })).toBeVisible()
  await expect(page.getByRole('main').getByText('External', { exact: true })).toBeVisible()
})

test('password and PIN change, and the session goes on with the new token', async ({ page, server }) => {
  await logIn(page, 'reception', profileOf(USER.reception))
  // The pattern fits both the sheet for the password and the one for the PIN, so one locator
  // serves for either.
  const sheet = page.getByRole('dialog', { name: /^Change/ })
  await button(page, 'Change password').click()
  await field(sheet, 'Current password').fill('wrong')
  await field(sheet, 'New password').fill('harbour42')
  await field(sheet, 'Repeat password').fill('harbour42')
  await button(sheet, 'Save').click()
  await expect(sheet.getByRole('alert')).toHaveText('The old password is incorrect.')
  await expectAccessible(page)
  // Only the wrong field is filled in anew; the sheet has kept the new password and its
  // repetition.
  await field(sheet, 'Current password').fill('demo')
  await button(sheet, 'Save').click()
  await expect(sheet).toBeHidden()

  await button(page, 'Change pin').click()
  // The PIN is changed with the password set a moment ago, which proves that the new one counts
  // and that the session has outlived the change.
  await field(sheet, 'Current password').fill('harbour42')
  await enterPin(page, 'New pin', '2580')
  await enterPin(page, 'Repeat pin', '2580')
  await button(sheet, 'Save').click()
  await expect(sheet).toBeHidden()
  expect(memberOf(server.demo, USER.reception).pin).toBe('2580')
})

test('a new password is refused aloud, also once its sheet has been put away', async ({ page }) => {
  await logIn(page, 'reception', profileOf(USER.reception))
  await button(page, 'Change password').click()
  const sheet = page.getByRole('dialog', { name: 'Change password' })
  await field(sheet, 'Current password').fill('wrong')
  await field(sheet, 'New password').fill('harbour42')
  await field(sheet, 'Repeat password').fill('harbour42')
  // Set up before the tap. The request then waits until release, so the sheet can be put away
  // while the answer is still due.
  const request = await holdNext(page, '**/user/changePassword')
  await button(sheet, 'Save').click()
  await request.sent
  await page.goBack()
  await expect(sheet).toBeHidden()
  await request.release()
  // The sheet is gone by now, so the refusal has to show on the page itself.
  await expect(page.getByText('The old password is incorrect.')).toBeVisible()
})

test('a changed password whose answer was lost leaves the member in the app', async ({ page, server }) => {
  await logIn(page, 'reception', `/settings/profileSettings?userID=${USER.reception}`)
  await button(page, 'Change password').click()
  const sheet = page.getByRole('dialog')
  await field(sheet, 'Current password').fill('demo')
  await field(sheet, 'New password').fill('harbour42')
  await field(sheet, 'Repeat password').fill('harbour42')
  // The server does change the password, but the page never hears of it. With the session request
  // aborted as well it cannot find out either, and can only say that the change may have been
  // saved.
  await loseAnswer(page, 'user/changePassword')
  await page.route('**/user/sessionInfo.json', (route) => route.abort())
  await button(sheet, 'Save').click()
  await expect(page.getByText('this may have been saved')).toBeVisible()
  await page.unroute('**/user/sessionInfo.json')
  // Now that the session can be read again, the app finds out that the change went through and
  // closes the sheet by itself.
  await tryFailedReadsAgain(page)
  await expect(page.getByText('The password has been changed.')).toBeVisible()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  expect(memberOf(server.demo, USER.reception).password).toBe('harbour42')

  await page.goto('/#!/settings/pushNotifications')
  // One more save after the change shows that the member is still logged in.
  await field(page, 'Sound').click()
  await expect.poll(() => preferencesOf(server.demo, USER.reception).push.sound).toBe(false)
})

test('a PIN that is entered after a lost answer is not taken for the one that was sent', async ({
  page,
  server,
}) => {
  await logIn(page, 'reception', profileOf(USER.reception))
  await button(page, 'Change pin').click()
  const sheet = page.getByRole('dialog', { name: 'Change pin' })
  await field(sheet, 'Current password').fill('demo')
  async function enter(pin: string): Promise<void> {
    await enterPin(page, 'New pin', pin)
    await enterPin(page, 'Repeat pin', pin)
  }
  // The sheet demands the PIN twice, and both entries have to agree before it can be sent.
  await enter('2580')
  await loseAnswer(page, 'user/changePin')
  await page.route('**/user/sessionInfo.json', (route) => route.abort())
  await button(sheet, 'Save').click()
  await hearOfLostAnswer(page)
  // The server holds 2580 by now, while the sheet holds 1379. When the app learns that the sent
  // PIN was saved, it must not close the sheet as if that were the one just entered.
  await enter('1379')
  await page.unroute('**/user/sessionInfo.json')
  const finding = page.waitForResponse('**/user/checkPin')
  await tryFailedReadsAgain(page)
  // The check of the first PIN has to be answered before the second is saved, or the test would
  // not meet the case it is about.
  await finding
  await button(sheet, 'Save').click()
  await expect(sheet).toBeHidden()
  expect(memberOf(server.demo, USER.reception).pin).toBe('1379')
})

test('a locked-out member sets a new PIN from the lock', async ({ page }) => {
  await logIn(page, 'pin')
  // For this member a reload brings up the lock, from which the new PIN is set.
  await page.reload()
  await button(page, 'Set new pin').click()
  await field(page, 'Current password').fill('demo')
  await enterPin(page, 'New pin', '2580')
  await enterPin(page, 'Repeat pin', '2580')
  await button(page, 'Save').click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('an administrator creates a member and resets their password', async ({ page, server }) => {
  await logIn(page, 'manager', '/user')
  await button(page, 'New member').click()
  await page.getByLabel('First name').fill('Ada')
  await page.getByLabel('Surname').fill('Quist')
  await field(page, 'Gender identity').selectOption('Female')
  await field(page, 'Salutation').selectOption('Ms')
  await button(page, 'Generate password').click()
  await button(page, 'Save').click()
  // A member needs at least one group, and everything else is already filled in. The department
  // typed next brings up a matching group to choose.
  await expect(page.getByRole('alert')).toHaveText('Please choose at least one group.')
  await field(page, 'Department').fill('Kitchen')
  await button(page, 'Kitchen').click()
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'Ada Quist' })).toBeVisible()
  // Kept because the test leaves the page: going back must lead to the directory and not into the
  // form that has just been saved.
  const memberPage = page.url()
  await button(page, 'Back').click()
  await expect(page).toHaveURL(/#!\/user(\?|$)/)
  await page.goto(memberPage)

  await page.getByRole('link', { name: 'Edit' }).click()
  await button(page, 'Reset password').click()
  const sheet = page.getByRole('dialog')
  await field(sheet, 'New password').fill('harbour42')
  await field(sheet, 'Repeat password').fill('harbour42')
  await button(sheet, 'Save').click()
  // Both gaps are told at once, in this order, and no third message may appear.
  await expect(sheet.getByRole('alert')).toHaveText(['Please give a reason.', 'Please confirm this.'])
  await field(sheet, 'Reason').fill('Lost the note')
  await sheet.getByRole('checkbox').check()
  await refuseOnce(page, 'user/resetPassword')
  await button(sheet, 'Save').click()
  await expect(sheet.getByRole('alert')).toContainText('unexpected error')
  // The refused sheet stays open with its entries, so a second tap is enough.
  await button(sheet, 'Save').click()
  await expect(sheet).toBeHidden()
  // 51 is the ID the demo server gave the member created above. The test does not read it from the
  // page, so the number has to agree with how the server counts.
  expect(memberOf(server.demo, 51)).toMatchObject({ password: 'harbour42', groupIDs: [GROUP.kitchen] })
})

test('push and e-mail settings are saved, and a refused change springs back', async ({ page, server }) => {
  // Taken once and compared later, so the polls see a change only because the server writes into
  // these same objects.
  const { push, mail } = preferencesOf(server.demo, USER.manager)
  await logIn(page, 'manager', '/settings/pushNotifications')
  await refuseOnce(page, 'pushService/updatePushSettings')
  await field(page, 'Sound').click()
  await button(page, 'OK').click()
  // The switch had moved with the tap; after the refusal it is back on, as it was.
  await expect(field(page, 'Sound')).toBeChecked()
  await button(page, 'Sun').click()
  await field(page, 'Silberbucht Resort').click()
  // Sunday is day 7 here, and Saturday is checked to have stayed on. Tapping the zub puts its ID 2
  // on the list of muted ones.
  await expect
    .poll(() => push)
    .toMatchObject({ sound: true, muteZubs: [2], timer: { weekdays: { 6: true, 7: false } } })
  await expectAccessible(page)

  await page.goto('/#!/settings/emailSettings')
  await field(page, 'E-mail').fill('helena@lindenkai.example')
  await field(page, 'Repeat e-mail').fill('helena@lindenkai.example')
  await field(page, 'Comments').first().click()
  await field(page, 'Plain text only').click()
  await expect.poll(() => mail).toMatchObject({ htmlFormat: false, Tasks: { comments: true } })
  await refuseOnce(page, 'user/changeEmail')
  await button(page, 'Save').click()
  await button(page, 'OK').click()
  // The refused address must not be shown as the current one. Both fields keep what was typed, so
  // the next save needs no new entry.
  await expect(page.getByText('Current address: helena.brandt@hotel.example')).toBeVisible()

  await button(page, 'Save').click()
  // The repetition goes away once the new address is saved, which is the sign that the record can
  // be read.
  await expect(field(page, 'Repeat e-mail')).toBeHidden()
  expect(memberOf(server.demo, USER.manager).record.email).toBe('helena@lindenkai.example')
})

test('the settings tell support the build and where the app came from', async ({ page }) => {
  // The phone is told which app installed this one; the page has to name that source after the
  // version and the build.
  await attachPhone(page, { installer: 'com.example.files' })
  await logIn(page, 'reception', '/settings')
  await expect(page.getByRole('main')).toContainText(
    /3\.12\.8 \(300203\).*APK file installation.*com\.example\.files/,
  )
})
