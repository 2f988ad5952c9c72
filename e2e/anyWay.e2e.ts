import type { Page } from '@playwright/test'
import { ZUB } from '../demo-server/hotel/ids'
import { housekeepingOf } from '../demo-server/housekeeping/state'
import type { Demo } from '../demo-server/state'
import { Random } from './rough/random'
import { awaitRequests } from './support/awaitRequests'
import { readingOf } from './support/reading'
import { addressIn, goTo, screens, type Screen } from './support/screens'
import { expect, logIn, test } from './support/test'

/** The same way each time, so that what fails is the change at hand. `SEED=7 STEPS=300` takes another one, and for longer. */
const SEED = Number(process.env.SEED ?? 1)
const STEPS = Number(process.env.STEPS ?? 15)

function resortCleaning(demo: Demo): string {
  const { works } = housekeepingOf(demo)
  const work = works.find(({ unit, routine }) => unit.zubID === ZUB.resort && routine.type === 'housekeeping')
  return `/housekeeping/detail/${work?.ID ?? 0}`
}

/** What may leave something behind for the screens after it: the second hotel, and preventive maintenance. */
const DETOURS: Screen['address'][] = [
  `/housekeeping?selectedZub=${ZUB.resort}&oneZub=1`,
  `/housekeeping/overview?selectedZub=${ZUB.resort}`,
  `/ppm/overview?selectedZub=${ZUB.resort}`,
  resortCleaning,
  '/ppm/overview',
  '/assets/detail/111',
  `/analytics?type=housekeeping&area=${ZUB.resort}`,
]

/** An edit locks its item for the other phone, and no start ends at the hint at a new version. */
const isOpenToAll = ({ address }: Screen) => !/\/(edit|setup|newVersion)\b/.test(String(address))

async function open(page: Page, demo: Demo, address: Screen['address']): Promise<void> {
  await goTo(page, demo, { address })
  await awaitRequests(page)
  await expect(page.locator('.skeleton-list').filter({ visible: true })).toHaveCount(0)
}

/** The others have a few screens only. */
for (const [who, steps] of [
  ['manager', STEPS],
  ['attendant', Math.ceil(STEPS / 5)],
  ['technician', Math.ceil(STEPS / 5)],
] as const) {
  test(`after any way through the app, each screen tells the ${who} the same as after a fresh start`, async ({
    page,
    server,
    phoneOf,
  }) => {
    test.setTimeout(60_000 + steps * 20_000)
    const random = new Random(SEED, who)
    const own = screens.filter(({ login }) => login === who).filter(isOpenToAll)
    const way: string[] = []
    await logIn(page, who)
    const other = await phoneOf(who)

    for (let step = 0; step < steps; step++) {
      const detour = addressIn(server.demo, random.pick(DETOURS))
      const { name, address } = random.pick(own)
      way.push(detour, name)
      // The first look at something marks it as read, and so changes it.
      await Promise.all([open(page, server.demo, detour), open(other, server.demo, address)])
      await open(page, server.demo, address)

      // What the member has selected in housekeeping stands in the address.
      const present = page.url().split('#!')[1] ?? ''
      await other.goto('about:blank')
      await open(other, server.demo, present)
      const fresh = await readingOf(other)
      expect(fresh.length).toBeGreaterThan(0)
      // Soft, so that one run names everything that differs.
      await expect
        .configure({ soft: true })
        .poll(() => readingOf(page), `${name}, with SEED=${SEED}, after ${way.join(', ')}`)
        .toEqual(fresh)
    }
  })
}
