import type { Locator, Page } from '@playwright/test'
import { awaitRequests } from './support/awaitRequests'
import { hideApp } from './support/hideApp'
import { button } from './support/locators'
import { expect, logIn, test } from './support/test'

// Another zone than the hotel's: the day that counts is the device's own.
test.use({ timezoneId: 'America/New_York' })

const DAY_MS = 86_400_000
const MINUTE_MS = 60_000

/** "31.12.2026", some days after the one on which the test begins. */
const dayText = (first: Date, later: number) =>
  new Date(first.getTime() + later * DAY_MS).toLocaleDateString('de-DE', {
    timeZone: 'America/New_York',
    day: '2-digit',
    month: '2-digit',
    year: 'numeric',
  })

/** A minute before midnight in New York. */
function lateEvening(): Date {
  const [hours = 0, minutes = 0] = new Date()
    .toLocaleTimeString('en-GB', { timeZone: 'America/New_York' })
    .split(':')
    .map(Number)
  return new Date(Date.now() + (23 * 60 + 59 - hours * 60 - minutes) * MINUTE_MS)
}

const main = (page: Page) => page.getByRole('main')

/** What each screen says of a day. */
const screens: [address: string, says: (page: Page, day: (from: number) => string) => Locator][] = [
  ['/dashboard', (page, day) => button(main(page), new RegExp(`^${day(0)}, Created`)).first()],
  ['/analytics?type=repair', (page, day) => page.getByRole('banner').getByText(`${day(-30)} - ${day(0)}`)],
  ['/statistics/guest', (page, day) => page.getByRole('banner').getByText(`${day(-30)} - ${day(0)}`)],
  ['/tasks', (page, day) => button(main(page), `Show tasks after ${day(3)}`)],
]

for (const [address, says] of screens) {
  test(`${address} follows the days, at midnight and when the phone wakes up`, async ({ page }) => {
    const start = lateEvening()
    await page.clock.install({ time: start })
    await logIn(page, 'manager', address)
    await expect(says(page, (from) => dayText(start, from))).toBeVisible()

    await page.clock.fastForward(2 * MINUTE_MS)
    await expect(says(page, (from) => dayText(start, from + 1))).toBeVisible()

    await hideApp(page, true)
    await page.clock.setSystemTime(start.getTime() + 1.4 * DAY_MS)
    await hideApp(page, false)
    await expect(says(page, (from) => dayText(start, from + 2))).toBeVisible()
  })
}

/** How a screen that shows a day of the member's choice names it once it has passed. */
const chosenDays: [
  address: string,
  weekday: 'long' | 'short',
  passed: (page: Page, day: string) => Locator,
][] = [
  ['/calendar?view=day', 'long', (page, day) => main(page).getByRole('heading', { name: day })],
  ['/housekeeping', 'short', (page, day) => button(main(page), new RegExp(`^${day} `))],
]

for (const [address, weekday, passed] of chosenDays) {
  test(`${address} does not pass yesterday off as today`, async ({ page }) => {
    const start = lateEvening()
    const isPassed = (later: number) => {
      const day = new Date(start.getTime() + later * DAY_MS)
      return passed(page, day.toLocaleDateString('en-GB', { timeZone: 'America/New_York', weekday }))
    }
    await page.clock.install({ time: start })
    await logIn(page, 'manager', address)
    await expect(button(main(page), 'Today')).toBeVisible()
    await expect(isPassed(0)).toBeHidden()
    // Until the rights are there, no day has been chosen.
    await awaitRequests(page)

    await page.clock.fastForward(2 * MINUTE_MS)
    await expect(isPassed(0)).toBeVisible()
    await button(main(page), 'Today').tap()
    await expect(isPassed(0)).toBeHidden()

    await hideApp(page, true)
    await page.clock.setSystemTime(start.getTime() + 1.4 * DAY_MS)
    await hideApp(page, false)
    await expect(isPassed(1)).toBeVisible()
  })
}
