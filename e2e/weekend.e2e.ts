import type { Page, Request } from '@playwright/test'
import type { Demo } from '../demo-server/state'
import { awaitRequests } from './support/awaitRequests'
import { creations, type Creation } from './support/creations'
import { hideApp } from './support/hideApp'
import { readingOf } from './support/reading'
import { addressIn, byLogin, goTo, screens, type Screen } from './support/screens'
import { expect, logIn, test } from './support/test'

// On the last weekend of March the clocks change.
test.use({ timezoneId: 'Europe/Berlin' })

const HOUR_MS = 3_600_000
const DAY_MS = 24 * HOUR_MS

/** The evening of the last Friday up to a day. */
function fridayBefore(day: Date): number {
  const evening = Date.UTC(day.getUTCFullYear(), day.getUTCMonth(), day.getUTCDate(), 18)
  return evening - ((day.getUTCDay() + 2) % 7) * DAY_MS
}
const now = new Date()
/** The demo's entries lie around today. */
const thisWeek = fridayBefore(now)
const summerTime = fridayBefore(new Date(Date.UTC(now.getUTCFullYear() + 1, 2, 30)))
const mondayAfter = (friday: number) => friday + 61 * HOUR_MS

type Look = (page: Page) => Promise<unknown>

/** Two phones of the same member: one that is taken up on Monday as it was left on Friday, and one that was started anew. */
async function twoPhones(
  left: Page,
  phoneOf: (login: string) => Promise<Page>,
  login: string,
  friday: number,
) {
  const [fresh] = await Promise.all([phoneOf(login), logIn(left, login)])
  await left.clock.install({ time: friday })
  await fresh.clock.install({ time: mondayAfter(friday) })
  // The home screen shows some things only the second time.
  await Promise.all(
    [left, fresh].map(async (phone) => {
      await awaitRequests(phone)
      await phone.reload()
    }),
  )

  async function sleepUntil(time: number): Promise<void> {
    await hideApp(left, true)
    await left.clock.setSystemTime(time)
    await hideApp(left, false)
  }
  return {
    fresh,
    passWeekend: async (open: Look): Promise<void> => {
      await sleepUntil(friday)
      await open(left)
      await sleepUntil(await fresh.evaluate(() => Date.now()))
      // One after the other: an entry says how many have read it.
      await open(fresh)
    },
  }
}

const openerOf = (demo: Demo, screen: Pick<Screen, 'address'>) => async (page: Page) => {
  await goTo(page, demo, screen)
  await awaitRequests(page)
  await expect(page.locator('.skeleton-list').filter({ visible: true })).toHaveCount(0)
}

/** What only one of the two says, or the places at which they say it. */
function differenceOf(left: string[], fresh: string[]): string[] {
  const only = [
    ...left.filter((line) => !fresh.includes(line)).map((line) => `left open: ${line}`),
    ...fresh.filter((line) => !left.includes(line)).map((line) => `started anew: ${line}`),
  ]
  return only.length || left.join() === fresh.join() ? only : [...left, 'in another order than', ...fresh]
}

/** An edit locks its item for the other phone. */
const isOpenToAll = ({ login, name }: Screen) =>
  ['manager', 'attendant', 'technician'].includes(login ?? '') && !/^(edit|set up|new version)/.test(name)

/** To start two phones takes as long as a dozen screens. */
const SCREENS_IN_A_TEST = 28

for (const [who, own] of byLogin(screens.filter(isOpenToAll), SCREENS_IN_A_TEST)) {
  test(`what was left open on Friday says the same on Monday as after a fresh start: ${who}`, async ({
    page,
    server,
    phoneOf,
  }) => {
    test.setTimeout(600_000)
    const { fresh, passWeekend } = await twoPhones(page, phoneOf, own[0].login ?? '', thisWeek)
    for (const screen of own) {
      await passWeekend(openerOf(server.demo, screen))
      // Soft, so that one run names everything that differs.
      await expect
        .configure({ soft: true })
        .poll(async () => differenceOf(await readingOf(page), await readingOf(fresh)), screen.name)
        .toEqual([])
    }
  })
}

/** What is sent, with its times to the hour: the one phone is a little later than the other. */
function saidIn(request: Request): unknown {
  const plain = (key: string, value: unknown) => {
    if (/ticket/i.test(key)) return undefined
    if (typeof value === 'string') return value.replace(/(T\d\d):\d\d:\d\d\.\d+Z$/, '$1')
    return typeof value === 'number' && value > 1e9 ? Math.floor(value / 3600) : value
  }
  return JSON.parse(JSON.stringify(request.postDataJSON(), plain))
}

async function send(page: Page, { endpoint, enter, send, isSaved }: Creation): Promise<unknown> {
  await enter?.(page)
  const request = page.waitForRequest(`**/${endpoint}`)
  await send?.(page).tap()
  await isSaved(page)
  return saidIn(await request)
}

const forms = ['an item', 'an appointment', 'a news post', 'a handover', 'a reading']

test('a form that was left open over the change to summer time saves what a fresh one does', async ({
  page,
  server,
  phoneOf,
}) => {
  test.setTimeout(600_000)
  const { fresh, passWeekend } = await twoPhones(page, phoneOf, 'manager', summerTime)
  for (const form of creations.filter(({ name }) => forms.includes(name))) {
    // No day is asked for.
    const [address] = addressIn(server.demo, form.address).split('?')
    await passWeekend(openerOf(server.demo, { address: address ?? '' }))
    const said = await send(page, form)
    expect.soft(said, form.name).toEqual(await send(fresh, form))
  }
})
