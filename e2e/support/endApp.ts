import type { Page, Route } from '@playwright/test'
import { takeLineDown } from './lostAnswer'

/** The phone ends the app in the background, without asking. */
export async function endApp(page: Page): Promise<Page> {
  const next = await page.context().newPage()
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await page.close()
  return next
}

/** What the next run offers of the forms that were open. */
export const offer = (page: Page) => page.getByRole('status').filter({ hasText: 'Discard' })

/** The next request, once it has reached the server. The app has not heard of that, nor does it hear anything after it. */
export const arrival = (page: Page, endpoint: string) =>
  new Promise<Route>((resolve) => {
    const arrive = async (route: Route) => {
      await route.fetch()
      await takeLineDown(page)
      resolve(route)
    }
    void page.route(`**/${endpoint}`, arrive, { times: 1 })
  })
