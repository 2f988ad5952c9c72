import { chromium, type Page } from '@playwright/test'
import { launchOptions } from '../../tools/chromium'
import type { Benchmark } from '../figure'
import { instrumentsOf } from '../instruments'
import { goTo, logIn, settle } from '../journeys'
import { Rig } from '../rig'
import { repeat } from '../statistics'

/** One screen of every area, and whether a round also opens the first entry there. A login ends at the last. */
const AREAS: [address: string, opensEntry?: boolean][] = [
  ['/tasks', true],
  ['/repair', true],
  ['/housekeeping'],
  ['/news', true],
  ['/moments'],
  ['/chat'],
  ['/handbooks'],
  ['/calendar'],
  ['/dashboard'],
  ['/assets'],
  ['/home'],
]
const FIRST_ROUNDS = 20
const ROUNDS = 200
const LIMIT = 1.05

async function goThroughAreas(page: Page): Promise<void> {
  for (const [address, opensEntry] of AREAS) {
    await goTo(page, address)
    await settle(page)
    if (!opensEntry) continue
    // By the keyboard, since so quick a round would take a tap for the second one on the screen before.
    await page.locator('.item-row .title').first().press('Enter')
    await page.locator('article header').first().waitFor()
    await settle(page)
    // By the history, since the header's arrow would take such quick rounds for double taps.
    await page.goBack()
    await settle(page)
  }
}

/**
 * Without compiled code, which the engine would count as heap, and with a collection after the same number of rounds
 * each time, what is left to grow is what the app does not let go.
 */
export const leaks: Benchmark = async ({ builds, problems }) => {
  const browser = await chromium.launch({ ...launchOptions(), args: ['--js-flags=--jitless'] })
  const rig = new Rig(browser, builds, problems)
  const measure = async () => {
    const page = await logIn(await rig.newPhone())
    const instruments = await instrumentsOf(page)
    return repeat(ROUNDS / FIRST_ROUNDS, async () => {
      await repeat(FIRST_ROUNDS, () => goThroughAreas(page))
      return instruments.memoryAfterCollection()
    })
  }
  // An open browser would keep the bench from ending.
  const memories = await measure().finally(() => rig.close().finally(() => browser.close()))

  const [early, late] = [memories.at(0), memories.at(-1)]
  if (!early || !late) throw new Error('Nothing was measured')
  const inMiB = (bytes: number) => `${(bytes / 2 ** 20).toFixed(1)} MiB`
  const what = `after ${ROUNDS} rounds through every area, against ${FIRST_ROUNDS}`
  return [
    {
      label: `Heap ${what}`,
      value: late.heapBytes / early.heapBytes,
      limit: LIMIT,
      unit: 'x',
      detail: memories.map(({ heapBytes }) => inMiB(heapBytes)).join(', '),
    },
    {
      label: `Listeners ${what}`,
      value: late.listeners / early.listeners,
      limit: LIMIT,
      unit: 'x',
      detail: `${late.listeners} / ${early.listeners}`,
    },
  ]
}
