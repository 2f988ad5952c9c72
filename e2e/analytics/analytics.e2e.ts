/*
 * Drives the analytics and statistics screens in a browser as a manager: filters, comparisons,
 * clusters, exports, reports, and the way from a chart to its entries. Small locators find a table
 * by its name, a line by how it begins and a figure by its column. Many tests read a number, act,
 * and compare it with what is shown next, so they wait for the new state before reading again.
 * Some replace server answers to get cases such as a failed export or a house that has been sold.
 */
import { readFile } from 'node:fs/promises'
import type { Page } from '@playwright/test'
import { chooseOption } from '../support/dialogs'
import { button, field, heading, rowButton, screenTitle, topDialog } from '../support/locators'
import { expect, expectAccessible, logIn, test } from '../support/test'

const table = (page: Page, name: string) => page.getByRole('table', { name, exact: true })
/**
 * `start` becomes part of a regular expression tied to the beginning of the row's name, so special
 * characters in it would need escaping.
 */
const line = (page: Page, name: string, start: string) =>
  table(page, name).getByRole('row', { name: new RegExp(`^${start}`) })

/** The figure of a line, in the column of a house. */
const figure = async (page: Page, name: string, start: string, house = 0) =>
  Number(await line(page, name, start).getByRole('cell').nth(house).locator('span').first().innerText())

test('a manager compares periods and houses, and takes the figures along', async ({ page }) => {
  await logIn(page, 'manager', '/dashboard')
  await expect(heading(page, 'Status repairs')).toBeVisible()
  await chooseOption(page, 'Analytics')
  await page.getByRole('tab', { name: 'Repairs' }).tap()

  // A function, because the figure is read once before the filter and once after it.
  const created = () => figure(page, 'Created and done', 'Created Total')
  const month = await created()
  await button(page, 'Filter').tap()
  await button(topDialog(page), 'Last 7 days').tap()
  await topDialog(page).getByLabel('Compare with another time span').tap()
  await button(page, 'Show results').tap()
  // Waits for the comparison to appear. The next line reads the figure just once, and without this
  // wait it could still see the old one.
  await expect(line(page, 'Created and done', 'Created Total')).toContainText('before:')
  // The last seven days must count fewer repairs than the period that was shown at first.
  expect(await created()).toBeLessThan(month)
  await expect(line(page, 'Created and done', 'Average resolution time change')).toContainText('%')
  // The charts are of one house among several.
  await expect(page.getByText(/^Hotel Lindenkai · \d/).first()).toBeVisible()

  // The address holds what was chosen.
  await page.reload()
  await expect(line(page, 'Created and done', 'Created Total')).toContainText('before:')

  await button(page.getByRole('main'), 'Options').first().tap()
  await button(topDialog(page), 'Export').tap()
  // Waiting starts before the tap, or a quick download could be missed.
  const [download] = await Promise.all([
    page.waitForEvent('download'),
    button(topDialog(page), 'Export').tap(),
  ])
  expect(download.suggestedFilename()).toBe('Repairs.csv')
  // The file must begin with a byte order mark, have an empty first heading, use semicolons and
  // CRLF, and name the house at the start of its second line.
  expect(await readFile(await download.path(), 'utf8')).toMatch(/^\uFEFF"";"Created";.*\r\n"Hotel Lindenkai"/)
  // Other columns can follow.
  await expect(button(topDialog(page), 'Export')).toBeEnabled()
})

test('a failed export is told, and saves nothing', async ({ page }) => {
  // The answer arrives with HTTP status 200 and reports its failure only in the body, so the app
  // has to look at `success`.
  await page.route('**/analytics/export/data', (route) => route.fulfill({ json: { success: false } }))
  await logIn(page, 'manager', '/analytics?type=repair')
  await button(page.getByRole('main'), 'Options').first().tap()
  await button(topDialog(page), 'Export').tap()
  // Registered before the export is started, so that any download from then on fails the test.
  page.on('download', () => expect('a download').toBe('none'))
  await button(topDialog(page), 'Export').tap()
  await expect(page.getByRole('alertdialog').or(topDialog(page))).not.toContainText('Columns')
})

