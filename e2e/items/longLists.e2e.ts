/*
 * Fills a kind of entry in the demo hotel with a long list and reads it down to the end, while
 * some entries are removed on the server. A Stock hides how tasks, posts and moments are stored,
 * so that one test can serve them all: it first clears, then adds numbered entries and removes
 * them by title. The last test uses the same stock to check that a tap meant for "Load more" does
 * not open the row that comes in its place.
 */
import type { Page } from '@playwright/test'
import { now } from '../../demo-server/clock'
import { addMoment, momentsOf } from '../../demo-server/moments/store'
import { addPost, postsOf, removePost } from '../../demo-server/posts/store'
import type { Demo } from '../../demo-server/state'
import { USER } from '../../demo-server/hotel/ids'
import { audience } from '../../demo-server/tasks/task'
import { addTask, removeTask, tasksOf } from '../../demo-server/tasks/store'
import { awaitRequests } from '../support/awaitRequests'
import { holdNext } from '../support/holdNext'
import { button } from '../support/locators'
import { expect, logIn, test } from '../support/test'

const COUNT = 41

/** How a kind of entry is found in the demo hotel, added and removed. */
interface Stock {
  /**
   * Leaves one entry behind, since add copies it as its pattern. That one is not called "Entry"
   * with a number, so titlesIn passes over it.
   */
  clear: (demo: Demo) => void
  add: (demo: Demo, title: string, index: number) => void
  remove: (demo: Demo, title: string) => void
}

function tasks(type: string): Stock {
  const all = (demo: Demo) => tasksOf(demo).filter((task) => task.type === type)
  return {
    clear: (demo) =>
      all(demo)
        .slice(1)
        .forEach((task) => removeTask(demo, task)),
    add(demo, title, index) {
      const [known] = all(demo)
      if (!known) throw new Error(`There is no ${type}`)
      // Deadlines rise with the index while creation times fall, so Entry 1 is both the first due
      // and the newest, and the entries have one order by either.
      const deadline = now() + 3600 + index
      // Replaces what the pattern brings along, so that each copy is for the manager and none
      // repeats.
      const own = { realRecipients: audience([USER.manager]), recipients: [], repeat: undefined }
      addTask(demo, { ...known, ...own, title, deadline, createTime: now() - index })
    },
    remove: (demo, title) =>
      all(demo)
        .filter((task) => task.title === title)
        .forEach((task) => removeTask(demo, task)),
  }
}

function posts(kind: 'news' | 'idea' | 'handover'): Stock {
  // Templates stay out of it, so that they are neither cleared away nor taken as the pattern.
  const all = (demo: Demo) => postsOf(demo, kind).filter(({ type }) => type !== 'TEMPLATE')
  return {
    clear: (demo) =>
      all(demo)
        .slice(1)
        .forEach((post) => removePost(demo, post)),
    add(demo, title, index) {
      const [known] = all(demo)
      if (!known) throw new Error(`There is no ${kind}`)
      // Each a minute older than the one before: Entry 3 was made 180 seconds ago.
      addPost(demo, { ...known, recipients: audience([USER.manager]), title, createTime: now() - 60 * index })
    },
    remove: (demo, title) =>
      all(demo)
        .filter((post) => post.title === title)
        .forEach((post) => removePost(demo, post)),
  }
}

const moments: Stock = {
  clear: (demo) => void momentsOf(demo).list.splice(1),
  // Copies keep the creation time of their pattern, so unlike tasks and posts they differ in their
  // text alone.
  add(demo, text) {
    const [known] = momentsOf(demo).list
    if (known) addMoment(demo, { ...known, text })
  },
  remove(demo, text) {
    const { list } = momentsOf(demo)
    list.splice(
      list.findIndex((moment) => moment.text === text),
      1,
    )
  },
}

