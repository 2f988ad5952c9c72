import type { Page } from '@playwright/test'
import { dayFromToday } from '../../demo-server/clock'
import { USER } from '../../demo-server/hotel/ids'
import { stockOf } from '../../demo-server/housekeeping/minibarRoutes'
import type { DemoWork, Housekeeping } from '../../demo-server/housekeeping/model'
import { housekeepingOf } from '../../demo-server/housekeeping/state'
import { offer } from '../support/endApp'
import { sleepDuring } from '../support/hideApp'
import { button, commentForm } from '../support/locators'
import { addressIn, work } from '../support/screens'
import { expect, logIn, test } from '../support/test'
import { action, inDialog, openWork, tab } from '../support/works'

/** The bell asks once a minute. */
const awaitBell = (page: Page) => page.clock.fastForward(61_000)

test('a room that lies open shows what a colleague writes about it, and that it was sent back', async ({
  page,
  phoneOf,
  server,
}) => {
  const address = addressIn(server.demo, work('housekeeping', '202'))
  await page.clock.install()
  await logIn(page, 'attendant', address)
  await expect(action(page, 'Dirty')).toBeVisible()

  const supervisor = await phoneOf('supervisor')
  await openWork(supervisor, 'Room 202')
  await action(supervisor, 'Regress').click()
  await supervisor.getByRole('textbox', { name: 'What has to be done again?' }).fill('Mirror is smeared')
  await inDialog(supervisor, 'Regress').click()
  await expect(supervisor.getByRole('dialog')).toBeHidden()
  await awaitBell(page)
  await expect(page.getByText('Mirror is smeared')).toBeVisible()
  await expect(action(page, 'Start cleaning')).toBeVisible()

  await supervisor.goto(`/#!${address}`)
  await commentForm(supervisor).getByRole('textbox').fill('Guest is allergic to lilies')
  await button(commentForm(supervisor), 'Comment').click()
  await expect(commentForm(supervisor).getByRole('textbox')).toBeEmpty()
  await awaitBell(page)
  await expect(page.getByText('Guest is allergic to lilies')).toBeVisible()
})

for (const [what, takeAway] of [
  ['passed on', (cleaning: DemoWork) => (cleaning.userID = USER.supervisor)],
  [
    'removed',
    ({ unit }: DemoWork, { works }: Housekeeping) =>
      works.splice(0, works.length, ...works.filter((one) => one.unit !== unit)),
  ],
] as const) {
  test(`what was entered in a room that is ${what} is saved, offered or named`, async ({ page, server }) => {
    const state = housekeepingOf(server.demo)
    const cleaning = state.works.find(
      ({ userID, workStatus, day, entries }) =>
        userID === USER.attendant &&
        workStatus === 'open' &&
        day === dayFromToday(0) &&
        entries[0]?.condition === 'checkout',
    )
    if (!cleaning) throw new Error('There is no such room')
    await logIn(page, 'attendant', `/housekeeping/detail/${cleaning.ID}`)
    await tab(page, 'Minibar').click()
    const count = page.getByRole('textbox', { name: 'Beer' })
    await count.fill('3')
    await commentForm(page).getByRole('textbox').fill('The curtain is torn')
    await tab(page, 'Cleaning').click()
    await page.getByRole('textbox', { name: 'Look for things left behind' }).fill('A blue scarf')
    await sleepDuring(page, () => takeAway(cleaning, state))

    await expect(page.getByText('Work not found')).toBeVisible()
    for (const words of [
      'Look for things left behind: A blue scarf',
      'Unsaved comment: The curtain is torn',
    ]) {
      await expect(offer(page)).toContainText(words)
      await expect(button(offer(page), 'Show')).toBeVisible()
      await button(offer(page), 'Discard').tap()
      await inDialog(page, 'Discard').tap()
    }
    await expect(offer(page)).toContainText(`Minibar: ${cleaning.unit.name}: 3 × Beer`)
    await button(offer(page), 'Edit').tap()
    await expect(count).toHaveValue('3')
    await button(page, 'Submit consumption').tap()
    await inDialog(page, 'Continue').tap()
    await expect(page.getByText('Booked')).toBeVisible()
    await expect(offer(page)).toHaveCount(0)
    expect(stockOf(server.demo).bookings).toContainEqual(
      expect.objectContaining({ articleID: 3, articleCount: 3 }),
    )
  })
}
