import type { BrowserContext } from '@playwright/test'
import { addressIn, screens } from '../../e2e/support/screens'
import type { Benchmark } from '../figure'
import { logIn } from '../journeys'
import type { Rig } from '../rig'
import { median, repeat } from '../statistics'
import { tapTimer } from './taps'

const ROUNDS = 3
/** By then a start has fetched all that it reads behind its first screen. */
const STARTED_MS = 3000

const TIMED = ['repair orders', 'repair order', 'new repair order']
const COUNTED = [
  ...TIMED,
  'cleaning',
  'news post',
  'conversation',
  'asset',
  'dashboard',
  'analytics',
  'repair statistics',
  'reports',
]

function addressOf(rig: Rig, phone: BrowserContext, name: string): string {
  const screen = screens.find((each) => each.name === name)
  if (!screen) throw new Error(`There is no screen "${name}"`)
  return addressIn(rig.demoOf(phone), screen.address)
}

/** A tap that opens a screen for the first time since the start. Earlier starts have left their files in the cache. */
async function timeOpening(phone: BrowserContext, address: string) {
  const page = await phone.newPage()
  await page.goto('/')
  await page.locator('h1, .list-entries li').first().waitFor()
  await page.waitForTimeout(STARTED_MS)
  await page.evaluate((href) => {
    const link = Object.assign(document.createElement('a'), { href, textContent: 'Open' })
    link.style.cssText = 'position: fixed; inset: 0 auto auto 0; z-index: 2147483647; padding: 20px'
    document.body.append(link)
  }, `#!${address}`)

  const time = await (await tapTimer(page))(page.getByRole('link', { name: 'Open', exact: true }))
  await page.waitForURL((url) => url.hash === `#!${address}`)
  await page.waitForLoadState('networkidle')
  await page.close()
  return time
}

/** What a member fetches who opens a screen right after their first login, with what every start reads behind that. */
async function countFiles(rig: Rig, name: string): Promise<number> {
  const phone = await rig.newPhone()
  const page = await logIn(phone)
  const files = new Set<string>()
  page.on('request', (request) => {
    const { pathname } = new URL(request.url())
    if (/\.(js|css)$/.test(pathname)) files.add(pathname)
  })
  await page.goto(`/#!${addressOf(rig, phone, name)}`)
  await page.waitForTimeout(STARTED_MS)
  await page.close()
  return files.size
}

/** How soon a tap is answered by a screen whose code has still to come, and how many files that code is. */
export const openings: Benchmark = async (rig) => {
  const floor = await rig.newPhone({}, 'floor')
  const phone = await rig.newPhone()
  await (await logIn(phone)).close()
  const rounds = await repeat(ROUNDS, async () => {
    const empty = await timeOpening(floor, '/empty')
    const opened = []
    for (const name of TIMED) opened.push(await timeOpening(phone, addressOf(rig, phone, name)))
    return { empty, opened }
  })
  const empty = median(rounds.map((round) => round.empty))
  const files: number[] = []
  for (const name of COUNTED) files.push(await countFiles(rig, name))
  return [
    {
      label: 'Files of a first opening',
      value: Math.max(...files),
      limit: 12,
      unit: 'files',
      detail: COUNTED.map((name, index) => `${name} ${files[index]}`).join(', '),
    },
    ...TIMED.map((name, index) => {
      const time = median(rounds.map(({ opened }) => opened[index] ?? Infinity))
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
