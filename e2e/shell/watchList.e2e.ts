/*
 * Checks the manager's list of memorized items, in the page and in the demo server's data. The
 * server is seeded before the login, and most steps go through the options of a row. Refusals are
 * played by a route that answers once, so the next attempt reaches the real server. Tests with a
 * second phone open the same member's data on both before either saves, to see that the later save
 * keeps what the earlier one stored.
 */
import type { Page } from '@playwright/test'
import { USER, ZUB } from '../../demo-server/hotel/ids'
import { registerItems } from '../../demo-server/items/registry'
import type { Demo } from '../../demo-server/state'
import { watchListsOf } from '../../demo-server/watchList/seed'
import { tapEntry } from '../support/dialogs'
import { button, screenRows } from '../support/locators'
import { post } from '../support/screens'
import { expect, expectAccessible, logIn, test } from '../support/test'

/**
 * Fulfilled without a status, this is an ordinary 200 answer whose body says no, and not a failed
 * request.
 */
const refusal = { json: { success: false } }

/**
 * Registers three items and puts two of them on the manager's list. Object.assign returns its
 * target, so the caller holds the server's own lists and can watch them change.
 */
function watchTwoItems(demo: Demo) {
  const made = { zubID: ZUB.city, authorID: USER.reception, createTime: 1_700_000_000 }
  registerItems(demo, () => [
    { ...made, itemType: 'news', itemID: 1, title: 'Summer menu' },
    { ...made, itemType: 'idea', itemID: 9001, title: 'Tea <b>bar</b>' },
    { ...made, itemType: 'repair', itemID: 9002, title: 'Lift door', info: { taskID: 9003, dayID: 0 } },
  ])
  return Object.assign(watchListsOf(demo, USER.manager), {
    watchList: [
      { itemType: 'idea', itemID: 9001, tags: 'guests' },
      { itemType: 'repair', itemID: 9002 },
    ],
    favList: [],
  })
}

async function choose(page: Page, row: string, action: string) {
  await screenRows(page).filter({ hasText: row }).getByRole('button', { name: 'Options' }).click()
  await page.getByRole('dialog').getByRole('button', { name: action }).click()
}

test('tags, a note and a reminder are saved, and nothing typed is lost on a refusal', async ({
  page,
  server,
}) => {
  watchTwoItems(server.demo)
  await logIn(page, 'manager', '/memorized')
  // The tags in the title must show as plain characters, not as markup. An array also fixes the
  // order and number of the rows.
  await expect(screenRows(page)).toHaveText([/Tea <b>bar<\/b>/, /Lift door/])

  await choose(page, 'Lift door', 'Edit')
  const sheet = page.getByRole('dialog', { name: 'Memorize options' })
  // A tag already used on the other item is offered as a button. It has to be saved together with
  // the one typed next.
  await sheet.getByRole('button', { name: 'guests' }).click()
  await sheet.getByLabel('Tags').fill('urgent')
  await sheet.getByLabel('Note').fill('Call the engineer')
  await sheet.getByLabel('Reminder').selectOption({ label: 'In a number of days' })
  await expectAccessible(page)
  // Closing with unsaved entries asks first, and "Stay" must bring the sheet back as it was.
  await sheet.getByRole('button', { name: 'Close' }).click()
  await page.getByRole('button', { name: 'Stay' }).click()

  // The first save is refused and the second goes through with nothing typed again, so the entries
  // found after the reload must have survived the refusal.
  await page.route('**/watchList/add/tm2', (route) => route.fulfill(refusal), { times: 1 })
  await sheet.getByRole('button', { name: 'Save' }).click()
  await page.getByRole('button', { name: 'OK' }).click()
  await sheet.getByRole('button', { name: 'Save' }).click()
  await expect(sheet).toBeHidden()

  await page.reload()
  // The edited item has moved from second to first place.
  await expect(screenRows(page)).toHaveText([/Lift door.*Call the engineer.*Reminder.*guests.*urgent/, /Tea/])
  // The button shows the tag with the number of its items, and choosing it narrows the list to
  // them.
  await page.getByRole('button', { name: 'urgent · 1' }).click()
  await expect(screenRows(page)).toHaveText([/Lift door/])
  await expectAccessible(page)
})

