/*
 * Plays through the screens that each login keeps, first with the network and then after a reload
 * in which requests bearing the app's header are aborted. The first pass fills the phone's store
 * that the second one reads.
 */
import { awaitRequests } from '../support/awaitRequests'
import { byLogin, keptScreens, logInFor, openScreen } from '../support/screens'
import { expect, test } from '../support/test'

for (const [who, kept] of byLogin(keptScreens)) {
  test(`what the phone has seen opens after a start without a network: ${who}`, async ({ page, server }) => {
    await logInFor(page, kept[0])
    for (const screen of kept) {
      await openScreen(page, server.demo, screen)
      await awaitRequests(page)
    }

    // The app itself is on the phone.
    await page.route(
      () => true,
      (route) => (route.request().headers()['x-quivora-app'] ? route.abort() : route.continue()),
    )
    // The route outlasts the reload, so the app starts with its server already out of reach.
    await page.reload()
    for (const screen of kept) {
      await openScreen(page, server.demo, screen)
      await expect(page.getByText('This may be out of date.').first(), screen.name).toBeVisible()
      await expect(page.getByRole('dialog')).toHaveCount(0)
    }
  })
}
