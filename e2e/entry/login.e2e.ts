/*
 * Covers the ways into the app from its login form: password, automatic login, forced update,
 * forgotten password and single sign-on. Failures are staged with routes or through the demo
 * server's policy, and afterwards the form must still be usable. Where a test needs a real start
 * of the app, it reloads or goes through about:blank first, because a new address that differs
 * only after the hash loads nothing. Single sign-on runs once with a fake phone attached and once
 * in the plain browser.
 */
import type { Page } from '@playwright/test'
import { appPolicyOf } from '../../demo-server/session/sessions'
import { attachPhone } from '../support/phone/fakePhone'
import { expect, expectAccessible, submitLogin, test } from '../support/test'

test('a wrong password and a dead network each say so and leave the form usable', async ({ page }) => {
  await page.goto('/')
  await expect(page.getByRole('heading', { name: 'Log in' })).toBeVisible()
  await submitLogin(page, 'manager', 'not the password')
  await expect(page.getByRole('alert')).toContainText(/password/i)
  await expectAccessible(page)

  await page.route('**/user/json-login', (route) => route.abort(), { times: 1 })
  await submitLogin(page, 'manager')
  await expect(page.getByRole('alert')).toHaveText('Connection failed')

  // Only the button is pressed: name and password must have outlasted the failed connection.
  await page.getByRole('button', { name: 'Login', exact: true }).click()
  await expect(page).toHaveURL(/#!\/home$/)
})

test('the login shows its progress, goes on to the address that was asked for and outlives a reload', async ({
  page,
}) => {
  // Resolves as soon as the app asks for its zubs, with a function that lets the request go on.
  // Until that is called the login is stuck halfway, so its progress can be looked at without a
  // race.
  const zubs = new Promise<() => Promise<void>>((resolve) => {
    void page.route('**/zub.json', (route) => resolve(() => route.continue()), { times: 1 })
  })
  await page.goto('/#!/home?from=link')
  await submitLogin(page, 'reception')

  const answerZubs = await zubs
  await expect(page.getByRole('progressbar', { name: 'logging in' })).toBeVisible()
  await answerZubs()
  await expect(page).toHaveURL(/#!\/home\?from=link$/)

  // Leaves the app, so that the next address is a true start. This one names no target and
  // therefore ends at home.
  await page.goto('about:blank')
  await page.goto('/')
  await expect(page).toHaveURL(/#!\/home$/)
})

test('an outdated app is sent to its update, whether the server refuses the login or not', async ({
  page,
  server,
}) => {
  const updateNow = page.getByRole('button', { name: 'Update now' })
  const carryOn = page.getByRole('button', { name: 'Continue with old version' })
  const appVersions = { android: 96, ios: 96 }
  // The login is refused with the versions but without force, so the member may still carry on
  // with the old app.
  await page.route(
    '**/user/json-login',
    (route) => route.fulfill({ json: { success: false, appVersions } }),
    {
      times: 1,
    },
  )
  await page.goto('/')
  await submitLogin(page, 'manager')
  await carryOn.click()

  // Now the demo server itself demands the update. The way past it must be gone, at the login and
  // also at the later start with another address.
  appPolicyOf(server.demo).appVersions = { ...appVersions, forceUpdate: true }
  await submitLogin(page, 'manager')
  await expect(updateNow).toBeVisible()
  await expect(carryOn).toBeHidden()

  await page.goto('about:blank')
  await page.goto('/#!/tasks')
  await expect(updateNow).toBeVisible()
  await expect(carryOn).toBeHidden()
})

test('a forgotten password is requested by name', async ({ page }) => {
  await page.goto('/')
  await page.getByRole('link', { name: 'Forgot password?' }).click()
  const request = page.getByRole('button', { name: 'Request new password' })

  await page.getByLabel('First name').fill('Nobody')
  await request.click()
  await expect(page.getByRole('alert')).toHaveText('Please enter your name.')

  // Matched exactly, since the label First name contains the same word. The first name alone was
  // not enough above.
  await page.getByLabel('Name', { exact: true }).fill('technician')
  await request.click()
  await expect(page.getByText('Your request has been sent.')).toBeVisible()
})

test.describe('single sign-on', () => {
  async function startSignOn(page: Page) {
    await page.getByRole('link', { name: 'Login with SSO' }).click()
    await page.getByLabel('SSO credentials').fill('sso')
    await page.getByRole('button', { name: 'Login with SSO' }).click()
  }

  test('is refused until the identity provider has confirmed it', async ({ page }) => {
    const phone = await attachPhone(page)
    // A function, so that the poll reads the phone's calls afresh at each try.
    const opened = () => phone.callsTo('AppLauncher.openUrl')
    await page.goto('/')
    await startSignOn(page)
    await expect
      .poll(opened)
      .toEqual([{ url: expect.stringMatching(/origin=quivora:\/\/oauth&.*appToken=\w{26}/) }])

    // The member comes back without having confirmed anything at the provider, and the app must
    // not take the return for a login.
    await phone.resume()
    await expect(page.getByRole('alert')).toContainText(/not.*completed/i)
  })

  test('is finished by the next app run', async ({ page, context }) => {
    await page.goto('/#!/home?from=link')
    // No phone is attached here, so the provider opens as a second page of the browser. The wait
    // has to start before the tap that opens it.
    const providerOpened = context.waitForEvent('page')
    await startSignOn(page)
    const provider = await providerOpened
    await provider.getByRole('link', { name: /^Continue as/ }).click()
    await expect(provider.getByText('You are signed on.')).toBeVisible()

    // The running page is not told of the confirmation. The new start picks it up and still goes
    // to the address from before the sign-on.
    await page.reload()
    await expect(page).toHaveURL(/#!\/home\?from=link$/)
  })
})
