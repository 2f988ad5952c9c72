/*
 * Checks how pushes, links and smart tags lead into the app, and how the phone's registration at
 * the demo server follows login and logout. The fake phone delivers pushes, taps and addresses and
 * records plugin calls, while the server's map of push clients, keyed by token, tells whose phone
 * it is. What starts the app is handed to attachPhone before the page first loads. Where something
 * must not happen, or happen just once, the tests let requests finish before they look.
 */
import type { Page } from '@playwright/test'
import { USER } from '../../demo-server/hotel/ids'
import { itemsFor } from '../../demo-server/items/registry'
import { notify } from '../../demo-server/notifications/notify'
import { pushClientsOf } from '../../demo-server/push/routes'
import type { Demo } from '../../demo-server/state'
import { awaitRequests } from '../support/awaitRequests'
import { button, screenTitle } from '../support/locators'
import { attachPhone } from '../support/phone/fakePhone'
import { deviceUuid, pushToken } from '../support/phone/plugins'
import { expect, logIn, submitLogin, test } from '../support/test'

/**
 * Names its item directly, where other pushes below carry just an actionID. Tapping it leads to
 * /repair/detail/8/0.
 */
const repairOrder = { itemType: 'repairEvent', itemID: 8, info: { taskID: 8 }, zubID: 1 }

/** Tells the manager of a comment, and gives the action ID that a push or a link would carry. */
function actionOn(demo: Demo, title: string): number {
  const item = itemsFor(demo, USER.manager).find((candidate) => candidate.title === title)
  const happening = { actorID: USER.technician, actionType: 'addComment', text: 'commented' }
  const notice = item && notify(demo, [USER.manager], item, happening)[0]
  // Catches both a title without an item and a notify that returned no notice, so a wrong title
  // fails here and not later through an undefined ID.
  if (!notice) throw new Error(`No item "${title}"`)
  return notice.ID
}

test('the phone registers for push at login and when the server asks, and signs off at logout', async ({
  page,
  server,
}) => {
  const phone = await attachPhone(page)
  // This is the server's own map, not a snapshot: it is polled for changes and cleared below.
  const clients = pushClientsOf(server.demo)
  await logIn(page)

  expect(phone.callsTo('Pushy.setEnterpriseConfig')[0]).toEqual([
    'https://push.quivora.example',
    'ssl://push.quivora.example',
  ])
  await expect
    .poll(() => clients.get(pushToken))
    .toMatchObject({ type: 'pushy', appType: 'morvaine', deviceID: deviceUuid })

  // With the map empty, a client that turns up again proves a second registration.
  clients.clear()
  // The real answer is passed on with one more header, by which the server asks the phone to
  // register again.
  await page.route('**/notification/first-page*', async (route) => {
    const response = await route.fetch()
    await route.fulfill({ response, headers: { ...response.headers(), 'x-reregister-push': '1' } })
  })
  // Hints are ignored for two seconds after a registration.
  await expect.poll(() => phone.receivePush().then(() => clients.size)).toBe(1)
  // One registration at login and one on request, although each round of the poll above has sent
  // another push.
  expect(phone.callsTo('Pushy.register')).toHaveLength(2)
  // A request may still be inside the handler, and its failure after the removal must not fail the
  // test.
  await page.unrouteAll({ behavior: 'ignoreErrors' })

  await page.getByRole('button', { name: 'Menu', exact: true }).click()
  await page.getByRole('button', { name: 'Logout' }).click()
  await expect(page.getByLabel('Password', { exact: true })).toBeVisible()
  await expect.poll(() => clients.size).toBe(0)
})

/**
 * Returns once the login form shows, so a caller can log in the next member straight away.
 */
async function logOut(page: Page): Promise<void> {
  await button(page, 'Menu').click()
  await button(page, 'Logout').click()
  await expect(page.getByLabel('Password', { exact: true })).toBeVisible()
}

// With nobody logged in, the late sign-off must empty the map. With the technician logged in, the
// same token already belongs to the new member, and a late sign-off for the manager must not
// remove it.
for (const next of ['nobody', 'technician'] as const) {
  test(`a logout without a network takes the phone off its member's pushes once there is one, with ${next} logged in`, async ({
    page,
    server,
  }) => {
    await attachPhone(page)
    const clients = pushClientsOf(server.demo)
    const isOwn = (userID: number) => clients.get(pushToken)?.userID === userID
    await logIn(page)
    await expect.poll(() => isOwn(USER.manager)).toBe(true)

    // From here on the page's timers follow the test clock, which the jumps below need.
    await page.clock.install()
    // Requests with the app's own header fail as if there were no network, and the others go on to
    // their usual handling.
    await page.route('**/*', (route) =>
      route.request().headers()['x-quivora-app'] ? route.abort() : route.fallback(),
    )
    await logOut(page)
    await page.unroute('**/*')
    if (next === 'nobody') {
      await page.clock.fastForward(6000)
      await expect.poll(() => clients.size).toBe(0)
    } else {
      await submitLogin(page, next)
      await expect.poll(() => isOwn(USER[next])).toBe(true)
      // A sign-off left over from the manager would come due within these 70 seconds. Its requests
      // are awaited before the plain check, which would otherwise pass too early.
      await page.clock.fastForward(70_000)
      await awaitRequests(page)
      expect(isOwn(USER[next])).toBe(true)
    }
  })
}