test('clusters are made, compared, changed and deleted', async ({ page }) => {
  await logIn(page, 'manager', '/analytics?type=housekeeping')
  await expect(table(page, 'Overview')).toBeVisible()
  await chooseOption(page, 'New cluster')
  await field(topDialog(page), 'Name').fill('By the sea')
  await topDialog(page).getByLabel('Properties').tap()
  await topDialog(page).getByText('Silberbucht Resort').first().tap()
  // Closes the choice of properties, so that `topDialog` means the cluster's form again when Save
  // is tapped.
  await page.keyboard.press('Escape')
  await button(topDialog(page), 'Save').tap()

  await button(page, 'Filter').tap()
  await button(topDialog(page), 'Benchmark').tap()
  await field(topDialog(page), 'Property').selectOption('City and coast (2 properties)')
  await field(topDialog(page), 'Compare with').selectOption('By the sea')
  await button(page, 'Show results').tap()
  const overview = table(page, 'Overview')
  // Given a list, `toContainText` looks for matching headings in this order and lets others stand
  // between them.
  await expect(overview.getByRole('columnheader')).toContainText(['City and coast', 'By the sea'])
  // Column 0 is the chosen cluster, column 1 the one it is compared with.
  const [both, one] = [
    await figure(page, 'Overview', 'Checkouts'),
    await figure(page, 'Overview', 'Checkouts', 1),
  ]
  // Two houses together must have more checkouts than the new cluster's single one.
  expect(both).toBeGreaterThan(one)

  await chooseOption(page, /^Edit cluster/)
  await expect(field(topDialog(page), 'Name')).toHaveValue('City and coast')
  await button(topDialog(page), 'Delete').tap()
  // The confirmation is found by its name, since the form beneath it has a Delete button as well.
  await button(page.getByRole('dialog', { name: 'Delete this cluster' }), 'Delete').tap()
  await expect(screenTitle(page)).toBeVisible()
  await expect(overview.getByRole('columnheader')).not.toContainText(['City and coast'])
})

test('a benchmark begins with a comparison, names every house, and leaves nothing behind', async ({
  page,
}) => {
  // One house that the demo knows, one known only by the name in the cluster, and one without any
  // name.
  const houses = [{ ID: 1, name: 'Hotel Lindenkai' }, { ID: 77, name: 'Sold house' }, { ID: 78 }]
  const areas = [{ ID: 5, name: 'Coast', zubs: houses, users: [], groups: [] }]
  await page.route('**/analytics/areas.json', (route) => route.fulfill({ json: { areas } }))
  // The address asks for a benchmark without saying what to compare, so the screen has to choose:
  // all properties against the first hotel.
  await logIn(page, 'manager', '/analytics?type=housekeeping&view=benchmark&avgPerZub=1')
  const names = table(page, 'Overview').getByRole('columnheader')
  await expect(names).toContainText(['All properties', 'Hotel Lindenkai'])
  await button(page, /^Filter/).tap()
  await field(topDialog(page), 'Property').selectOption({ label: 'Silberbucht Resort (26 rooms)' })
  await button(topDialog(page), 'Show results').tap()
  await expect(names).toContainText(['Silberbucht Resort', 'Hotel Lindenkai'])

  await page.goto(
    '/#!/analytics?type=housekeeping&view=benchmark&avgPerZub=1&areaCompare=5&areaCompareKind=cluster',
  )
  await expect(names).toContainText(['All properties', 'Coast'])
  await button(page, 'Remove Benchmark').tap()
  // The `$` makes sure that `view`, `avgPerZub` and both comparison parameters have left the
  // address.
  await expect(page).toHaveURL(/analytics\?type=housekeeping$/)

  await page.goto('/#!/analytics?type=housekeeping&area=5&areaKind=cluster')
  // The cluster is split into its houses. The one without a name appears as 'Property'.
  await expect(names).toContainText(['Hotel Lindenkai', 'Sold house', 'Property'])

  await page.goto('/#!/analytics?type=repair&view=benchmark')
  const states = page
    .getByRole('main')
    .locator('section')
    .filter({ has: heading(page, 'Status repairs') })
  // Unlike `toContainText`, `toHaveText` with a list allows no further captions: there must be
  // exactly these two, in this order.
  await expect(states.locator('.card-caption')).toHaveText(['Silberbucht Resort', 'Hotel Lindenkai'])
})

