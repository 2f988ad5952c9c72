import type { BrowserContext, Locator, Page } from '@playwright/test'
import { awaitIdle } from './interactions'
import { PASSWORD } from './rig'

/** An entry of any list, the home stream included. A plain selector, so that the page itself can look for it. */
export const LIST_ENTRY = '.list-entries li'

/** What has only just come under the finger takes no tap yet. */
export const look = (page: Page): Promise<void> => page.waitForTimeout(400)

/** After something was sent, the next tap in the same place counts only once the thumb has paused. */
export const pauseOf = (page: Page): Promise<void> => page.waitForTimeout(1000)

export const button = (within: Page | Locator, name: string): Locator =>
  within.getByRole('button', { name, exact: true })

export async function openLoginForm(page: Page): Promise<void> {
  await page.goto('/')
  await button(page, 'Login').waitFor()
}

/** Ends when the home stream shows. */
export async function submitLogin(page: Page, login = 'manager'): Promise<void> {
  await page.getByLabel('Name', { exact: true }).fill(login)
  await page.getByLabel('Password', { exact: true }).fill(PASSWORD)
  await button(page, 'Login').tap()
  await page.locator(LIST_ENTRY).first().waitFor()
}

/** Waits until no request is running and the page has nothing left to do. */
export async function settle(page: Page): Promise<void> {
  await page.locator('.navbar .sync').waitFor({ state: 'detached' })
  await awaitIdle(page)
}

export async function logIn(phone: BrowserContext, login?: string): Promise<Page> {
  const page = await phone.newPage()
  await openLoginForm(page)
  await submitLogin(page, login)
  await settle(page)
  return page
}

/** Ends when the screen before has gone. Its rows look like those of the next. */
export async function goTo(page: Page, address: string): Promise<void> {
  const left = await page.locator('#container > *').first().elementHandle()
  await page.goto(`/#!${address}`)
  await left.waitForElementState('hidden')
  // Held any longer, the handle would keep the whole screen in memory.
  await left.dispose()
}

export const taskRows = (page: Page): Locator => page.locator('.item-row .title')

export async function openTaskList(page: Page, address: '/tasks' | '/repair'): Promise<void> {
  await goTo(page, address)
  await taskRows(page).first().waitFor()
  await settle(page)
}

export async function awaitTaskDetail(page: Page): Promise<void> {
  await page.locator('article header').first().waitFor()
  await settle(page)
}

/** By the history, since the header's arrow would take such quick rounds for double taps. */
export async function backToTaskList(page: Page): Promise<void> {
  await page.goBack()
  await taskRows(page).first().waitFor()
  await settle(page)
}
