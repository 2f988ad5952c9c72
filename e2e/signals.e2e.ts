/*
 * Fills in forms as the manager and checks that their contents survive two disturbances: signals
 * from the server, and an agreement that has to be accepted on waking. The forms come from the
 * list of screens and from the creations, brought to one shape whose `open` gives the part of the
 * page to fill and read.
 */
import type { Locator, Page } from '@playwright/test'
import { USER } from '../demo-server/hotel/ids'
import { memberOf } from '../demo-server/hotel/hotel'
import { creations } from './support/creations'
import { fillEverything, whatItSays } from './support/everyField'
import { sleepDuring } from './support/hideApp'
import { button, heading, topDialog } from './support/locators'
import { addressIn, loaded, screens } from './support/screens'
import { signal } from './support/signal'
import { expect, logIn, test } from './support/test'

interface Form {
  name: string
  address: (typeof screens)[number]['address']
  open: (page: Page) => Promise<Locator>
}

/**
 * Takes "new task" but not "new group chat", as the lookahead rules out three kinds by how they go
 * on.
 */
const FORM = /^(new|edit|copy|replace) (?!group chat|participants|version)/

/** Each form with an address, and those that are sheets. */
const forms: Form[] = [
  ...screens
    .filter(({ name, login }) => login === 'manager' && FORM.test(name))
    .map((screen) => ({
      ...screen,
      async open(page: Page) {
        await expect(loaded(page, screen)).toBeVisible()
        return page.getByRole('main')
      },
    })),
  ...creations
    .filter(({ list, name }) => !list && name !== 'a reading')
    .map(({ name, address, enter }) => ({
      name,
      address,
      // `enter` is what opens the sheet, so only after it is the top dialog the form.
      async open(page: Page) {
        await enter?.(page)
        return topDialog(page)
      },
    })),
]

for (const { name, address, open } of forms) {
  test(`${name}: whatever the server signals, what was entered stays`, async ({ page, server }) => {
    // The clock is replaced before the login, so that the app's timers start on it and can be
    // wound forward.
    await page.clock.install()
    await logIn(page, 'manager', addressIn(server.demo, address))
    const form = await open(page)
    await fillEverything(page, form)
    // A login's first seconds are deaf to news of members, groups and hotels.
    await page.clock.fastForward(16_000)
    const entered = await whatItSays(form)

    await signal(page, server)
    expect(await whatItSays(form)).toEqual(entered)

    // The sleep itself does nothing. This flag has to be set before it, for the app to ask on
    // waking.
    memberOf(server.demo, USER.manager).followUp = 'reconfirmPrivacy'
    await sleepDuring(page, () => undefined)
    await button(page, 'Accept').tap()
    await expect(heading(page, 'Privacy agreement')).toBeHidden()
    expect(await whatItSays(form)).toEqual(entered)
  })
}
