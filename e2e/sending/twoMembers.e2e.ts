/*
 * Checks what becomes of a member's answers and texts when someone else edits or removes the item
 * they belong to. Some tests use a second phone, others change the demo server's state directly
 * while the page still shows the old item. Answers must survive an edit by another member, and a
 * text whose target is gone must remain available for copying through a notice. The page has to be
 * loaded, and the text entered, before the item changes, or there would be nothing outdated to
 * send.
 */
import type { Page } from '@playwright/test'
import { checklistOf, embedChecklist, storeChecklist } from '../../demo-server/checklists/store'
import { USER } from '../../demo-server/hotel/ids'
import { housekeepingOf } from '../../demo-server/housekeeping/state'
import { postsOf, removePost } from '../../demo-server/posts/store'
import type { DemoServer } from '../../demo-server/server'
import { removeTask, tasksOf } from '../../demo-server/tasks/store'
import { sleepDuring } from '../support/hideApp'
import { button, commentForm, topDialog } from '../support/locators'
import { item, post, work } from '../support/screens'
import { addQuest, save, stored, titleField } from '../support/taskForm'
import { expect, logIn, test } from '../support/test'

const TITLE = 'Read the new fire safety instructions'

/**
 * Counts the points that a member has ticked on the first matching task with a checklist. The
 * default start fits the title both before and after the edit, "Read the new fire safety
 * instructions" and "Read the new instructions".
 */
function answersBy({ demo }: DemoServer, memberID: number, start = 'Read the new'): number {
  const task = tasksOf(demo).find(({ checklistID, title }) => checklistID && title.startsWith(start))
  const { clResponses } = embedChecklist(demo, task?.checklistID, task ?? { taskID: 0, dayID: 0 })
  return clResponses.filter(({ userID, state }) => userID === memberID && state === 'done').length
}

const changes = {
  title: (form: Page) => titleField(form).fill('Read the new instructions'),
  checklist: (form: Page) => addQuest(form, /Subtask/, 'Ask what is unclear'),
}

for (const [changed, draft] of [
  ['title', 'no'],
  ['title', 'an automatic'],
  ['title', 'a continued'],
  ['checklist', 'no'],
  ['checklist', 'an automatic'],
  ['checklist', 'a continued'],
] as const) {
  test(`answers given during and after an edit of the ${changed}, with ${draft} draft, stay`, async ({
    page,
    server,
    phoneOf,
  }) => {
    const task = stored(server, TITLE)[0]
    const { taskID, dayID } = task ?? {}
    // Only what was made from a template has drafts that change it.
    Object.assign(task?.passed ?? {}, { templateID: 1 })
    const colleague = await phoneOf('technician')
    await colleague.goto(`/#!/tasks/detail/${taskID}/${dayID}`)
    const during = colleague.getByRole('checkbox', { name: 'Read the instructions' })
    const afterwards = colleague.getByRole('checkbox', { name: 'Walk to the new assembly point once' })
    await expect(afterwards).toBeVisible()

    // Installed before the page loads, so that the form's timers run on the clock that is moved
    // forward below.
    await page.clock.install()
    await logIn(page, 'manager', `/tasks/edit/${taskID}/${dayID}/onlyMe`)
    await expect(titleField(page)).not.toHaveValue('')
    await changes[changed](page)
    if (draft === 'an automatic') {
      // The wait is set up before the clock moves, as the response could otherwise come and go
      // unnoticed. The clock advances 40 s, then 21 s after a click in the title: 61 s in all.
      const drafted = page.waitForResponse('**/editTemplate_*')
      await page.clock.fastForward(40_000)
      await titleField(page).click()
      await page.clock.fastForward(21_000)
      await drafted
    } else if (draft === 'a continued') {
      await button(page, 'Back').click()
      await save(page, 'Save draft')
    }
    await during.tap()
    await expect(during).toBeChecked()
    if (draft === 'a continued') {
      await page.goto('/#!/drafts')
      // Matches the start that the old and the new title share, since the draft may have changed
      // either the title or the checklist.
      await page.getByText(/^Read the new/).click()
      await expect(page.getByText('This draft changes an existing entry.')).toBeVisible()
    }
    await save(page)
    // The colleague's page was opened before the edit and has not been reloaded, so this tick is
    // given on what it showed then or has learnt since.
    await afterwards.tap()
    await expect(afterwards).toBeChecked()
    // The quest may have been replaced, so that the answer is sent twice.
    await expect.poll(() => answersBy(server, USER.technician)).toBe(2)

    await colleague.reload()
    await expect(during).toBeChecked()
    await expect(afterwards).toBeChecked()
  })
}

