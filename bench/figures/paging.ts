/*
 * Checks that adding a page does not become dearer as a list grows. Each round logs in on a phone
 * with 1,500 items, times page 2, scrolls on to page 29 and times page 30, and the medians of five
 * rounds are compared. `appendPage` scrolls and checks the count of entries, so it must be called
 * for every page in turn. Its selector and page size can be set for other lists.
 */
import type { Page } from '@playwright/test'
import type { Benchmark } from '../figure'
import { instrumentsOf } from '../instruments'
import { LIST_ENTRY, logIn, openTaskList, settle } from '../journeys'
import type { Rig } from '../rig'
import { median, repeat } from '../statistics'

const ROUNDS = 5
const PAGE_SIZE = 20
const LAST_PAGE = 30

/** Scrolls to the end of the list, and waits until page `number` has been drawn. */
export async function appendPage(
  page: Page,
  number: number,
  { entry = LIST_ENTRY, pageSize = PAGE_SIZE } = {},
): Promise<void> {
  const entries = await page.evaluate(async (selector) => {
    const shown = document.querySelectorAll(selector).length
    document.querySelector('.load-more')?.scrollIntoView({ block: 'end', behavior: 'instant' })
    // The observer starts in the same task as the scrolling, so no change can come in between. The
    // timer turns a page that never comes into an error, and has no effect once the promise is
    // resolved.
    await new Promise<void>((resolve, reject) => {
      setTimeout(() => reject(new Error('No further page came')), 30_000)
      new MutationObserver((_, observer) => {
        if (document.querySelectorAll(selector).length === shown) return
        observer.disconnect()
        requestAnimationFrame(() => requestIdleCallback(() => resolve()))
      }).observe(document, { childList: true, subtree: true })
    })
    return document.querySelectorAll(selector).length
  }, entry)
  // A further page begins with the last entry of the one above it.
  if (entries !== number * (pageSize - 1) + 1)
    throw new Error(`Page ${number} left ${entries} entries in the list`)
}

async function scrollThrough(rig: Rig): Promise<{ second: number; last: number }> {
  const page = await logIn(await rig.newPhone({ items: 1500 }))
  const instruments = await instrumentsOf(page)
  await openTaskList(page, '/repair')

  async function timePage(number: number): Promise<number> {
    await settle(page)
    await instruments.slowDown()
    const time = await instruments.busyTime(() => appendPage(page, number))
    await instruments.fullSpeed()
    return time
  }

  const second = await timePage(2)
  // These pages only lengthen the list, so they run untimed and at full speed.
  for (let number = 3; number < LAST_PAGE; number++) await appendPage(page, number)
  const last = await timePage(LAST_PAGE)
  await page.close()
  return { second, last }
}

/** Compares the main thread's work, since the wait for the server is the same for every page. */
export const paging: Benchmark = async (rig) => {
  const rounds = await repeat(ROUNDS, () => scrollThrough(rig))
  const second = median(rounds.map((round) => round.second))
  const last = median(rounds.map((round) => round.last))
  const label = 'Appending the 30th page of a list, against the 2nd'
  const detail = `${last.toFixed(0)} ms / ${second.toFixed(0)} ms of main thread`
  return [{ label, value: last / second, limit: 2, unit: 'x', detail }]
}
