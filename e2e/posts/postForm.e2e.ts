/*
 * Fills in the forms for news, handovers and ideas as a member would, then reads the demo server's
 * stores directly to see what was really saved. All pages of a test talk to one server: `phoneOf`
 * brings a second member to it, and settings or seed data are changed in its state before the
 * login that needs them. `stored` finds posts by title alone, so each test saves under a title of
 * its own. It does not wait, so a save has to be over before it is called.
 */
import type { Page } from '@playwright/test'
import { zubOf } from '../../demo-server/hotel/hotel'
import { GROUP, USER, ZUB } from '../../demo-server/hotel/ids'
import { checklistOf } from '../../demo-server/checklists/store'
import { postsOf } from '../../demo-server/posts/store'
import { tasksOf } from '../../demo-server/tasks/store'
import type { DemoServer } from '../../demo-server/server'
import { attachmentsOf } from '../../demo-server/uploads/pools'
import { isLocked } from '../../demo-server/writeLocks/routes'
import { button, field, topDialog } from '../support/locators'
import { loseAnswer } from '../support/lostAnswer'
import { attachFile, pick, save, titleField } from '../support/taskForm'
import { expect, logIn, test } from '../support/test'

/** Every stored post of that title, hidden items included. */
const stored = ({ demo }: DemoServer, title: string) => postsOf(demo).filter((post) => post.title === title)

const text = (page: Page) => page.getByRole('textbox', { name: 'Text' })

/**
 * The form must be open already. `getByText` finds parts of a text too, so the name has to fit a
 * single entry of the dialog, or the click fails.
 */
async function useTemplate(page: Page, name: string): Promise<void> {
  await button(page, 'Select template').click()
  await topDialog(page).getByText(name).click()
}

test('news from a template, with a picture and an end, reaches a colleague as unread', async ({
  page,
  server,
  phoneOf,
}) => {
  await logIn(page, 'manager')
  await button(page, 'New entry').click()
  await topDialog(page).getByRole('button', { name: 'News' }).click()
  await topDialog(page).getByText('Hotel Lindenkai').click()

  await useTemplate(page, 'Menu of the week')
  await expect(titleField(page)).toHaveValue('What the staff restaurant cooks this week')
  await expect(text(page)).toContainText('Wednesday')
  // Comes after the template, which has put its own title there. The text is left alone, so that
  // "Wednesday" can be looked for on the colleague's phone.
  await titleField(page).fill('Soup week')
  await attachFile(page, 'soup.svg')
  await save(page)

  // Waits for the detail page, so that the store is not read before the post is in it.
  await expect(page).toHaveURL(/news\/detail/)
  const [post] = stored(server, 'Soup week')
  expect(post).toMatchObject({ deactivate: 'datetime', readPublic: 1, type: '' })
  expect(attachmentsOf(server.demo, post?.poolID)).toMatchObject([{ title: 'soup.svg' }])

  const colleague = await phoneOf('reception')
  await colleague.getByRole('tab', { name: 'Notifications' }).click()
  // Listing the title must not count as reading it. The poll below asks this same object again, so
  // it relies on the server changing the stored post in place.
  expect(post?.readTimes[USER.reception]).toBeUndefined()
  await colleague.getByText('Soup week').first().click()
  await expect(colleague.getByText('Wednesday')).toBeVisible()
  await expect.poll(() => post?.readTimes[USER.reception]).toBeDefined()
})

test('news that was planned comes out at its time, and an edit keeps plan and end', async ({
  page,
  server,
  phoneOf,
}) => {
  await logIn(page, 'manager', '/news/create/1')
  await titleField(page).fill('New menu')
  await text(page).fill('From tomorrow on.')
  await page.getByRole('checkbox', { name: 'All members are recipients' }).check()
  await button(page, /^Publication time/).click()
  await page.getByRole('radio', { name: 'Publish later' }).check()
  const time = page.getByRole('group', { name: 'Publication time' })
  await expect(field(time, 'Time')).toHaveValue('09:00')
  await button(time, 'Publication time').click()
  // One month on, the 15th lies in the future whatever the day of the run. In the current month it
  // would be past from the 16th on.
  await button(topDialog(page), 'Next').click()
  await topDialog(page)
    .getByRole('button', { name: /\b15\b/ })
    .click()
  await button(topDialog(page), 'Confirm').click()
  await button(page, 'Limit validity').click()
  await page.getByRole('radio', { name: 'Valid for' }).check()
  await page.getByLabel('Hours').selectOption('12')
  // The app finds it by itself, although it is made for a later day.
  await loseAnswer(page, 'news/create')
  await save(page)

  const [post] = stored(server, 'New menu')
  // The test leaves the days as the form presets them, and 12 hours add 12 / 24 to these three,
  // which gives 3.5. `createTime` is kept as a number, to be compared again after the edit.
  const plan = { createTime: post?.createTime, deactivate: 'time', deactivateTime: 3.5, readPublic: 2 }
  expect(post).toMatchObject(plan)
  // Stored times count seconds, while `Date.now()` counts milliseconds.
  expect(post?.createTime).toBeGreaterThan(Date.now() / 1000)
  const colleague = await phoneOf('reception')
  await colleague.getByRole('tab', { name: 'Notifications' }).click()
  await expect(colleague.getByText('New menu')).toHaveCount(0)

  await page.goto(`/#!/news/edit/${post?.ID}`)
  await expect(titleField(page)).toHaveValue('New menu')
  await titleField(page).fill('Our new menu')
  await save(page)
  // Arrays must match in length too, so the edit has changed the one post and not added a second.
  expect(stored(server, 'Our new menu')).toMatchObject([plan])
})

