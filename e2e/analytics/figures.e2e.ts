/*
 * Follows figures from charts to the entries behind them, for several kinds of lists, and back to
 * the place on the page that was left. Where a test changes the demo state or the network, it does
 * so before logging in, so that the first loading already sees it. Figures of a hotel that the
 * member does not belong to must show without being buttons.
 */
import type { Page } from '@playwright/test'
import { memberOf } from '../../demo-server/hotel/hotel'
import { USER, ZUB } from '../../demo-server/hotel/ids'
import type { Demo } from '../../demo-server/state'
import { addTask, tasksOf } from '../../demo-server/tasks/store'
import { heading } from '../support/locators'
import { expect, logIn, test } from '../support/test'

const card = (page: Page, title: string) =>
  page
    .getByRole('main')
    .locator('section')
    .filter({ has: heading(page, title) })
    .last()
const rows = (page: Page) => page.getByRole('main').getByRole('article')

/** Each kind of item without a place or type, with typed ones, and in the other hotel. */
function addUnplaced(demo: Demo): void {
  for (const type of ['REPAIR', 'GUEST', 'TOOL1']) {
    // A stored task of the city hotel serves as the pattern. It is spread into new objects, so the
    // original keeps its type and place. Three tasks come from each of the three types, nine in
    // all.
    const known = tasksOf(demo).find((task) => task.type === type && task.zubID === ZUB.city)
    if (!known) throw new Error(`There is no ${type}`)
    const bare = { ...known, categoryID: 0, locationID: 0, recipients: [] }
    addTask(demo, bare)
    addTask(demo, { ...bare, catExtra: 'Odd noise', locExtra: 'Behind the bar' })
    addTask(demo, { ...bare, zubID: ZUB.resort })
  }
}

for (const hotels of ['one hotel', 'two hotels'])
  test(`each kind of figure leads to exactly the entries that it counts, for a member of ${hotels}`, async ({
    page,
    server: { demo },
  }) => {
    addUnplaced(demo)
    const member = memberOf(demo, USER.manager)
    // Only the city membership stays for the first run; the second leaves the member as the demo
    // has it.
    if (hotels === 'one hotel')
      member.memberships = member.memberships.filter(({ zubID }) => zubID === ZUB.city)
    await logIn(page, 'manager')
    // Days may have no entries, so the pattern for the complaints over time asks for a first digit
    // from 1 to 9; of the figures that qualify, the last is taken.
    for (const [list, title, name] of [
      ['repair', 'Status repairs', /^Not accepted, /],
      ['guest', 'Status guest requests', /^Not accepted, /],
      ['guest', 'Guest requests', /^Discarded, /],
      ['guest', 'Guest requests by priority', /^High, Count created, /],
      ['guest', 'Guest requests by priority', /^High, Count done, /],
      ['repair', 'Repairs by priority', /^Maximum, Count created, /],
      ['repair', 'Count of repairs by type', /^Water damage, /],
      ['complaints', 'Status Complaints', /^Open, /],
      ['complaints', 'Complaints', /^Created, /],
      ['complaints', 'Complaints by priority', /^Normal, Count created, /],
      ['complaints', 'Created/Done Complaints over time', /, Created, [1-9]/],
      ['complaints', 'Count of Complaints by type', /^Billing, /],
    ] as const) {
      await page.goto(`/#!/statistics/${list}?dateRange=last7Days`)
      const figure = card(page, title).getByRole('button', { name }).last()
      const count = Number(/\d+$/.exec((await figure.getAttribute('aria-label')) ?? '')?.[0])
      await figure.press('Enter')
      // A figure of 0 would agree with an empty list and prove nothing; NaN from an unreadable
      // label fails here too.
      expect(count, title).toBeGreaterThan(0)
      await expect(card(page, title)).toHaveCount(0)
      await expect(rows(page), title).toHaveCount(count)
    }
    await expect(page.getByRole('group', { name: 'Active filters' })).toBeVisible()
  })

for (const address of ['/analytics?type=repair', '/statistics/repair'])
  test(`whoever comes back from the entries behind a figure finds ${address} where it was`, async ({
    page,
  }) => {
    await logIn(page, 'manager', address)
    const types = card(page, 'Count of repairs by type')
    const place = async () => Math.round((await types.boundingBox())?.y ?? 0)
    const figure = types.getByRole('button', { name: /^Water damage, / }).last()
    await figure.scrollIntoViewIfNeeded()
    await expect(page.getByRole('status', { name: 'Loading' })).toHaveCount(0)
    // Focus comes before measuring, because it may scroll the page, just as cards that are still
    // loading may shift it.
    await figure.focus()
    const left = await place()
    await figure.press('Enter')
    await expect(rows(page)).not.toHaveCount(0)
    await page.goBack()
    await expect(figure).toBeAttached()
    await expect(page.getByRole('status', { name: 'Loading' })).toHaveCount(0)
    expect(await place()).toBe(left)
  })

test('the figures of a hotel that the member is not in lead nowhere', async ({ page }) => {
  await page.route('**/hotelConnect/getMembers', (route) =>
    route.fulfill({ json: { members: [{ ID: 77, name: 'Sister house', isMember: true }] } }),
  )
  // It is as busy as the member's own.
  for (const path of [
    '**/tmStatistic/*',
    '**/housekeeping/work/statistics',
    '**/housekeeping/workTimeStatistics',
    '**/housekeeping/getSetupState.json',
  ]) {
    // The page asks about hotel 77, but the server is made to count for hotel 1, so the charts
    // have figures to show. A request without a body goes on unchanged.
    await page.route(path, (route) =>
      route.continue({ postData: route.request().postData()?.replace('"zubID":77', '"zubID":1') }),
    )
  }
  await page.route('**/work-units/housekeeping-statistics?zubID=77', (route) =>
    route.continue({ url: route.request().url().replace('=77', '=1') }),
  )
  await logIn(page, 'manager', '/analytics?type=repair&area=77')
  for (const [address, title, text] of [
    ['repair', 'Status repairs', 'Not accepted'],
    ['repair', 'Repairs by priority', 'Count created'],
    ['repair', 'Created/Done repairs over time', 'Created'],
    ['repair', 'Count of repairs by type', 'Top types'],
    ['housekeeping', 'Room status', 'Inspection done'],
  ] as const) {
    await page.goto(`/#!/analytics?type=${address}&area=77`)
    // Waiting for the text comes first: on a card still empty, the count of 0 buttons would be met
    // at once. The pattern covers both forms of name, such as "Done, 12" and "Done 12".
    await expect(card(page, title).getByText(text).first(), title).toBeVisible()
    await expect(card(page, title).getByRole('button', { name: /, \d+$| \d+$/ }), title).toHaveCount(0)
  }
})