const entries = (page: Page) => page.getByRole('main').locator('[data-anchor]')
/**
 * The full stop ends the number, so that a search for "Entry 4." does not find "Entry 41." as
 * well. Rows without such a title add nothing.
 */
const titlesIn = async (page: Page) =>
  (await entries(page).allTextContents()).flatMap((text) => /Entry \d+\./.exec(text) ?? []).map(String)

for (const [path, stock] of [
  ['/tasks', tasks('TASK')],
  ['/repair', tasks('REPAIR')],
  ['/guest', tasks('GUEST')],
  ['/tmTool/complaints', tasks('TOOL1')],
  ['/news', posts('news')],
  ['/ideas', posts('idea')],
  ['/handovers', posts('handover')],
  ['/moments', moments],
] as const) {
  test(`a long list hides nothing, whatever leaves it meanwhile: ${path}`, async ({
    page,
    server: { demo },
  }) => {
    stock.clear(demo)
    for (let index = 1; index <= COUNT; index++) stock.add(demo, `Entry ${index}.`, index)
    await logIn(page, 'manager', path)
    await expect(entries(page).nth(5)).toBeAttached()
    // Takes away the second to fourth of the rows already loaded. If the next ones were asked for
    // by a plain offset, three would slip through and only 38 of the 41 be seen.
    for (const title of (await titlesIn(page)).slice(1, 4)) stock.remove(demo, title)
    await expect(async () => {
      await entries(page).last().scrollIntoViewIfNeeded()
      // The three removed ones still count, since the page had them before they went.
      expect(new Set(await titlesIn(page)).size).toBe(COUNT)
    }).toPass()
    const titles = await titlesIn(page)
    // The set above proves that none is missing, and the length that none is there twice.
    expect(titles).toHaveLength(COUNT)
    if (stock === moments) return

    const [neighbour = '', last = ''] = titles.slice(-2)
    await entries(page).filter({ hasText: last }).getByText(last).tap()
    await button(page.getByRole('banner'), 'Back').waitFor()
    // Removed while its own screen is open, so the list has to drop it on the way back and still
    // return to the same place, where its neighbour is in view.
    stock.remove(demo, last)
    await button(page.getByRole('banner'), 'Back').tap()
    await expect(entries(page).filter({ hasText: last })).toHaveCount(0)
    await expect(entries(page).filter({ hasText: neighbour })).toBeInViewport()
  })
}

test('a tap on "Load more" does not open the row that takes its place', async ({
  page,
  server: { demo },
}) => {
  const orders = tasks('REPAIR')
  orders.clear(demo)
  for (let index = 1; index <= COUNT; index++) orders.add(demo, `Entry ${index}.`, index)
  await page.clock.install()
  await logIn(page, 'manager', '/repair')
  await entries(page).first().waitFor()
  // Held before the button comes into view, because scrolling to it is enough to send the request.
  const next = await holdNext(page, '**/v3RepairsListing.json')
  const more = button(page, 'Load more')
  await more.scrollIntoViewIfNeeded()
  await next.sent
  // Measured while the button is still there. The new rows will push it away, and the tap is meant
  // for its old place.
  const { x = 0, y = 0 } = (await more.boundingBox()) ?? {}
  // The number of rows is also the index of the first new one: after 20 rows, nth(20) is the
  // twenty-first.
  const shown = await entries(page).count()

  await page.clock.pauseAt(Date.now() + 5000)
  const released = next.release()
  await entries(page).nth(shown).waitFor()
  // A new row takes no taps within the millisecond in which it has come.
  await page.clock.runFor(50)
  await page.touchscreen.tap(x + 20, y + 20)
  await page.clock.resume()
  await released
  await awaitRequests(page)
  // The row is still in its list, so the first tap did not open it; the second, at the same spot,
  // has to.
  await expect(entries(page).nth(shown)).toBeInViewport()
  await page.touchscreen.tap(x + 20, y + 20)
  await expect(page.getByRole('heading', { name: /^Entry/ })).toBeVisible()
})
