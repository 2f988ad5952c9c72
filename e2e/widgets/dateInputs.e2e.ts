/*
 * Takes one date field and its time through their states: empty, picked, given a time, cancelled
 * and removed. Each step starts from the value that the one before it left, so the order matters.
 */
import { expect, expectAccessible, test } from '../support/test'

test.use({ client: 'gallery' })

test('a date is picked in the calendar, given a time and removed again', async ({ page }) => {
  // The clock is set before the page loads, because confirming the calendar without picking a day
  // takes today, here 31.01.2031.
  await page.clock.setFixedTime(new Date('2031-01-31T12:00'))
  await page.goto('/#!/gallery/DateInputs')
  const start = page.getByRole('group', { name: 'Start' })
  const date = start.getByRole('button', { name: 'Start' })
  const time = start.getByLabel('Time')
  await expect(time).toBeDisabled()
  await expectAccessible(page)

  await date.click()
  await page.getByRole('button', { name: 'Confirm' }).click()
  await expect(date).toHaveText('31.01.2031')

  await time.clear()
  await time.pressSequentially('1730')
  await time.blur()
  await expect(time).toHaveValue('17:30')

  await date.click()
  await page.getByRole('button', { name: 'Cancel' }).click()
  await expect(date).toHaveText('31.01.2031')

  await start.getByRole('button', { name: 'Remove 31.01.2031' }).click()
  await expect(date).toHaveText('Select date')
  await expect(time).toBeEmpty()
})
