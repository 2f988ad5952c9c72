/*
 * Checks the way from the inbox on the demo server to the bell, its panel and the full list, and
 * back again when an entry is hidden or read. The tests begin by emptying the manager's inbox and
 * fill it through `notify`, so the numbers they expect are exact. The bell's accessible name
 * carries the count, as in "Notifications (2)", and is plain "Notifications" when nothing is
 * unread. Marks that reach the server are checked in the inbox itself or after a reload.
 */
import type { Page } from '@playwright/test'
import { USER, ZUB } from '../../demo-server/hotel/ids'
import { inboxOf, notify } from '../../demo-server/notifications/notify'
import type { Demo } from '../../demo-server/state'
import { bell, screenTitle } from '../support/locators'
import { attachPhone } from '../support/phone/fakePhone'
import { GAP_MS, tapTwice } from '../support/tapTwice'
import { expect, expectAccessible, logIn, test } from '../support/test'

const entries = (page: Page) => page.getByRole('region', { name: 'Notifications' }).getByRole('listitem')

const item = (itemType: string, itemID: number, title: string) => ({
  itemType,
  itemID,
  title,
  zubID: ZUB.city,
  authorID: USER.reception,
  createTime: 0,
})

/**
 * Number 2 becomes item 9002 with the title "Post 2", so titles tell the order in which entries
 * were added.
 */
function comment(demo: Demo, number: number) {
  const happening = { actorID: USER.reception, actionType: 'addComment', text: 'commented' }
  notify(demo, [USER.manager], item('news', 9000 + number, `Post ${number}`), happening)
}

/** The manager's inbox holds just these posts, the last one on top. */
function fillInbox(demo: Demo, count: number) {
  // Empties the array in place, since a new array would not reach the server's state.
  inboxOf(demo, USER.manager).length = 0
  for (let number = 1; number <= count; number++) comment(demo, number)
}

test('a colleague’s action reaches the bell, and hiding it survives a failure', async ({ page, server }) => {
  fillInbox(server.demo, 1)
  await logIn(page)
  await expect(bell(page)).toHaveAccessibleName('Notifications (1)')

  comment(server.demo, 2)
  await page.getByRole('banner').getByRole('button', { name: 'Options' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Refresh' }).click()
  await expect(bell(page)).toHaveAccessibleName('Notifications (2)')
  await bell(page).click()
  await expect(entries(page)).toHaveText([/Post 2.+ commented\./, /Post 1/])
  await expectAccessible(page)

  const hide = entries(page).first().getByRole('button', { name: 'Hide' })
  // Just the first attempt gets a failure, and the second reaches the real server. The locator
  // `hide` is resolved anew for each click: had the failed attempt removed Post 2 from the panel,
  // the second would hit Post 1 and the list below would differ.
  await page.route('**/notification/delete', (route) => route.fulfill({ json: { success: false } }), {
    times: 1,
  })
  await hide.click()
  await expect(page.getByText('Sorry, an unexpected error')).toBeVisible()
  await hide.click()
  await expect(entries(page)).toHaveText([/Post 1/])

  // The count after a reload comes from the server, which shows that the entry was hidden there
  // and not just in the panel.
  await page.reload()
  await expect(bell(page)).toHaveAccessibleName('Notifications (1)')
})

test('a double tap on "Hide" hides one entry, and opens none', async ({ page, server }) => {
  fillInbox(server.demo, 3)
  await logIn(page)
  await bell(page).tap()
  // Once the first entry is gone, Post 2 moves up to where the finger taps again. That second tap
  // must neither hide nor open it.
  await tapTwice(page, entries(page).first().getByRole('button', { name: 'Hide' }), 250)
  await expect(entries(page)).toHaveText([/Post 2/, /Post 1/])
  // The check above may pass before a late effect of the second tap shows, so the list is looked
  // at once more after a pause.
  await page.waitForTimeout(GAP_MS)
  await expect(entries(page)).toHaveText([/Post 2/, /Post 1/])
})

test('the panel loads older entries as it scrolls, and leads to the full list', async ({ page, server }) => {
  fillInbox(server.demo, 25)
  await logIn(page)
  await bell(page).click()
  await expect(entries(page).first()).toContainText('Post 25')
  // Scrolling to the last entry loads older ones, which gives a new last entry. The block is
  // repeated until all 25 are there.
  await expect(async () => {
    await entries(page).last().scrollIntoViewIfNeeded()
    expect(await entries(page).count()).toBe(25)
  }).toPass()

  await page.getByRole('button', { name: 'All notifications' }).click()
  await expect(page).toHaveURL(/#!\/notifications/)
  await page.getByText('Post 6', { exact: true }).scrollIntoViewIfNeeded()
  // The exact match keeps "Post 10" to "Post 19" from passing as "Post 1". The entry has to be in
  // the list but need not be in view.
  await expect(page.getByText('Post 1', { exact: true })).toBeAttached()
})

test('opening a system notice closes the panel and clears the notice', async ({ page, server }) => {
  fillInbox(server.demo, 0)
  notify(server.demo, [USER.manager], item('zub', 1, 'New device'), {
    actionType: 'deviceApproval',
    text: 'waiting',
  })
  const phone = await attachPhone(page)
  await logIn(page)
  await bell(page).click()
  // Longer than a double tap, whose second half the panel ignores.
  await entries(page).getByText('New device').click({ delay: 250 })

  // The notice leads to an address outside the app, so it is handed to the phone, and the app
  // itself stays on Home.
  await expect
    .poll(() => phone.callsTo('AppLauncher.openUrl'))
    .toEqual([{ url: 'https://lindenkai.quivora.example/#!/admin/devices' }])
  await expect(screenTitle(page)).toHaveText('Home')
  await expect(bell(page)).toHaveAccessibleName('Notifications')
})

test('whoever opens a notification of something that they can no longer read has read it', async ({
  page,
  server,
}) => {
  fillInbox(server.demo, 0)
  const info = { taskID: 9999, dayID: 0 }
  // These entries point to items with the ID 9999, and some kinds carry further IDs in `info` or
  // `routeFields`.
  const gone = [
    { ...item('qvWorkGroup', 9999, 'Room 404') },
    { ...item('repairEvent', 9999, 'Lost order'), info },
    { ...item('calendarEvent', 9999, 'Lost meeting'), info },
    { ...item('news', 9999, 'Lost news') },
    { ...item('article', 9999, 'Lost article') },
    { ...item('moment', 9999, 'Lost moment') },
    { ...item('chMessage', 9999, 'Lost chat'), routeFields: { chatID: 9999 } },
  ]
  const happening = { actorID: USER.reception, actionType: 'statusChange', text: 'changed this' }
  for (const one of gone) notify(server.demo, [USER.manager], one, happening)
  await logIn(page)
  // With seven entries the bell goes from 7 down to 1 at the start of the rounds, while the inbox
  // counts 1 up to 7 as read.
  for (const [index, { title }] of gone.entries()) {
    await expect(bell(page)).toHaveAccessibleName(`Notifications (${gone.length - index})`)
    await bell(page).click()
    await entries(page).getByText(title).click({ delay: 250 })
    // The mark reaches the server by a request after the tap, so the inbox is polled before the
    // next round begins.
    await expect
      .poll(() => inboxOf(server.demo, USER.manager).filter(({ isRead }) => isRead).length)
      .toBe(index + 1)
  }
  await expect(bell(page)).toHaveAccessibleName('Notifications')
})
