import type { Page, Route } from '@playwright/test'

/** Holds the next request back, which then gets `answer`. `release` resolves when the app has got that. */
export async function holdNext(page: Page, url: string, answer = (route: Route) => route.continue()) {
  let letGo: () => void = () => undefined
  const gate = new Promise<void>((resolve) => (letGo = resolve))
  await page.route(url, (route) => gate.then(() => answer(route)), { times: 1 })
  // The steps that lead to it come first, and take their time on a busy machine. The test's own limit holds all the same.
  const sent = page.waitForRequest(url, { timeout: 0 })
  return {
    sent,
    async release() {
      letGo()
      await (await (await sent).response())?.finished()
      await page.evaluate(
        () => new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done))),
      )
    },
  }
}
