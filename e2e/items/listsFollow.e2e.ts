/*
 * Checks that lists keep up with what happens elsewhere: an entry that turns out to have gone, a
 * change saved in a form, changes by colleagues, and new entries that the bell reports. Where the
 * phone itself should know better, the list's own request is blocked, so that only local knowledge
 * can change the rows. Where news comes from colleagues, it is written into the demo server or
 * into its answers, and the page's clock is moved on until the list picks it up. The last tests
 * see to it that rows that arrive neither shift the reader nor catch a tap.
 */
import type { Locator, Page } from '@playwright/test'
import { now } from '../../demo-server/clock'
import { USER, ZUB } from '../../demo-server/hotel/ids'
import { addMoment, toDemoItem } from '../../demo-server/moments/store'
import { notify } from '../../demo-server/notifications/notify'
import { roomID } from '../../demo-server/reference/locations'
import { REPAIR_TYPE } from '../../demo-server/reference/typeTrees'
import type { Demo } from '../../demo-server/state'
import { announce } from '../../demo-server/tasks/announce'
import { addTask } from '../../demo-server/tasks/store'
import { audience, DEFAULT_OPTIONS } from '../../demo-server/tasks/task'
import { createPool } from '../../demo-server/uploads/pools'
import { awaitRequests } from '../support/awaitRequests'
import { chooseOption } from '../support/dialogs'
import { holdNext } from '../support/holdNext'
import { button, heading, topDialog } from '../support/locators'
import { byLogin, logInFor, openScreen, screens } from '../support/screens'
import { expect, logIn, test } from '../support/test'

/** From now on the list shows only what the phone knows. */
const holdBack = (page: Page, listing: string) => page.route(listing, () => undefined)
/**
 * Looks in the main part only, so that the same words in the header do not count as a row.
 */
const inList = (page: Page, text: string) => page.getByRole('main').getByText(text, { exact: true })

type Gone = [
  what: string,
  member: string,
  list: string,
  row: string,
  listing: string,
  detail: string | RegExp,
]

/**
 * The listing must not match the request for the entry itself: the list is to hang while the entry
 * is answered with 404.
 */
const gone: Gone[] = [
  ['post', 'manager', '/news', 'Fire drill on Thursday', '**/news.json', '**/news.json/*'],
  ['chat', 'manager', '/chat', 'Heads of department', '**/v2/chat?*', '**/v2/chat/*'],
  ['asset', 'technician', '/assets', 'Combi steamer', '**/assetManagement/assets', '**/detail'],
  ['appointment', 'manager', '/calendar', 'Fire safety training', '**/calendar2.json', '**/calendar2/detail'],
  ['member', 'manager', '/user', 'Samuel Adeyemi', '**/userslisting', /\/user\/\d+\.json/],
]

for (const [what, member, list, row, listing, detail] of gone) {
  test(`what has gone leaves its list: ${what}`, async ({ page }) => {
    await logIn(page, member, list)
    await inList(page, row).first().waitFor()
    // Only once the row is there, since nothing would fill the list any more after this.
    await holdBack(page, listing)
    await page.route(detail, (route) => route.fulfill({ status: 404, json: { success: false } }))

    await inList(page, row).first().tap()
    await expect(page.getByText(/This entry was not found/)).toBeVisible()
    await button(page.getByRole('banner'), 'Back').tap()
    // Another row has to be there first. Otherwise a list that is still empty would pass the check
    // that the row has gone.
    await expect(page.getByRole('main').locator('li, .item-row').first()).toBeVisible()
    await expect(inList(page, row)).toHaveCount(0)
  })
}

test('an asset that has been changed in its form shows so in its list at once', async ({ page }) => {
  await logIn(page, 'technician', '/assets')
  await inList(page, 'Combi steamer').tap()
  await heading(page, 'Combi steamer').waitFor()
  await chooseOption(page, 'Edit asset')
  await page.getByLabel(/^Name/).last().fill('Old steamer')
  // Blocked before saving, so the new name can reach the list only from the form.
  await holdBack(page, '**/assetManagement/assets')
  await button(page, 'Save').last().tap()
  await expect(inList(page, 'Old steamer')).toBeVisible()
})

