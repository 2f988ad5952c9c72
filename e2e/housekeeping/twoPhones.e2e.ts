/*
 * Plays through what happens to a phone that has a housekeeping room open while somebody else
 * changes that room. Each test logs an attendant in on `page`, then alters the room through a
 * supervisor's second phone or straight in the demo server's state, which the tests reach in the
 * same process. The page learns of it when the clock jumps past the next bell or when the app
 * wakes from `sleepDuring`. The tests then look at the notice, or at the offer that holds unsaved
 * input. Where the bell is needed, the clock is installed before login, so that the app's timers
 * run on it.
 */
import type { Page } from '@playwright/test'
import { dayFromToday } from '../../demo-server/clock'
import { USER } from '../../demo-server/hotel/ids'
import { stockOf } from '../../demo-server/housekeeping/minibarRoutes'
import type { DemoWork, Housekeeping } from '../../demo-server/housekeeping/model'
import { housekeepingOf } from '../../demo-server/housekeeping/state'
import { offer } from '../support/endApp'
import { chooseOption } from '../support/dialogs'
import { sleepDuring } from '../support/hideApp'
import { button, commentForm } from '../support/locators'
import { addressIn, work } from '../support/screens'
import { expect, logIn, test } from '../support/test'
import { action, inDialog, openWork, tab } from '../support/works'

/** The bell asks once a minute. */
const awaitBell = (page: Page) => page.clock.fastForward(61_000)

/**
 * Other messages may have the role of status too; the word "Show" tells this notice from them.
 */
const notice = (page: Page) => page.getByRole('status').filter({ hasText: 'Show' })

test('a room that lies open says that it was sent back, and shows why when asked', async ({
  page,
  phoneOf,
  server,
}) => {
  // Must come before login: `awaitBell` can move just those timers that the app starts on the
  // installed clock.
  await page.clock.install()
  await logIn(page, 'attendant', addressIn(server.demo, work('housekeeping', '202')))
  await expect(action(page, 'Dirty')).toBeVisible()

  const supervisor = await phoneOf('supervisor')
  await openWork(supervisor, 'Room 202')
  await action(supervisor, 'Regress').click()
  await supervisor.getByRole('textbox', { name: 'What has to be done again?' }).fill('Mirror is smeared')
  await inDialog(supervisor, 'Regress').click()
  // The closed dialog marks the regress as finished. A bell that rang earlier could ask before
  // there was anything to tell.
  await expect(supervisor.getByRole('dialog')).toBeHidden()
  await awaitBell(page)
  await expect(notice(page)).toContainText('Ines Carvalho sent this back.')
  // The notice leaves the open page as it was: the old action stands until "Show" is tapped.
  await expect(action(page, 'Dirty')).toBeVisible()
  await button(notice(page), 'Show').tap()
  await expect(page.getByText('Mirror is smeared')).toBeVisible()
  await expect(notice(page)).toBeHidden()
})

test('a comment on an open room is told until its reader has been led there', async ({
  page,
  phoneOf,
  server,
}) => {
  const address = addressIn(server.demo, work('housekeeping', '204'))
  await page.clock.install()
  await logIn(page, 'attendant', address)
  await expect(action(page, 'Start cleaning')).toBeVisible()

  const supervisor = await phoneOf('supervisor')
  await supervisor.goto(`/#!${address}`)
  // Returns once the field has been emptied, which is the sign that the comment was taken. The
  // bell or the waking that follows can then find it.
  async function write(words: string): Promise<void> {
    await commentForm(supervisor).getByRole('textbox').fill(words)
    await button(commentForm(supervisor), 'Comment').click()
    await expect(commentForm(supervisor).getByRole('textbox')).toBeEmpty()
  }
  await write('Guest is allergic to lilies')
  await awaitBell(page)
  await expect(notice(page)).toContainText('Ines Carvalho commented.')
  const comment = page.getByRole('article').filter({ hasText: 'Guest is allergic to lilies' })
  // The bell brings the news but not the comment itself, so the article is still missing while the
  // notice is up.
  await expect(comment).toHaveCount(0)
  // Her own tap reads the room, too, and the comment is still far down the page.
  await action(page, 'Start cleaning').tap()
  await expect(comment).not.toBeInViewport()
  // An article that is missing also passes as not in the viewport, so the count is what proves
  // that the comment has been loaded.
  await expect(comment).toHaveCount(1)
  await button(notice(page), 'Show').tap()
  await expect(comment).toBeInViewport()
  await expect(notice(page)).toBeHidden()

  // Taking up the phone reads the room before the bell can tell of it. Whoever comes across the comment needs no notice.
  const title = page.getByRole('heading', { name: 'Room 204' })
  // Back to the top, so that the next comment arrives out of sight and needs a notice.
  await title.scrollIntoViewIfNeeded()
  await sleepDuring(page, () => write('And please no feathers'))
  // Here the notice quotes the comment, whereas the one from the bell merely said that there was
  // one.
  await expect(notice(page)).toContainText('Ines Carvalho: And please no feathers')
  await page.getByRole('article').filter({ hasText: 'And please no feathers' }).scrollIntoViewIfNeeded()
  await expect(notice(page)).toBeHidden()

  await title.scrollIntoViewIfNeeded()
  await sleepDuring(page, () => write('Nor wool'))
  await button(notice(page), 'Close').tap()
  await expect(notice(page)).toBeHidden()
})

