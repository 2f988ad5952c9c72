/*
 * Checks what a page shows once the demo server's data has changed behind it. The tests log in as
 * the manager and edit the server's objects directly from the test. Between such an edit and the
 * check stands something that makes the client look again: a sleep, a signal, or opening the list
 * from the menu. One test checks the other side, that a refresh leaves the reading position and
 * the chosen level alone.
 */
import { assetsOf } from '../../demo-server/assets/seed'
import type { Demo } from '../../demo-server/state'
import { USER } from '../../demo-server/hotel/ids'
import { tasksOf } from '../../demo-server/tasks/store'
import { sleepDuring } from '../support/hideApp'
import { button, heading } from '../support/locators'
import { signal } from '../support/signal'
import { expect, logIn, test } from '../support/test'

/**
 * Writes straight into the live objects, so no request and no signal goes with it. Tasks and
 * assets are both searched because callers pass just a text, and a text that matches nothing
 * changes nothing.
 */
function rename(demo: Demo, before: string, after: string): void {
  for (const task of tasksOf(demo)) if (task.title === before) task.title = after
  for (const asset of assetsOf(demo).assets) if (asset.name === before) asset.name = after
}

for (const [name, address, before, after] of [
  ['a dashboard', '/dashboard', 'Water stain on the ceiling is spreading', 'The ceiling drips'],
  [
    'a smart tag',
    '/mobileTag/vessup/code/lifts',
    'Guest lift stops below the floor',
    'Guest lift stands still',
  ],
  ['an asset', '/assets/detail/111', 'Main water meter', 'Old water meter'],
] as const) {
  test(`${name} shows after a sleep what has changed meanwhile`, async ({ page, server }) => {
    await logIn(page, 'manager', address)
    const text = (words: string) => page.getByRole('main').getByText(words).first()
    // Scrolling waits for the element, so the old text is known to be on the page before the
    // change. Without it, a slow first load could already bring the new text and the test would
    // prove nothing.
    await text(before).scrollIntoViewIfNeeded()
    await sleepDuring(page, () => rename(server.demo, before, after))
    await expect(text(after)).toBeVisible()
  })
}

test('what others have changed moves nobody away from where they read', async ({ page, server }) => {
  // The fake clock has to be in place before the page loads, or the page's timers would run on the
  // real one.
  await page.clock.install()
  await logIn(page, 'manager', `/user/detail/${USER.reception}`)
  await page.clock.fastForward(16_000)
  const entry = page.getByRole('main').getByRole('listitem').nth(12)
  await entry.scrollIntoViewIfNeeded()
  await signal(page, server)
  await expect(entry).toBeInViewport()

  await page.goto('/#!/statistics/repair?dateRange=last7Days')
  const counts = page
    .getByRole('main')
    .locator('section')
    .filter({ has: heading(page, 'Count of repairs by type') })
  await button(counts, /^Plumbing, /)
    .first()
    .press('Enter')
  const level = counts.getByRole('navigation', { name: 'Level' })
  await expect(level).toContainText('Plumbing')
  // Tasks with an odd ID move back by 60 × 86,400 = 5,184,000 seconds, out of the last seven days.
  // The counts therefore change while the opened level has to stay.
  for (const task of tasksOf(server.demo)) if (task.taskID % 2) task.createTime -= 60 * 86_400
  await signal(page, server)
  await expect(level).toContainText('Plumbing')
})

test('a list that is opened again from the menu shows what has changed meanwhile', async ({
  page,
  server,
}) => {
  await logIn(page, 'manager', '/repair')
  await expect(button(page, 'Tap drips')).toBeVisible()
  rename(server.demo, 'Tap drips', 'Tap is broken')
  await button(page, 'Menu').tap()
  await page.getByRole('navigation', { name: 'Menu' }).getByText('Repairs', { exact: true }).tap()
  await expect(button(page, 'Tap is broken')).toBeVisible()
})
