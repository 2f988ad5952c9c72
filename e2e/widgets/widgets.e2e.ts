/*
 * Checks gallery pages in the browser: charts and their fallback, the names of members and groups,
 * and an item's translation, tags and meta data. Each test logs in for itself and opens its own
 * page, so none relies on another.
 */
import { expect, expectAccessible, logIn, test } from '../support/test'

test.use({ client: 'gallery' })

test('a slice of a chart is chosen by a tap or by the keyboard', async ({ page }) => {
  await logIn(page, 'manager', '/gallery/ReadMarks')
  const pie = page.getByRole('figure').first()
  // The drawing library arrives after the page.
  await expect(async () => {
    // A click before the chart is drawn chooses nothing, so click and check are repeated together.
    // The 500 ms end a failed try soon, where the default timeout would hold up the next click.
    await pie.click({ position: { x: 4, y: 12 } })
    await expect(page.getByText('Chosen: unread')).toBeVisible({ timeout: 500 })
  }).toPass()

  await pie.getByRole('button', { name: 'Read, 7', exact: true }).press('Enter')
  await expect(page.getByText('Chosen: read')).toBeVisible()
})

test('a chart that cannot be loaded shows its numbers', async ({ page }) => {
  // Has to be in place before the page opens, or the chart engine could load and no fallback would
  // show.
  await page.route('**/chartEngine*', (route) => route.abort())
  await logIn(page, 'manager', '/gallery/DataCharts')
  // Those further down are asked for only when they come into view.
  await expect(page.getByRole('figure').first().locator('canvas')).toHaveCount(0)
  await expect(page.getByRole('row', { name: /^Inspected/ })).toBeInViewport({ ratio: 1 })
  await expectAccessible(page)
})

test('members and groups are shown by name', async ({ page }) => {
  await logIn(page, 'manager', '/gallery/MembersAndGroups')
  await expect(page.getByText('Marek Novak, Amara Okafor, Housekeeping, Maintenance')).toBeVisible()
  await expect(page.getByText('External', { exact: true })).toHaveAttribute('title', /^Locked tools\/areas: /)
  await expectAccessible(page)
})

test('an item is translated and restored, and its tags and meta data are shown', async ({ page }) => {
  await logIn(page, 'manager', '/gallery/ItemExtras')
  await page.getByRole('button', { name: 'Translate content' }).first().click()
  await expect(page.getByRole('heading', { name: '[Translated] Aufzug außer Betrieb' })).toBeVisible()
  await page.getByRole('button', { name: 'Show original' }).click()
  // Names match by substring, so without `exact` the translated heading, which contains this one,
  // would pass too.
  await expect(page.getByRole('heading', { name: 'Aufzug außer Betrieb', exact: true })).toBeVisible()

  // The ampersand has to arrive as %26; a bare one would end the search text at "F".
  await expect(page.getByRole('link', { name: 'F&B' })).toHaveAttribute(
    'href',
    /\/search\?q=F%26B&type=news$/,
  )
  await page.getByRole('button', { name: 'Remove Fire' }).click()
  await expect(page.getByRole('definition').first()).toHaveText('Lift')
  await expectAccessible(page)
})
