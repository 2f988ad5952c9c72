/*
 * Checks the lock that covers the app after a restart or a longer absence until a PIN or password
 * is confirmed. A typical test logs in, reloads the page or resumes the fake phone, then taps on
 * the lock and looks at what lies beneath. Changes to the demo server are made after the login, so
 * that the login itself passes undisturbed and the lock is the first to meet them. Absences are
 * simulated with the page's clock, which must be installed before time is moved on.
 */
import type { Page } from '@playwright/test'
import { memberOf, zubOf } from '../../demo-server/hotel/hotel'
import { USER, ZUB } from '../../demo-server/hotel/ids'
import { sessionsOf } from '../../demo-server/session/sessions'
import { enterPin, PICTURE } from '../support/account'
import { awaitRequests } from '../support/awaitRequests'
import { chooseOption } from '../support/dialogs'
import { button, heading } from '../support/locators'
import { attachPhone } from '../support/phone/fakePhone'
import { item } from '../support/screens'
import { expect, expectAccessible, logIn, submitLogin, test } from '../support/test'

/**
 * A locator searches anew whenever it is used, so one taken before a reload still finds the lock
 * of the next run.
 */
const lockOf = (page: Page) => page.getByRole('dialog', { name: /to unlock/ })

/**
 * Presses the keys one by one and only inside the lock. A click waits until its target can really
 * be hit, so this fails when something else lies on top.
 */
async function tap(page: Page, ...keys: string[]) {
  for (const name of keys) await lockOf(page).getByRole('button', { name, exact: true }).click()
}

test('a restart locks the app until the server has confirmed the PIN', async ({ page }) => {
  await logIn(page, 'pin')
  await page.reload()
  const lock = lockOf(page)
  await expect(lock).toContainText('Viktor Sorin')
  await expectAccessible(page)

  // Escape must not lift the lock, as the taps on it that follow would otherwise find nothing.
  await page.keyboard.press('Escape')
  await tap(page, '9', '9', '9', '9', 'Confirm')
  await expect(lock.getByRole('alert')).toHaveText('Your pin code was incorrect')

  await page.route('**/user/checkPin', (route) => route.abort(), { times: 1 })
  // The fourth digit of the right PIN sends it without Confirm. After the lost connection it is
  // therefore enough to delete that digit and type it again.
  await tap(page, '1', '2', '3', '4')
  await expect(lock.getByRole('alert')).toContainText('Your internet connection failed!')

  await tap(page, 'Delete', '4')
  await expect(lock).toBeHidden()
})

test('where the first settings are due before the server checks a PIN, the password opens the lock to them', async ({
  page,
  server,
}) => {
  await logIn(page, 'pin')
  await page.reload()
  await expect(lockOf(page)).toBeVisible()
  // Demanded only now, with the app already locked. The PIN check is refused throughout, so the
  // lock cannot open by PIN and the way leads through the password.
  memberOf(server.demo, USER.pin).followUp = 'acceptionRequired'
  await page.route('**/user/checkPin', (route) =>
    route.fulfill({ status: 401, json: { reason: 'importantSettings required' } }),
  )
  await tap(page, '1', '2', '3', '4')
  await expect(heading(page, 'Your session has ended')).toBeVisible()
  await submitLogin(page, 'pin')
  await expect(heading(page, 'Welcome to the team')).toBeVisible()
  await expect(lockOf(page)).toBeHidden()
})

