import { button, field, itemRow, screenTitle, topDialog } from '../support/locators'
import { item } from '../support/screens'
import { expect, expectAccessible, logIn, test } from '../support/test'

test('a report is scheduled from a PDF dialog, edited, paused and deleted', async ({ page, server }) => {
  await logIn(page, 'manager')
  await page.goto(`/#!${item('/tasks/detail', 'Plan the staff summer party')(server.demo)}`)
  await button(page, 'Options').tap()
  await button(topDialog(page), 'Print as PDF').tap()
  await button(topDialog(page), 'Schedule').tap()

  await field(page, 'Title of the report').fill('Party plans')
  await button(page, 'Save').tap()
  await expect(field(page, 'E-mail address')).toHaveAccessibleDescription('This field is required!')
  await field(page, 'E-mail address').fill('team@hotel.example')
  await field(page, 'Repetition').selectOption('Weekly')
  await button(page, 'Monday').tap()
  await button(page, 'Friday').tap()
  await field(page, 'Time').fill('07:30')
  await expectAccessible(page)
  await button(page, 'Save').tap()
  await expect(page.getByText('Report scheduled')).toBeVisible()

  await page.goto('/#!/dashboard')
  await expect(screenTitle(page)).toHaveText('Dashboard')
  await button(page, 'Options').tap()
  await button(topDialog(page), 'Report management').tap()
  await expect(itemRow(page, 'Party plans')).toContainText('Every week · Monday, Friday · 07:30')
  await itemRow(page, 'Party plans').getByRole('button').first().tap()

  await button(page, 'Edit').tap()
  await expect(button(page, 'Friday')).toHaveAttribute('aria-pressed', 'true')
  await button(page, 'Friday').tap()
  await button(page, 'Save').tap()
  await expect(page.getByText('Every week · Monday · 07:30')).toBeVisible()

  await button(page, 'Pause').tap()
  await expect(page.getByText('Paused')).toBeVisible()
  await expect(button(page, 'Resume')).toBeVisible()

  await button(page, 'Options').tap()
  await button(topDialog(page), 'Delete').tap()
  await button(topDialog(page), 'Delete').tap()
  await expect(itemRow(page, 'Repairs of the week')).toBeVisible()
  await expect(itemRow(page, 'Party plans')).toHaveCount(0)
})

test('a finished report is downloaded', async ({ page }) => {
  await logIn(page, 'manager')
  await page.goto('/#!/reports')
  await itemRow(page, 'Repairs of the week').getByRole('button').first().tap()
  const opened = page.waitForEvent('popup')
  await button(page, /^Download report of/)
    .first()
    .tap()
  const download = await (await opened).waitForEvent('download')
  expect(download.suggestedFilename()).toBe('Repairs of the week.csv')
})