const POINT = 'Replace the worn part'

function removePoint(server: DemoServer): void {
  const order = stored(server, 'Tap drips')[0]
  const list = checklistOf(server.demo, order?.checklistID)
  if (!order || !list) throw new Error('The order has no checklist')
  const quests = list.quests.filter(({ quest }) => quest !== POINT)
  // The shortened list is stored as a checklist of its own, and the order is pointed to its ID.
  // The list it had before is not altered.
  order.checklistID = storeChecklist(server.demo, { ...list, quests }).ID
}

const removeChecklist = (server: DemoServer) =>
  Object.assign(stored(server, 'Tap drips')[0] ?? {}, { checklistID: undefined })

function removeOrder(server: DemoServer): void {
  for (const order of stored(server, 'Tap drips')) removeTask(server.demo, order)
}

for (const [what, remove] of [
  ['point', removePoint],
  ['whole checklist', removeChecklist],
  ['whole order', removeOrder],
] as const) {
  test(`what was written for a ${what} that a colleague has removed can still be copied`, async ({
    page,
    server,
  }) => {
    await logIn(page, 'technician', item('/repair/detail', 'Tap drips')(server.demo))
    const field = page.getByRole('textbox', { name: POINT })
    await field.fill('New cartridge')
    // The text is typed but not yet sent when its target disappears. Enter then sends it.
    remove(server)

    await page.keyboard.press('Enter')
    await expect(field).toBeHidden()
    const notice = page.getByRole('status').filter({ hasText: POINT })
    await expect(notice).toContainText('Maybe it has been moved or deleted')
    await button(notice, 'Show').tap()
    await expect(topDialog(page)).toContainText('New cartridge')
  })
}

// `open` decides where the result is written, and `find` how the page learns of the deletion: by
// sending the result, or by coming back after 400 s of the page's clock without sending.
for (const [place, open, find] of [
  [
    'its page, by the tap on "Complete"',
    (page: Page, address: string) => page.goto(`/#!${address}`),
    (page: Page) => button(topDialog(page), 'Complete').tap(),
  ],
  [
    'its page, by coming back to it',
    (page: Page, address: string) => page.goto(`/#!${address}`),
    (page: Page) => sleepDuring(page, () => page.clock.fastForward(400_000)),
  ],
  [
    'its list',
    (page: Page) => page.goto('/#!/repair'),
    (page: Page) => button(topDialog(page), 'Complete').tap(),
  ],
] as const) {
  test(`a result for an order that a colleague has deleted can be copied in ${place}`, async ({
    page,
    server,
  }) => {
    const title = 'Guest lift stops below the floor'
    const alerts: string[] = []
    // Once a listener is attached, a native dialog blocks the page until it is answered, so each
    // is accepted. The messages are kept to prove at the end that there were none.
    page.on('dialog', (alert) => {
      alerts.push(alert.message())
      void alert.accept()
    })
    await page.clock.install()
    await logIn(page, 'outside', '/home')
    await open(page, item('/repair/detail', title)(server.demo))
    await button(page, 'Complete').first().tap()
    await page.getByRole('textbox', { name: 'Result' }).fill('Levelled the cabin.')
    // The result is filled in but not sent at this moment, so that `find` is what meets the
    // missing order.
    for (const order of stored(server, title)) removeTask(server.demo, order)

    await find(page)
    const notice = page.getByRole('status').filter({ hasText: 'Levelled the cabin.' })
    await expect(notice).toContainText('Maybe it has been moved or deleted')
    await expect(page.getByRole('dialog').or(page.getByRole('alertdialog'))).toHaveCount(0)
    // The page says so in place of an alert, once it has been read anew.
    await expect(page.getByRole('main').getByRole('alert')).toHaveCount(place === 'its list' ? 0 : 1)
    expect(alerts).toEqual([])
    await button(notice, 'Show').tap()
    await expect(topDialog(page)).toContainText('Levelled the cabin.')
  })
}

