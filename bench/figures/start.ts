import type { BrowserContext } from '@playwright/test'
import { memberOf } from '../../demo-server/hotel/hotel'
import { USER } from '../../demo-server/hotel/ids'
import type { Benchmark } from '../figure'
import { instrumentsOf } from '../instruments'
import { LIST_ENTRY, logIn, settle } from '../journeys'
import { LARGE_HOTEL } from '../rig'
import { median, repeat } from '../statistics'

const ROUNDS = 9
/** How long the slow line takes over each request. Nothing else is slowed. */
const LATENCY_MS = 300

/** Runs in the page. Logs the time from the navigation to the end of the first frame that shows `selector`. */
function reportFirstFrameWith(selector: string): void {
  new MutationObserver((_, observer) => {
    if (!document.querySelector(selector)) return
    observer.disconnect()
    requestAnimationFrame(() => {
      void scheduler.postTask(() => console.debug('filled', performance.now()), { priority: 'user-blocking' })
    })
  }).observe(document, { childList: true, subtree: true })
}

/** A start in a new tab, with what earlier starts left in the phone's storage and cache. */
async function timeStart(phone: BrowserContext, selector: string, slowsDown = true): Promise<number> {
  const page = await phone.newPage()
  const instruments = await instrumentsOf(page)
  await page.addInitScript(reportFirstFrameWith, selector)
  if (slowsDown) await instruments.slowDown()
  // The page reports by itself: asking it would take time from the start.
  const [report] = await Promise.all([
    page.waitForEvent('console', (message) => message.text().startsWith('filled')),
    page.goto('/', { waitUntil: 'commit' }),
  ])
  await instruments.fullSpeed()
  await settle(page)
  await page.close()
  return Number(report.text().split(' ')[1])
}

export const start: Benchmark = async (rig) => {
  const floorPhone = await rig.newPhone({}, 'floor')
  const smallPhone = await rig.newPhone()
  const largePhone = await rig.newPhone(LARGE_HOTEL)
  const thaiPhone = await rig.newPhone()
  memberOf(rig.demoOf(thaiPhone), USER.manager).record.language = 'th_TH.utf8.quivora'
  for (const phone of [smallPhone, largePhone, thaiPhone]) await (await logIn(phone)).close()

  // In turns, so that a busy moment of the machine falls on both sides of a ratio.
  const startAll = async () => ({
    floor: await timeStart(floorPhone, 'h1'),
    small: await timeStart(smallPhone, LIST_ENTRY),
    large: await timeStart(largePhone, LIST_ENTRY),
    thai: await timeStart(thaiPhone, LIST_ENTRY),
  })
  await startAll()
  const rounds = await repeat(ROUNDS, startAll)

  const ratio = (side: 'small' | 'large' | 'thai', base: 'floor' | 'small') => {
    const time = median(rounds.map((round) => round[side]))
    const baseTime = median(rounds.map((round) => round[base]))
    return { value: time / baseTime, detail: `${time.toFixed(0)} ms / ${baseTime.toFixed(0)} ms` }
  }
  return [
    {
      label: 'Warm start to a filled home screen, against the floor',
      limit: 4.5,
      unit: 'x',
      ...ratio('small', 'floor'),
    },
    { label: 'That start with 5,000 members, against 50', limit: 1.3, unit: 'x', ...ratio('large', 'small') },
    { label: 'That start in Thai, against English', limit: 1.15, unit: 'x', ...ratio('thai', 'small') },
  ]
}

export const startTrips: Benchmark = async (rig) => {
  const phone = await rig.newPhone()
  const { options } = rig.demoOf(phone)
  await (await logIn(phone)).close()

  const timeOver = (latency: number) => {
    options.latency = latency
    return timeStart(phone, LIST_ENTRY, false)
  }
  await timeOver(0)
  const rounds = await repeat(ROUNDS, async () => ({
    quick: await timeOver(0),
    slow: await timeOver(LATENCY_MS),
  }))
  // Whatever else the machine does can only add to a start.
  const quick = Math.min(...rounds.map((round) => round.quick))
  const slow = Math.min(...rounds.map((round) => round.slow))
  return [
    {
      label: 'Round trips before a filled home screen, at a start',
      value: (slow - quick) / LATENCY_MS,
      limit: 1.3,
      unit: 'x',
      detail: `(${slow.toFixed(0)} ms - ${quick.toFixed(0)} ms) / ${LATENCY_MS} ms`,
    },
  ]
}
