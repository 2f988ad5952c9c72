import type { Page } from '@playwright/test'
import { expect } from './test'

const QUIET_MS = 300

/** Waits until the app has had no request under way for a moment. The browser's own "networkidle" is over for good after the first page. */
export async function awaitRequests(page: Page): Promise<void> {
  const isAsking = () => page.locator('.navbar .sync').count()
  await expect(async () => {
    expect(await isAsking()).toBe(0)
    await page.waitForTimeout(QUIET_MS)
    expect(await isAsking()).toBe(0)
  }).toPass()
}
