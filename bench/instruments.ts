import type { Page } from '@playwright/test'

const SLOWDOWN = 4

/** Reads a page from outside, through the browser's debugging protocol. */
export async function instrumentsOf(page: Page) {
  const session = await page.context().newCDPSession(page)
  // Counts the thread's own time, which other programs on the machine do not add to.
  await session.send('Performance.enable', { timeDomain: 'threadTicks' })

  async function read(name: string): Promise<number> {
    const { metrics } = await session.send('Performance.getMetrics')
    const metric = metrics.find((each) => each.name === name)
    if (!metric) throw new Error(`The browser does not report ${name}`)
    return metric.value
  }

  return {
    slowDown: () => session.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN }),
    /** For getting from one measurement to the next. */
    fullSpeed: () => session.send('Emulation.setCPUThrottlingRate', { rate: 1 }),

    /** Tells the page that it is in the background. The browser itself keeps showing it, and does not slow its timers. */
    hide: () =>
      page.evaluate(() => {
        Object.defineProperties(document, { hidden: { value: true }, visibilityState: { value: 'hidden' } })
        document.dispatchEvent(new Event('visibilitychange'))
      }),

    /** For how many milliseconds the main thread worked during `action`. */
    async busyTime(action: () => Promise<unknown>): Promise<number> {
      const before = await read('TaskDuration')
      await action()
      return ((await read('TaskDuration')) - before) * 1000
    },

    async memoryAfterCollection(): Promise<{ heapBytes: number; listeners: number }> {
      // What only a collected DOM node held is freed by the second pass.
      await session.send('HeapProfiler.collectGarbage')
      await session.send('HeapProfiler.collectGarbage')
      return { heapBytes: await read('JSHeapUsedSize'), listeners: await read('JSEventListeners') }
    },
  }
}
