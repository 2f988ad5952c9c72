import type { Page } from '@playwright/test'

/** Holds the next request back. `release` resolves when the app has got its answer. */
export async function holdNext(page: Page, url: string) {
  let letGo: () => void = () => undefined
  const gate = new Promise<void>((resolve) => (letGo = resolve))
  await page.route(url, (route) => gate.then(() => route.continue()), { times: 1 })
  const sent = page.waitForRequest(url)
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
