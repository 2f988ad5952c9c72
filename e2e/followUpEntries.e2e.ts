/*
 * Checks that a task asked for from another screen is saved once and becomes known to that screen,
 * however the way there is interrupted. Each of the `roads` starts from a filled-in task form,
 * breaks the saving at a different point, and returns the page on which the test goes on, which
 * may be a new one after the app has ended. The same roads are taken from an inspection's point
 * and from a complaint's own field, and the results are read both on the screen and in the demo's
 * store. The last test has two windows of one context, where only one may send what follows.
 */
import type { Page } from '@playwright/test'
import { zubOf } from '../demo-server/hotel/hotel'
import { ZUB } from '../demo-server/hotel/ids'
import { tasksOf } from '../demo-server/tasks/store'
import { arrival, endApp, offer } from './support/endApp'
import { holdNext } from './support/holdNext'
import { button, topDialog } from './support/locators'
import { pick, save, stored, titleField } from './support/taskForm'
import { expect, logIn, test } from './support/test'
import { openWork } from './support/works'

const TITLE = 'Change the sheets'
/**
 * Matches either of two endpoints and not `tasks2/edit`, so aborting these leaves the saving of
 * the task itself alone.
 */
const follows = '**/{tasks2/addTaskLink,tm2/checklists/respond}'

/**
 * Returns once a request has failed. The route stays in place on this page, so further tries from
 * it fail too until the caller removes it.
 */
async function loseFollowing(page: Page): Promise<void> {
  await page.route(follows, (route) => route.abort())
  const lost = page.waitForEvent('requestfailed')
  await button(page, 'Send').tap()
  await lost
}

/** The roads by which an entry that another screen has asked for comes to be saved, and known there. */
const roads: Record<string, (page: Page, address: string) => Promise<Page>> = {
  'the member has left while it was on its way': async (page) => {
    // The hold must be in place before the tap, and is released only after the form has been left,
    // so the answer finds the form gone.
    const request = await holdNext(page, '**/tasks2/edit')
    await button(page, 'Send').tap()
    await button(page, 'Back').tap()
    await button(topDialog(page), 'Leave').tap()
    await request.release()
    await expect(page.getByText('Saved', { exact: true })).toBeVisible()
    return page
  },
  'the app has ended before that': async (page) => {
    const next = await endApp(page)
    await next.goto('/')
    await button(offer(next), 'Edit').tap()
    // The title shows that the unsent entry has outlived the app, before it is sent from the new
    // page.
    await expect(titleField(next)).toHaveValue(TITLE)
    await button(next, 'Send').tap()
    return next
  },
  'it was a draft before': async (page) => {
    await button(page, 'Back').tap()
    await button(topDialog(page), 'Save draft').tap()
    await expect(page.getByText('Saved', { exact: true })).toBeVisible()
    const next = await endApp(page)
    await next.goto('/#!/drafts')
    await next.getByText(TITLE).tap()
    await expect(titleField(next)).toHaveValue(TITLE)
    await save(next)
    return next
  },
  'the network was lost right after it': async (page) => {
    await loseFollowing(page)
    // The route has to go before the event, or a try made on hearing it would be aborted again.
    // The event is only dispatched by hand, as the browser was never offline.
    await page.unroute(follows)
    await page.evaluate(() => window.dispatchEvent(new Event('online')))
    return page
  },
  'the app has ended after that': async (page) => {
    await loseFollowing(page)
    const next = await endApp(page)
    // The aborting route belonged to the old page, so here the request can get through. Nothing is
    // tapped, so the app has to take up the rest by itself.
    await next.goto('/')
    return next
  },
  'the app has ended before its answer, and the notice of it was discarded': async (page, address) => {
    const arrived = arrival(page, 'tasks2/edit')
    await button(page, 'Send').tap()
    const request = await arrived
    // The save is aborted while the app is ending, so the old page gets no answer to it.
    const [next] = await Promise.all([endApp(page), request.abort()])
    await next.goto('/')
    await button(offer(next), 'Discard').tap()
    await button(topDialog(next), 'Discard').tap()
    await expect(offer(next)).toHaveCount(0)
    // The same task is entered a second time from the same point. As the test expects a single
    // stored entry with this title, a leftover of the first attempt would show up as a second one.
    await next.goto(`/#!${address}`)
    await button(next, 'Create: Task').tap()
    await titleField(next).fill(TITLE)
    await pick(next, 'Recipients', 'Marek Novak')
    await button(next, 'Send').tap()
    return next
  },
}