test('the push that started the app opens once, and what came during the night is told at once', async ({
  page,
}) => {
  // Thirty missed pushes must lead to a single vibration.
  const missedPushes = Array.from({ length: 30 }, () => ({}))
  const phone = await attachPhone(page, { launchTap: { additionalData: repairOrder }, missedPushes })
  await page.goto('/')
  await submitLogin(page, 'manager')
  await expect(page).toHaveURL(/#!\/repair\/detail\/8\/0/)
  await awaitRequests(page)
  expect(phone.callsTo('Haptics.vibrate')).toHaveLength(1)

  await phone.pressBack()
  await logOut(page)
  // A login in the same page must not replay the tap that started the app, so the technician stays
  // at home. The same push tapped anew does open, which shows that the technician could have seen
  // the item.
  await submitLogin(page, 'technician')
  await page.waitForURL(/#!\/home/)
  await awaitRequests(page)
  await expect(page).toHaveURL(/#!\/home$/)
  await phone.tapPush(repairOrder)
  await expect(page).toHaveURL(/#!\/repair\/detail\/8\/0/)
})

test('a push that is tapped without a network opens once there is one, unless the member goes on', async ({
  page,
  server,
}) => {
  const lift = actionOn(server.demo, 'Guest lift stops below the floor')
  const door = actionOn(server.demo, 'Service lift door closes too fast')
  const phone = await attachPhone(page)
  await logIn(page)
  await awaitRequests(page)
  await phone.setOnline(false)
  const sheet = page.getByRole('dialog', { name: 'Loading' })
  // Closing the sheet gives this push up. The next one keeps its sheet open and is therefore
  // followed when the network returns.
  await phone.tapPush({ actionID: door })
  await expect(sheet).toContainText('No internet connection')
  await button(sheet, 'Close').click()
  await expect(sheet).toBeHidden()

  await phone.tapPush({ actionID: lift })
  await expect(sheet).toBeVisible()
  await phone.setOnline(true)
  await expect(page.getByRole('heading', { name: /^Guest lift stops/ })).toBeVisible()
  // One step back reaches home, so the push that was given up has left no screen in between.
  await phone.pressBack()
  await expect(page).toHaveURL(/#!\/home$/)
})

test('a push in the foreground vibrates and updates the badge, and a tapped one opens its item', async ({
  page,
}) => {
  const phone = await attachPhone(page)
  await logIn(page)
  // 150 notifications are reported, and the badge is expected to stop at 99.
  await page.route('**/notification/first-page*', (route) =>
    route.fulfill({ json: { success: true, notifications: [], notificationCount: 150 } }),
  )

  await expect
    .poll(() => phone.receivePush().then(() => phone.callsTo('Badge.set').at(-1)))
    .toEqual({ count: 99 })
  await expect.poll(() => phone.callsTo('Haptics.vibrate')).toContainEqual({ duration: 100 })

  // The data arrives here as a JSON string instead of an object, and has to lead to the same
  // screen.
  await phone.tapPush(JSON.stringify(repairOrder))
  await expect(page).toHaveURL(/#!\/repair\/detail\/8\/0/)
  await phone.pressBack()
  await expect(page).toHaveURL(/#!\/home$/)
})

test('a link that starts the app opens its item after the login, and only once', async ({ page, server }) => {
  const lift = actionOn(server.demo, 'Guest lift stops below the floor')
  const door = actionOn(server.demo, 'Service lift door closes too fast')
  const phone = await attachPhone(page, { launchAddress: `quivora://fwd/${lift}` })
  const forwards: unknown[] = []
  page.on('request', (request) => {
    if (request.url().endsWith('/fwd.json')) forwards.push(request.postDataJSON())
  })

  await page.goto('/')
  await submitLogin(page, 'manager')
  await expect(page.getByRole('heading', { name: /^Guest lift stops/ })).toBeVisible()

  await page.reload()
  await phone.openAddress(`https://lindenkai.quivora.example/fwd/${door}`)
  await expect(page.getByRole('heading', { name: /^Service lift door/ })).toBeVisible()
  await phone.tapPush({ actionID: lift })
  await expect(page.getByRole('heading', { name: /^Guest lift stops/ })).toBeVisible()
  // The exact list shows that the reload did not follow the launch link again. An ID from a link
  // is a string sent with safe true, while one from a push stays a number with safe false.
  expect(forwards).toEqual([
    { actionID: String(lift), safe: true },
    { actionID: String(door), safe: true },
    { actionID: lift, safe: false },
  ])
})

test('a smart tag that starts the app opens its room after the login, with home behind it', async ({
  page,
}) => {
  const phone = await attachPhone(page, { launchAddress: 'https://tag.vessup.example/room204' })
  await page.goto('/')
  await submitLogin(page, 'technician')
  await expect(screenTitle(page)).toHaveText('Room 204')
  // The app began with the room, yet going back leads to home instead of out of the app.
  await phone.pressBack()
  await expect(page).toHaveURL(/#!\/home$/)
})

test('the push settings warn for as long as the phone forbids notifications', async ({ page }) => {
  const phone = await attachPhone(page, { allowsNotifications: false })
  await logIn(page, 'manager', '/settings/pushNotifications')
  const warning = page.getByText('Your phone does not allow notifications')
  await expect(warning).toBeVisible()

  // Changing the fake's state does not tell the page. Resuming is what makes the app look at the
  // permission again.
  phone.state.allowsNotifications = true
  await phone.resume()
  await expect(warning).toBeHidden()
})

test('a link back from the identity provider leads to the sign-on screen', async ({ page }) => {
  const phone = await attachPhone(page)
  await page.goto('/')
  await expect(page.getByLabel('Password', { exact: true })).toBeVisible()

  await phone.openAddress('quivora://saml')
  await expect(page).toHaveURL(/#!\/login\/sso$/)
})
