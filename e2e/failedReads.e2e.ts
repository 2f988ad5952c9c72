import type { Page, Route } from '@playwright/test'
import type { Demo } from '../demo-server/state'
import { awaitRequests } from './support/awaitRequests'
import { hideApp } from './support/hideApp'
import { button } from './support/locators'
import {
  byLogin,
  goTo,
  keptScreens,
  loaded,
  logInFor,
  openScreen,
  screens,
  type Screen,
} from './support/screens'
import { expect, test } from './support/test'

type Outcome = (route: Route) => Promise<void>

const answer = (body: string) => (route: Route) => route.fulfill({ contentType: 'application/json', body })

const FAULTS: Record<string, Outcome> = {
  'an empty record': answer('{}'),
  null: answer('null'),
  'cut-off JSON': answer('{"success":true,"li'),
  'a 500': (route) => route.fulfill({ status: 500 }),
  'a dropped connection': (route) => route.abort(),
}

/** After this long the app tries again by itself what has just failed. */
const FIRST_PAUSE_MS = 5000

const retry = (page: Page) => button(page, 'Try again').first()

/** Lists and minibars also raise a dialog, which the member closes first. */
function dismissMessages(page: Page): Promise<void> {
  const message = page.getByRole('dialog', { name: /^(Loading error|Action Failure)$/ })
  return page.addLocatorHandler(message, () =>
    message.getByRole('button', { name: /^(Ignore errors|OK)$/ }).tap(),
  )
}

for (const [who, group] of byLogin(screens.filter(({ firstRead }) => firstRead))) {
  test(`each screen of the ${who} offers another try until its first read succeeds, which it also tries by itself`, async ({
    page,
    server,
  }) => {
    test.setTimeout(30_000 + group.length * 10_000)
    await page.clock.install()
    await dismissMessages(page)
    await logInFor(page, group[0])

    for (const screen of group) {
      // So that nothing of the screen before can be taken for this one's.
      await goTo(page, server.demo, { address: '/feedback' })
      await expect(page.getByText('Suggest improvement')).toBeVisible()

      const isRead = ({ pathname }: URL) => screen.firstRead?.test(pathname) === true
      let read = () => goTo(page, server.demo, screen)
      for (const [name, fault] of Object.entries(FAULTS)) {
        await test.step(`${screen.name}: ${name}`, async () => {
          let failures = 0
          await page.route(isRead, (route) => fault(route).then(() => failures++))
          await read()
          await expect.poll(() => failures, { intervals: [20] }).toBeGreaterThan(0)
          await expect(retry(page)).toBeVisible()
        })
        read = () => retry(page).tap()
      }

      await page.unrouteAll()
      await page.clock.runFor(FIRST_PAUSE_MS)
      await expect(loaded(page, screen), screen.name).toBeVisible()
      await expect(retry(page), screen.name).toBeHidden()
    }
  })
}

/** After this long without an answer the member is offered to ask again. */
const LONG_MS = 10_000

const questionOf = (route: Route) => `${route.request().url()} ${route.request().postData()}`

/**
 * Opens the screen on a slow line, and asks again before it has an answer. Gives what the server gets then,
 * and what it got at first.
 */
async function askTwice(page: Page, demo: Demo, screen: Screen): Promise<[first: Route[], again: Route[]]> {
  const reads: Route[] = []
  const isRead = ({ pathname }: URL) => screen.firstRead?.test(pathname) === true
  await page.route(isRead, (route) => void reads.push(route))
  await goTo(page, demo, screen)
  await expect.poll(() => reads.length, { intervals: [20] }).toBeGreaterThan(0)
  await page.clock.runFor(LONG_MS)
  const first = reads.splice(0)
  // A busy browser may ask for the rest only now.
  const wanted = first.map(questionOf)
  await page.route(isRead, (route) =>
    wanted.includes(questionOf(route)) ? void reads.push(route) : route.continue(),
  )
  await expect(async () => {
    // What the phone has seen takes the offer's place.
    if (!(await loaded(page, screen).isVisible())) await retry(page).tap({ timeout: 1000 })
  }, screen.name).toPass()
  return [first, reads]
}
const answerAll = (reads: Route[]) => Promise.all(reads.map((route) => route.continue()))

for (const [who, group] of byLogin(screens.filter(({ firstRead }) => firstRead))) {
  test(`on a slow line, each screen of the ${who} shows the first answer, also after another try`, async ({
    page,
    server,
  }) => {
    await page.clock.install()
    await logInFor(page, group[0])
    for (const screen of group) {
      await goTo(page, server.demo, { address: '/feedback' })
      await expect(page.getByText('Suggest improvement')).toBeVisible()
      const [first] = await askTwice(page, server.demo, screen)
      await answerAll(first)
      await expect(loaded(page, screen), screen.name).toBeVisible()
      await page.unrouteAll()
    }
  })
}

const FORMS = ['edit repair order', 'edit appointment', 'edit handover']
for (const screen of screens.filter(({ name }) => FORMS.includes(name))) {
  test(`on a slow line, a second answer does not bring back what was taken out: ${screen.name}`, async ({
    page,
    server,
  }) => {
    await page.clock.install()
    await logInFor(page, screen)
    const [first, again] = await askTwice(page, server.demo, screen)
    await answerAll(first)
    const removal = button(page, /^Remove /)
    await removal.first().waitFor()
    await expect(async () => {
      while (await removal.count()) await removal.first().press('Enter', { timeout: 1000 })
      expect(await removal.count()).toBe(0)
    }).toPass()

    expect(again).not.toEqual([])
    // It also lets go what it has held.
    await page.unrouteAll()
    await awaitRequests(page)
    await expect(removal).toHaveCount(0)
  })
}

/** At once, and after 5 and 15 seconds. What the chat reads anew with its first connection comes on top. */
const MOST_TRIES = 4

for (const [who, group] of byLogin([
  ...keptScreens,
  ...screens.filter(({ name }) => name === 'watch list'),
])) {
  test(`while a gateway refuses for half a minute, the lists of the ${who} ask no more often than their pauses say`, async ({
    page,
    server,
  }) => {
    await page.clock.install()
    // The chat starts once the first screen is at rest.
    const chatStart = page.waitForResponse(/ids-with-unread-messages/)
    await logInFor(page, group[0])
    await chatStart
    for (const screen of group) {
      await openScreen(page, server.demo, screen)
      await awaitRequests(page)
      const tries = new Map<string, number>()
      await page.route('**/*', async (route) => {
        const request = route.request()
        if (!request.headers()['x-quivora-app']) return route.fallback()
        const asked = [request.method(), request.url(), request.postData()].join(' ')
        tries.set(asked, (tries.get(asked) ?? 0) + 1)
        return route.fulfill({ status: 503 })
      })
      // Its clock is ahead by then.
      await page.clock.pauseAt((await page.evaluate(() => Date.now())) + 1000)
      await hideApp(page, true)
      await hideApp(page, false)
      for (let second = 0; second < 30; second++) await page.clock.runFor(1000)
      expect(tries.size, screen.name).toBeGreaterThan(0)
      expect([...tries].filter(([, count]) => count > MOST_TRIES)).toEqual([])
      await page.unrouteAll()
      await page.clock.resume()
    }
  })
}
