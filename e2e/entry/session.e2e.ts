/*
 * Follows a session from login to logout: how the app starts from its cache, notices that the
 * server has ended the session, survives bad connections and damaged storage, and shares a browser
 * with other pages or members. The tests clear sessions or change records directly on the demo
 * server, and hold back or spoil requests with routes. Timing is the delicate part. Before a
 * session is cleared they often wait until nothing is under way, so that the intended request is
 * the one that finds it gone.
 */
import type { Page, Route } from '@playwright/test'
import { hotelOf, memberOf, zubOf } from '../../demo-server/hotel/hotel'
import { USER, ZUB } from '../../demo-server/hotel/ids'
import { sessionsOf } from '../../demo-server/session/sessions'
import { awaitRequests } from '../support/awaitRequests'
import { sleepDuring } from '../support/hideApp'
import { holdNext } from '../support/holdNext'
import { heading } from '../support/locators'
import { attachPhone } from '../support/phone/fakePhone'
import { tryFailedReadsAgain } from '../support/retries'
import { signal } from '../support/signal'
import { expect, logIn, submitLogin, test } from '../support/test'

/**
 * Exact, because the button for single sign-on also begins with Login.
 */
const loginButton = (page: Page) => page.getByRole('button', { name: 'Login', exact: true })
const menuButton = (page: Page) => page.getByRole('button', { name: 'Menu' })

/** The request that every return to the foreground sends. */
const NOTIFICATION_POLL = '**/notification/**'

