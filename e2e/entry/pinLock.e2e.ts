import type { Page } from '@playwright/test'
import { attachPhone } from '../support/phone/fakePhone'
import { expect, expectAccessible, logIn, test } from '../support/test'

const lockOf = (page: Page) => page.getByRole('dialog', { name: /to unlock/ })

async function tap(page: Page, ...keys: string[]) {
  for (const name of keys) await lockOf(page).getByRole('button', { name, exact: true }).click()
}

test('a restart locks the app until the server has confirmed the PIN', async ({ page }) => {
  await logIn(page, 'pin')
  await page.reload()
  const lock = lockOf(page)
  await expect(lock).toContainText('Viktor Sorin')
  await expectAccessible(page)

  await page.keyboard.press('Escape')
  await tap(page, '9', '9', '9', '9', 'Confirm')
  await expect(lock.getByRole('alert')).toHaveText('Your pin code was incorrect')

  await page.route('**/user/checkPin', (route) => route.abort(), { times: 1 })
  await tap(page, '1', '2', '3', '4')
  await expect(lock.getByRole('alert')).toContainText('Your internet connection failed!')

  await tap(page, 'Delete', '4')
  await expect(lock).toBeHidden()
})

test('a phone left lying locks on its return, and takes the password from a member without a PIN', async ({
  page,
}) => {
  const phone = await attachPhone(page)
  await page.clock.install()
  await logIn(page, 'nopin')
  const lock = lockOf(page)

  await page.clock.fastForward('06:00')
  await phone.resume()
  await expect(lock.getByRole('button', { name: 'Use pin' })).toBeHidden()
  await phone.pressBack()

  await lock.getByLabel('Password', { exact: true }).fill('not the password')
  await tap(page, 'Confirm')
  await expect(lock.getByRole('alert')).toHaveText('Wrong password')
  await lock.getByLabel('Password', { exact: true }).fill('demo')
  await tap(page, 'Confirm')
  await expect(lock).toBeHidden()
})

test('the lock can be left by logging out', async ({ page }) => {
  await logIn(page, 'pin')
  await page.reload()
  await tap(page, 'Logout')
  await expect(page.getByRole('button', { name: 'Login', exact: true })).toBeVisible()
  await expect(lockOf(page)).toBeHidden()
})
