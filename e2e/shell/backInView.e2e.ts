import { assetsOf } from '../../demo-server/assets/seed'
import type { Demo } from '../../demo-server/state'
import { tasksOf } from '../../demo-server/tasks/store'
import { sleepDuring } from '../support/hideApp'
import { expect, logIn, test } from '../support/test'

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
    await text(before).scrollIntoViewIfNeeded()
    await sleepDuring(page, () => rename(server.demo, before, after))
    await expect(text(after)).toBeVisible()
  })
}
