/*
 * Finds controls by role and name, opens a work by the start of its name in a list, and hands back
 * the JSON body of the request that a step sends.
 */
import type { Page } from '@playwright/test'
import { button } from './locators'
import { expect } from './test'

export const tab = (page: Page, name: string) => page.getByRole('tab', { name })
const actions = (page: Page) => page.getByRole('group', { name: 'Actions' })
export const action = (page: Page, name: string) => button(actions(page), name)
export const inDialog = (page: Page, name: string) =>
  page.getByRole('dialog').or(page.getByRole('alertdialog')).getByRole('button', { name, exact: true })

/** Opens a work from the member's list. */
export async function openWork(page: Page, unit: string, list = '/housekeeping'): Promise<void> {
  await page.goto(`/#!${list}`)
  await page
    .getByRole('button', { name: new RegExp(`^${unit}`) })
    .first()
    .click()
  await expect(page.getByRole('heading', { name: unit })).toBeVisible()
}

/** The body of the request to an endpoint that `act` causes. */
export async function sentTo(page: Page, endpoint: string, act: () => Promise<unknown>): Promise<unknown> {
  // The wait is set up before `act` runs, so even a request that goes out at once is caught. Begun
  // afterwards, it could miss it and time out.
  const [request] = await Promise.all([page.waitForRequest(`**/${endpoint}`), act()])
  return request.postDataJSON()
}