test('a moment that has been changed in its form shows so in the feed at once', async ({ page }) => {
  await logIn(page, 'manager', '/moments')
  const moments = page.getByRole('main').getByRole('article')
  await button(moments.filter({ hasText: 'Ten years' }), 'Change moment').tap()
  await button(topDialog(page), 'Edit').tap()
  await page.getByRole('textbox', { name: /moment$/ }).fill('Eleven years')
  // Blocked before saving here, too: reading the feed anew would otherwise hide that the form had
  // not passed its change on.
  await holdBack(page, '**/moments.json')
  await button(page, 'Save').tap()
  await expect(moments.filter({ hasText: 'Eleven years' })).toBeVisible()
})

/** Each with an entry, if the screen is not known by one. */
const lists = new Map([
  ...['tasks', 'repair orders', 'guest requests', 'complaints', 'news', 'ideas', 'handovers'].map(itself),
  ...['assets', 'calendar', 'chats', 'members', 'drafts', 'watch list', 'reports', 'cleanings'].map(itself),
  ['maintenance works', 'Room 201'] as const,
])

/**
 * A function declaration, because the map above already calls it while the module loads. The fixed
 * pair is what lets Map take the result as key and value.
 */
function itself(name: string) {
  return [name, screens.find((screen) => screen.name === name)?.shows ?? ''] as const
}

/**
 * Opens the entry, lets its words become "By now" in the server's answers, and goes back, where
 * the list has to show them. The default pattern matches any path, so without a firstRead the
 * answers to all requests are rewritten.
 */
async function comeBackAfterChange(page: Page, entry: Locator, listing = /$/): Promise<void> {
  const words = (await entry.textContent())?.trim() ?? ''
  await awaitRequests(page)
  // A row's own button lies above its words.
  await entry.tap({ force: true })
  await button(page.getByRole('banner'), 'Back').waitFor()
  // Requests already under way must end first, so that the changed words can only come from what
  // is read on the way back.
  await awaitRequests(page)
  const isListing = ({ pathname }: URL) => listing.test(pathname)
  await page.route(isListing, async (route) => {
    // The real answer is fetched and only the words in it are exchanged: a list with "Combi
    // steamer" arrives with "By now" in that place and is otherwise as the server sent it.
    const response = await route.fetch()
    await route.fulfill({ response, body: (await response.text()).replaceAll(words, 'By now') })
  })
  await button(page.getByRole('banner'), 'Back').tap()
  await expect(page.getByRole('main').getByText('By now').first()).toBeVisible()
  await awaitRequests(page)
  // Has to be given the same function that was routed, and only when no request is still in its
  // hands, or the next list would be read with words exchanged.
  await page.unroute(isListing)
}

// One test for each login, with a step for each of its lists, so that a member logs in only once.
for (const [who, group] of byLogin(screens.filter(({ name }) => lists.has(name)))) {
  test(`on the way back from an entry, the list has what colleagues have changed: ${who}`, async ({
    page,
    server,
  }) => {
    await logInFor(page, group[0])
    for (const list of group) {
      await test.step(list.name, async () => {
        await openScreen(page, server.demo, list)
        const entry = page.getByRole('main').getByText(lists.get(list.name) ?? '')
        await comeBackAfterChange(page, entry.first(), list.firstRead)
      })
    }
  })
}

/** A colleague reports it, and the bell tells the manager. */
function report(demo: Demo, title: string): void {
  const order = addTask(demo, {
    zubID: ZUB.city,
    type: 'REPAIR',
    title,
    createrID: USER.reception,
    categoryID: REPAIR_TYPE.drippingTap,
    locationID: roomID(ZUB.city, 204),
    realRecipients: audience([USER.manager]),
    options: DEFAULT_OPTIONS,
  })
  announce(demo, order, { actorID: USER.reception, actionType: 'create', text: 'reported this' }, [
    USER.manager,
  ])
}

/**
 * The counterpart of report for moments. It takes the same arguments, so that the tests below can
 * call either as arrive.
 */
function post(demo: Demo, text: string): void {
  const moment = addMoment(demo, {
    zubID: ZUB.city,
    createrID: USER.reception,
    text,
    createTime: now(),
    poolID: createPool(demo),
  })
  const happening = { actorID: USER.reception, actionType: 'addMoment', text: 'posted a moment' }
  notify(demo, [USER.manager], toDemoItem(demo, moment), happening)
}

