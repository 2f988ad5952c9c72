/*
 * Taps the figures of the progress charts and compares each with the rooms or works then listed.
 * The tables hold what is expected, by chart and series, and tapEach builds a table of the same
 * shape from the page, so that a missing, additional or wrong series shows up in one comparison.
 * One test is made per address and looks at today and the day before. Two further tests check that
 * a chosen figure does not follow to another hotel, and that dashboard figures open lists of
 * matching length.
 */
import type { Page } from '@playwright/test'
import { chooseOption } from '../support/dialogs'
import { button, heading, topDialog } from '../support/locators'
import { expect, logIn, test } from '../support/test'

/**
 * In seconds, like the day in the address.
 */
const DAY = 86_400

/** By the name of a series what it counts: the rooms or works, or how many of them there are. */
type Figures = Record<string, string | number>

/**
 * The names must stand in sorted order, because tapEach sorts what it finds before joining it.
 */
const INSPECTED = 'Room 101, Room 102, Room 104, Room 201, Room 301, Suite 401'
const CLEANED = 'Room 105, Room 202, Room 303'

/**
 * Rooms and Occupancy divide the same 42 rooms: 31 + 3 + 6 + 1 + 1 in the first, where the second
 * splits the 31 into 12 vacant and 19 occupied, and the cleaned and inspected ones likewise. A
 * change to one chart has to be carried over to the other.
 */
const ROOMS: Record<string, Figures> = {
  Rooms: {
    'Cleaning pending / In progress': 31,
    'Cleaning done': CLEANED,
    'Inspection done': INSPECTED,
    Pickup: 'Room 203',
    'Out of order': 'Room 305',
  },
  Occupancy: {
    'Vacant & Dirty': 12,
    'Occupied & Dirty': 19,
    'Vacant & Clean': 'Room 105, Room 303',
    'Occupied & Clean': 'Room 202',
    'Vacant & Inspected': 'Room 101, Room 201',
    'Occupied & Inspected': 'Room 102, Room 104, Room 301, Suite 401',
    'Vacant & Pickup': 'Room 203',
    'Out of order': 'Room 305',
  },
  'Common areas': { 'Cleaning pending / In progress': 'Gym, Lobby' },
}
/**
 * The sums agree with the day before: 33 + 3 + 6 + 1 = 43 cleanings, and 32 + 3 + 6 = 41
 * inspections.
 */
const WORK: Record<string, Figures> = {
  Cleaning: {
    'Cleaning pending / In progress': 33,
    'Cleaning done': CLEANED,
    'Inspection done': INSPECTED,
    Pickup: 'Room 203',
  },
  Inspection: {
    Waiting: 32,
    'Open / Inspection in progress': CLEANED,
    'Inspection done': INSPECTED,
  },
}
// All was done, whatever has become of the rooms since.
const WORK_BEFORE = { Cleaning: { 'Inspection done': 43 }, Inspection: { 'Inspection done': 41 } }
const UPKEEP = { '': { 'Open / in progress': 'Boiler 1, Guest lift, Gym, Room 201, Room 202, Room 203' } }
const UPKEEP_BEFORE = { '': { Done: 'Room 101, Room 102, Room 103' } }

const listedNames = (page: Page) => page.locator('.status-tile > b, .item-row .title')

/** Taps every figure of the chart on show. */
async function tapEach(page: Page, expected: Figures): Promise<Figures> {
  const summary = page.getByRole('region', { name: 'Progress' })
  // Buttons without a swatch in the same list are left out.
  const series = summary
    .getByRole('listitem')
    .getByRole('button')
    .filter({ has: page.locator('.swatch') })
  // Taking all the figures below does not wait, so an expected one must be visible first. Without
  // this, an undrawn chart would yield an empty table.
  await expect(series.filter({ hasText: Object.keys(expected)[0] })).toBeVisible()
  const found: Figures = {}
  for (const figure of await series.all()) {
    const name = (await figure.locator('.name').textContent()) ?? ''
    const count = Number(await figure.locator('b').textContent())
    await figure.click()
    // The names are read without waiting too, so the filter has to be in force before that.
    await expect(button(page, `Remove ${name}`)).toBeVisible()
    const listed = await listedNames(page).allTextContents()
    // Compares the plain number of entries, with repeated names still counted.
    expect(listed, name).toHaveLength(count)
    // Where a number is expected, distinct names are counted: 31 entries with one name twice give
    // 30 and fail. Otherwise the names themselves are returned, also for a series the table does
    // not know, which the caller's comparison then reveals.
    found[name] = typeof expected[name] === 'number' ? new Set(listed).size : listed.sort().join(', ')
  }
  return found
}

