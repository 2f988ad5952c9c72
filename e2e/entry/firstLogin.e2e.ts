/*
 * Plays through what the server asks of a member after the login: a newcomer's terms, picture,
 * PIN, e-mail and password, and the renewed privacy terms of others. The tests act through the
 * page and read or change the demo server's state directly, so they can end a session or demand
 * something between two taps. Lost connections and refusals are staged with routes, which must
 * stand before the tap that sends the request. Many of them apply once, so that the next try
 * reaches the demo server.
 */
import type { Page } from '@playwright/test'
import { memberOf } from '../../demo-server/hotel/hotel'
import { USER } from '../../demo-server/hotel/ids'
import { sessionsOf } from '../../demo-server/session/sessions'
import { enterPin, PICTURE, refuseOnce } from '../support/account'
import { endApp } from '../support/endApp'
import { button, field, heading } from '../support/locators'
import { attachPhone } from '../support/phone/fakePhone'
import { photo, pick, save, titleField } from '../support/taskForm'
import { expect, expectAccessible, logIn, submitLogin, test } from '../support/test'

/** Past the terms, to the picture. */
async function introduceOneself(page: Page): Promise<void> {
  // Expects the page to stand at the terms, one Continue after the login. The Accept that follows
  // answers what the first Continue brings up, and only then do the personal fields appear.
  await page.getByLabel('I accept the terms of use').check()
  await button(page, 'Continue').click()
  await button(page, 'Accept').click()
  await field(page, 'Gender identity').selectOption('Female')
  await field(page, 'Salutation').selectOption('Ms')
  await button(page, 'Continue').click()
}