test('a handover that was put off as a draft goes out later, with the checklist of its template', async ({
  page,
  server,
}) => {
  // Has to come before the login loads the app, so that the app's timers run on this clock and can
  // be moved on below.
  await page.clock.install()
  await logIn(page, 'reception', '/handovers/create/1')
  await useTemplate(page, 'Front desk, end of shift')
  await expect(titleField(page)).toHaveValue('Front desk handover')
  await expect(page.getByText('With a checklist of 3 points')).toBeVisible()
  await titleField(page).fill('Handover to the night')
  // Forty seconds pass at once for the page, but not for the demo server, which keeps its own
  // clock.
  await page.clock.fastForward(40_000)
  await button(page, 'Back').click()
  // Given an array, the check wants exactly these buttons in this order, and none besides.
  await expect(topDialog(page).getByRole('button')).toHaveText(['Delete draft', 'Save draft', 'Stay'])
  await button(topDialog(page), 'Save draft').click()
  await expect(page.locator('.form-screen')).toHaveCount(0)
  expect(stored(server, 'Handover to the night')).toMatchObject([{ type: 'TEMPLATE', isDraft: true }])

  await page.goto('/#!/drafts')
  await page.getByText('Handover to the night').click()
  await expect(titleField(page)).toHaveValue('Handover to the night')
  await save(page)
  // A draft that stayed behind after sending would carry the same title and turn up in `others`.
  const [handover, ...others] = stored(server, 'Handover to the night')
  expect(others).toEqual([])
  // The type changes from `TEMPLATE` to an empty one on sending. Nobody picked recipients here, so
  // the group comes from the template and has outlasted the draft.
  expect(handover).toMatchObject({ type: '', recipients: { group: [GROUP.frontOffice] } })
  expect(checklistOf(server.demo, handover?.checklistID)?.quests).toHaveLength(3)
})

test('a second editor is warned, and a failed save keeps what was written', async ({
  page,
  server,
  phoneOf,
}) => {
  const [idea] = postsOf(server.demo, 'idea').filter(({ createrID }) => createrID === USER.reception)
  const address = `/ideas/edit/${idea?.ID}`
  await logIn(page, 'reception', address)
  await expect(titleField(page)).toHaveValue(idea?.title ?? '')
  // Asks from the manager's side whether the idea is locked. Without this wait, the manager could
  // open the form before the lock is there and get no warning.
  await expect.poll(() => isLocked(server.demo, 'idea', idea?.ID ?? 0, USER.manager)).toBe(1)

  const other = await phoneOf('manager')
  await other.goto(`/#!${address}`)
  // The form is then the first page, with none before it.
  await other.reload()
  await button(other.getByRole('dialog', { name: 'Post is already being edited' }), 'Cancel').click()
  await expect(other.locator('.form-screen')).toHaveCount(0)

  await titleField(page).fill('x'.repeat(300))
  await button(page, 'Save').click()
  await expect(
    page.getByText('The values are too long. Please check the highlighted areas.').first(),
  ).toBeVisible()
  await expect(titleField(page)).toHaveAttribute('aria-invalid', 'true')
  await titleField(page).fill('A better idea')
  await save(page)
  // The ID is that of the idea opened at the start, so the save after the refused one changed it
  // and created nothing new.
  expect(stored(server, 'A better idea')).toMatchObject([{ ID: idea?.ID }])
})

