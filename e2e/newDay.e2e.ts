/*
 * Moves the browser's clock past midnight and through a sleep of the phone, and checks which day
 * the screens show. Screens that show the present day have to move on, while a day chosen in the
 * address is kept or given up depending on whether it was past when chosen. The tests install the
 * clock before logging in, so that the app's timers obey it. Expected days are counted from the
 * evening on which a test starts.
 */
import type { Locator, Page } from '@playwright/test'
import { hideApp } from './support/hideApp'
import { button } from './support/locators'
import { expect, logIn, test } from './support/test'

// Another zone than the hotel's: the day that counts is the device's own.
test.use({ timezoneId: 'America/New_York' })

const DAY_MS = 86_400_000
const MINUTE_MS = 60_000
const HOUR_MS = 60 * MINUTE_MS

/** "31.12.2026", some days after the one on which the test begins. */
const dayText = (first: Date, later: number) =>
  new Date(first.getTime() + later * DAY_MS).toLocaleDateString('de-DE', {
    timeZone: 'America/New_York',
    day: '2-digit',
    month: '2-digit',
    year: 'numeric',
  })

/** Eight in the evening in New York, so that a slow start does not last until midnight. */
function evening(): Date {
  // The British format gives 24 hours, so "09:15:40" becomes 9 and 15, and the seconds are
  // dropped.
  const [hours = 0, minutes = 0] = new Date()
    .toLocaleTimeString('en-GB', { timeZone: 'America/New_York' })
    .split(':')
    .map(Number)
  // At 09:15 this adds 1200 - 540 - 15 = 645 minutes, which gives 20:00. At 22:30 the sum is -150,
  // and the clock goes back on the same day.
  return new Date(Date.now() + (20 * 60 - hours * 60 - minutes) * MINUTE_MS)
}

const main = (page: Page) => page.getByRole('main')

/** What each screen says of a day. */
const screens: [address: string, says: (page: Page, day: (from: number) => string) => Locator][] = [
  ['/dashboard', (page, day) => button(main(page), new RegExp(`^${day(0)}, Created`)).first()],
  ['/analytics?type=repair', (page, day) => page.getByRole('banner').getByText(`${day(-30)} - ${day(0)}`)],
  ['/statistics/guest', (page, day) => page.getByRole('banner').getByText(`${day(-30)} - ${day(0)}`)],
  ['/tasks', (page, day) => button(main(page), `Show tasks after ${day(3)}`)],
  [
    '/calendar?view=day',
    (page, day) => page.getByRole('banner').getByText(`, ${Number(day(0).slice(0, 2))}. `),
  ],
  ['/housekeeping', (page, day) => page.getByRole('banner').getByText(day(0))],
  ['/ppm', (page, day) => page.getByRole('banner').getByText(day(0))],
]

for (const [address, says] of screens) {
  test(`${address} follows the days, at midnight and when the phone wakes up`, async ({ page }) => {
    const start = evening()
    await page.clock.install({ time: start })
    await logIn(page, 'manager', address)
    await expect(says(page, (from) => dayText(start, from))).toBeVisible()

    // From eight in the evening this leads to one in the morning of the next day, and timers that
    // fall due on the way are fired.
    await page.clock.fastForward(5 * HOUR_MS)
    await expect(says(page, (from) => dayText(start, from + 1))).toBeVisible()

    await hideApp(page, true)
    // Setting the time fires no timers, so the change has to be noticed on waking up. 1.4 days are
    // 33.6 hours, which leads to 05:36 two days after the start.
    await page.clock.setSystemTime(start.getTime() + 1.4 * DAY_MS)
    await hideApp(page, false)
    await expect(says(page, (from) => dayText(start, from + 2))).toBeVisible()
  })
}

/** Screens whose address names a chosen day, and how each calls one that is not today. */
const chosenDays: [
  address: string,
  nameOf: (day: Date) => string | number,
  weekday: 'long' | 'short',
  called: (page: Page, day: string) => Locator,
][] = [
  [
    '/calendar?view=day&date=',
    (day) => dayText(day, 0),
    'long',
    (page, day) => main(page).getByRole('heading', { name: day }),
  ],
  [
    '/housekeeping?day=',
    (day) => Math.floor(day.getTime() / 1000),
    'short',
    (page, day) => button(main(page), new RegExp(`^${day} `)),
  ],
]

for (const [address, nameOf, weekday, called] of chosenDays) {
  test(`${address} keeps to its day until that is today, and to one that was past`, async ({ page }) => {
    const start = evening()
    // Opens the day that lies so many days after the start and returns a locator for its weekday.
    // The locator looks again at each use, so it can tell later whether the screen still shows
    // that day. A weekday is clear enough, as the test spans less than a week.
    async function choose(later: number): Promise<Locator> {
      const day = new Date(start.getTime() + later * DAY_MS)
      await page.goto(`/#!${address}${nameOf(day)}`)
      return called(page, day.toLocaleDateString('en-GB', { timeZone: 'America/New_York', weekday }))
    }
    await page.clock.install({ time: start })
    await logIn(page, 'manager')

    const tomorrow = await choose(1)
    await expect(tomorrow).toBeVisible()
    // The chosen day begins at midnight, and from then on the screen must no longer call it by its
    // weekday.
    await page.clock.fastForward(5 * HOUR_MS)
    await expect(button(main(page), 'Today')).toBeVisible()
    await expect(tomorrow).toBeHidden()

    const nextDay = await choose(2)
    await expect(nextDay).toBeVisible()
    // The screen is left before the sleep, so going back has to notice that the chosen day has
    // come and gone.
    await page.goto('/#!/chat')
    await hideApp(page, true)
    await page.clock.setSystemTime(start.getTime() + 3 * DAY_MS)
    await hideApp(page, false)
    await page.goBack()
    await expect(button(main(page), 'Today')).toBeVisible()
    await expect(nextDay).toBeHidden()

    // The name counts from the start. The clock now stands three days later, so this day was
    // already past when chosen. It has to outlast another 24 hours and goes only at a tap.
    const yesterday = await choose(0)
    await expect(yesterday).toBeVisible()
    await page.clock.fastForward(24 * HOUR_MS)
    await expect(yesterday).toBeVisible()
    await button(main(page), 'Today').tap()
    await expect(yesterday).toBeHidden()
  })
}

test('a time that cannot be read stays until it is mended, though the form follows the clock', async ({
  page,
}) => {
  await page.clock.install()
  await logIn(page, 'manager', '/asset/add/measurement/111')
  const time = page.getByLabel(/^Time/)
  const before = await time.inputValue()
  // Unlike fastForward, runFor fires each timer as often as it falls due. The changed value proves
  // that the field follows the clock before it is touched.
  await page.clock.runFor(MINUTE_MS)
  await expect(time).not.toHaveValue(before)
  await time.fill('9:7x')
  // The field gives up the focus, so that the focus cannot be what keeps the text from being
  // replaced.
  await time.blur()
  await page.clock.runFor(MINUTE_MS)
  await expect(time).toHaveValue('9:7x')
})
