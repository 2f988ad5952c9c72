/*
 * Measures how much later the first chart appears on a board of 12 statistics than on a board with
 * one, and how soon the taps that start and end editing are answered. Each board is imported on a
 * phone of its own through the app's dialogs. Both pages stay open and take turns in every round,
 * so that a slow spell of the machine falls on both. The full board then serves for the taps.
 */
import type { BrowserContext, Page } from '@playwright/test'
import type { Benchmark } from '../figure'
import { instrumentsOf } from '../instruments'
import { button, goTo, logIn, look, settle } from '../journeys'
import { median, repeat } from '../statistics'
import { tapTimer, toFigures } from './taps'

const ROUNDS = 9
const MODULES = 12
const TAPS = 20
/** Chart.js gives a canvas its size when it first draws on it. */
const DRAWN = 'canvas[style*="height"]'

const MODULE_TYPES = [
  'create-done-statistic-module',
  'priority-count-statistic-module',
  'done-time-statistic-module',
  'create-hours-statistic-module',
]

/**
 * Writes the text that the import dialog takes: one column with `count` modules. The four types
 * take turns and `tmType` changes after every four, so modules 0 to 7 all differ and modules 8 to
 * 11 repeat the first four.
 */
function boardOf(count: number): string {
  const modules = Array.from({ length: count }, (_, index) => ({
    moduleType: 'statistics',
    config: {
      type: MODULE_TYPES[index % MODULE_TYPES.length],
      options: { tmType: index % 8 < 4 ? 'REPAIR' : 'GUEST', range: '30', includeDoneInTimespan: true },
    },
    columnOptions: [],
  }))
  return JSON.stringify({ columns: [modules] })
}

const openOptions = (page: Page) => button(page.getByRole('banner'), 'Options').tap()

/** Gives the member a board of that many statistics, the way a member would. */
async function openBoard(phone: BrowserContext, modules: number): Promise<Page> {
  const page = await logIn(phone)
  await goTo(page, '/dashboard')
  await settle(page)
  await openOptions(page)
  await button(page.getByRole('dialog'), 'Edit dashboard').tap()
  // The options are opened a second time because the import is chosen while the board is being
  // edited.
  await openOptions(page)
  await button(page.getByRole('dialog'), 'Import/Export').tap()
  await page.getByLabel('Dashboard as text').fill(boardOf(modules))
  await button(page, 'Import').tap()
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await look(page)
  await button(page, 'Done').tap()
  await settle(page)
  return page
}

/** From the change of screen to the end of the first frame with a drawn chart. */
async function timeFirstChart(page: Page): Promise<number> {
  await page.goto('/#!/feedback')
  // Once the old charts are gone, a drawn canvas found later can only be a new one.
  await page.locator(DRAWN).first().waitFor({ state: 'detached' })
  await settle(page)
  const instruments = await instrumentsOf(page)
  await instruments.slowDown()
  const time = await page.evaluate(async (selector) => {
    const start = performance.now()
    // The address is changed from within the page, right after the clock is read, so that no round
    // trip from the test to the browser is counted.
    location.hash = '#!/dashboard'
    await new Promise<void>((resolve) => {
      new MutationObserver((_, observer) => {
        if (!document.querySelector(selector)) return
        observer.disconnect()
        // The timeout is set just before the paint and runs after it, so the time takes in the
        // whole frame.
        requestAnimationFrame(() => setTimeout(resolve))
      }).observe(document, { childList: true, subtree: true, attributes: true })
    })
    return performance.now() - start
  }, DRAWN)
  await instruments.fullSpeed()
  await settle(page)
  return time
}

export const dashboard: Benchmark = async (rig) => {
  const alone = await openBoard(await rig.newPhone(), 1)
  const full = await openBoard(await rig.newPhone(), MODULES)
  // The members are awaited in the order written, so the two pages are never timed at once.
  const rounds = await repeat(ROUNDS, async () => ({
    alone: await timeFirstChart(alone),
    full: await timeFirstChart(full),
  }))
  // `first` belongs to the full board and `single` to the lone chart. With 300 ms and 200 ms the
  // ratio is 1.5, just within the limit.
  const [first, single] = [
    median(rounds.map((round) => round.full)),
    median(rounds.map((round) => round.alone)),
  ]

  const timeTap = await tapTimer(full)
  const edit = button(full.getByRole('dialog'), 'Edit dashboard')
  const times = await repeat(TAPS, async (round) => {
    // Even rounds start editing and odd ones end it, so 20 taps are ten of each and the board ends
    // as it began. Opening the options comes before the timed tap and is not counted.
    const isEditing = round % 2 === 1
    if (!isEditing) await openOptions(full)
    const time = await timeTap(isEditing ? button(full, 'Done') : edit)
    // The "Done" button shows which mode the board is in. The next round relies on the change
    // being complete.
    await button(full, 'Done').waitFor({ state: isEditing ? 'detached' : 'visible' })
    await settle(full)
    return time
  })

  return [
    {
      label: `The first chart of a board of ${MODULES}, against one alone`,
      value: first / single,
      limit: 1.5,
      unit: 'x',
      detail: `${first.toFixed(0)} ms / ${single.toFixed(0)} ms`,
    },
    ...toFigures(`editing a board of ${MODULES}`, times),
  ]
}