/** After this, the next notification request is that of a return to the foreground. */
async function expectFirstPollAnswered(page: Page) {
  await expect(page.getByRole('banner').getByRole('button', { name: /^Notifications \(/ })).toBeVisible()
}

/**
 * Opens the menu and leaves it open, so a caller that goes on has the menu in front of it.
 */
async function expectMemberInMenu(page: Page, name: string) {
  await menuButton(page).click()
  await expect(page.getByRole('button').getByText(name, { exact: true })).toBeVisible()
}

test('logging out ends the session here and on the server', async ({ page, server }) => {
  await logIn(page)
  await menuButton(page).click()
  await page.getByRole('button', { name: 'Logout' }).click()
  await expect(loginButton(page)).toBeVisible()
  expect(sessionsOf(server.demo).size).toBe(0)

  // Without the detour the address would differ only after the hash, and the page would not start
  // anew.
  await page.goto('about:blank')
  await page.goto('/#!/home')
  await expect(loginButton(page)).toBeVisible()
})

test('a start without the server shows what was cached, as offline until an answer gets through', async ({
  page,
}) => {
  const phone = await attachPhone(page)
  await logIn(page)
  // Cuts off only the requests that carry the app's own header. The page and its scripts still
  // load, so the app can start and find its server missing.
  await page.route('**/*', (route) =>
    route.request().headers()['x-quivora-app'] ? route.abort() : route.fallback(),
  )
  await page.reload()
  const offline = page.getByText('No internet connection').first()
  await expect(offline).toBeVisible()
  await expectMemberInMenu(page, 'Helena Brandt')

  await page.unroute('**/*')
  // Returning to the foreground sends a request, and its answer is what ends the offline state.
  // Nothing is reloaded.
  await phone.resume()
  await expect(offline).toBeHidden()
})

// The two losses look different to the app: one request fails outright, the other succeeds with a
// web page where data was expected.
for (const [name, lose] of [
  ['the network', (route: Route) => route.abort()],
  ['a login to the hotel’s wifi', (route: Route) => route.fulfill({ body: '<html>Welcome</html>' })],
] as const)
  test(`a start that lacks the base data waits for ${name}, and goes on by itself`, async ({ page }) => {
    await logIn(page)
    // Runs at each load before the app's own scripts. The start thus finds the entries whose key
    // begins with 1 removed, while the others stay.
    await page.addInitScript(() => {
      for (const key of Object.keys(localStorage)) if (/^1/.test(key)) localStorage.removeItem(key)
    })
    await page.route('**/*', (route) =>
      route.request().headers()['x-quivora-app'] ? lose(route) : route.fallback(),
    )
    await page.reload()
    await expect(page.getByText('No internet connection')).toBeVisible()
    // A missing answer is no ended session, so the member must not be sent to the login.
    await expect(loginButton(page)).toHaveCount(0)

    await page.unroute('**/*')
    await tryFailedReadsAgain(page)
    await expectMemberInMenu(page, 'Helena Brandt')
  })

test('a session that the server has ended leads to the login, in use and at a start', async ({
  page,
  server,
}) => {
  const phone = await attachPhone(page)
  await logIn(page)
  await expectFirstPollAnswered(page)
  // No sooner, or a read of the home screen could meet the end first and reload the page under the phone's event.
  await page.route(
    NOTIFICATION_POLL,
    (route) => {
      // The sessions are cleared at the moment the notification request passes through, which
      // makes this very request the first to be refused.
      sessionsOf(server.demo).clear()
      return route.continue()
    },
    { times: 1 },
  )
  await phone.resume()
  await expect(loginButton(page)).toBeVisible()

  await logIn(page)
  // The app is left before the sessions are cleared, so the end is noticed by the new start and
  // not by the page still running.
  await page.goto('about:blank')
  sessionsOf(server.demo).clear()
  await page.goto('/#!/home')
  await expect(loginButton(page)).toBeVisible()
})

test('on a phone that two share, each is asked for the login of their own ended session', async ({
  page,
  server,
}) => {
  memberOf(server.demo, USER.technician).record.passwordsDisabled = true
  const name = page.getByRole('dialog').getByLabel('Name', { exact: true })
  // The change of address makes the open app read from the server, and that read meets the ended
  // session. The wait before it keeps earlier requests from doing so.
  async function endSession() {
    await awaitRequests(page)
    sessionsOf(server.demo).clear()
    await page.goto('/#!/tasks')
    await expect(heading(page, 'Your session has ended')).toBeVisible()
  }
  await logIn(page, 'manager')
  await endSession()
  await expect(name).toHaveValue('manager')
  await submitLogin(page, 'reception')
  await expectMemberInMenu(page, 'Jonas Weller')
  // After a reload the app has to remember who logged in last. The form must now offer reception,
  // no longer manager.
  await page.reload()
  await endSession()
  await expect(name).toHaveValue('reception')

  await submitLogin(page, 'technician')
  await expectMemberInMenu(page, 'Marek Novak')
  await page.reload()
  await endSession()
  // This member's passwords are disabled, so the form offers single sign-on instead of a field
  // that could not be filled.
  await expect(page.getByLabel('Password')).toHaveCount(0)
  await page.getByRole('button', { name: 'Login with SSO' }).click()
  await expect(page.getByLabel('SSO credentials')).toBeVisible()
})

for (const login of ['newcomer', 'privacy'])
  test(`whose session ends before the step that a login asks of ${login} hears why they are back at the login`, async ({
    page,
    server,
  }) => {
    // The login itself has succeeded by now. The session ends just as the app asks what is still
    // due, so the form has to return with a reason.
    await page.route('**/user/importantSettings.json', (route) => {
      sessionsOf(server.demo).clear()
      return route.continue()
    })
    await page.goto('/')
    await submitLogin(page, login)
    await expect(page.getByRole('alert')).toHaveText('Session ended')
  })

test('a start fills home once the session is checked, whatever else is still under way, and shows that it waits', async ({
  page,
}) => {
  await logIn(page)
  await awaitRequests(page)
  // The word boundary lets zub match zub.json but not zub2user, which is therefore listed on its
  // own.
  const held =
    /\/(zub|group|zub2user|group2user|zub\/current|templates\/drafts|rightInfo|getUserSettings|activities|watchList\/get)\b/
  // A handler that neither answers nor continues leaves the request pending, so home has to fill
  // without these reads.
  await page.route(held, () => undefined)
  await page.reload()
  await expect(page.getByRole('button', { name: 'New entry' })).toBeVisible()
  await expect(page.getByRole('main').getByRole('listitem').first()).toBeVisible()

  // Comes on top of the routes above. With the session check pending as well, the start can only
  // show that it waits.
  await page.route('**/user/sessionInfo.json', () => undefined)
  await page.reload()
  await expect(page.getByRole('progressbar', { name: 'logging in' })).toBeVisible()
})

test('a start that finds a session does without the login form', async ({ page }) => {
  await logIn(page)
  await page.goto('about:blank')
  // Collects the addresses from an empty page on, then keeps the scripts for home and login. Only
  // the one for home may have been loaded.
  const files: string[] = []
  page.on('request', (request) => files.push(request.url()))
  await page.goto('/')
  await expect(page.getByRole('main').getByRole('listitem').first()).toBeVisible()
  expect(files.filter((file) => /\/(home|login)-[^/]+\.js/.test(file))).toEqual([
    expect.stringContaining('/home-'),
  ])
})

test('an address that is opened during the automatic login is where it ends', async ({ page }) => {
  await logIn(page)
  // Stops the session check halfway. The address changes after the check was sent and before it is
  // answered, and the answer must not lead the member back to the earlier address.
  const check = await holdNext(page, '**/user/sessionInfo.json')
  await page.reload()
  await check.sent
  await page.goto('/#!/settings')
  await check.release()
  await expect(page.getByText('Blocked users')).toBeVisible()
  await expect(page).toHaveURL(/#!\/settings$/)
})

test('an area that is locked to other networks can be tried again', async ({ page }) => {
  const phone = await attachPhone(page, { without: ['Dialog'] })
  await logIn(page, 'manager', '/notifications')
  await expect(page.getByRole('heading', { name: /notifications/i, level: 1 })).toBeVisible()
  await expectFirstPollAnswered(page)
  const json = { error: 'IP not allowed', currentIP: '203.0.113.9' }
  // Refused once, so that the repetition from the dialog reaches the server and gets its 200.
  await page.route(NOTIFICATION_POLL, (route) => route.fulfill({ status: 403, json }), { times: 1 })
  await phone.resume()

  const dialog = page.getByRole('dialog', { name: 'IP lock' })
  await expect(dialog).toContainText('Your current IP is: 203.0.113.9')
  // By now the refused answer is in, as the dialog shows its content. The wait can therefore only
  // catch the repeated request.
  const repeated = page.waitForResponse(NOTIFICATION_POLL)
  await dialog.getByRole('button', { name: 'Try again' }).click()
  expect((await repeated).status()).toBe(200)
})

test("the server's cache hint brings changed base data without a reload", async ({ page, server }) => {
  await page.clock.install()
  await logIn(page)
  await expectFirstPollAnswered(page)
  await page.clock.fastForward(16_000)

  zubOf(server.demo, ZUB.city).name = 'Grand Lindenkai'
  // The renamed hotel on the server changes nothing in the page by itself. The signal names the
  // kind of data to be read again.
  await signal(page, server, ['baseData'])
  await expect(page.getByRole('banner')).toContainText('Grand Lindenkai')
})

test('a member whose home hotel was changed overnight goes on there, without a new start', async ({
  page,
  server: { demo },
}) => {
  await logIn(page, 'technician')
  await expect(page.getByRole('banner')).toContainText('Hotel Lindenkai')
  await awaitRequests(page)
  // Membership and home hotel change together while the app is hidden, so it wakes up with a hotel
  // that is no longer the member's.
  await sleepDuring(page, () => {
    const member = memberOf(demo, USER.technician)
    member.memberships = [{ zubID: ZUB.resort, isActivated: 1 }]
    member.record.homezubID = ZUB.resort
  })
  await expect(page.getByRole('banner')).toContainText('Silberbucht Resort')
  const read = page.waitForResponse('**/v3RepairsListing.json')
  await page.goto('/#!/repair')
  // The banner could change alone. The status shows that the listing, too, is read with the rights
  // that the member has now.
  expect((await read).status()).toBe(200)
})

test('another member logging in in the same browser takes over the page', async ({ page, context }) => {
  // Both pages belong to one browser context and share its storage. The second is opened before
  // the first logs in, so it still shows the login form.
  const other = await context.newPage()
  await other.goto('/')
  await expect(loginButton(other)).toBeVisible()
  // Input that was never sent must not keep the old member's page open.
  await logIn(page, 'manager', '/moments/create/1')
  await page.getByRole('textbox').first().fill('Sunset')
  await submitLogin(other, 'technician')

  const dialog = page.getByRole('dialog', { name: 'User change' })
  await expect(dialog).toContainText('Marek Novak logged in while this page from Helena Brandt')
  // The wait for the load starts together with the tap, since the page may begin to reload at
  // once.
  await Promise.all([page.waitForEvent('load'), dialog.getByRole('button', { name: 'Ok' }).click()])
  await page.goto('/#!/home')
  await expectMemberInMenu(page, 'Marek Novak')
})

test('a logout that the server never hears of covers the other pages of the member', async ({
  page,
  context,
}) => {
  await logIn(page)
  const other = await context.newPage()
  await other.goto('/#!/tasks')
  await expect(other.getByText('Order new key cards')).toBeVisible()
  // Set on the context, so it cuts off both pages. The server learns of no logout, and what
  // reaches the other page can only come from within the browser.
  await context.route('**/*', (route) =>
    route.request().headers()['x-quivora-app'] ? route.abort() : route.fallback(),
  )
  await menuButton(page).click()
  await page.getByRole('button', { name: 'Logout' }).click()
  await expect(other.getByRole('dialog')).toContainText('Your session has ended')
})

test('a zub that does not admit this phone can be asked to', async ({ page, server }) => {
  await attachPhone(page)
  await logIn(page)
  await awaitRequests(page)
  // Locked after the login, so the app learns of it at the next start.
  hotelOf(server.demo).lockedZubs[ZUB.resort] = 'no_request'
  await page.reload()

  const sheet = page.getByRole('dialog', { name: 'Device approval' })
  await expect(sheet).toContainText('Silberbucht Resort')
  await sheet.getByRole('button', { name: 'Request approval' }).click()
  await expect(sheet).toContainText('Waiting for approval')
})

test('a full store makes room for the session', async ({ page }) => {
  await page.goto('/')
  await page.evaluate(() => {
    // Fills the store with ever smaller pieces: 4,194,304 characters as long as they fit, then
    // half of that, down to single ones. When not even one more character fits, the size falls to
    // 0.5 and the loop ends. The key counts on after a failure too, so no earlier piece is
    // overwritten.
    for (let size = 2 ** 22, key = 0; size >= 1; key++) {
      try {
        localStorage.setItem(`f${key}`, 'x'.repeat(size))
      } catch {
        size /= 2
      }
    }
  })
  await submitLogin(page, 'manager')
  await page.waitForURL(/#!\/home/)
  // Being logged in would also work from memory. Only the new start proves that the session found
  // room in the store.
  await page.reload()
  await expectMemberInMenu(page, 'Helena Brandt')
})

test('corrupt cached answers are read again, and a corrupt session asks for the login', async ({ page }) => {
  async function restartWithCorrupt(keys: string) {
    // The function runs in the page and sees none of the test's variables, so the pattern is
    // handed over as an argument. Scripts added this way stay for later loads: the second restart
    // spoils the cached answers again as well as the session.
    await page.addInitScript((pattern) => {
      for (const key of Object.keys(localStorage)) {
        if (new RegExp(pattern).test(key)) localStorage.setItem(key, '{"cut off')
      }
    }, keys)
    await page.reload()
  }
  await logIn(page)
  await restartWithCorrupt('\\.json$')
  await expectMemberInMenu(page, 'Helena Brandt')
  // Cached answers can be replaced from the server, but what lies under this key cannot, so here
  // the login is the right outcome.
  await restartWithCorrupt('^settings$')
  await expect(loginButton(page)).toBeVisible()
})

test('a malformed answer fails the login with a message, and the next try works', async ({ page }) => {
  // The answer counts as successful and only its body is no JSON, so the status alone would not
  // reveal the failure.
  await page.route('**/group.json', (route) => route.fulfill({ body: '<h1>Welcome to our guest wifi</h1>' }))
  await page.goto('/')
  await submitLogin(page, 'manager')
  await expect(page.getByRole('alert')).toHaveText('Loading data failed')

  await page.unroute('**/group.json')
  await submitLogin(page, 'manager')
  await expectMemberInMenu(page, 'Helena Brandt')
})