test('housekeeping has a table for every question, and its charts lead to the rooms', async ({ page }) => {
  await logIn(page, 'manager', '/analytics?type=housekeeping&area=1')
  // The tables expected under each tab. Names such as 'An average day' occur under two tabs, so
  // each tab is opened before its tables are checked.
  const tables = {
    Overview: ['Share of inspected rooms', 'Overview', 'Team and times'],
    Cleaning: [
      'Planned, assigned and done',
      'Cleaning times',
      'An average day',
      'Average cleaning times',
      'Team and waiting times',
    ],
    Inspection: [
      'Planned, assigned and done',
      'Inspection times',
      'An average day',
      'Average inspection times',
    ],
    Activity: ['Activity'],
    Credits: ['Credits'],
  }
  for (const [tab, names] of Object.entries(tables)) {
    await button(page, tab).tap()
    // A digit from 1 to 9 is asked for, so a table with nothing but zeros fails.
    for (const name of names) await expect(table(page, name)).toContainText(/[1-9]/)
  }
  // A single house shows who did what, in rows that can be sorted.
  await button(page, 'Activity').tap()
  // The first tap on a heading must sort downwards, as the next check shows.
  await button(table(page, 'Activity'), /^Total cleaning time/).tap()
  await expect(
    table(page, 'Activity').getByRole('columnheader', { name: /^Total cleaning time/ }),
  ).toHaveAttribute('aria-sort', 'descending')
  await expectAccessible(page)

  await button(page, 'Overview').tap()
  const slice = page
    .getByRole('main')
    .getByRole('button', { name: /^Inspection done \d/ })
    .first()
  // Read before the tap, which leaves the chart. If the text does not end in a number, the result
  // is NaN and the comparison with 0 below fails.
  const count = Number(/\d+$/.exec((await slice.innerText()).trim())?.[0])
  await slice.tap()
  await expect(screenTitle(page)).toHaveText(/Housekeeping/i)
  await expect(page.getByRole('group', { name: 'Active filters' })).toBeVisible()
  expect(count).toBeGreaterThan(0)
})

test('the statistics of a list follow the chosen period, and lead to its entries', async ({ page }) => {
  await logIn(page, 'manager', '/dashboard')
  await expect(heading(page, 'Status repairs')).toBeVisible()
  await chooseOption(page, 'Guest requests')
  await expect(heading(page, 'Status guest requests')).toBeVisible()
  // A locator is resolved anew at each use, so the same one gives the old and the new figure.
  const done = page
    .getByRole('main')
    .getByRole('button', { name: /^Done \d/ })
    .first()
  const before = Number(/\d+/.exec(await done.innerText())?.[0])
  await button(page, 'Filter').tap()
  await button(topDialog(page), 'Yesterday').tap()
  await button(page, 'Show results').tap()
  // Polls, because the figure changes only once the new period has loaded. The count below is read
  // after that, so it belongs to yesterday.
  await expect.poll(async () => Number(/\d+/.exec(await done.innerText())?.[0])).toBeLessThan(before)
  const count = Number(/\d+/.exec(await done.innerText())?.[0])
  await done.tap()
  // The list that opens must have exactly as many entries as the chart announced.
  await expect(page.getByRole('main').getByRole('article')).toHaveCount(count)
})

