import type { BrowserContext } from '@playwright/test'
import { addressIn, screens } from '../../e2e/support/screens'
import type { Benchmark } from '../figure'
import { logIn } from '../journeys'
import { median, repeat } from '../statistics'
import { tapTimer } from './taps'

const ROUNDS = 3
/** By then a start has fetched all that it reads behind its first screen. */
const STARTED_MS = 3000

const SCREENS = ['repair orders', 'repair order', 'new repair order', 'cleaning', 'news post', 'conversation']
const TIMED = 3

/** A tap that opens a screen for the first time since the start. Earlier starts have left their files in the cache. */
async function openFrom(phone: BrowserContext, address: string) {
  const page = await phone.newPage()
  await page.goto('/')
  await page.locator('h1, .list-entries li').first().waitFor()
  await page.waitForTimeout(STARTED_MS)
  await page.evaluate((href) => {
    const link = Object.assign(document.createElement('a'), { href, textContent: 'Open' })
    link.style.cssText = 'position: fixed; inset: 0 auto auto 0; z-index: 2147483647; padding: 20px'
    document.body.append(link)
  }, `#!${address}`)

  const files = new Set<string>()
  page.on('request', (request) => {
    const { pathname } = new URL(request.url())
    if (/\.(js|css)$/.test(pathname)) files.add(pathname)
  })
  const time = await (await tapTimer(page))(page.getByRole('link', { name: 'Open', exact: true }))
  await page.waitForURL((url) => url.hash === `#!${address}`)
  await page.waitForLoadState('networkidle')
  await page.close()
  return { time, files: files.size }
}

/** How soon a tap is answered by a screen whose code has still to come, and how many files that code is. */
export const openings: Benchmark = async (rig) => {
  const floor = await rig.newPhone({}, 'floor')
  const phone = await rig.newPhone()
  await (await logIn(phone)).close()
  const addresses = SCREENS.map((name) => {
    const screen = screens.find((each) => each.name === name)
    if (!screen) throw new Error(`There is no screen "${name}"`)
    return addressIn(rig.demoOf(phone), screen.address)
  })

  const rounds = await repeat(ROUNDS, async () => {
    const empty = await openFrom(floor, '/empty')
    const opened = []
    for (const address of addresses) opened.push(await openFrom(phone, address))
    return { empty, opened }
  })
  const empty = median(rounds.map((round) => round.empty.time))
  const files = SCREENS.map((_, index) => Math.max(...rounds.map(({ opened }) => opened[index]?.files ?? 0)))
  return [
    {
      label: 'Files of a first opening',
      value: Math.max(...files),
      limit: 12,
      unit: 'files',
      detail: SCREENS.map((name, index) => `${name} ${files[index]}`).join(', '),
    },
    ...SCREENS.slice(0, TIMED).map((name, index) => {
      const time = median(rounds.map(({ opened }) => opened[index]?.time ?? Infinity))
      return {
        label: `To next paint, first opening of "${name}", against an empty page`,
        value: time / empty,
        limit: 10,
        unit: 'x' as const,
        detail: `${time} ms / ${empty} ms`,
      }
    }),
  ]
}
