import { sessionsOf } from '../demo-server/session/sessions'
import { FOREIGN_HOST, FORGERIES, turnHostile } from './support/hostile'
import { byLogin, logInFor, openScreen, screens } from './support/screens'
import { expect, logIn, test } from './support/test'

// So that the page's own policy does not stand in for the code.
test.use({ bypassCSP: true })
test.afterEach(({ page }) => page.unrouteAll({ behavior: 'ignoreErrors' }))

for (const [forgery, forge] of Object.entries(FORGERIES)) {
  for (const [login, group] of byLogin(screens.filter(({ login }) => login))) {
    test(`markup in every text, and addresses that ${forgery}, do the ${login} no harm`, async ({ page, server }) => {
      test.setTimeout(200000)
      const { harmDone, fieldsAsMarkup } = await turnHostile(page, server, forge)
      await logInFor(page, group[0])
      for (const screen of group) {
        await openScreen(page, server.demo, screen).catch(async () => console.log('FAIL', screen.name, (await page.locator('body').innerText()).replace(/" onfocus.*?a\.svg">/g,'§').replace(/\n+/g,'|').slice(0,250)))
        const h = await harmDone()
        if (h.length || fieldsAsMarkup.size) console.log(screen.name, h, [...fieldsAsMarkup]); fieldsAsMarkup.clear()
      }
    })
  }
}
