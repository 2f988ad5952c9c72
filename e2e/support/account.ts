/*
 * Holds a small picture to upload, and helpers that refuse a request and type a PIN.
 */
import type { Page } from '@playwright/test'
import { button, field } from './locators'

export const PICTURE = {
  name: 'me.svg',
  mimeType: 'image/svg+xml',
  buffer: Buffer.from(
    '<svg xmlns="http://www.w3.org/2000/svg" width="400" height="300"><circle cx="200" cy="150" r="99"/></svg>',
  ),
}

/**
 * The refusal comes from the route, so the server never sees that request, and the next one gets
 * through. `answer` is spread last and can override `success`.
 */
export async function refuseOnce(page: Page, endpoint: string, answer: object = {}): Promise<void> {
  await page.route(`**/${endpoint}`, (route) => route.fulfill({ json: { success: false, ...answer } }), {
    times: 1,
  })
}

/** Opens the keypad of a PIN field and taps the digits in. */
export async function enterPin(page: Page, label: string, digits: string): Promise<void> {
  await field(page, label).click()
  const keypad = page.getByRole('dialog', { name: /^(Input new pin code|Repeat pin)$/ })
  for (const digit of digits) await button(keypad, digit).click()
  await button(keypad, 'Confirm').click()
  // Both keypads match the name above, so this one must be gone before another is opened.
  await keypad.waitFor({ state: 'hidden' })
}
