/*
 * Checks what surrounds the single screens: the side menu, routes and history, dialogs over a
 * screen, the update prompt, the banner and the page header. The tests act by button, swipe,
 * browser Back or the keys of a fake phone, and read the outcome from the title, the address and
 * the dialogs left open. Calls that would go to the native app are read from the fake phone, which
 * has to be attached before the page is opened. Server settings are likewise changed before the
 * page loads or reloads, since it would not see them otherwise.
 */
import type { Page } from '@playwright/test'
import { USER } from '../../demo-server/hotel/ids'
import { referenceOf } from '../../demo-server/reference/seed'
import { appPolicyOf } from '../../demo-server/session/sessions'
import { screenTitle } from '../support/locators'
import { loseAnswer } from '../support/lostAnswer'
import { attachPhone } from '../support/phone/fakePhone'
import { expect, expectAccessible, logIn, submitLogin, test } from '../support/test'

const menu = (page: Page) => page.getByRole('navigation', { name: 'Menu' })
const menuButton = (page: Page) => page.getByRole('button', { name: 'Menu', exact: true })

/**
 * Playwright's own touchscreen offers a tap but no drag, so the finger is moved through the
 * DevTools protocol, which ties these tests to Chromium. It goes down at y 400, jumps in one move
 * to y 405 and lifts, so the path is nearly level. A greater toX than fromX swipes to the right.
 * What is passed as `meanwhile` runs while the finger is down, before it moves.
 */
async function swipe(page: Page, fromX: number, toX: number, meanwhile?: () => Promise<void>) {
  const input = await page.context().newCDPSession(page)
  await input.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x: fromX, y: 400 }] })
  await meanwhile?.()
  await input.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: [{ x: toX, y: 405 }] })
  await input.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
}

for (const isLost of [false, true])
  test(`a member ends their own absence from the menu${isLost ? ', and the answer is lost' : ''}`, async ({
    page,
    server,
  }) => {
    await logIn(page, 'nopin')
    await menuButton(page).click()
    // Set up just before the request that it concerns, so that the login and the menu have already
    // loaded undisturbed.
    if (isLost) await loseAnswer(page, 'user/endAbsence')
    await menu(page).getByRole('button', { name: 'End absence' }).click()
    // The dialog's button bears the same name as the one in the menu that opened it, so both are
    // looked up within their own container.
    await page.getByRole('dialog').getByRole('button', { name: 'End absence' }).click()
    await expect(menu(page).getByText('Absent until')).toBeHidden()
    // The server has ended the absence in both runs, so a lost answer must not leave the menu
    // claiming that the member is still absent.
    expect(referenceOf(server.demo).absences.has(USER.nopin)).toBe(false)
  })