// The two kinds lose their checklist differently: a handover through the reference in the post, a
// room through the labels of its entries. Both removals affect all such posts or works, so the one
// on show is included.
for (const [name, login, address, point, remove] of [
  [
    'handover',
    'manager',
    post('/handover/detail', 'Front desk, early to late shift'),
    'Hand over the emergency phone',
    ({ demo }: DemoServer) => postsOf(demo, 'handover').forEach((one) => (one.checklistID = undefined)),
  ],
  [
    'room',
    'attendant',
    work('housekeeping', '204'),
    /Set up the cot/,
    ({ demo }: DemoServer) =>
      housekeepingOf(demo).works.forEach(({ entries }) => entries.forEach((one) => (one.labelIDs = []))),
  ],
] as const) {
  test(`whoever ticks a checklist that a colleague has removed from a ${name} hears that`, async ({
    page,
    server,
  }) => {
    await logIn(page, login, address(server.demo))
    const box = page.getByRole('checkbox', { name: point })
    await expect(box).toBeVisible()
    remove(server)
    await box.tap()
    await expect(page.getByText('Maybe it has been moved or deleted')).toBeVisible()
    await expect(box).toBeHidden()
  })
}

test('what was written about an idea that a colleague has deleted can still be copied', async ({
  page,
  server,
}) => {
  const idea = postsOf(server.demo, 'idea').find(({ title }) => title.startsWith('Umbrellas'))
  if (!idea) throw new Error('There is no such idea')
  await logIn(page, 'manager', `/ideas/detail/${idea.ID}`)
  await commentForm(page).getByRole('textbox').fill('With our logo')
  // Removed after the comment is typed and before it is sent, so the text exists only on the page.
  removePost(server.demo, idea)
  await button(commentForm(page), 'Comment').tap()
  await button(page.getByRole('status').filter({ hasText: 'Unsaved comment' }), 'Show').tap()
  await expect(topDialog(page)).toContainText('With our logo')
})

test('the first checklists that two members give an item are one, with its ticks', async ({
  page,
  server,
  phoneOf,
}) => {
  const { taskID, dayID } = stored(server, 'Order new key cards')[0] ?? {}
  await logIn(page, 'manager', `/tasks/edit/${taskID}/${dayID}/onlyMe`)
  const other = await phoneOf('manager')
  await other.goto(`/#!/tasks/edit/${taskID}/${dayID}/onlyMe`)
  // Both forms are open without a checklist before either gets one, so each phone believes that
  // its list is the first.
  for (const [form, words] of [
    [page, 'Compare prices'],
    [other, 'Count the cards'],
  ] as const) {
    await button(form, 'Add checklist').tap()
    await addQuest(form, /Subtask/, words)
  }
  await save(other)
  await other.getByRole('checkbox', { name: 'Count the cards' }).tap()
  // The tick must have reached the server before the second save, or that save could not put it at
  // risk.
  await expect.poll(() => answersBy(server, USER.manager, 'Order new key cards')).toBe(1)

  // This form knows nothing of the other list. Its save must add "Compare prices" without a tick
  // and leave "Count the cards" with the tick it already has.
  await save(page)
  await expect(page.getByRole('checkbox', { name: 'Count the cards' })).toBeChecked()
  await expect(page.getByRole('checkbox', { name: 'Compare prices' })).not.toBeChecked()
})
