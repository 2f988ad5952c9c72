import type { Page } from '@playwright/test'

/** The browser reports no interaction that is quicker, so those count as this. */
const SHORTEST_REPORTED_MS = 16
/** An interaction is reported once its frame is on the screen. */
const REPORT_DELAY_MS = 200

declare global {
  interface PerformanceObserverInit {
    durationThreshold?: number
  }
}

/** Waits until the page has nothing left to do. After a tap, the browser tells so only once a frame was asked for. */
export async function awaitIdle(page: Page): Promise<void> {
  await page.evaluate(
    () => new Promise((resolve) => requestAnimationFrame(() => requestIdleCallback(resolve))),
  )
}

/** The time from the tap or key in `interact` to the next paint, as the browser's Event Timing gives it. */
export async function timeToNextPaint(page: Page, interact: () => Promise<unknown>): Promise<number> {
  const recording = await page.evaluateHandle((durationThreshold) => {
    const entries: PerformanceEntry[] = []
    const observer = new PerformanceObserver((list) => entries.push(...list.getEntries()))
    observer.observe({ type: 'event', durationThreshold })
    return { entries, observer }
  }, SHORTEST_REPORTED_MS)

  await interact()
  await awaitIdle(page)
  await page.waitForTimeout(REPORT_DELAY_MS)

  const durations = await recording.evaluate(({ entries, observer }) => {
    entries.push(...observer.takeRecords())
    observer.disconnect()
    return entries.map(({ duration }) => duration)
  })
  await recording.dispose()
  return Math.max(SHORTEST_REPORTED_MS, ...durations)
}