test('a table is printed, and it and a checklist become regular reports', async ({ page }) => {
  await logIn(page, 'manager', '/analytics?type=tasks')
  const options = button(page.getByRole('main'), 'Options').first()
  await options.tap()
  await button(topDialog(page), 'Create PDF').tap()
  await rowButton(topDialog(page), 'Columns').tap()
  // Takes this column out of the print. The match is exact because 'Average resolution time
  // change' begins with the same words.
  await topDialog(page).getByLabel('Average resolution time', { exact: true }).tap()
  const [printed] = await Promise.all([
    page.waitForRequest('**/analytics/export/pdf'),
    button(topDialog(page), 'Create PDF').tap(),
  ])
  // Column 40 is the one that was unticked. `toMatchObject` compares arrays in full length, so a
  // fifth column would fail here.
  expect(printed.postDataJSON()).toMatchObject({ exportType: 'pdf', reportColumns: [36, 37, 38, 39] })
  await expect(page.getByRole('dialog')).toHaveCount(0)

  // Fills in and saves a report's form and returns the request's body, so that each report can be
  // checked by what is sent. It also waits until the dialog has closed, before the next one is
  // opened.
  async function save(name: string) {
    await field(page, 'Title of the report').fill(name)
    await field(page, 'E-mail address').fill('team@hotel.example')
    const [request] = await Promise.all([
      page.waitForRequest('**/report/saveReportSchedule'),
      button(page, 'Save').tap(),
    ])
    await expect(page.getByRole('dialog')).toHaveCount(0)
    return request.postDataJSON() as unknown
  }
  await options.tap()
  await button(topDialog(page), 'Schedule report').tap()
  await topDialog(page).getByRole('radio', { name: 'PDF' }).tap()
  await button(topDialog(page), 'Last 7 days').tap()
  await button(topDialog(page), 'Continue').tap()
  // All five columns are back: the choice made for the print must not carry over to the scheduled
  // report.
  expect(await save('Tasks of the week')).toMatchObject({
    reportType: 'tasks2PDF',
    meta: { filters: { duration: 'last7Days', reportColumns: [36, 37, 38, 39, 40] } },
  })

  // The checklist's report is scheduled from its own button, and its title goes into the filters
  // as `itemTitle`.
  await button(page, 'Schedule report: Count the cash float').tap()
  await field(page, 'Group by').selectOption('Week')
  expect(await save('Cash float')).toMatchObject({
    reportType: 'checklistCompletionStatisticsPDF',
    meta: { filters: { itemTitle: 'Count the cash float', requestFrom: 'analytics', groupBy: 'week' } },
  })
})

test('counted places lead down the house to their repairs, and to what was typed in', async ({ page }) => {
  // Each comes with the place that stands for all of the house.
  await page.route('**/manualLocationsExport', (route) =>
    route.fulfill({ json: { res: [{ ID: 1000, count: 3, locationName: 'behind the bar' }] } }),
  )
  await logIn(page, 'manager', '/statistics/repair')
  // Sections can lie within each other, and an outer one contains the heading too. The last match
  // in document order is the inner one of such a nest.
  const places = page
    .getByRole('main')
    .locator('section')
    .filter({ has: heading(page, 'Count of repairs by location') })
    .last()
  // The levels are opened with the Enter key, so the test also shows that the chart works from the
  // keyboard.
  await button(places, /^Manual locations, /).press('Enter')
  await button(places, 'behind the bar, 3').press('Enter')
  await expect(places.getByRole('navigation', { name: 'Level' })).toContainText('Manual locations')
  const [download] = await Promise.all([page.waitForEvent('download'), button(places, 'Export').tap()])
  expect(download.suggestedFilename()).toMatch(/^Manual_Repair_export_.*csv$/)
  // Goes back up to the house, as the floors are offered on that level.
  await button(places, 'Hotel Lindenkai').tap()

  const floor = button(places, /^4th floor, /)
  // The label ends in the number of repairs, so '4th floor, 7' would give 7. It is read before the
  // level changes and the button goes.
  const count = Number(/\d+$/.exec((await floor.getAttribute('aria-label')) ?? '')?.[0])
  await floor.press('Enter')
  await expect(places.getByRole('navigation', { name: 'Level' })).toContainText('4th floor')
  await button(places, 'Show all').tap()
  // The list must hold as many repairs as the floor's label counted.
  await expect(page.getByRole('main').getByRole('article')).toHaveCount(count)
})
