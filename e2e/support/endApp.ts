import type { Page, Route } from '@playwright/test'

/** The phone ends the app in the background, without asking. */
export async function endApp(page: Page): Promise<Page> {
  const next = await page.context().newPage()
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await page.close()
  return next
}

/** What the next run offers of the forms that were open. */
export const offer = (page: Page) => page.getByRole('status').filter({ hasText: 'Discard' })

/** The next request, once it has reached the server. The app has not heard of that. */
export const arrival = (page: Page, endpoint: string) =>
  new Promise<Route>((resolve) => {
    void page.route(`**/${endpoint}`, (route) => route.fetch().then(() => resolve(route)), { times: 1 })
  })
