/*
 * Works through the life of a scheduled report in the browser: it is set up from a PDF dialog, an
 * export or a screen of statistics, then edited, paused, deleted or downloaded. Besides what the
 * screens show, several tests catch the save request and compare its body, where type, columns and
 * filters can be seen as data. They build on entries of the demo server, such as "Repairs of the
 * week", and the last test takes a member without access.
 */
import type { Route } from '@playwright/test'
import { hotelOf } from '../../demo-server/hotel/hotel'
import { tapEntry } from '../support/dialogs'
import { holdNext } from '../support/holdNext'
import { button, field, heading, itemRow, rowButton, screenTitle, topDialog } from '../support/locators'
import { item } from '../support/screens'
import { expect, expectAccessible, logIn, test } from '../support/test'

test('a report is scheduled from a PDF dialog, edited, paused and deleted', async ({ page, server }) => {
  await logIn(page, 'manager')
  await page.goto(`/#!${item('/tasks/detail', 'Prepare the suite for Mrs Lindqvist')(server.demo)}`)
  await expect(heading(page, 'Prepare the suite for Mrs Lindqvist')).toBeVisible()
  await button(page, 'Options').tap()
  await button(topDialog(page), 'Print as PDF').tap()
  await button(topDialog(page), 'Schedule').tap()

  await field(page, 'Title of the report').fill('Suite plans')
  // Saving with just a title has to be refused, with the reason attached to the address field.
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
  // The screen before also has an Options button, so the tap waits until the title shows that the
  // dashboard is there.
  await expect(screenTitle(page)).toHaveText('Dashboard')
  await button(page, 'Options').tap()
  await button(topDialog(page), 'Report management').tap()
  await expect(itemRow(page, 'Suite plans')).toContainText('Every week · Monday, Friday · 07:30')
  await itemRow(page, 'Suite plans').getByRole('button').first().tap()

  await button(page, 'Edit').tap()
  // Friday pressed shows that the stored days came back into the form. The buttons toggle, so
  // another tap takes Friday out and leaves Monday.
  await expect(button(page, 'Friday')).toHaveAttribute('aria-pressed', 'true')
  await button(page, 'Friday').tap()
  await button(page, 'Save').tap()
  await expect(page.getByText('Every week · Monday · 07:30')).toBeVisible()

  await button(page, 'Pause').tap()
  await expect(page.getByText('Paused')).toBeVisible()
  await expect(button(page, 'Resume')).toBeVisible()

  await button(page, 'Options').tap()
  await tapEntry(page, 'Delete')
  await button(topDialog(page), 'Delete').tap()
  // The remaining schedule is awaited first, since the count of 0 would also hold on a list that
  // has not loaded.
  await expect(itemRow(page, 'Repairs of the week')).toBeVisible()
  await expect(itemRow(page, 'Suite plans')).toHaveCount(0)
})

test('a finished report is downloaded', async ({ page }) => {
  await logIn(page, 'manager')
  await page.goto('/#!/reports')
  await itemRow(page, 'Repairs of the week').getByRole('button').first().tap()
  // The context is watched instead of the page, so the response also counts if the download opens
  // in another tab. The wait is set up before the tap, or a quick answer could be missed.
  const file = page
    .context()
    .waitForEvent('response', (response) => response.url().includes('report/download'))
  await button(page, /^Download report of/)
    .first()
    .tap()
  expect((await file).headers()['content-disposition']).toContain('Repairs of the week.csv')
})

test('the reports of a period are found by their area', async ({ page }) => {
  await logIn(page, 'manager', '/analytics?type=reports&dateRange=lastDays_60')
  const rows = page.getByRole('main').getByText(/^(Repairs by month|Meter readings of the month)$/)
  // count() reads once and does not retry, so some rows must be there first.
  await expect(rows).not.toHaveCount(0)
  const all = await rows.count()
  await field(page, 'Category').selectOption('Asset')
  // The two report names belong to different areas and occur equally often: with 6 rows in all,
  // choosing Asset must leave 3.
  await expect(rows).toHaveCount(all / 2)
  await expect(rows.first()).toHaveText('Meter readings of the month')
})

