/*
 * Runs the app in a browser page with a fake phone attached, and judges it by the plugin calls the
 * phone has recorded, the page's address and the server's list of push clients. The phone is
 * attached before the first page load, so that the app finds it on starting. Pushes, links and the
 * back button are then played through the phone.
 */
import { pushClientsOf } from '../demo-server/push/routes'
import { sessionsOf } from '../demo-server/session/sessions'
import { attachPhone } from './support/phone/fakePhone'
import { deviceUuid, pushToken } from './support/phone/plugins'
import { expect, logIn, submitLogin, test } from './support/test'

/**
 * The info names no day, which is why the address opened by the tap ends in 0:
 * `/repair/detail/8/0`.
 */
const repairOrder = { itemType: 'repairEvent', itemID: 8, info: { taskID: 8 }, zubID: 1 }

/** A notice whose page is in the web client, so that opening it shows in the phone's calls. */
const deviceRequest = { itemType: 'zub', itemID: 1, zubID: 1, actionTypes: ['deviceApproval'] }
const deviceRequestPage = { url: 'https://lindenkai.quivora.example/#!/admin/devices' }

test('the phone registers for push at login and when the server asks, and signs off at logout', async ({
  page,
  server,
}) => {
  const phone = await attachPhone(page)
  const clients = pushClientsOf(server.demo)
  await logIn(page)

  expect(phone.callsTo('Pushy.setEnterpriseConfig')[0]).toEqual([
    'https://push.quivora.example',
    'ssl://push.quivora.example',
  ])
  await expect
    .poll(() => clients.get(pushToken))
    .toMatchObject({ type: 'pushy', appType: 'morvaine', deviceID: deviceUuid })

  // Empties the server's own map, so that an entry in it afterwards can only come from a new
  // registration.
  clients.clear()
  await page.route('**/notification/first-page*', async (route) => {
    const response = await route.fetch()
    await route.fulfill({ response, headers: { ...response.headers(), 'x-reregister-push': '1' } })
  })
  // Hints are ignored for two seconds after a registration.
  await expect.poll(() => phone.receivePush().then(() => clients.size)).toBe(1)
  // One registration from the login and one from the hint, although the poll may have sent several
  // pushes.
  expect(phone.callsTo('Pushy.register')).toHaveLength(2)
  // Takes the hint away before the logout, so that no answer can ask for another registration.
  await page.unrouteAll({ behavior: 'ignoreErrors' })

  // The sessions end on the server alone, and the app finds out on resuming.
  sessionsOf(server.demo).clear()
  await phone.resume()
  await expect(page.getByLabel('Password', { exact: true })).toBeVisible()
  await expect.poll(() => clients.size).toBe(0)
})

test('a push in the foreground vibrates and updates the badge, and a tapped one opens its item', async ({
  page,
}) => {
  const phone = await attachPhone(page)
  await logIn(page)
  // Replaced only after the login. The count of 150 lies above what the badge shows, so 99 is
  // expected.
  await page.route('**/notification/first-page*', (route) =>
    route.fulfill({ json: { success: true, notifications: [], notificationCount: 150 } }),
  )

  await expect
    .poll(() => phone.receivePush().then(() => phone.callsTo('Badge.set').at(-1)))
    .toEqual({ count: 99 })
  await expect.poll(() => phone.callsTo('Haptics.vibrate')).toContainEqual({ duration: 100 })

  // The payload is a JSON string here and an object in the next test, so both forms are covered.
  await phone.tapPush(JSON.stringify(repairOrder))
  await expect(page).toHaveURL(/#!\/repair\/detail\/8\/0/)
  await phone.pressBack()
  await expect(page).toHaveURL(/#!\/home$/)
})

test('a link that starts the app is followed after the login, and only once', async ({ page }) => {
  const phone = await attachPhone(page, { launchAddress: 'quivora://fwd/12' })
  // Lives in the test and not in the page, so it keeps the requests from before and after the
  // reload.
  const forwards: unknown[] = []
  await page.route('**/fwd.json', (route) => {
    forwards.push(route.request().postDataJSON())
    return route.fulfill({ json: { item: deviceRequest } })
  })

  await page.goto('/')
  await submitLogin(page, 'manager')
  await expect.poll(() => phone.callsTo('AppLauncher.openUrl')).toEqual([deviceRequestPage])

  // The list below has 12 just once, so the reload must not follow the launch link again. IDs from
  // links arrive as text, the one from the push stays a number.
  await page.reload()
  await phone.openAddress('https://lindenkai.quivora.example/fwd/13')
  await phone.tapPush({ actionID: 14 })
  await expect
    .poll(() => forwards)
    .toEqual([
      { actionID: '12', safe: true },
      { actionID: '13', safe: true },
      { actionID: 14, safe: false },
    ])
})

test('a link back from the identity provider leads to the sign-on screen', async ({ page }) => {
  const phone = await attachPhone(page)
  await page.goto('/')
  await expect(page.getByLabel('Password', { exact: true })).toBeVisible()

  await phone.openAddress('quivora://saml')
  await expect(page).toHaveURL(/#!\/login\/sso$/)
})
