import type { Page } from '@playwright/test'
import { awaitRequests } from './support/awaitRequests'
import { hideApp } from './support/hideApp'
import { readingOf } from './support/reading'
import { byLogin, goTo, screens, type Screen } from './support/screens'
import { expect, logIn, test } from './support/test'

const HOUR_MS = 3_600_000

/** The last Friday at eight in the evening. */
function lastFriday(): number {
  const day = process.env.SUMMER ? new Date(2027, 2, 26) : new Date()
  day.setDate(day.getDate() - ((day.getDay() + 2) % 7))
  return day.setHours(20, 0, 0, 0)
}
const friday = lastFriday()
const monday = friday + 60 * HOUR_MS

/** An edit locks its item for the other phone. */
const isOpenToAll = ({ login, name }: Screen) =>
  ['manager', 'attendant', 'technician'].includes(login ?? '') && !/^(edit|set up|new version)/.test(name)

async function open(page: Page, server: Parameters<typeof goTo>[1], screen: Screen): Promise<void> {
  await goTo(page, server, screen)
  await awaitRequests(page)
  await expect(page.locator('.skeleton-list').filter({ visible: true })).toHaveCount(0)
}

for (const [who, own] of byLogin(screens.filter(isOpenToAll))) {
  test(`what was left open on Friday says on Monday what a fresh start does: ${who}`, async ({
    page,
    server,
    phoneOf,
  }) => {
    test.setTimeout(240_000)
    const [{ login }] = own
    await page.clock.install({ time: friday })
    await logIn(page, login)
    const fresh = await phoneOf(login ?? '')
    await fresh.clock.install({ time: monday })
    await fresh.reload()
    for (const screen of own) {
      const t0 = Date.now()
      await page.clock.setSystemTime(friday)
      await hideApp(page, false)
      await open(page, server.demo, screen)
      await hideApp(page, true)
      for (const phone of [page, fresh]) await phone.clock.setSystemTime(monday)
      await hideApp(page, false)

      await open(fresh, server.demo, screen)
      const expected = await readingOf(fresh)
      console.log(screen.name, Date.now() - t0)
      await expect.configure({ soft: true }).poll(() => readingOf(page), screen.name).toEqual(expected)
    }
  })
}