test('an export of ideas becomes a scheduled report', async ({ page }) => {
  await logIn(page, 'manager', '/ideas')
  await expect(screenTitle(page)).toHaveText('Ideas')
  await button(page, 'Options').tap()
  await button(topDialog(page), 'Export ideas').tap()
  await button(topDialog(page), 'Schedule').tap()
  await field(page, 'Title of the report').fill('Ideas for the board')
  await field(page, 'E-mail address').fill('board@hotel.example')
  const [request] = await Promise.all([
    page.waitForRequest('**/report/saveReportSchedule'),
    button(page, 'Save').tap(),
  ])
  // toMatchObject passes over further properties, and arrayContaining over further fields and
  // their order. The cast gives the matcher a strict type in place of its loose one.
  expect(request.postDataJSON()).toMatchObject({
    reportType: 'ideasExport',
    meta: { reportFields: expect.arrayContaining(['title', 'currentStatus']) as unknown },
  })
  await expect(page.getByText('Report scheduled')).toBeVisible()
})

test('the statistics of repairs hold their schedules, and the reports that those have made', async ({
  page,
}) => {
  await logIn(page, 'manager', '/statistics/repair')
  // Locators are looked up anew with each use, so form stands for whichever dialog is on top at
  // that moment.
  const [main, form] = [page.getByRole('main'), topDialog(page)]
  await page.getByRole('tab', { name: 'Scheduled' }).tap()
  await expect(itemRow(page, 'Repairs of the week')).toBeVisible()
  await expect(itemRow(page, 'Guest requests')).toHaveCount(0)

  await button(main, 'Schedule report').tap()
  await rowButton(form, 'Reports like this one').tap()
  await expect(button(form, 'Edit: Repairs of the week')).toBeVisible()
  await field(form, 'Title of the report').fill('Repairs for the owners')
  await form.getByRole('radio', { name: 'PDF' }).tap()
  // The similar reports depend on the format: the weekly one was offered before, and no other is
  // left once PDF is chosen.
  await expect(form).toContainText('No other report yet')
  await field(form, 'Time span').selectOption('Last 7 days')
  await rowButton(form, 'Columns').tap()
  await form.getByLabel('Average resolution time').tap()
  await field(form, 'E-mail address').fill('owners@hotel.example')
  const [saved] = await Promise.all([
    page.waitForRequest('**/report/saveReportSchedule'),
    button(form, 'Save').tap(),
  ])
  // The objects may hold more than this, but the array of columns has to match in length and
  // order, so a column too many or too few fails.
  expect(saved.postDataJSON()).toMatchObject({
    reportType: 'repairToolPDF',
    meta: { filters: { duration: 'last7Days', reportColumns: [36, 37, 38, 39] } },
  })

  await itemRow(page, 'Repairs for the owners').getByRole('button').first().tap()
  await expect(form.getByRole('radio', { name: 'PDF' })).toBeChecked()
  await field(form, 'Title of the report').fill('Owners')
  await button(form, 'Save').tap()
  // The new title is now part of the button's name, which shows that the edit reached the list.
  await button(main, 'Options: Owners').tap()
  await button(topDialog(page), 'Pause').tap()
  await expect(itemRow(page, 'Owners')).toContainText('Paused')
  await expectAccessible(page)
  await button(main, 'Options: Owners').tap()
  await tapEntry(page, 'Delete')
  await button(topDialog(page), 'Delete').tap()
  await expect(itemRow(page, 'Owners')).toHaveCount(0)

  await page.getByRole('tab', { name: 'Reports' }).tap()
  await button(main, 'Repairs by month').tap()
  await expect(button(main, /^Download report of/)).toHaveCount(3)
  // A start on the 20th leaves the report of the 1st outside, which empties the list that held
  // three.
  await field(main, 'From').tap()
  // They are made on the first of each month.
  await page.getByRole('dialog', { name: 'From' }).getByText('20', { exact: true }).tap()
  await button(page, 'Confirm').tap()
  await expect(main).toContainText('No reports in this period')
})

