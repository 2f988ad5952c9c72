import type { Page } from '@playwright/test'
import { button, rowButton } from './locators'
import { expect } from './test'

/** The server does what it is asked, and the phone never hears of it. */
export const loseAnswer = (page: Page, endpoint: string) =>
  page.route(`**/${endpoint}`, (route) => route.fetch().then(() => route.abort()), { times: 1 })

/** The request never leaves the hotel. */
export const loseRequest = (page: Page, endpoint: string) =>
  page.route(`**/${endpoint}`, (route) => route.abort(), { times: 1 })

export const lostAnswer = (page: Page) => page.getByRole('dialog', { name: 'No connection' })

/** What the member is told. The app finds out by itself that an item's action has failed. */
const OUTCOMES = {
  saved: 'this may have been saved',
  done: 'this may have been done',
  failed: 'This has not been done',
}

export async function hearOfLostAnswer(
  page: Page,
  outcome: keyof typeof OUTCOMES = 'saved',
  item = '',
): Promise<void> {
  const message = lostAnswer(page).filter({ hasText: item })
  await expect(message).toContainText(OUTCOMES[outcome])
  await button(message, 'OK').tap()
}

/** What the app asks before it sends something new once more. */
export const sentQuestion = (page: Page) =>
  page.getByRole('dialog', { name: /^(Is it there already|Send it again|Does this replace .*)\?$/ })

/** Points at the entry that was sent. The newest is the first. */
export const sayItIsThere = (page: Page, title = '') =>
  rowButton(sentQuestion(page).getByRole('group'), title).first().tap()

export const sayItIsNew = (page: Page) => button(sentQuestion(page), /^(No, send it as new|Try again)$/).tap()
