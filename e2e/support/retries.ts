import type { Page } from '@playwright/test'

/**
 * Has the app read again at once what it could not read. It does so by itself after a while, so a "Try again" may be
 * gone before a test has tapped it.
 */
export const tryFailedReadsAgain = (page: Page) => page.evaluate(() => dispatchEvent(new Event('online')))
