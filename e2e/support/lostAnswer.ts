import type { Page, Route } from '@playwright/test'
import { button, rowButton } from './locators'
import { tryFailedReadsAgain } from './retries'
import { expect } from './test'

/** Aborts what the app asks for, though not its code. */
const lose = (route: Route) => (route.request().resourceType() === 'fetch' ? route.abort() : route.fallback())

/** The line is down until the member has heard of it. */
export const takeLineDown = (page: Page) => page.route('**', lose)

/** The server does what it is asked, and the phone never hears of it. */
export const loseAnswer = (page: Page, endpoint: string) =>
  page.route(`**/${endpoint}`, (route) => route.fetch().then(() => route.abort()), { times: 1 })

/** The same with the line, so that the app cannot find out by itself before the member has heard of it. */
export const loseLine = (page: Page, endpoint: string) =>
  page.route(`**/${endpoint}`, (route) => arriveUnheard(page, route), { times: 1 })

export async function arriveUnheard(page: Page, route: Route): Promise<void> {
  await route.fetch()
  await takeLineDown(page)
  await route.abort()
}

/** The request never leaves the hotel. */
export const loseRequest = (page: Page, endpoint: string) =>
  page.route(`**/${endpoint}`, (route) => route.abort(), { times: 1 })

export const lostAnswer = (page: Page) => page.getByRole('dialog', { name: 'No connection' })

/** The app hears that it can ask again. */
export async function bringLineBack(page: Page): Promise<void> {
  await page.unroute('**', lose)
  await tryFailedReadsAgain(page)
}

/** What the member is told. */
const OUTCOMES = {
  saved: 'this may have been saved',
  done: 'this may have been done',
}

export async function hearOfLostAnswer(
  page: Page,
  outcome: keyof typeof OUTCOMES = 'saved',
  item = '',
): Promise<void> {
  const message = lostAnswer(page).filter({ hasText: item })
  await expect(message).toContainText(OUTCOMES[outcome])
  await page.unroute('**', lose)
  await button(message, 'OK').tap()
}

/** A step that would have met something else than its member has read was not sent. */
export async function hearOfChange(
  page: Page,
  item = '',
  reason = 'This has just been changed. Please read it again.',
): Promise<void> {
  const message = page.getByRole('dialog', { name: 'Action Failure' }).filter({ hasText: item })
  await expect(message).toContainText(reason)
  await button(message, 'OK').tap()
}

/** What the app asks before it sends something new once more. */
export const sentQuestion = (page: Page) =>
  page.getByRole('dialog', { name: /^(Is it there already|Send it again|Does this replace .*)\?$/ })

/** Points at the entry that was sent. The newest is the first. */
export const sayItIsThere = (page: Page, title = '') =>
  rowButton(sentQuestion(page).getByRole('group'), title).first().tap()

export const sayItIsNew = (page: Page) => button(sentQuestion(page), /^(No, send it as new|Try again)$/).tap()
