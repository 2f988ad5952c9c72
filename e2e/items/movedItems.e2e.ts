/*
 * Lets the demo server move an item by a day behind an open page, and checks that the page can
 * still comment on it, carry out its next step, answer, read in or edit it. The tests keep the
 * server's own task object and rewrite it between two steps in the browser, so the page keeps
 * acting on a day that is already out of date. Waiting for the page's requests to end marks the
 * moments at which it has caught up. The tests read the day and deadline of that object again
 * after a move, so they depend on the rewrite changing the object itself.
 */
import type { Page } from '@playwright/test'
import { DAY } from '../../demo-server/clock'
import { USER } from '../../demo-server/hotel/ids'
import { inboxOf } from '../../demo-server/notifications/notify'
import type { Demo } from '../../demo-server/state'
import { announce } from '../../demo-server/tasks/announce'
import { rewriteOne } from '../../demo-server/tasks/edit/rewrite'
import type { DemoTask } from '../../demo-server/tasks/task'
import { awaitRequests } from '../support/awaitRequests'
import { pickDay } from '../support/everyField'
import { bell, button, commentForm, heading, topDialog } from '../support/locators'
import { hearOfChange } from '../support/lostAnswer'
import { save, stored } from '../support/taskForm'
import { expect, logIn, test } from '../support/test'

const WORDS = 'Is that all right?'

/**
 * Each call starts from the deadline that the task has by then, so several calls add up: the first
 * test moves its item four times, a day each.
 */
const postpone = (demo: Demo, task: DemoTask): object =>
  rewriteOne(demo, task, { ...task, deadline: task.deadline + DAY })

/**
 * Kept apart from the move, so that a test can choose the order: told before the move, the
 * notification knows the item by its former day; told afterwards, by its new one.
 */
const tell = (demo: Demo, task: DemoTask): void =>
  announce(demo, task, { actorID: USER.manager, actionType: 'edit', text: 'edited this' })

/**
 * Uses the app's own menu instead of reloading the page, because the first two tests check that
 * words typed but not yet sent are still there afterwards.
 */
async function refresh(page: Page): Promise<void> {
  await button(page.getByRole('banner'), 'Options').tap()
  await button(topDialog(page), 'Refresh').tap()
  await awaitRequests(page)
}

// The step is the button the login taps on the moved item, and the last entry is a text the page
// must contain once the step has gone through. The tuple is constant, so the login stays a literal
// that can index USER.
for (const [kind, title, login, step, done] of [
  ['a task', 'Prepare the suite for Mrs Lindqvist', 'reception', 'Complete', 'Done'],
  ['a repair order', 'Key card reader does not respond', 'technician', 'Accept', 'Start'],
  ['an appointment', 'Fire safety training', 'technician', 'Accept', 'You have accepted'],
  ['a task of a series', 'Read the water and power meters', 'technician', 'Start', 'Complete'],
  ['a walk of a series', 'Fire safety walk', 'technician', 'Start', 'Complete'],
] as const) {
  test(`whoever knows ${kind} by its former day goes on with it`, async ({ page, server }) => {
    const { demo } = server
    const series = stored(server, title)
    // Takes the first occurrence that is still ahead, or else the first of all. Deadlines count
    // seconds while Date.now counts milliseconds, hence the division.
    const task = series.find(({ deadline }) => deadline > Date.now() / 1000) ?? series[0]
    if (!task) throw new Error(`Nothing is called "${title}"`)
    // Emptied in place, so that the entry made next is the only one with this title; the tap on
    // the title below needs a single match.
    inboxOf(demo, USER[login]).length = 0
    tell(demo, task)
    postpone(demo, task)
    await logIn(page, login)
    await bell(page).tap()
    await page.getByRole('region', { name: 'Notifications' }).getByText(title).click({ delay: 250 })
    await expect(heading(page, title)).toBeVisible()
    // A string has to match the whole accessible name, so anything added to the word would fail
    // here.
    await expect(bell(page)).toHaveAccessibleName('Notifications')

    const words = commentForm(page).getByRole('textbox')
    await words.fill(WORDS)
    // The other way round from above: moved first, then told, so the news names the new day. The
    // refresh has to take that in without emptying the comment field.
    postpone(demo, task)
    tell(demo, task)
    await refresh(page)
    await expect(words).toHaveText(WORDS)
    // A third move, this time untold and right before sending, so the comment leaves a page that
    // still has the day of its last refresh.
    postpone(demo, task)
    await button(commentForm(page), 'Comment').tap()
    await expect(words).toHaveText('')
    await expect(page.getByText(WORDS)).toBeVisible()
    await awaitRequests(page)

    postpone(demo, task)
    await button(page, step).tap()
    // An acceptance does not go through at the first tap: the page first tells of the change, and
    // the second tap accepts the item as it is by now. The other steps succeed at once in spite of
    // the move.
    if (step === 'Accept') {
      await hearOfChange(page, title)
      await awaitRequests(page)
      await button(page, step).tap()
    }
    await expect(page.locator('body')).toContainText(done)
    await expect(heading(page, title)).toBeVisible()
  })
}

