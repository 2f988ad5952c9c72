/*
 * Drives the app in a browser against the demo server and checks whose session it ends up in. The
 * tests cover a sign-on token or a link that races the session check, a sign-on that was
 * abandoned, and two tabs that share one browser context. Requests are caught with `holdNext`
 * before the page is loaded anew, and released in a chosen order, so that each race has a fixed
 * outcome. Some tests change the demo's state directly, or read its sessions to confirm what the
 * screen shows.
 */
import type { Page } from '@playwright/test'
import { USER } from '../../demo-server/hotel/ids'
import { memberOf } from '../../demo-server/hotel/hotel'
import { appPolicyOf, sessionsOf } from '../../demo-server/session/sessions'
import { holdNext } from '../support/holdNext'
import { button, heading } from '../support/locators'
import { attachPhone } from '../support/phone/fakePhone'
import { expect, logIn, submitLogin, test } from '../support/test'

const lockOf = (page: Page) => page.getByRole('dialog', { name: /to unlock/ })
const loginButton = (page: Page) => button(page, 'Login')

/** A colleague has signed on at the identity provider, which leads back to the app with this token. */
async function signOn(page: Page, appToken: string): Promise<void> {
  // Goes out through the context's request client, which shares the cookies but leaves the open
  // page where it is.
  await page.request.get(`/idp/approve?userID=${USER.sso}&appToken=${appToken}&origin=quivora`)
}

for (const isTokenFirst of [true, false]) {
  test(`a colleague's sign-on does not open the owner's app, answered ${isTokenFirst ? 'before' : 'after'} the session check`, async ({
    page,
    server,
  }) => {
    const phone = await attachPhone(page)
    // Gives the colleague a pin of their own, so that typing it at the lock shows whose session
    // the app is asking for.
    memberOf(server.demo, USER.sso).pin = '9876'
    await logIn(page, 'pin')
    await signOn(page, 'abc')
    const check = await holdNext(page, '**/user/sessionInfo.json')
    const exchange = isTokenFirst ? undefined : await holdNext(page, '**/ssoLogin/finish')
    // Nothing awaits this promise, and the exchange may never be asked for. Without the catch, a
    // rejection would go unhandled and fail the run.
    exchange?.sent.catch(() => undefined)
    await page.clock.install()
    await page.reload()
    await check.sent
    await phone.openAddress('quivora://oauth/abc')
    await expect(page).toHaveURL(/appToken=abc/)
    // The session check is still held here, so the page's timers move on six seconds without its
    // answer.
    if (isTokenFirst) await page.clock.fastForward(6000)
    await check.release()

    await expect(lockOf(page)).toContainText('Viktor Sorin')
    for (const digit of '9876') await button(lockOf(page), digit).click()
    await button(lockOf(page), 'Confirm').click()
    await expect(lockOf(page).getByRole('alert')).toHaveText('Your pin code was incorrect')
    // The server must know one session only, the owner's. A second one for the colleague would
    // fail here even if the screen looked right.
    expect([...sessionsOf(server.demo).values()].map(({ userID }) => userID)).toEqual([USER.pin])
  })
}

for (const isLinkFirst of [true, false]) {
  test(`a link does not keep a forced update away, opened ${isLinkFirst ? 'before' : 'after'} the session check`, async ({
    page,
    server,
  }) => {
    const phone = await attachPhone(page)
    await logIn(page)
    appPolicyOf(server.demo).appVersions = { android: 96, ios: 96, forceUpdate: true }
    const check = await holdNext(page, '**/user/sessionInfo.json')
    // Holding the screen's code keeps open the gap between the decision to show it and its
    // appearance. The second case opens its link in that gap, once `screen.sent` has resolved.
    const screen = await holdNext(page, '**/NewVersionScreen-*.js')
    const openLink = () => phone.openAddress('quivora://tag.vessup.example/ABC')
    await page.reload()
    await check.sent
    if (isLinkFirst) await openLink()
    await check.release()
    await screen.sent
    if (!isLinkFirst) await openLink()
    await screen.release()
    await expect(button(page, 'Update now')).toBeVisible()
    await expect(page).toHaveURL(/newVersion\?forceUpdate=true/)
  })
}

test('a sign-on that was given up lets nobody else in, after a login or some minutes', async ({ page }) => {
  await attachPhone(page)
  const given = () => page.evaluate(() => localStorage.getItem('loginauthRequestToken'))
  async function giveUpSignOn() {
    await page.goto('/#!/login/sso')
    await page.getByLabel('SSO credentials').fill('sso')
    await button(page, /^Login with SSO/).click()
    // The item is stored as JSON, so the pattern includes the quotes around the 26 characters.
    // `JSON.parse` takes them off before the token is used.
    await expect.poll(given).toMatch(/^"\w{26}"$/)
    await signOn(page, JSON.parse((await given()) ?? '') as string)
  }
  await page.goto('/')
  await giveUpSignOn()
  await page.goto('/#!/login')
  await submitLogin(page, 'technician')
  await page.waitForURL(/#!\/home/)
  await button(page, 'Menu').click()
  await button(page, 'Logout').click()
  await expect(loginButton(page)).toBeVisible()
  await page.goto('/#!/login/sso')
  await expect(page.getByLabel('SSO credentials')).toBeVisible()

  await giveUpSignOn()
  await page.clock.install({ time: Date.now() + 11 * 60_000 })
  // Going to an address that differs at most after the # would not load the document again. The
  // blank page in between makes the app start anew, with the clock 11 minutes ahead.
  await page.goto('about:blank')
  await page.goto('/#!/login/sso')
  await expect(page.getByLabel('SSO credentials')).toBeVisible()
})

for (const hears of [true, false]) {
  test(`an old tab does not end the session of the next member, ${hears ? 'told of them' : 'asleep'} at their login`, async ({
    page,
    context,
    server,
  }) => {
    const next = await context.newPage()
    await next.goto('/')
    await expect(loginButton(next)).toBeVisible()
    if (!hears) {
      // Registered before the page's first script runs, so this listener comes first and keeps
      // later ones on the window from hearing of the other tab's changes. It applies to `page`
      // only, not to `next`.
      await page.addInitScript(() =>
        window.addEventListener('storage', (event) => event.stopImmediatePropagation()),
      )
    }
    await page.clock.install()
    await logIn(page)
    await submitLogin(next, 'technician')
    await next.waitForURL(/#!\/home/)
    const dialog = page.getByRole('dialog', { name: 'User change' })
    // A computed colour is given as rgba( while it is partly transparent, so this waits until the
    // background is opaque.
    if (hears) await expect(dialog).toHaveCSS('background-color', /^rgb\(/)

    // Only the first member's sessions go, so the old tab is refused while the next member's
    // session stays valid.
    for (const [ID, { userID }] of sessionsOf(server.demo))
      if (userID === USER.manager) sessionsOf(server.demo).delete(ID)
    // Set up before the clock moves, or the refusal could arrive with nobody waiting for it.
    const refused = page.waitForResponse((answer) => answer.status() === 401)
    await page.clock.fastForward(61_000)
    await refused
    await expect(hears ? dialog : heading(page, 'Your session has ended')).toBeVisible()

    // The reload makes the tab prove its session again. It would show the login if the old tab had
    // cleared what both share.
    await next.reload()
    await button(next, 'Menu').click()
    await expect(button(next, /^Marek Novak/)).toBeVisible()
  })
}
