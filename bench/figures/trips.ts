import type { Page } from '@playwright/test'
import { addressIn, byLogin, keptScreens, screens, type Screen } from '../../e2e/support/screens'
import type { Benchmark, Figure } from '../figure'
import { LIST_ENTRY, logIn, settle } from '../journeys'
import type { Rig } from '../rig'

/** How long the slow line takes over each request. Nothing else is slowed. */
const LATENCY_MS = 500
const SIDE_BY_SIDE = 3
const NAMED = 5
/** A screen that reads nothing, from which each visit starts. */
const ELSEWHERE = { address: '/feedback', text: 'Suggest improvement' }

/** Those before the login, and in the middle of one, read nothing or cannot be visited twice. */
const isMeasured = ({ login, address }: Screen) =>
  login && ![ELSEWHERE.address, '/importantSettings', '/reconfirmPrivacy'].includes(String(address))

/** Runs in the page, which sees the text in the very frame that shows it. */
async function timeUntilShown({ address, text }: typeof ELSEWHERE): Promise<number> {
  const wanted = text.toLowerCase()
  const start = performance.now()
  location.hash = `#!${address}`
  while (!document.body.innerText.replace(/\s+/g, ' ').toLowerCase().includes(wanted)) {
    await new Promise(requestAnimationFrame)
    if (performance.now() - start > 30_000) throw new Error(`${address} never showed "${text}"`)
  }
  return performance.now() - start
}

async function timeVisit(page: Page, target: typeof ELSEWHERE): Promise<number> {
  await page.evaluate(timeUntilShown, ELSEWHERE)
  await settle(page)
  const time = await page.evaluate(timeUntilShown, target)
  await settle(page)
  return time
}

interface Visits {
  first: number
  second: number
}

/** By then the phone has read ahead, behind its first screen, what other screens need at their first visit. */
const READ_AHEAD_MS = 5000

/** Visits each screen twice after a start of the app. */
async function walk(rig: Rig, group: readonly Screen[], latency: number): Promise<Visits[]> {
  const phone = await rig.newPhone()
  const demo = rig.demoOf(phone)
  const page = await logIn(phone, group[0]?.login)
  await page.waitForTimeout(READ_AHEAD_MS)
  await page.reload()
  await page.locator(LIST_ENTRY).first().waitFor()
  await settle(page)

  demo.options.latency = latency
  const times: Visits[] = []
  for (const { address, shows } of group) {
    const target = { address: addressIn(demo, address), text: String(shows) }
    times.push({ first: await timeVisit(page, target), second: await timeVisit(page, target) })
  }
  await page.close()
  return times
}

interface Trips extends Visits {
  name: string
}

async function countTrips(rig: Rig, group: readonly Screen[]): Promise<Trips[]> {
  const [quick, slow] = await Promise.all([walk(rig, group, 0), walk(rig, group, LATENCY_MS)])
  const tripsOf = (index: number, visit: keyof Visits) =>
    ((slow[index]?.[visit] ?? 0) - (quick[index]?.[visit] ?? 0)) / LATENCY_MS
  return group.map(({ name }, index) => ({
    name,
    first: tripsOf(index, 'first'),
    second: tripsOf(index, 'second'),
  }))
}

function toFigure(label: string, limit: number, counted: readonly Trips[], visit: keyof Visits): Figure {
  const worst = counted.toSorted((a, b) => b[visit] - a[visit]).slice(0, NAMED)
  return {
    label: `Round trips before the content, ${label}`,
    value: Math.max(0, worst[0]?.[visit] ?? 0),
    limit,
    unit: 'x',
    detail: worst.map((each) => `${each.name} ${each[visit].toFixed(1)}`).join(', '),
  }
}

export const trips: Benchmark = async (rig) => {
  const groups = byLogin(screens.filter(isMeasured)).map(([, group]) => group)
  const counted: Trips[] = []
  const work = async () => {
    for (let group = groups.shift(); group; group = groups.shift())
      counted.push(...(await countTrips(rig, group)))
  }
  await Promise.all(Array.from({ length: SIDE_BY_SIDE }, work))

  const kept = counted.filter(({ name }) => keptScreens.some((screen) => screen.name === name))
  return [
    toFigure('first visits', 1.4, counted, 'first'),
    toFigure('second visits', 1.4, counted, 'second'),
    toFigure('second visits of what is kept', 0.3, kept, 'second'),
  ]
}