test('a handover to a large part of the hotel is confirmed first', async ({ page, server }) => {
  // Set before the login, so that the app meets these settings from the start. The low percentage
  // makes one group, Housekeeping, enough for the question.
  zubOf(server.demo, ZUB.city).handoverSettings = {
    allowRecipientMessage: 1,
    recipientpercentageforwarning: 5,
  }
  await logIn(page, 'manager', '/handovers/create/1')
  await titleField(page).fill('Fire drill')
  await text(page).fill('At ten.')
  await pick(page, 'Recipients', 'Housekeeping')
  await page.getByRole('radio', { name: 'Public' }).check()
  // A locator searches anew at each use. The first click unfolds a second button of the same name,
  // and the count waits for it, so that `last()` cannot hit the first one again.
  const readers = button(page, /^Other groups allowed to read/)
  await readers.click()
  await expect(readers).toHaveCount(2)
  await readers.last().click()
  await topDialog(page).getByText('Maintenance', { exact: true }).click()
  await button(topDialog(page), /^Done/).click()
  await button(page, 'More options').click()
  await page.getByRole('switch', { name: 'Recipients can edit' }).check()
  await button(page, 'Send').click()
  const question = page.getByRole('dialog', { name: 'Confirm recipients' })
  // The number is left open, so that a change to the demo hotel's staff does not break the test.
  await expect(question).toContainText(/reach out to \d+ users/)
  await button(question, 'Cancel').click()
  expect(stored(server, 'Fire drill')).toEqual([])
  // Nothing is filled in again, so this also shows that the form has outlasted the cancelled
  // question.
  await button(page, 'Send').click()
  await button(question, 'Send anyway').click()
  await expect(page.locator('.form-screen')).toHaveCount(0)
  expect(stored(server, 'Fire drill')).toMatchObject([
    { additionalReaders: [GROUP.maintenance], recipientEdit: true },
  ])
})

test('a checklist that asks for a handover gets one that names its origin', async ({ page, server }) => {
  const [inspection] = tasksOf(server.demo).filter(({ type }) => type === 'INSPECTION')
  const quest = checklistOf(server.demo, inspection?.checklistID)?.quests.find(
    (one) => one.quest === 'Lamps work',
  )
  // Changes the stored point in place, before the page loads it, and keeps the rest of its `meta`.
  // If no point was found, only a throwaway object changes, and the test fails later on the page.
  Object.assign(quest ?? {}, { meta: { ...quest?.meta, createEntry: 'handover' } })
  await logIn(page, 'manager', `/tasks/detail/${inspection?.taskID}/${inspection?.dayID}`)
  await button(page.getByRole('group', { name: 'Lamps work' }), 'Not OK').tap()

  await titleField(page).fill('Two lamps are out')
  await text(page).fill('Both stand by the window.')
  await pick(page, 'Recipients', 'Marek Novak')
  await page.getByRole('radio', { name: 'Private' }).check()
  await expect(page.getByText('Not public handover can always be read by')).toBeVisible()
  await save(page)
  await expect(page).toHaveURL(/handover\/detail/)
  const [handover] = stored(server, 'Two lamps are out')
  expect(handover).toMatchObject({ readPublic: 0, recipients: { user: [USER.technician] } })
  // No file was attached by hand, so the single hidden attachment is the link to the checklist
  // that the app added.
  expect(attachmentsOf(server.demo, handover?.poolID)).toMatchObject([
    { role: expect.stringContaining('/origin'), hidden: 1 },
  ])
})

test('the handover that a field of another form asks for fills the field, and leads back', async ({
  page,
  server,
}) => {
  const zub = zubOf(server.demo, ZUB.city)
  // Hides the imported `field` helper within this test.
  const field = { name: 'told', label: 'Tell the next shift', type: 'post', meta: { type: 'handover' } }
  // Puts new copies of the tools in place of the old, each with this field as its only additional
  // one.
  zub.tmTools = zub.tmTools?.map((tool) => ({ ...tool, additionalFields: [field] }))
  await logIn(page, 'manager', '/tmTool/complaints/create/1?type=TOOL1')
  await titleField(page).fill('Cold shower')
  await pick(page, 'Type', 'Billing')
  await button(page, 'Tell the next shift').click()

  // Both forms have a title field. Waiting for the text first makes sure that the handover is
  // open, or its title could overwrite "Cold shower".
  await expect(text(page)).toBeVisible()
  await titleField(page).fill('Look at the mixer')
  await text(page).fill('In room 12.')
  await pick(page, 'Recipients', 'Marek Novak')
  await page.getByRole('radio', { name: 'Public' }).check()
  await button(page, 'Send').click()
  await expect(titleField(page)).toHaveValue('Cold shower')
  await save(page)
  const [complaint] = tasksOf(server.demo).filter(({ title }) => title === 'Cold shower')
  // `Number` lets the field hold the ID as text or as a number. If either side is missing, `NaN`
  // meets `undefined` and the check fails.
  expect(Number(complaint?.additionalFields.told)).toBe(stored(server, 'Look at the mixer')[0]?.ID)
})
