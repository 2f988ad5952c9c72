/*
 * Checks the app against a demo server that can put its answers in other forms. One set of tests,
 * made per login, opens that login's screens with the option on and looks for their content. The
 * other set presses Save on an untouched item under both settings and compares the two request
 * bodies.
 */
import type { Page } from '@playwright/test'
import { awaitRequests } from './support/awaitRequests'
import { button } from './support/locators'
import { byLogin, goTo, loaded, logInFor, openScreen, screens } from './support/screens'
import { expect, test } from './support/test'

for (const [who, group] of byLogin()) {
  test(`each screen of the ${who} shows its content from answers in other forms`, async ({
    page,
    server,
  }) => {
    // A minute plus ten seconds per screen: a group of six gets 120 seconds.
    test.setTimeout(60_000 + group.length * 10_000)
    server.demo.options.inOtherForms = true
    await logInFor(page, group[0])
    for (const screen of group) {
      await goTo(page, server.demo, screen)
      await expect.soft(loaded(page, screen), screen.name).toBeVisible()
    }
  })
}

/** What saves an edited item. A checklist is saved ahead of its item. */
const SAVES = /\/((tasks2|tmTool1|calendar2)\/edit|(news|handover)\/change\/\d+|ideas\/save)$/
const EDITED = /^edit (task|walk|repair|guest|complaint|appointment|news|idea|handover)/

for (const screen of screens.filter(({ name }) => EDITED.test(name))) {
  test(`${screen.name}: an untouched save is the same from answers in other forms`, async ({
    phoneOf,
    server,
  }) => {
    async function savedFrom(page: Page): Promise<unknown> {
      await openScreen(page, server.demo, screen)
      const saved = page.waitForRequest(SAVES)
      // Aborted so that the item stays as it was; the second session must open the same data for
      // the comparison to hold.
      await page.route(SAVES, (route) => route.abort())
      await awaitRequests(page)
      await button(page, 'Save').tap()
      // Each session has its own upload ticket.
      return JSON.parse((await saved).postData()?.replace(/"ticket":"[^"]+"/, '"ticket":"T"') ?? '')
    }
    const usual = await savedFrom(await phoneOf('manager'))
    const other = await phoneOf('manager')
    server.demo.options.inOtherForms = true
    expect(await savedFrom(other)).toEqual(usual)
  })
}
