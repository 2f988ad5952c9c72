import { expect, type Locator, type Page } from '@playwright/test'
import type { Benchmark, Figure } from '../figure'
import { instrumentsOf } from '../instruments'
import { timeToNextPaint } from '../interactions'
import {
  awaitTaskDetail,
  backToTaskList,
  button,
  logIn,
  look,
  openTaskList,
  pauseOf,
  settle,
  taskRows,
} from '../journeys'
import { LARGE_HOTEL } from '../rig'
import { median, percentile, repeat } from '../statistics'

const TAPS = 20
/** The menu button ignores a second tap within this time. */
const DOUBLE_TAP_MS = 500
const TYPED_NAMES = ['sofia', 'maria', 'an', 'tobias r']

/** Of times in whole milliseconds. */
export function toFigures(what: string, times: number[], limit = 200): Figure[] {
  const detail = `median ${median(times)} ms, worst ${Math.max(...times)} ms of ${times.length}`
  const label = `To next paint, 95th percentile: ${what}`
  return [{ label, value: percentile(times, 0.95), limit, unit: 'ms', detail }]
}

/** Times one tap on the slowed CPU. Finding the target is done beforehand, so that only the app works meanwhile. */
export async function tapTimer(page: Page): Promise<(target: Locator) => Promise<number>> {
  const instruments = await instrumentsOf(page)
  return async (target) => {
    await look(page)
    await target.tap({ trial: true })
    const box = await target.boundingBox()
    if (!box) throw new Error('The target of the tap is gone')
    await instruments.slowDown()
    const time = await timeToNextPaint(page, () =>
      page.touchscreen.tap(box.x + box.width / 2, box.y + box.height / 2),
    )
    await instruments.fullSpeed()
    return time
  }
}

export const menuTap: Benchmark = async (rig) => {
  const page = await logIn(await rig.newPhone())
  const timeTap = await tapTimer(page)
  const menu = page.getByRole('navigation', { name: 'Menu' })
  const times = await repeat(TAPS, async () => {
    const time = await timeTap(button(page, 'Menu'))
    await menu.waitFor()
    await page.keyboard.press('Escape')
    await menu.waitFor({ state: 'hidden' })
    await page.waitForTimeout(DOUBLE_TAP_MS)
    return time
  })
  return toFigures('menu', times, 150)
}

/**
 * Half of them on tasks, which open on a screen of their own, and half on repairs, which open in place. Each item is
 * opened twice: the second time it is drawn from its stored answer, within the tap.
 */
export const rowTap: Benchmark = async (rig) => {
  const page = await logIn(await rig.newPhone({ items: 200 }))
  const timeTap = await tapTimer(page)
  const times: number[] = []
  for (const address of ['/tasks', '/repair'] as const) {
    await openTaskList(page, address)
    for (let tap = 0; tap < TAPS / 2; tap++) {
      times.push(await timeTap(taskRows(page).nth(Math.floor(tap / 2))))
      await awaitTaskDetail(page)
      await backToTaskList(page)
    }
  }
  return toFigures('list row', times)
}

export const checklistTap: Benchmark = async (rig) => {
  const page = await logIn(await rig.newPhone(), 'technician')
  const timeTap = await tapTimer(page)
  await openTaskList(page, '/repair')
  await taskRows(page).filter({ hasText: 'Tap drips' }).tap()
  await awaitTaskDetail(page)
  const quest = page.getByRole('checkbox', { name: 'Shut off the water' })
  const times = await repeat(TAPS, async (round) => {
    const time = await timeTap(quest)
    await expect(quest).toBeChecked({ checked: round % 2 === 0 })
    await settle(page)
    await pauseOf(page)
    return time
  })
  return toFigures('checklist answer', times)
}

/** Each name is typed and then rubbed out, key by key. */
export const pickerKey: Benchmark = async (rig) => {
  const page = await logIn(await rig.newPhone(LARGE_HOTEL))
  await page.goto('/#!/tasks/create/1')
  await pauseOf(page)
  await button(page, 'Recipients').tap()
  const sheet = page.getByRole('dialog')
  await sheet.getByRole('checkbox').first().waitFor()
  await sheet.getByRole('searchbox').tap()
  await settle(page)

  await (await instrumentsOf(page)).slowDown()
  const times: number[] = []
  const press = async (key: string) => times.push(await timeToNextPaint(page, () => page.keyboard.press(key)))
  for (const name of TYPED_NAMES) {
    for (const letter of name) await press(letter)
    await expect(sheet.getByRole('searchbox')).toHaveValue(name)
    await repeat(name.length, () => press('Backspace'))
  }
  return toFigures('recipient picker key, 5,000 members', times)
}