test('what the server asks of the member waits behind the lock, at a restart and under it', async ({
  page,
  server,
}) => {
  const phone = await attachPhone(page)
  // With this setting a short absence is enough to lock, whereas the tests that leave it alone let
  // six minutes pass.
  zubOf(server.demo, ZUB.city).settings.mobilePinExpiration = '0'
  const member = memberOf(server.demo, USER.pin)
  await logIn(page, 'pin')
  member.followUp = 'acceptionRequired'
  // The start is aimed at the very address of the first settings, and even so only the lock may
  // show.
  await page.goto('/#!/importantSettings')
  await page.reload()
  await expect(lockOf(page)).toBeVisible()
  await expect(page.getByRole('dialog')).toHaveCount(1)
  await expect(heading(page, 'Welcome to the team')).toBeHidden()
  await tap(page, '1', '2', '3', '4')
  await expect(heading(page, 'Welcome to the team')).toBeVisible()

  // Once nothing is asked any more, the same restart ends in the unlocked app. From there the
  // second demand is made while the app is in use.
  delete member.followUp
  await page.reload()
  await tap(page, '1', '2', '3', '4')
  await expect(lockOf(page)).toBeHidden()
  member.followUp = 'reconfirmPrivacy'
  // Registered before the phone resumes, because the refusal may arrive right after it.
  const refused = page.waitForResponse((answer) => answer.status() === 401)
  await page.clock.install()
  await page.clock.fastForward(6000)
  await phone.resume()
  await refused
  // Whichever came first, the lock is the one that can be tapped.
  await tap(page, '1', '2', '3', '4')
  await expect(heading(page, 'Privacy agreement')).toBeVisible()
})

test('a phone left lying locks on its return, and takes the password from a member without a PIN', async ({
  page,
}) => {
  const phone = await attachPhone(page)
  // Installed before the login, so that the times the app notes from then on come from the clock
  // that is moved later.
  await page.clock.install()
  await logIn(page, 'nopin')
  const lock = lockOf(page)

  await page.clock.fastForward('06:00')
  await phone.resume()
  await expect(lock.getByRole('button', { name: 'Use pin' })).toBeHidden()
  // The back key must leave the lock standing. The password is typed into it right afterwards.
  await phone.pressBack()

  await lock.getByLabel('Password', { exact: true }).fill('not the password')
  await tap(page, 'Confirm')
  await expect(lock.getByRole('alert')).toHaveText('Wrong password')
  await lock.getByLabel('Password', { exact: true }).fill('demo')
  await tap(page, 'Confirm')
  await expect(lock).toBeHidden()
})

test('whoever has just logged in where a session has ended is not asked for more, a colleague neither', async ({
  page,
  server,
}) => {
  const phone = await attachPhone(page)
  await page.clock.install()
  await logIn(page, 'nopin')
  // The first round logs in the same member again, the second a colleague on the same phone. Six
  // minutes have passed both times, yet a fresh login must not be followed by the lock.
  for (const login of ['nopin', 'pin']) {
    // A request still under way could meet the cleared sessions first and bring up the login
    // before the phone resumes.
    await awaitRequests(page)
    sessionsOf(server.demo).clear()
    await page.clock.fastForward('06:00')
    await phone.resume()
    await expect(heading(page, 'Your session has ended')).toBeVisible()
    await submitLogin(page, login)
    await expect(button(page, 'New entry')).toBeVisible()
    await expect(page.getByRole('dialog')).toHaveCount(0)
  }
  // For a colleague the app starts anew, which is no restart of theirs.
  await awaitRequests(page)
  await page.reload()
  await expect(lockOf(page)).toBeVisible()
})

test('no key brings a sheet above the lock, and with what was typed it is there again afterwards', async ({
  page,
  server,
}) => {
  const phone = await attachPhone(page, { without: ['ActionSheet'] })
  zubOf(server.demo, ZUB.city).settings.mobilePinExpiration = '0'
  const repair = item('/repair/detail', 'Water stain on the ceiling is spreading')
  await logIn(page, 'pin', repair(server.demo))
  await chooseOption(page, 'Memorize')
  const note = page.getByLabel('Note', { exact: true })
  await note.fill('Ask the plumber')
  await expect(page).toHaveTitle(/^Repair order/)
  await phone.resume()
  await expect(lockOf(page)).toBeVisible()
  // The title changes with the lock too, so it no longer tells which kind of entry is open
  // underneath.
  await expect(page).toHaveTitle('Morvaine')

  const isLockOnTop = () =>
    page.evaluate(() => {
      // Asks for the topmost element at three points down the middle. In a window of 390 by 844
      // these are at x 195 and y 84, 422 and 760. All three must belong to the modal dialog that
      // holds the lock. A visibility check would not do, since it also passes for an element that
      // is covered.
      const { innerWidth: width, innerHeight: height } = window
      const shown = [0.1, 0.5, 0.9].map((share) => document.elementFromPoint(width / 2, height * share))
      return shown.every((element) => element?.closest('dialog:modal')?.querySelector('.lock-screen'))
    })
  // One press proves little: Chromium lets a page hold a dialog open against Escape, but can close
  // it when the key is pressed again.
  for (let press = 0; press < 8; press++) {
    await page.keyboard.press('Escape')
    await expect.poll(isLockOnTop).toBe(true)
  }
  await tap(page, '1', '2', '3', '4')
  await expect(lockOf(page)).toBeHidden()
  await expect(note).toHaveValue('Ask the plumber')
  // Typing once more shows that the sheet can be used again, not merely seen.
  await note.fill('Ask the painter')
})