test('tags and a note that are entered on two phones at once both stay', async ({
  page,
  server,
  phoneOf,
}) => {
  watchTwoItems(server.demo)
  const other = await phoneOf('manager')
  await logIn(page, 'manager', '/memorized')
  await other.goto('/#!/memorized')
  const sheets = [other, page].map((phone) => phone.getByRole('dialog', { name: 'Memorize options' }))
  // Both sheets are open before either is saved, so the second save comes from a sheet that does
  // not know the new tag.
  for (const phone of [other, page]) await choose(phone, 'Tea', 'Edit')
  await sheets[0]?.getByLabel('Tags').fill('urgent')
  await sheets[1]?.getByLabel('Note').fill('Ask the bar')
  for (const sheet of sheets) {
    await sheet.getByRole('button', { name: 'Save' }).click()
    await expect(sheet).toBeHidden()
  }
  await page.reload()
  // The new tag, the note and the seeded tag "guests" must all be there, so neither save replaced
  // the whole entry.
  await expect(screenRows(page)).toContainText([/Tea.*Ask the bar.*guests.*urgent/, /Lift door/])
})

test('a removal that the server refuses is taken back and told', async ({ page, server }) => {
  const lists = watchTwoItems(server.demo)
  await logIn(page, 'manager', '/memorized')
  await page.route('**/watchList/remove/idea', (route) => route.fulfill(refusal), { times: 1 })
  await choose(page, 'Tea', 'Remove')
  await page.getByRole('button', { name: 'OK' }).click()
  // The row is back in its old place, ahead of the other.
  await expect(screenRows(page)).toHaveText([/Tea/, /Lift door/])

  await choose(page, 'Tea', 'Remove')
  await expect(screenRows(page)).toHaveText([/Lift door/])
  // The row may vanish before the server has answered, so the server's list is polled.
  await expect.poll(() => lists.watchList).toHaveLength(1)
})

test.describe('from an item', () => {
  test.use({ client: 'gallery' })

  test('memorizing offers the options, and bookmarking just saves', async ({ page, server }) => {
    watchTwoItems(server.demo)
    await logIn(page, 'manager', '/gallery/WatchButtons')
    // Without exact, the name would also match "Remove bookmark".
    await page.getByRole('button', { name: 'Bookmark', exact: true }).click()
    await expect(page.getByRole('button', { name: 'Remove bookmark' })).toBeVisible()

    await page.getByRole('button', { name: 'Memorize', exact: true }).click()
    await page
      .getByRole('dialog', { name: 'Memorize options' })
      .getByRole('button', { name: 'Remove' })
      .click()
    await expect(page.getByRole('button', { name: 'Memorize', exact: true })).toBeVisible()
  })
})

test('memorizing on another phone what has a note already leaves the note', async ({
  page,
  phoneOf,
  server,
}) => {
  const address = post('/news/detail', 'What shall we do for the staff party?')(server.demo)
  const other = await phoneOf('manager')
  await other.goto(`/#!${address}`)
  // The item must have loaded here before the first phone memorizes it, or this phone would start
  // with the new state.
  await expect(other.getByText('Pick up to two.')).toBeVisible()
  await logIn(page, 'manager', address)
  // Before it hears of the first.
  await button(other.getByRole('banner'), 'Options').tap()
  await button(page.getByRole('banner'), 'Options').tap()
  // This page saves first. The other phone then uses a menu opened before that save, and its sheet
  // must still show the stored note instead of an empty field.
  for (const phone of [page, other]) {
    await tapEntry(phone, 'Memorize')
    const sheet = phone.getByRole('dialog', { name: 'Memorize options' })
    if (phone === other) await expect(sheet.getByLabel('Note')).toHaveValue('Ask for prices')
    await sheet.getByLabel('Note').fill('Ask for prices')
    await sheet.getByRole('button', { name: 'Save' }).click()
    await expect(sheet).toBeHidden()
  }
})