// The list names its item in the query, the pages in the path. The cast also gives the arrow
// functions the types of their parameters.
for (const [place, title, addressOf] of [
  ['page', 'Prepare the suite for Mrs Lindqvist', (ID, day) => `/tasks/detail/${ID}/${day}`],
  ['page', 'Fire safety training', (ID, day) => `/calendar/detail/${ID}/${day}`],
  ['list', 'Prepare the suite for Mrs Lindqvist', (ID, day) => `/tasks?taskID=${ID}&dayID=${day}`],
] as [string, string, (taskID: number, dayID: number) => string][]) {
  test(`the address of a ${place} that shows "${title}" names its new day, and nothing else changes`, async ({
    page,
    server,
  }) => {
    const [task] = stored(server, title)
    if (!task) throw new Error(`Nothing is called "${title}"`)
    // A function, because the day is read at each call: before the move it gives the former
    // address, afterwards the new one.
    const address = () => addressOf(task.taskID, task.dayID)
    // Flattens the query behind the hash into one string: taskID=7&dayID=20 becomes
    // taskID,7,dayID,20, so a pair can be looked for wherever it stands.
    const named = () => page.evaluate(() => [...new URLSearchParams(location.hash.split('?')[1])].join())
    const formerDay = task.dayID
    await logIn(page, 'reception')
    await page.evaluate((hash) => (location.hash = hash), `#!${address()}`)
    const words = commentForm(page).getByRole('textbox')
    await words.fill(WORDS)
    await awaitRequests(page)

    postpone(server.demo, task)
    // Were the day still the same, the check of the address below would pass without the page
    // having done anything.
    expect(task.dayID).not.toBe(formerDay)
    await refresh(page)
    // A detail page's address has to end with the new day. The list's address holds a question
    // mark, which a regular expression would take for a quantifier, so there only the pair is
    // looked for.
    if (place === 'page') await expect(page).toHaveURL(new RegExp(`#!${address()}$`))
    else await expect.poll(named).toContain(`dayID,${task.dayID}`)
    await expect(words).toHaveText(WORDS)

    // One step back has to end at home, so the change of day may not leave the former address
    // behind as a stop of its own.
    await button(page.getByRole('banner'), 'Back').tap()
    await button(topDialog(page), 'Discard').tap()
    await expect(page).toHaveURL(/#!\/home$/)
  })
}

test('an answer reaches an inspection that has been postponed', async ({ page, server }) => {
  const [task] = stored(server, 'Room inspection')
  if (!task) throw new Error('There is no such inspection')
  await logIn(page, 'supervisor', `/tasks/detail/${task.taskID}/${task.dayID}`)
  const answer = button(page, 'OK').first()
  await expect(answer).toHaveAttribute('aria-pressed', 'false')
  postpone(server.demo, task)
  await answer.tap()
  await awaitRequests(page)
  // After a reload the pressed state can no longer come from what the tap merely set in the page's
  // memory.
  await page.reload()
  await expect(answer).toHaveAttribute('aria-pressed', 'true')
})

test('readings reach a task that is postponed while they are typed, and complete it', async ({
  page,
  server,
}) => {
  const [task] = stored(server, 'Read the water and power meters')
  if (!task) throw new Error('There are no such meters')
  await logIn(page, 'technician', `/tasks/detail/${task.taskID}/${task.dayID}`)
  const readings = page.getByPlaceholder(/^Reading/)
  await expect(readings).toHaveCount(2)
  // Moved before the first reading is typed, so both readings and the completion start from a page
  // opened under the former day.
  postpone(server.demo, task)
  await readings.first().fill('4000')
  await readings.last().fill('5000')
  await awaitRequests(page)
  await expect(readings.last()).toHaveValue('5000')
  await button(page, 'Complete').tap()
  await expect(button(page, 'Reopen')).toBeVisible()
  await expect(readings.last()).toHaveValue('5000')
})

test('whoever has moved an order goes on with it as it is by now', async ({ page, server }) => {
  const [order] = stored(server, 'Key card reader does not respond')
  if (!order) throw new Error('There is no such order')
  const address = `/repair/detail/${order.taskID}/0`
  await logIn(page, 'manager', address)
  // From now on the phone has it in store.
  await awaitRequests(page)
  await page.reload()
  await button(page.getByRole('banner'), 'Options').tap()
  await button(topDialog(page), 'Edit').tap()
  await button(page, /^Deadline/).tap()
  await pickDay(page, button(page.getByRole('group', { name: 'Deadline' }), 'Deadline'))
  await save(page)
  await expect(page.getByText(/^01\.\d\d\.\d{4}/)).toBeVisible()
  await awaitRequests(page)
  // Looked for only after the requests have ended, since an absent message would satisfy this
  // check at once while a refresh is still running.
  await expect(page.getByText('Could not refresh.')).toHaveCount(0)
})