// Charts of rooms show the same on both days, whereas charts of works differ by day.
for (const [address, today, yesterday] of [
  ['/housekeeping/overview?overviewType=compact', ROOMS, ROOMS],
  ['/housekeeping/overview?overviewType=sections', ROOMS, ROOMS],
  ['/housekeeping/overview?overviewType=user', WORK, WORK_BEFORE],
  ['/housekeeping/overview?overviewType=room', WORK, WORK_BEFORE],
  ['/ppm/overview?overviewType=user', UPKEEP, UPKEEP_BEFORE],
  ['/ppm/overview?overviewType=task', UPKEEP, UPKEEP_BEFORE],
  ['/ppm/overview?overviewType=room', UPKEEP, UPKEEP_BEFORE],
] as const) {
  test(`each figure of ${address} lists exactly what it counts`, async ({ page }) => {
    await logIn(page, 'manager')
    // Midnight by the local clock, turned from milliseconds into seconds.
    const midnight = new Date().setHours(0, 0, 0, 0) / 1000
    for (const [day, charts] of [
      [midnight, today],
      [midnight - DAY, yesterday],
    ] as const) {
      await page.goto(`/#!${address}&day=${day}`)
      for (const [chart, figures] of Object.entries<Figures>(charts)) {
        if (chart) await page.getByRole('radio', { name: chart }).check()
        expect(await tapEach(page, figures)).toEqual(figures)
      }
    }
  })
}

test('a figure stays with the hotel that has counted it', async ({ page }) => {
  await logIn(page, 'manager', '/housekeeping/overview?overviewType=user')
  // The digit ties this to the figure in the chart, whose name ends in its count.
  const done = page
    .getByRole('region', { name: 'Progress' })
    .getByRole('button', { name: /^Cleaning done \d/ })
  await done.tap()
  await expect(listedNames(page)).toHaveText(CLEANED.split(', '))
  await page.getByRole('button', { name: /Resort/ }).tap()
  await expect(button(page, 'Remove Cleaning done')).toBeHidden()
  // Besides losing the filter, the other house must list something, so an empty page does not
  // pass.
  await expect(listedNames(page).first()).toBeVisible()
})

test('each figure of a dashboard about rooms opens exactly what it counts', async ({ page }) => {
  const added = ['Housekeeping work progress', 'Inspection work progress']
  await logIn(page, 'manager', '/dashboard')
  await chooseOption(page, 'Edit dashboard')
  for (const name of added) {
    await button(page, 'Create module').click()
    await button(topDialog(page), /^Housekeeping/).click()
    await button(topDialog(page), name).click()
    // Waits until the new module has come into view before the next one is added.
    await expect(heading(page, name)).toBeInViewport()
  }
  for (const name of [...added, 'Room status']) {
    const module = page
      .getByRole('main')
      .locator('section')
      .filter({ has: heading(page, name) })
    // Takes the last match, should more than one section contain that heading.
    const series = module.last().getByRole('listitem').getByRole('button')
    await expect(series.first()).toBeVisible()
    // Goes by position, because each figure leads away from the board and has to be found anew
    // after coming back.
    for (let index = 0, count = await series.count(); index < count; index++) {
      const figure = Number(await series.nth(index).locator('b').textContent())
      // By key, since the board may still move by a hair, and the figures lie close to each other.
      await series.nth(index).press('Enter')
      await expect(listedNames(page), `${name} ${index}`).toHaveCount(figure)
      await page.goBack()
      await expect(series.first()).toBeVisible()
    }
  }
})