test('the lock can be left by logging out', async ({ page }) => {
  await logIn(page, 'pin')
  await page.reload()
  await tap(page, 'Logout')
  await expect(page.getByRole('button', { name: 'Login', exact: true })).toBeVisible()
  await expect(lockOf(page)).toBeHidden()
})

test('what wants to open waits until the app is unlocked', async ({ page }) => {
  const phone = await attachPhone(page, { without: ['ActionSheet', 'Dialog'] })
  await logIn(page, 'pin')
  await page.reload()
  await expect(lockOf(page)).toBeVisible()
  // Three things ask for attention while the app is locked: a shared file, a touched tag and an
  // address that selects an entry.
  await phone.share({ ...PICTURE, content: PICTURE.buffer })
  await phone.touchTag([1], 'tag.vessup.example/ABC')
  await page.goto('/#!/home?selectEntry=1')

  await tap(page, '9', '9', '9', '9', 'Confirm')
  await expect(lockOf(page).getByRole('alert')).toHaveText('Your pin code was incorrect')
  // The only dialog is still the lock, and a wrong PIN has released nothing of what waits.
  await expect(page.getByRole('dialog')).toHaveCount(1)
  expect(page.url()).toContain('/home')

  // The rejected digits are cleared first, then the right PIN lets both the tag's page and the
  // question about the shared file through.
  await tap(page, 'Clear', '1', '2', '3', '4')
  await expect(page).toHaveURL(/mobileTag/)
  await expect(page.getByRole('dialog', { name: 'Use shared file in:' })).toBeVisible()
})

test('whoever holds the phone of a member without a password can only log out for a new PIN', async ({
  page,
  server,
}) => {
  await logIn(page, 'pin')
  const member = memberOf(server.demo, USER.pin)
  // The password is taken away while the phone stays logged in, so there is nothing left with
  // which the lock could let someone choose a new PIN.
  member.record.passwordsDisabled = true
  delete member.password
  await page.reload()
  await expect(lockOf(page)).toBeVisible()
  await expect(lockOf(page).getByRole('button', { name: /^(Set new pin|Use password)$/ })).toHaveCount(0)
  await tap(page, 'Log out and set a new pin at the next login')
  await expect(page.getByRole('button', { name: 'Login', exact: true })).toBeVisible()
  // Logging out this way leaves the demand with the server, and it is the next login that asks for
  // the new PIN.
  expect(member.followUp).toBe('requireNewPin')
})

test('a new PIN is set on the lock for the password alone', async ({ page }) => {
  await logIn(page, 'pin')
  await page.reload()
  await tap(page, 'Set new pin')
  const sheet = page.getByRole('dialog', { name: 'Change pin' })
  await enterPin(page, 'New pin', '2580')
  await enterPin(page, 'Repeat pin', '2580')
  // Saved without a password at first: the new PIN alone must not be accepted from someone who
  // merely holds the phone.
  await sheet.getByRole('button', { name: 'Save' }).click()
  await expect(sheet.getByText('Please enter your password.')).toBeVisible()
  await sheet.getByLabel('Current password').fill('demo')
  await sheet.getByRole('button', { name: 'Save' }).click()
  await expect(sheet).toBeHidden()
  // The password given for the change also opens the lock, so the new PIN need not be typed once
  // more.
  await expect(lockOf(page)).toBeHidden()
  await expect(page.getByText('The pin has been changed.')).toBeVisible()
})
