/*
 * Measures how soon taps on a news row and on a reaction are answered, and whether a further page
 * of moments costs more as the feed grows. The taps share one page and go through the news first,
 * then the feed. For the paging, each round fills the feed of a new phone before the login, then
 * times page 2 and page 20 with `appendPage` and loads those between them untimed.
 */
import type { Page } from '@playwright/test'
import { addPicture } from '../../demo-server/files/store'
import { USER, ZUB } from '../../demo-server/hotel/ids'
import { addMoment } from '../../demo-server/moments/store'
import type { Demo } from '../../demo-server/state'
import { createPool } from '../../demo-server/uploads/pools'
import type { Benchmark } from '../figure'
import { instrumentsOf } from '../instruments'
import { button, goTo, LIST_ENTRY, logIn, settle } from '../journeys'
import type { Rig } from '../rig'
import { median, repeat } from '../statistics'
import { appendPage } from './paging'
import { tapTimer, toFigures } from './taps'

const TAPS = 20
const ROUNDS = 3
/**
 * Takes the place of the defaults in `appendPage`, which are meant for task lists.
 */
const FEED = { entry: '.feed > li', pageSize: 10 }
const LAST_PAGE = 20

async function open(page: Page, address: string, entry: string): Promise<void> {
  await goTo(page, address)
  await page.locator(entry).first().waitFor()
  await settle(page)
}

/** Opens news from their list, and gives and takes back a reaction in the feed. */
export const postTaps: Benchmark = async (rig) => {
  const page = await logIn(await rig.newPhone())
  const timeTap = await tapTimer(page)
  await open(page, '/news', LIST_ENTRY)
  const rows = page.locator('.item-row .title')
  const rowTimes = await repeat(TAPS, async (round) => {
    // Three rows take turns, so that no post is opened twice in a row. The list must show at least
    // three.
    const time = await timeTap(rows.nth(round % 3))
    // The post has to be on the screen before the way back, and the rows before the next tap, or a
    // round would act on the wrong screen.
    await page.locator('.post-detail header').first().waitFor()
    await settle(page)
    await page.goBack()
    await rows.first().waitFor()
    await settle(page)
    return time
  })

  await open(page, '/moments', FEED.entry)
  const moment = page.getByRole('article').first()
  const reactionTimes = await repeat(TAPS, async () => {
    // This tap brings up the group of reactions and stays out of the time. It is needed in every
    // round, ahead of the one that is measured.
    await moment.locator('.reaction-bar > button').first().tap()
    const time = await timeTap(button(moment.getByRole('group', { name: 'Reactions' }), 'Celebrate'))
    await settle(page)
    return time
  })
  return [...toFigures("a post's row", rowTimes), ...toFigures('a reaction', reactionTimes)]
}

function fillFeed(demo: Demo): void {
  // Makes 200 moments. Since each page repeats the last entry of the one before, 20 pages show
  // only 20 * 9 + 1 = 181 of them, so the feed does not run out.
  for (let number = 1; number <= LAST_PAGE * FEED.pageSize; number++) {
    // Each moment is a minute older than the one before, which gives the feed a clear order:
    // number 1 is a minute old, number 200 three hours and twenty minutes.
    addMoment(demo, {
      zubID: ZUB.city,
      createrID: USER.reception,
      createTime: Math.floor(Date.now() / 1000) - number * 60,
      text: `<p>Moment ${number} of a long summer #sun</p>`,
      poolID: createPool(demo, [addPicture(demo, `Photo ${number}`, 'outdoors')]),
    })
  }
}

async function scrollThrough(rig: Rig): Promise<{ second: number; last: number }> {
  const phone = await rig.newPhone()
  fillFeed(rig.demoOf(phone))
  const page = await logIn(phone)
  const instruments = await instrumentsOf(page)
  await open(page, '/moments', FEED.entry)

  // Settles first, so that what the page before has left to do is not counted, and goes back to
  // full speed for the untimed pages.
  async function timePage(number: number): Promise<number> {
    await settle(page)
    await instruments.slowDown()
    const time = await instruments.busyTime(() => appendPage(page, number, FEED))
    await instruments.fullSpeed()
    return time
  }

  const second = await timePage(2)
  // `appendPage` checks the count for its page number, so none of the pages from 3 to 19 can be
  // left out.
  for (let number = 3; number < LAST_PAGE; number++) await appendPage(page, number, FEED)
  const last = await timePage(LAST_PAGE)
  await page.close()
  return { second, last }
}

/**
 * Every round begins with a new phone and a short feed, since page 2 could not be timed again on
 * one that is already long.
 */
export const momentsPaging: Benchmark = async (rig) => {
  const rounds = await repeat(ROUNDS, () => scrollThrough(rig))
  const second = median(rounds.map((round) => round.second))
  const last = median(rounds.map((round) => round.last))
  const label = 'Appending the 20th page of the moments, against the 2nd'
  const detail = `${last.toFixed(0)} ms / ${second.toFixed(0)} ms of main thread`
  return [{ label, value: last / second, limit: 1.5, unit: 'x', detail }]
}
