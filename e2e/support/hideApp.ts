import type { Page } from '@playwright/test'

/** Puts the app away, as a phone does that falls asleep, or brings it back. */
export async function hideApp(page: Page, isHidden: boolean): Promise<void> {
  await page.evaluate((hidden) => {
    Object.defineProperties(document, {
      hidden: { value: hidden, configurable: true },
      visibilityState: { value: hidden ? 'hidden' : 'visible', configurable: true },
    })
    document.dispatchEvent(new Event('visibilitychange'))
  }, isHidden)
}

/** The app sleeps while others go on. */
export async function sleepDuring(page: Page, action: () => unknown): Promise<void> {
  await hideApp(page, true)
  await action()
  await hideApp(page, false)
}
