import type { Page, Route } from '@playwright/test'
import { button, rowButton } from './locators'
import { tryFailedReadsAgain } from './retries'
import { expect } from './test'

/** The line is down for all that the app asks for, though not for its code. */
const lose = (route: Route) => (route.request().resourceType() === 'fetch' ? route.abort() : route.fallback())

/** The next request to the `endpoint` takes the line down with it, until the member has heard of that. */
const loseNext = (page: Page, endpoint: string, happens: (route: Route) => Promise<unknown>) =>
  page.route(
    `**/${endpoint}`,
    async (route) => {
      await happens(route)
      await page.route('**', lose)
      await route.abort()
    },
    { times: 1 },
  )

/** The server does what it is asked, and the phone never hears of it. */
export const loseAnswer = (page: Page, endpoint: string) => loseNext(page, endpoint, (route) => route.fetch())

/** The request never leaves the hotel. */
export const loseRequest = (page: Page, endpoint: string) => loseNext(page, endpoint, () => Promise.resolve())

export const lostAnswer = (page: Page) => page.getByRole('dialog', { name: 'No connection' })

/** The app hears that it can ask again. */
export async function bringLineBack(page: Page): Promise<void> {
  await page.unroute('**', lose)
  await tryFailedReadsAgain(page)
}

export async function hearOfLostAnswer(page: Page, outcome = 'saved'): Promise<void> {
  const message = lostAnswer(page)
  await expect(message).toContainText(`this may have been ${outcome}`)
  await page.unroute('**', lose)
  await button(message, 'OK').tap()
}

/** What the app asks before it sends something new once more. */
export const sentQuestion = (page: Page) =>
  page.getByRole('dialog', { name: /^(Is it there already|Send it again|Does this replace .*)\?$/ })

/** Points at the entry that was sent. The newest is the first. */
export const sayItIsThere = (page: Page, title = '') =>
  rowButton(sentQuestion(page).getByRole('group'), title).first().tap()

export const sayItIsNew = (page: Page) => button(sentQuestion(page), /^(No, send it as new|Try again)$/).tap()
