import type { CDPSession, Locator, Page } from '@playwright/test'
import { look } from './lookFirst'

export const GAP_MS = 100

const sessions = new WeakMap<Page, Promise<CDPSession>>()

/** The touches bear the times of a quick hand, also on a machine that is too busy for one. */
async function touch(page: Page, x: number, y: number, time: number): Promise<void> {
  const known = sessions.get(page)
  const opened = known ?? page.context().newCDPSession(page)
  sessions.set(page, opened)
  const screen = await opened
  await Promise.all([
    screen.send('Input.dispatchTouchEvent', {
      type: 'touchStart',
      touchPoints: [{ x, y }],
      timestamp: time / 1000,
    }),
    screen.send('Input.dispatchTouchEvent', {
      type: 'touchEnd',
      touchPoints: [],
      timestamp: (time + 40) / 1000,
    }),
  ])
}

export type Place = readonly [x: number, y: number]

/** Where a member sees it. */
export async function placeOf(target: Locator): Promise<Place> {
  await look(target)
  const { x = 0, y = 0, width = 0, height = 0 } = (await target.boundingBox()) ?? {}
  return [x + width / 2, y + height / 2]
}

/** Taps one place after the other, whatever lies there by then. */
export async function tapQuickly(page: Page, places: readonly Place[], pause: number): Promise<void> {
  const start = Date.now()
  const touches: Promise<void>[] = []
  for (const [index, [x, y]] of places.entries()) {
    const time = start + index * pause
    await new Promise((resolve) => setTimeout(resolve, time - Date.now()))
    touches.push(touch(page, x, y, time))
  }
  await Promise.all(touches)
}

/** As a hasty thumb does. */
export async function tapTwice(page: Page, target: Locator, pause = GAP_MS): Promise<void> {
  const place = await placeOf(target)
  await tapQuickly(page, [place, place], pause)
}