test.describe('routes', () => {
  test('an address opened before the login shows after it, and an unknown one leads home', async ({
    page,
  }) => {
    await page.goto('/#!/memorized/?listType=favList')
    await expect(menuButton(page)).toBeHidden()
    await submitLogin(page, 'manager')
    // The query has to survive the login as well as the path: with `listType=favList` this screen
    // is titled "Bookmarks", without it "Memorized".
    await expect(screenTitle(page)).toHaveText('Bookmarks')

    await page.goto('/#!/no/such/screen?x=1')
    // The end anchor also demands that the query `x=1` is gone from the address.
    await expect(page).toHaveURL(/#!\/home$/)
  })

  test('a login at an address that is no screen leads home', async ({ page }) => {
    await page.goto('/#!/admin/devices')
    await submitLogin(page, 'manager')
    await expect(page).toHaveURL(/#!\/home$/)
  })

  test('a screen whose code cannot be fetched says so, keeps the last one and opens on retry', async ({
    page,
  }) => {
    await logIn(page)
    // Has to stand after the login and before the menu entry is used: a script that the page has
    // already loaded would not be fetched again, and nothing would fail.
    await page.route('**/MemorizedScreen*.js', (route) => route.abort())
    await menuButton(page).click()
    await page.getByTestId('sideNavigation_memorized').click()
    await expect(page.getByText('This page could not be loaded.')).toBeVisible()
    // The failed step leaves the member on the screen they came from, with its title unchanged.
    await expect(screenTitle(page)).toHaveText('Home')

    // Lifted before the retry, which would otherwise be aborted as well.
    await page.unroute('**/MemorizedScreen*.js')
    await page.getByRole('button', { name: 'Try again' }).click()
    await expect(screenTitle(page)).toHaveText('Memorized')
  })

  test('so does the first screen of a visit', async ({ page }) => {
    await logIn(page, 'manager', '/memorized')
    await page.route('**/MemorizedScreen*.js', (route) => route.abort())
    // The screen was loaded during the login, so it takes a reload to make the browser fetch its
    // code again. This time there is no earlier screen to fall back on, hence an alert in its
    // place.
    await page.reload()
    await expect(page.getByRole('alert')).toContainText('Could not load')

    await page.unroute('**/MemorizedScreen*.js')
    await page.getByRole('button', { name: 'Try again' }).click()
    await expect(screenTitle(page)).toHaveText('Memorized')
  })
})

test('after the browser’s Back, the phone’s key goes on backwards', async ({ page }) => {
  const phone = await attachPhone(page)
  await logIn(page, 'manager', '/memorized')
  await expect(screenTitle(page)).toHaveText('Memorized')
  await menuButton(page).click()
  await page.getByTestId('sideNavigation_drafts').click()
  await expect(screenTitle(page)).toHaveText('Drafts')
  await page.goBack()
  await expect(screenTitle(page)).toHaveText('Memorized')
  // Home has to come next, not Drafts. If the browser's Back were counted as one more step
  // forwards, the key would return to the screen just left.
  await phone.pressBack()
  await expect(page).toHaveURL(/#!\/home$/)
})

test('the browser’s Back leads out of a form whose address was typed, once the member has agreed', async ({
  page,
}) => {
  await logIn(page, 'manager', '/memorized')
  await page.goto('/#!/drafts')
  await expect(screenTitle(page)).toHaveText('Drafts')
  await page.goto('/#!/repair/create/1/REPAIR')
  await page.getByRole('textbox', { name: 'Title', exact: true }).fill('Tap drips')
  // `page.goBack()` would wait for a navigation, but this one is held up by the question until
  // "Discard" is pressed.
  await page.evaluate('history.back()')
  await page.getByRole('button', { name: 'Discard', exact: true }).click()
  await expect(screenTitle(page)).toHaveText('Drafts')
  // A second step back has to reach Memorized. An entry left over from the held-up navigation
  // would show here as the form or Drafts once more.
  await page.evaluate('history.back()')
  await expect(screenTitle(page)).toHaveText('Memorized')
})

test.describe('what covers a screen', () => {
  const sheets = (page: Page) => page.getByRole('dialog')
  // Exact names matter in these tests: a loose match for "Filter" or "Save" would also find "Save
  // current filter".
  const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

  test('is closed by the browser’s Back, topmost first, also on the first page of a visit', async ({
    page: earlierTab,
    context,
  }) => {
    await logIn(earlierTab, 'technician')
    // The new tab shares the login of the first one but has a history of its own that starts at
    // `about:blank`. That makes the repair list the first page of the visit, with no earlier
    // screen of the app behind it.
    const page = await context.newPage()
    await page.goto('/#!/repair')
    const pressBack = () => page.evaluate('history.back()')

    await button(page, 'Filter').click()
    await button(page, 'Waiting for parts').click()
    await button(page, 'Save current filter').click()
    await expect(sheets(page)).toHaveCount(2)
    // Two sheets are open. The first Back leaves one, the second none, and the address with the
    // chosen filter stays the same throughout.
    for (const left of [1, 0]) {
      await pressBack()
      await expect(sheets(page)).toHaveCount(left)
      await expect(page).toHaveURL(/#!\/repair\?parkingState=waitingForParts$/)
    }

    await menuButton(page).click()
    await page.getByTestId('sideNavigation_memorized').click()
    await expect(screenTitle(page)).toHaveText('Memorized')
    await swipe(page, 20, 200)
    await expect(menu(page)).toBeVisible()
    await pressBack()
    await expect(menu(page)).toBeHidden()
    await expect(page).toHaveURL(/#!\/memorized/)

    // With the menu and both sheets closed, one Back per screen is left: Memorized to Repairs,
    // then out to `about:blank`. An entry that a closed sheet left behind would need an extra
    // press and fail here.
    await pressBack()
    await expect(page).toHaveURL(/#!\/repair\?parkingState=waitingForParts$/)
    await expect(screenTitle(page)).toHaveText('Repairs')
    await pressBack()
    await expect(page).toHaveURL('about:blank')
  })

  test('ends with that screen, unless it tells of a failure', async ({ page }) => {
    await logIn(page, 'technician', '/repair')
    await button(page, 'Filter').click()
    await button(page, 'Save current filter').click()
    await page.getByLabel('Name').fill('Mine')
    // Aborts what is sent by POST and hands other requests on, so that saving fails while the rest
    // of the page keeps working.
    await page.route('**/*', (route) =>
      route.request().method() === 'POST' ? route.abort() : route.fallback(),
    )
    await button(page, 'Save').click()
    // The filter, the form for its name and the message about the failure lie on top of each
    // other.
    await expect(sheets(page)).toHaveCount(3)
    await page.unroute('**/*')

    await page.goto('/#!/memorized')
    await button(page, 'Discard').click()
    // A list with one pattern also demands that exactly one dialog is left. The filter and the
    // form have gone with their screen, while the message stays because the member has not yet
    // confirmed it.
    await expect(sheets(page)).toHaveText([/No connection/])
    await button(page, 'OK').click()
    await expect(screenTitle(page)).toHaveText('Memorized')
  })
})

test.describe('side menu', () => {
  test('opens by tap or swipe from the edge, and closes by swipe, tap beside it or an entry', async ({
    page,
  }) => {
    await logIn(page)
    await expect(screenTitle(page)).toHaveText('Home')
    await swipe(page, 20, 200)
    await expect(menu(page).getByText('Helena Brandt')).toBeVisible()
    await expect(page.getByTestId('sideNavigation_home')).toHaveAttribute('aria-current', 'page')
    await expectAccessible(page)
    await swipe(page, 250, 50)
    await expect(menu(page)).toBeHidden()

    await swipe(page, 20, 200)
    // The position counts from the element's top left corner. A click without it would aim at the
    // middle, where the menu could be in the way.
    await page.getByRole('button', { name: 'Close' }).click({ position: { x: 370, y: 400 } })
    await expect(menu(page)).toBeHidden()

    await menuButton(page).click()
    await page.getByTestId('sideNavigation_favored').click()
    await expect(screenTitle(page)).toHaveText('Bookmarks')
    await expect(menu(page)).toBeHidden()
  })

  test('opens by a swipe that began on what has been redrawn since', async ({ page }) => {
    await logIn(page, 'manager', '/memorized')
    await expect(screenTitle(page)).toHaveText('Memorized')
    // Touch events keep going to the element on which the finger came down, even after it has left
    // the document, and from there they no longer bubble up to it. Listeners on the document alone
    // would miss the move and the end. The point (20, 400) is where `swipe` puts the finger down.
    await swipe(page, 20, 200, () => page.evaluate(() => document.elementFromPoint(20, 400)?.remove()))
    await expect(menu(page)).toBeVisible()
  })

  test('the back key closes what is on top, then steps back, and only then asks to exit', async ({
    page,
  }) => {
    const phone = await attachPhone(page)
    await logIn(page, 'manager', '/memorized')
    await expect(screenTitle(page)).toHaveText('Memorized')

    await phone.pressMenu()
    await expect(menu(page)).toBeVisible()
    await phone.pressBack()
    await expect(menu(page)).toBeHidden()

    await page.getByRole('button', { name: /^Notifications/ }).click()
    await expect(screenTitle(page)).toHaveText('Notifications')
    await phone.pressBack()
    await expect(screenTitle(page)).toHaveText('Memorized')
    await phone.pressBack()
    await expect(screenTitle(page)).toHaveText('Home')
    // The three presses so far were spent on the menu and on two steps back. Just the next one, on
    // Home with nothing open, may bring up the question.
    expect(phone.callsTo('PhoneExtras.confirm')).toEqual([])

    await phone.pressBack()
    expect(await phone.answerDialog('No')).toMatchObject({
      title: 'Morvaine',
      message: 'Do you want to Exit?',
    })
    expect(phone.callsTo('App.exitApp')).toEqual([])
    await phone.pressBack()
    await phone.answerDialog('Yes')
    // Polled because the call to exit may follow the answer with a delay.
    await expect.poll(() => phone.callsTo('App.exitApp')).toHaveLength(1)
  })

  test('logs out', async ({ page }) => {
    await logIn(page)
    await menuButton(page).click()
    await page.getByRole('button', { name: 'Logout' }).click()
    await expect(page.getByLabel('Password', { exact: true })).toBeVisible()
    await expect(menuButton(page)).toBeHidden()
  })
})

test.describe('updates', () => {
  test.use({ userAgent: 'Mozilla/5.0 (Linux; Android 14) Mobile' })

  for (const forceUpdate of [false, true]) {
    test(`an outdated app is sent to the store, forced: ${String(forceUpdate)}`, async ({ page, server }) => {
      // Set before the page opens, so that the app already learns during this visit that its
      // version is too old.
      appPolicyOf(server.demo).appVersions = { android: 96, ios: 96, forceUpdate }
      const phone = await attachPhone(page)
      await page.goto('/')
      await submitLogin(page, 'manager')
      await page.getByRole('button', { name: 'Update now' }).click()
      await expect
        .poll(() => phone.callsTo('AppLauncher.openUrl'))
        .toEqual([{ url: 'market://details?id=example.quivora.app' }])
      await expectAccessible(page)

      const skip = page.getByRole('button', { name: 'Continue with old version' })
      // With `visible: false` the same assertion waits for the button to be absent, so one line
      // covers both runs.
      await expect(skip).toBeVisible({ visible: !forceUpdate })
      if (forceUpdate) {
        // Under a forced update, neither a tapped push message, nor a link from outside, nor a
        // typed address may lead past the update screen.
        await phone.tapPush({ itemID: 5, itemType: 'news' })
        await phone.openAddress('quivora://tag.vessup.example/ABC')
        await page.goto('/#!/tasks')
        await page.waitForURL(/newVersion/)
        await expect(page.getByRole('button', { name: 'Update now' })).toBeVisible()
        return
      }
      await skip.click()
      await expect(screenTitle(page)).toHaveText('Home')
      // Back on Home asks to exit instead of returning to the update screen, so skipping must not
      // leave that screen as a step behind Home.
      await phone.pressBack()
      expect(await phone.answerDialog('No')).toMatchObject({ message: 'Do you want to Exit?' })
    })
  }

  test('the server’s banner shows without its scripts and opens only a web address', async ({
    page,
    server,
  }) => {
    const phone = await attachPhone(page)
    // The image cannot be loaded, which would set off its `onerror` handler and throw in the page
    // if the client had let the handler through.
    const text = '<b>Switch now</b><img src="data:," alt="" onerror="throw new Error(\'ran\')">'
    await logIn(page)

    for (const link of ['javascript:alert(1)', 'https://apps.example/new']) {
      appPolicyOf(server.demo).annoyBanner = { text, link }
      // The banner was changed on the server, so the page has to load again to get it.
      await page.reload()
      await page.getByRole('button', { name: 'Switch now' }).click()
    }
    // The list of calls is compared as a whole: the click on the `javascript:` link must not have
    // added an entry of its own.
    await expect
      .poll(() => phone.callsTo('AppLauncher.openUrl'))
      .toEqual([{ url: 'https://apps.example/new' }])
    await expect(page.locator('body')).toHaveClass(/show-annoy-banner/)
  })
})

test.describe('header', () => {
  test('the back arrow of a screen that a link opened leads home', async ({ page }) => {
    await page.goto('/#!/feedback')
    await submitLogin(page, 'manager')
    await expect(screenTitle(page)).toHaveText('Support')
    await page.getByRole('button', { name: 'Back', exact: true }).click()
    await expect(screenTitle(page)).toHaveText('Home')
  })

  // `test.use` holds for the whole describe block wherever it stands in it, so the test above runs
  // with the gallery client too.
  test.use({ client: 'gallery' })

  test('searches within a screen, runs its actions and stays readable in a light colour', async ({
    page,
  }) => {
    const phone = await attachPhone(page)
    await page.goto('/#!/gallery/PageHeader')
    await page.getByRole('button', { name: 'Search' }).click()
    await page.keyboard.type('shower')
    await page.keyboard.press('Enter')
    await expect(page.getByText('Results for shower')).toBeVisible()
    // The phone's key ends the search first, which brings back the header's title instead of
    // leaving the page.
    await phone.pressBack()
    await expect(page.getByText('Results for shower')).toBeHidden()
    await expect(page.getByRole('heading', { name: 'Repairs' })).toBeVisible()

    await page.getByRole('radio', { name: 'Detail' }).check()
    await page.getByRole('button', { name: 'Options' }).click()
    await page.getByRole('button', { name: 'Edit' }).click()
    await expect(page.getByText('Edited')).toBeVisible()

    await page.getByRole('radio', { name: 'Form' }).check()
    // The light colour is still set when accessibility is checked at the end, so the result covers
    // this case.
    await page.getByRole('radio', { name: 'Light' }).check()
    await page.getByRole('button', { name: 'Send' }).click()
    await expect(page.getByText('Sent')).toBeVisible()
    await expectAccessible(page)
  })
})
