/*
 * Measures how much main-thread work the calendar needs to show the next month. The demo's store
 * is filled with 1,000 appointments a month before the login, so that the page finds them from its
 * first request on. Then the same spot is tapped 20 times, each time from a settled page and with
 * the slowdown on, and `toFigures` turns the times into figures.
 */
import type { Page } from '@playwright/test'
import { CALENDAR } from '../../demo-server/calendar/calendars'
import { USER, ZUB } from '../../demo-server/hotel/ids'
import type { Demo } from '../../demo-server/state'
import { addTask } from '../../demo-server/tasks/store'
import type { Benchmark } from '../figure'
import { instrumentsOf } from '../instruments'
import { button, logIn, settle } from '../journeys'
import { repeat } from '../statistics'
import { toFigures } from './taps'

const STEPS = 20
const APPOINTMENTS = 1000
const HALF_HOUR = 1800

/** From today on, spread over the days and calendars of each month. */
function fillMonths(demo: Demo, months: number): void {
  const { house, conferences, training, maintenance } = CALENDAR
  const calendarIDs = [house, conferences, training, maintenance]
  const today = new Date()
  for (let month = 0; month < months; month++) {
    for (let index = 0; index < APPOINTMENTS; index++) {
      // `Date` carries a month past December over into the next year. The days stop at 28, which
      // every month has, and the hours run from 7 to 18: index 30 falls on day 3 at 13:00.
      const start = new Date(
        today.getFullYear(),
        today.getMonth() + month,
        1 + (index % 28),
        7 + (index % 12),
      )
      addTask(demo, {
        type: 'CALENDAR',
        zubID: ZUB.city,
        createrID: USER.manager,
        title: `Meeting ${index}`,
        deadline: start.getTime() / 1000,
        appointment: {
          calendarID: calendarIDs[index % calendarIDs.length] ?? house,
          duration: HALF_HOUR,
          isAllDay: false,
          hasParticipation: false,
        },
      })
    }
  }
}

/** Taps, and ends when another month has been painted with its appointments. */
async function stepTo(page: Page, { x, y }: { x: number; y: number }): Promise<void> {
  // The observer is in place before the tap, so that no change can slip by. The promise is wrapped
  // in an object because `evaluateHandle` would wait for a bare one, and so for a tap that has yet
  // to come.
  const step = await page.evaluateHandle(() => {
    const subtitle = document.querySelector('header')?.textContent
    const painted = new Promise<void>((resolve) => {
      new MutationObserver((_, observer) => {
        // The header alone may change while the month is still empty, so a dot has to be there
        // too.
        const hasMoved = document.querySelector('header')?.textContent !== subtitle
        if (!hasMoved || !document.querySelector('.dots i')) return
        observer.disconnect()
        // Ahead of what the app has put off until after this frame.
        requestAnimationFrame(() => {
          void scheduler.postTask(resolve, { priority: 'user-blocking' })
        })
      }).observe(document.body, { childList: true, subtree: true, characterData: true })
    })
    return { painted }
  })
  await page.touchscreen.tap(x, y)
  await step.evaluate(({ painted }) => painted)
  await step.dispose()
}

/** Counts the main thread's work, since the wait for the server is none of the app's doing. */
export const calendarSteps: Benchmark = async (rig) => {
  const phone = await rig.newPhone()
  // Twenty steps from the current month show 21 months, and the one after the last is filled as
  // well.
  fillMonths(rig.demoOf(phone), STEPS + 2)
  const page = await logIn(phone)
  const instruments = await instrumentsOf(page)
  await page.goto('/#!/calendar')
  await page.locator('.dots i').first().waitFor()
  const box = await button(page, 'Next').boundingBox()
  if (!box) throw new Error('The calendar has no way to the next month')
  // Worked out once and ahead of the timing, so that the measured part holds a bare touch and no
  // search for the button.
  const middle = { x: box.x + box.width / 2, y: box.y + box.height / 2 }

  const times = await repeat(STEPS, async () => {
    // Work left over from the step before would otherwise count towards this one.
    await settle(page)
    await instruments.slowDown()
    const time = await instruments.busyTime(() => stepTo(page, middle))
    await instruments.fullSpeed()
    return Math.round(time)
  })
  const label = 'Main thread, 95th percentile: painting the next month with 1,000 appointments'
  return toFigures('', times).map((figure) => ({ ...figure, label }))
}