test('a newcomer is led through every step, and refusals keep them there', async ({ page, server }) => {
  const next = () => button(page, 'Continue').click()
  await page.goto('/')
  await submitLogin(page, 'newcomer')
  await next()

  // The first Continue has led to the terms. This one is pressed with the box unchecked and has to
  // be refused.
  await next()
  await expect(page.getByRole('alert')).toHaveText('Please accept the terms to go on.')
  await expectAccessible(page)
  await introduceOneself(page)

  await expect(page.getByText('You do not have a picture yet')).toBeVisible()
  // The wait starts before the tap, since an event that fires earlier would be missed.
  const chooser = page.waitForEvent('filechooser')
  await button(page, 'Photos').click()
  await (await chooser).setFiles(PICTURE)
  await expect(page.getByRole('dialog')).toContainText('can see your picture: Hotel Lindenkai')
  await button(page, 'Accept').click()
  // Accepting the picture does not lead on by itself. The step stays, now without its hint, until
  // Continue is pressed.
  await expect(heading(page, 'Profile picture')).toBeVisible()
  await expect(page.getByText('You do not have a picture yet')).toBeHidden()
  await next()

  await enterPin(page, 'New pin', '2580')
  await enterPin(page, 'Repeat pin', '2580')
  await next()
  await expect(heading(page, 'E-mail settings')).toBeVisible()
  // The e-mail fields are left empty, and the step lets the newcomer pass all the same.
  await next()

  // Two things are wrong at once, the password and the PIN service, which shows the order of
  // saving. The first Finish stops at the PIN, with its message. The second gets the PIN through
  // and stops at the password.
  await field(page, 'Current password').fill('wrong')
  await field(page, 'New password').fill('harbour42')
  await field(page, 'Repeat password').fill('harbour42')
  await refuseOnce(page, 'user/changePin', { error_msg: 'The pin service is down.' })
  await button(page, 'Finish').click()
  await expect(page.getByRole('alert')).toHaveText('The pin service is down.')
  await button(page, 'Finish').click()
  await expect(page.getByRole('alert')).toHaveText('The old password is incorrect.')

  // The PIN has been taken by now, and must not be sent again.
  await refuseOnce(page, 'user/changePin')
  await field(page, 'Current password').fill('demo')
  const saving = page.waitForRequest('**/user/setImportantSettings')
  await button(page, 'Finish').click()
  // Compares only the named properties, so further settings in the request do not disturb the
  // test.
  expect((await saving).postDataJSON()).toMatchObject({
    showUserImage: { 1: true },
    notificationTime: '08:00',
  })
  await page.waitForURL(/#!\/home/)
  // Looks at the server's own record, since reaching home alone would not prove that PIN, password
  // and picture were stored.
  expect(memberOf(server.demo, USER.newcomer)).toMatchObject({
    pin: '2580',
    password: 'harbour42',
    record: { gender: 'female', image: expect.stringContaining('images/member/') },
  })
})

test('a newcomer whose phone ends the app behind the camera goes on where they were', async ({
  page,
  server,
}) => {
  // The phone is attached before the page loads, so that the app already starts on it. The later
  // runs below keep the same order.
  await attachPhone(page)
  await page.goto('/')
  await submitLogin(page, 'newcomer')
  await button(page, 'Continue').click()
  await introduceOneself(page)
  // The app is ended while the camera is still open, so no picture has come back to this run.
  await button(page, 'Take picture').tap()

  // Returns the page of the next app run. From here on the steps must use it, as the old page
  // stands for the ended app.
  const next = await endApp(page)
  const phone = await attachPhone(next)
  await next.goto('/')
  await submitLogin(next, 'newcomer')
  // The second login leads straight to the picture: terms, gender and salutation are not asked for
  // again.
  await expect(heading(next, 'Profile picture')).toBeVisible()
  // The picture that the first run had asked for is delivered to the second.
  await phone.handOverPicture(photo('me.svg'))
  await phone.answerDialog('Accept')
  await button(next, 'Continue').click()
  await enterPin(next, 'New pin', '2580')
  await enterPin(next, 'Repeat pin', '2580')
  await button(next, 'Continue').click()
  await field(next, 'E-mail').fill('lina@lindenkai.example')

  // The PIN is not kept, and so asked for again.
  const last = await endApp(next)
  await attachPhone(last)
  await last.goto('/')
  await submitLogin(last, 'newcomer')
  await enterPin(last, 'New pin', '2580')
  await enterPin(last, 'Repeat pin', '2580')
  await button(last, 'Continue').click()
  await expect(field(last, 'E-mail')).toHaveValue('lina@lindenkai.example')
  // Only the address itself is tested as kept. The repetition is typed again.
  await field(last, 'Repeat e-mail').fill('lina@lindenkai.example')
  await button(last, 'Continue').click()
  await field(last, 'Current password').fill('demo')
  await field(last, 'New password').fill('harbour42')
  await field(last, 'Repeat password').fill('harbour42')
  await button(last, 'Finish').click()
  await last.waitForURL(/#!\/home/)
  // The record brings three runs together: the gender from the first, the picture from the second,
  // and the address typed in the second and confirmed in the third.
  expect(memberOf(server.demo, USER.newcomer).record).toMatchObject({
    gender: 'female',
    email: 'lina@lindenkai.example',
    image: expect.stringContaining('images/member/'),
  })
})

test('first settings whose answer was lost are finished by themselves', async ({ page }) => {
  await page.goto('/')
  await submitLogin(page, 'newcomer')
  const next = () => button(page, 'Continue').click()
  await next()
  await introduceOneself(page)
  // Goes past the picture without choosing one. The second of the two calls further down does the
  // same with the e-mail settings.
  await next()
  await enterPin(page, 'New pin', '2580')
  await enterPin(page, 'Repeat pin', '2580')
  await next()
  await next()
  await field(page, 'Current password').fill('demo')
  await field(page, 'New password').fill('harbour42')
  await field(page, 'Repeat password').fill('harbour42')
  // The request does reach the server and is carried out there, and only its answer is dropped. To
  // the app this looks like a dead connection, although everything is saved.
  await page.route('**/user/setImportantSettings', (route) => route.fetch().then(() => route.abort()), {
    times: 1,
  })
  await button(page, 'Finish').click()
  await page.waitForURL(/#!\/home/)
  // Home was reached with a single Finish, so no doubt about the outcome may remain on the screen.
  await expect(page.getByText('this may have been saved')).toBeHidden()
})

test('the privacy terms can be skipped, come back, and stay away once accepted', async ({ page }) => {
  await page.goto('/')
  await submitLogin(page, 'privacy')
  await expect(page.getByText('You can skip this until')).toBeVisible()
  await expectAccessible(page)
  await button(page, 'Skip').click()
  await page.waitForURL(/#!\/home/)

  // Skipping holds for the running app only, so a new start asks again.
  await page.reload()
  await expect(heading(page, 'Privacy agreement')).toBeVisible()
  await page.reload()
  // The first Accept is lost on the way. Its message has to be dismissed with OK before the second
  // Accept can reach the server.
  await page.route('**/user/reconfirmPrivacy', (route) => route.abort(), { times: 1 })
  await button(page, 'Accept').click()
  await button(page, 'OK').click()
  await button(page, 'Accept').click()
  await page.waitForURL(/#!\/home/)

  // The acceptance must last beyond this run: the new start goes to home without showing the
  // terms.
  await page.reload()
  await expect(page.getByRole('banner')).toContainText('Home')
})

test('a session that ends while the terms are read leads back to the login', async ({ page, server }) => {
  await page.goto('/')
  await submitLogin(page, 'privacy')
  await expect(heading(page, 'Privacy agreement')).toBeVisible()
  // The page knows nothing of this yet. Accept is the request that finds the session gone, so the
  // acceptance is not stored and the terms return after the next login.
  sessionsOf(server.demo).clear()
  await button(page, 'Accept').click()
  await submitLogin(page, 'privacy')
  await expect(heading(page, 'Privacy agreement')).toBeVisible()
})

test('a request refused for the privacy terms is sent again from where the member was', async ({ page }) => {
  await logIn(page, 'reception', '/user')
  await expect(page.getByRole('link', { name: /Helena Brandt/ })).toBeVisible()
  // It is the reason in the body that tells the app to show the terms, where a 401 could also mean
  // an ended session.
  const refusal = { status: 401, json: { reason: 'reconfirmPrivacy' } }
  await page.route('**/zub/userslisting', (route) => route.fulfill(refusal), { times: 1 })
  await page.getByRole('searchbox').fill('novak')
  await page.keyboard.press('Enter')

  await expect(heading(page, 'Privacy agreement')).toBeVisible()
  // Skip is offered at a login, but not here, where a request waits for the acceptance.
  await expect(button(page, 'Skip')).toBeHidden()
  // Only a successful answer to a request with the search text counts, so neither the refused one
  // nor another read can satisfy the wait.
  const resent = page.waitForResponse(
    (answer) => answer.ok() && /novak/.test(answer.request().postData() ?? ''),
  )
  await button(page, 'Accept').click()
  await resent
  await expect(page).toHaveURL(/#!\/user\?search=novak$/)
})

test('a start that cannot check its session learns of the terms from the reads that are refused', async ({
  page,
  server,
}) => {
  await logIn(page, 'reception')
  // Set after the login, which therefore passes without the terms. With the session check failing
  // for good, only the refused reads can bring them up.
  memberOf(server.demo, USER.reception).followUp = 'reconfirmPrivacy'
  await page.route('**/user/sessionInfo.json', (route) => route.abort())
  await page.reload()
  await button(page, 'Accept').click()
  await expect(heading(page, 'Privacy agreement')).toBeHidden()
  await expect(page).toHaveURL(/#!\/home/)
  await expect(page.getByRole('main').getByRole('listitem').first()).toBeVisible()
})

test('a save refused for the privacy terms keeps its form, which hears how it ends', async ({ page }) => {
  await logIn(page, 'reception', '/repair/create/1/REPAIR')
  await pick(page, 'Location', 'Room 204')
  await pick(page, 'Type', 'No hot water')
  // Taken from the front, one for each request: the first save meets the 401 and brings the terms,
  // the one repeated after Accept meets the 500, and from the third on the list is empty and the
  // server answers.
  const refusals = [
    { status: 401, json: { reason: 'reconfirmPrivacy' } },
    { status: 500, json: {} },
  ]
  await page.route('**/tasks2/edit', (route) => {
    const refusal = refusals.shift()
    return refusal ? route.fulfill(refusal) : route.continue()
  })
  await button(page, 'Send').click()

  await expect(heading(page, 'Privacy agreement')).toBeVisible()
  await expectAccessible(page)
  const alerts: string[] = []
  // Has to be in place before Accept is pressed. Once a listener exists, Playwright no longer
  // closes native dialogs by itself, and an unanswered one would block the page.
  page.on('dialog', (dialog) => {
    alerts.push(dialog.message())
    void dialog.accept()
  })
  await button(page, 'Accept').click()
  await expect.poll(() => alerts).toEqual([expect.stringContaining('saving the entry failed')])
  // The form has survived both the terms and the failed save, so the entry can be sent again
  // without being filled in anew.
  await expect(titleField(page)).toHaveValue('No hot water in Room 204')

  await save(page)
  await expect(heading(page, 'No hot water in Room 204')).toBeVisible()
})

test('a detour to the first settings retries a failed read, and does not circle when nothing is asked', async ({
  page,
}) => {
  await logIn(page, 'reception')
  // The settings fail once, the listing until it is unrouted. The first refusal of the listing
  // thus leads to a detour that fails. After Try again the settings are read, ask for nothing, and
  // the listing is refused a second time, where the app must stop and offer Try again instead of
  // taking the detour once more.
  await page.route('**/user/importantSettings.json*', (route) => route.abort(), { times: 1 })
  await page.route('**/zub/userslisting', (route) =>
    route.fulfill({ status: 401, json: { success: false, reason: 'importantSettings required' } }),
  )
  await page.goto('/#!/user')
  await expect(button(page, 'Logout')).toBeVisible()
  // Awaited from before the tap, so that the button seen next is the one after the second refusal
  // and not the one just pressed.
  const refusedAgain = page.waitForResponse('**/zub/userslisting')
  await button(page, 'Try again').click()
  await refusedAgain
  await expect(button(page, 'Try again')).toBeVisible()

  await page.unroute('**/zub/userslisting')
  await button(page, 'Try again').click()
  await expect(page.getByRole('link', { name: /Helena Brandt/ })).toBeVisible()
})