// Two ways to lose a room, both applied to the server's live objects without telling the page. The
// removal splices the existing array instead of replacing it, so whoever holds that array sees the
// change, and it drops every work of the same unit, not just the cleaning.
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
    // Takes the live work object, not a copy, so that `takeAway` changes what the server answers
    // from.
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
    // An answer goes out as soon as the phone is put away.
    takeAway(cleaning, state)
    // Nothing has to happen meanwhile: being put away is what makes the app send, and by then the
    // room is gone.
    await sleepDuring(page, () => undefined)

    await expect(page.getByText('Work not found')).toBeVisible()
    const counts = `Minibar: ${cleaning.unit.name}: 3 × Beer`
    // The order of the offers is left open. Each text is struck off when it turns up, and the loop
    // ends when none is left.
    const waiting = new Set([
      'Look for things left behind: A blue scarf',
      'Unsaved comment: The curtain is torn',
      counts,
    ])
    // What the phone hears of last is offered first, so all of it has to be there.
    let former = ''
    // The left `former` is read before the assignment on the right, so this compares the previous
    // reading with the new one. With readings '', A, A it gives false, then true: the text has
    // stood still for one interval of 1.5 seconds.
    const isAtRest = async () => former === (former = await offer(page).innerText())
    await expect.poll(isAtRest, { intervals: [1500] }).toBe(true)
    while (waiting.size) {
      let words = ''
      // Passes the match out through `words`. Texts already struck off are no longer looked for,
      // so an offer that is slow to disappear is not handled twice.
      const isOffered = async () => {
        const text = await offer(page).innerText()
        words = [...waiting].find((one) => text.includes(one)) ?? ''
        return words !== ''
      }
      await expect.poll(isOffered).toBe(true)
      waiting.delete(words)
      // The counts can still be booked without the room: "Edit" brings the 3 back into its field.
      // The other two can be looked at and are discarded here.
      if (words === counts) {
        await button(offer(page), 'Edit').tap()
        await expect(count).toHaveValue('3')
        await button(page, 'Submit consumption').tap()
        await inDialog(page, 'Continue').tap()
        await expect(page.getByText('Booked')).toBeVisible()
      } else {
        await expect(button(offer(page), 'Show')).toBeVisible()
        await button(offer(page), 'Discard').tap()
        await inDialog(page, 'Discard').tap()
      }
    }
    await expect(offer(page)).toHaveCount(0)
    // Asks the server's own stock, so the booking is proved by more than the word "Booked" on the
    // page.
    expect(stockOf(server.demo).bookings).toContainEqual(
      expect.objectContaining({ articleID: 3, articleCount: 3 }),
    )
  })
}

test('whoever has a room open that is passed on reads to whom', async ({ page, phoneOf, server }) => {
  const address = addressIn(server.demo, work('housekeeping', '204'))
  await page.clock.install()
  await logIn(page, 'attendant', address)
  await expect(action(page, 'Start cleaning')).toBeVisible()
  const supervisor = await phoneOf('supervisor')
  await supervisor.goto(`/#!${address}`)
  await chooseOption(supervisor, 'Pass on')
  // Colleagues are found by their credits, as in "Credits: 120 / 360", and the first one is taken
  // whoever it is. That is why the alert below is matched with `\w+` in place of a name.
  await button(supervisor, /Credits: \d+ \/ 360/)
    .first()
    .tap()
  await expect(supervisor.getByText('Saved')).toBeVisible()
  await awaitBell(page)
  await button(notice(page), 'Show').tap()
  await expect(page.getByRole('alert')).toContainText(/Ines Carvalho passed this on to \w+/)
})

test('a comment typed in a room that is passed on and given back is in its field again', async ({
  page,
  server,
}) => {
  const address = addressIn(server.demo, work('housekeeping', '204'))
  // The slash keeps an ID from matching the tail of a longer one: "/14" ends with "/14" but not
  // with "/4".
  const cleaning = housekeepingOf(server.demo).works.find(({ ID }) => address.endsWith(`/${ID}`))
  // The owner changes while the app is hidden, so the page finds out on waking, without a bell.
  const giveTo = (userID: number) => sleepDuring(page, () => Object.assign(cleaning ?? {}, { userID }))
  await logIn(page, 'attendant', address)
  const comment = commentForm(page).getByRole('textbox')
  await comment.fill('The curtain is torn')
  await giveTo(USER.supervisor)
  await expect(page.getByText('Work not found')).toBeVisible()
  await button(offer(page), 'Show').tap()
  await expect(inDialog(page, 'Copy')).toBeVisible()
  // Closing, unlike discarding, keeps the text, and the rest of the test depends on that.
  await inDialog(page, 'Close').tap()

  await giveTo(USER.attendant)
  await expect(comment).toHaveText('The curtain is torn')
  await expect(offer(page)).toHaveCount(0)
})