for (const [name, list, arrive] of [
  ['repair orders', '/repair', report],
  ['the stream', '/home', report],
  ['moments', '/moments', post],
] as const) {
  test(`an open list shows what the bell counts, and moves nobody who reads further down: ${name}`, async ({
    page,
    server,
  }) => {
    await page.clock.install()
    await logIn(page, 'manager', list)
    // As in a browser that does not see to it by itself.
    await page.addStyleTag({ content: '* { overflow-anchor: none !important }' })
    const entries = page.getByRole('main').locator('[data-anchor]')
    const arrived = (title: string) => entries.filter({ hasText: title })
    // A fifth entry must exist, as the test scrolls down to it later.
    await entries.nth(4).waitFor()
    await awaitRequests(page)
    arrive(server.demo, 'Lift is stuck')
    // A little over a minute, so that whatever the page does once a minute falls due.
    await page.clock.fastForward(61_000)
    await expect(arrived('Lift is stuck')).toBeAttached()

    await awaitRequests(page)
    await entries.nth(4).evaluate((entry) => entry.scrollIntoView({ block: 'start' }))
    // Remembers the entry by its anchor and not by its position: once a row arrives above, the
    // fifth place belongs to another entry.
    const read = await entries.nth(4).getAttribute('data-anchor')
    // The distance from the top in steps of 8 pixels, so that tiny shifts hardly matter: 96 and 99
    // pixels both give 12, while 104 gives 13.
    const place = () =>
      page
        .locator(`[data-anchor="${read}"]`)
        .evaluate((entry) => Math.round(entry.getBoundingClientRect().top / 8))
    // Waits until the scrolling has taken effect, with the entry less than 316 pixels from the
    // top. A place measured earlier would be no good for comparison.
    await expect.poll(place).toBeLessThan(40)
    const before = await place()
    arrive(server.demo, 'Door does not close')
    await page.clock.fastForward(61_000)
    await expect(arrived('Door does not close')).toBeAttached()
    // The new row has come in above, yet the entry being read has to stand where it stood.
    await expect.poll(place).toBe(before)
  })
}

for (const comes of ['by itself', 'in place of what was stored'] as const) {
  test(`a tap does not open what has only just come under the finger ${comes}`, async ({ page, server }) => {
    await page.clock.install()
    // The newest first, so that the new order lands exactly where the first row was.
    const list = '/repair?sort=createTimeDesc'
    await logIn(page, 'manager', list)
    const first = page.getByRole('main').locator('[data-anchor]').first()
    await first.waitFor()
    await awaitRequests(page)
    const isStored = comes === 'in place of what was stored'
    // Leaves the list, so that on coming back it first shows its stored rows, while the request
    // for new ones is held.
    if (isStored) await page.goto('/#!/home')
    report(server.demo, 'Lift is stuck')
    const answer = isStored && (await holdNext(page, '**/v3RepairsListing.json*'))
    if (answer) {
      await page.goto(`/#!${list}`)
      // The request is on its way and unanswered, so the first row seen now comes from what was
      // stored.
      await answer.sent
      await first.waitFor()
    }
    // Jumps ahead and stops the page's clock there. From here on page time passes only through
    // runFor, which lets the tap follow shortly after the row has come.
    await page.clock.pauseAt(Date.now() + 90_000)
    // It ends with the frames of the page, whose time stands still.
    const released = answer && answer.release()
    // Moves on in small steps until the row is there. With larger ones, too much page time could
    // pass between its arrival and the tap.
    await expect(async () => {
      await page.clock.runFor(isStored ? 20 : 500)
      await expect(first).toContainText('Lift is stuck', { timeout: 200 })
    }).toPass()
    // A new row takes no taps within the millisecond in which it has come.
    await page.clock.runFor(50)
    // A bare touch at a measured point, because a tap by locator would wait for the row to be
    // ready and so miss the moment in question.
    const { x = 0, y = 0 } = (await first.boundingBox()) ?? {}
    await page.touchscreen.tap(x + 40, y + 20)
    await page.clock.resume()
    await released
    await awaitRequests(page)
    // The list is still open, so the first tap has opened nothing.
    await expect(first).toBeVisible()
    // The same spot once more: now that the row has been there for a while, it has to open.
    await page.touchscreen.tap(x + 40, y + 20)
    await expect(heading(page, 'Lift is stuck')).toBeVisible()
  })
}