for (const [road, takeRoad] of Object.entries(roads)) {
  test(`an inspection's point knows the task that it has asked for, also if ${road}`, async ({
    page,
    server,
  }) => {
    const [inspection] = tasksOf(server.demo).filter(({ type }) => type === 'INSPECTION')
    const address = `/tasks/detail/${inspection?.taskID}/${inspection?.dayID}`
    await logIn(page, 'manager', address)
    await button(page.getByRole('group', { name: 'Bed and linen are spotless' }), 'No').tap()
    await titleField(page).fill(TITLE)
    await pick(page, 'Recipients', 'Marek Novak')

    const last = await takeRoad(page, address)
    // Compares the whole list, so it fails for a missing task, for a duplicate, and for one
    // without the inspection as its origin.
    await expect
      .poll(() => stored(server, TITLE).map(({ origin }) => origin))
      .toEqual([{ taskID: inspection?.taskID, dayID: inspection?.dayID }])
    await last.goto(`/#!${address}`)
    // Waits for the linked task first, because the count of zero below would also hold on a screen
    // that has not loaded yet.
    await expect(button(last, 'Task')).toBeVisible()
    await expect(button(last, 'Create: Task')).toHaveCount(0)
  })
}

// Takes the first three by their order in `roads`, so a road inserted before or among them changes
// what is tested here.
for (const [road, takeRoad] of Object.entries(roads).slice(0, 3)) {
  test(`a complaint's own field knows the task that it has asked for, also if ${road}`, async ({
    page,
    server,
  }) => {
    const zub = zubOf(server.demo, ZUB.city)
    const field = { name: 'task', label: 'Follow-up', type: 'post', meta: { type: 'task' } }
    // Replaces the additional fields of every tool with this one, before the app is opened.
    zub.tmTools = zub.tmTools?.map((tool) => ({ ...tool, additionalFields: [field] }))
    await logIn(page, 'manager', '/tmTool/complaints/create/1?type=TOOL1')
    await titleField(page).fill('Cold shower')
    await pick(page, 'Type', 'Billing')
    await button(page, 'Follow-up').tap()
    // An empty title shows that the task's form is now on top. Filling sooner could overwrite the
    // complaint's own title.
    await expect(titleField(page)).toHaveValue('')
    await titleField(page).fill(TITLE)
    await pick(page, 'Recipients', 'Marek Novak')

    const last = await takeRoad(page, '')
    await expect.poll(() => stored(server, TITLE)).toHaveLength(1)
    // Some roads lead straight back to the complaint and others to an offer to resume it.
    // `count()` does not wait, so one of the two has to be visible before it is asked.
    await expect(button(offer(last), 'Edit').or(titleField(last)).first()).toBeVisible()
    if (await offer(last).count()) await button(offer(last), 'Edit').tap()
    await expect(titleField(last)).toHaveValue('Cold shower')
    await expect(button(last, 'Follow-up')).toBeDisabled()
    await save(last)
    const [complaint] = stored(server, 'Cold shower')
    expect(Number(complaint?.additionalFields.task)).toBe(stored(server, TITLE)[0]?.taskID)
  })
}

test('what follows for a room is left to the window that has it, and taken up once that is closed', async ({
  page,
  context,
}) => {
  const follow = '**/housekeeping/attachement/addRef'
  // Applies to the first window only. The second has its own route, which counts the requests and
  // lets them through.
  await page.route(follow, (route) => route.abort())
  await logIn(page, 'attendant')
  await openWork(page, 'Room 204')
  await button(page, 'Report a repair').tap()
  await pick(page, 'Type', 'Toilet')
  await titleField(page).fill('The flush runs on')
  const lost = page.waitForEvent('requestfailed')
  await button(page, 'Send').tap()
  await lost

  const second = await context.newPage()
  let sent = 0
  await second.route(follow, (route) => {
    sent++
    return route.continue()
  })
  await openWork(second, 'Room 204')
  // The first window is still open and has the unfinished request, so the second must not have
  // sent it, even with the same room open.
  expect(sent).toBe(0)
  await page.close()
  await expect.poll(() => sent).toBe(1)
})