test('a report is narrowed by further filters', async ({ page }) => {
  await logIn(page, 'manager', '/reports/detail/4')
  await button(page, 'Edit').tap()
  const form = topDialog(page)
  await rowButton(form, 'More filters').tap()
  await field(form, 'Add a filter').selectOption('Manufacturer')
  await field(form, 'Condition').selectOption('Contains')
  // A condition without a value must not be saved; the value is filled in after the refusal.
  await button(form, 'Save').tap()
  await expect(field(form, 'Value')).toHaveAccessibleDescription('This field is required!')
  await field(form, 'Value').fill('Miele')

  await field(form, 'Add a filter').selectOption('Create time')
  // Two filters now have a Condition field, so this one is sought within its own group.
  const created = form.getByRole('group', { name: /^Create time/ })
  await field(created, 'Condition').selectOption('Time span')
  await field(created, 'Time span').selectOption('Last 7 days')
  const [saved] = await Promise.all([
    page.waitForRequest('**/report/saveReportSchedule'),
    button(form, 'Save').tap(),
  ])
  // The filters are expected in the order they were added, with labels turned into keys:
  // "Contains" into contains, "Last 7 days" into last7Days.
  expect(saved.postDataJSON()).toMatchObject({
    meta: {
      reportFilterDetails: [
        { key: 'manufacturer', operator: 'contains', value: 'Miele' },
        { key: 'createTime', operator: 'timeDuration', value: 'last7Days' },
      ],
    },
  })
})

test('a report of figures is the same from wherever it is edited, and keeps its filters in another format', async ({
  page,
  server,
}) => {
  // Without the analytics, the reports kept for them show beside the statistics.
  for (const zub of hotelOf(server.demo).zubs)
    zub.products = zub.products.filter((name) => name !== 'analytics')
  // The prepared answer offers one filter with one condition, before a date, so the test does not
  // depend on the server's own set.
  const reportFilters = { createTime: { operators: { before: 1 }, detail: { inputType: 'date' } } }
  const answer = (route: Route) => route.fulfill({ json: { success: true, reportFilters } })
  await page.route('**/report/reportFilters', answer)
  await logIn(page, 'manager', '/reports/detail/1')
  await button(page, 'Edit').tap()
  const form = topDialog(page)
  await rowButton(form, 'Reports like this one').tap()
  await expect(button(form, 'Edit: Repairs by month')).toBeVisible()
  await expect(button(form, 'Edit: Repairs of the week')).toHaveCount(0)
  await field(form, 'Report destination').selectOption('Analytics')

  await rowButton(form, 'More filters').tap()
  await field(form, 'Add a filter').selectOption('Create time')
  const created = form.getByRole('group', { name: /^Create time/ })
  await field(created, 'Condition').selectOption('Before')
  await field(created, 'Day').tap()
  await button(page, 'Confirm').tap()
  // A change of format asks for the filters again. That answer is held until the report is saved,
  // so the filter already chosen must survive without it.
  const held = await holdNext(page, '**/report/reportFilters', answer)
  await form.getByRole('radio', { name: 'PDF' }).tap()
  await held.sent
  const [saved] = await Promise.all([
    page.waitForRequest('**/report/saveReportSchedule'),
    button(form, 'Save').tap(),
  ])
  // The pattern is tied to the start of the value, two digits and two digits, such as "05.03.",
  // and leaves the rest open, as the day in the picker depends on when the test runs.
  expect(saved.postDataJSON()).toMatchObject({
    reportType: 'repairToolPDF',
    outputAs: 'analytics',
    meta: {
      reportFilterDetails: [
        { key: 'createTime', operator: 'before', value: expect.stringMatching(/^\d\d\.\d\d\./) as unknown },
      ],
    },
  })
  await held.release()

  await page.goto('/#!/statistics/complaints')
  await expect(page.getByRole('tab', { name: 'Scheduled' })).toBeVisible()
})

test('whoever may not report on anything finds no reports, also by their address', async ({ page }) => {
  await logIn(page, 'outside')
  for (const address of ['/analytics', '/reports', '/statistics/repair']) {
    // The screen still opens under its title and says that access is missing, while the address of
    // a single report answers as if no such entry existed.
    await page.goto(`/#!${address}`)
    await expect(screenTitle(page)).toHaveText(/^(Analytics|Reports|Statistics)$/)
    await expect(page.getByText('No access')).toBeVisible()
  }
  await page.goto('/#!/reports/detail/1')
  await expect(page.getByText('This entry was not found.')).toBeVisible()
})
