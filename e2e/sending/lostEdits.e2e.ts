/*
 * Browser tests of edits to existing entries whose answer is lost, or cut off by the end of the
 * app, often while a colleague changes the same entry. A second save has to keep what the
 * colleague corrected, or ask before it replaces words that the member may not have read. Tables
 * of items yield the tests; a row holds a title, a function that finds the address in the demo
 * data, the endpoint to disturb and a function that works on the store. The colleague is played by
 * writing into the records of `server.demo`, so the moment of that write decides what is tested.
 * Once the app has ended, the test goes on with the page that `endApp` returns.
 */
import type { Page } from '@playwright/test'
import { articlesOf, currentOf, findArticle } from '../../demo-server/handbook/store'
import { USER } from '../../demo-server/hotel/ids'
import { isHidden, postsOf } from '../../demo-server/posts/store'
import type { Demo } from '../../demo-server/state'
import { assignRecipients, tasksOf } from '../../demo-server/tasks/store'
import { audience } from '../../demo-server/tasks/task'
import { templatesOf } from '../../demo-server/templates/store'
import { arrival, endApp, offer } from '../support/endApp'
import { button, heading, itemRow, topDialog } from '../support/locators'
import { hearOfLostAnswer, loseAnswer, loseRequest } from '../support/lostAnswer'
import { addressIn, article, item, post } from '../support/screens'
import { pick, save, stored, titleField } from '../support/taskForm'
import { expect, logIn, test } from '../support/test'

const SUITE = 'Prepare the suite for Mrs Lindqvist'

/**
 * The label of the main text differs between the kinds of item, so this accepts any of three
 * beginnings.
 */
const description = (page: Page) => page.getByRole('textbox', { name: /^(Description|Text|Content)/ })

const DRILL = 'Fire safety training'
const SENSORS = 'Motion sensors for the corridor lights'
const LOST = 'Lost property'
const SHIFT = 'Front desk, early to late shift'

/** What the server has of them, without the hidden items of drafts. */
const entries = {
  tasks: (demo: Demo) => tasksOf(demo).filter(({ isDraft }) => !isDraft),
  posts: (demo: Demo) => postsOf(demo).filter((one) => !isHidden(one)),
  // What `currentOf` picks stands for the article. It has to be the stored object, since `correct`
  // writes a title into it.
  articles: (demo: Demo) => articlesOf(demo).map(currentOf),
}

/** Every kind of item. */
const items = [
  ['a task', SUITE, item('/tasks/edit', SUITE, '/onlyMe'), 'tasks2/edit', entries.tasks],
  ['an appointment', DRILL, item('/calendar/edit', DRILL, '/onlyMe'), 'calendar2/edit', entries.tasks],
  ['an idea', SENSORS, post('/ideas/edit', SENSORS), 'ideas/save', entries.posts],
  ['an article', LOST, article(LOST, '/handbooks/edit'), 'article/change/*', entries.articles],
] as const

/** A colleague gives the entry of that title another one. */
function correct(all: readonly { title: string }[], title: string, corrected: string): void {
  // Takes the first match and changes it in place. Throwing here also tells a test that the
  // member's save has not arrived, since it looks for the title they have just sent.
  const found = all.find((one) => one.title === title)
  if (!found) throw new Error(`Nothing is called ${title}`)
  found.title = corrected
}

for (const [name, , address, endpoint, entriesOf] of items)
  for (const isEnded of [false, true])
    test(`what a colleague has corrected in ${name} after ${isEnded ? 'the end of the app' : 'a lost answer'} stays so`, async ({
      page,
      server,
    }) => {
      await logIn(page, 'manager', addressIn(server.demo, address))
      await titleField(page).fill('Ask the geust')
      await description(page).fill('She knows more')
      let form = page
      if (isEnded) {
        // The watch has to be set up before the tap, or the request could pass unnoticed.
        const arrived = arrival(page, endpoint)
        await button(page, 'Save').tap()
        const request = await arrived
        ;[form] = await Promise.all([endApp(page), request.abort()])
        correct(entriesOf(server.demo), 'Ask the geust', 'Ask the guest')
        await form.goto('/')
        await button(offer(form), 'Edit').tap()
        // The member's title was saved before the colleague corrected it, so the offered edit has
        // to come up with the correction.
        await expect(titleField(form)).toHaveValue('Ask the guest')
      } else {
        await loseAnswer(page, endpoint)
        await button(page, 'Save').tap()
        await hearOfLostAnswer(page)
        correct(entriesOf(server.demo), 'Ask the geust', 'Ask the guest')
      }
      // Only the text changes now. After a lost answer the form may still hold "Ask the geust",
      // and the save must not put that back over the correction.
      await description(form).fill('She knows more about it')
      await save(form)
      await expect(heading(form, 'Ask the guest')).toBeVisible()
      await expect(form.getByRole('main')).toContainText('She knows more about it')
    })

for (const isEnded of [false, true])
  test(`what a colleague has written is shown before it is replaced, where nobody can tell what they had read${isEnded ? ', also after the end of the app' : ''}`, async ({
    page,
    server,
  }) => {
    await logIn(page, 'manager', addressIn(server.demo, item('/tasks/edit', SUITE, '/onlyMe')))
    await titleField(page).fill('Ask the geust')
    await loseAnswer(page, 'tasks2/edit')
    await button(page, 'Save').tap()
    await hearOfLostAnswer(page)
    const [task] = stored(server, 'Ask the geust')
    // The member saves again without having seen this, and their form still says "Ask the geust".
    if (task) task.title = 'Ask the guest'
    const form = isEnded ? await endApp(page) : page
    if (isEnded) await form.goto('/')
    if (isEnded) await button(offer(form), 'Edit').tap()
    // The first round declines, the second agrees. Each begins by checking that the colleague's
    // title is still there, so "Cancel" must write nothing, and the question has to come again at
    // the next save.
    for (const answer of ['Cancel', 'Overwrite']) {
      expect(task?.title).toBe('Ask the guest')
      await button(form, 'Save').tap()
      await expect(topDialog(form)).toContainText('“Title: Ask the guest”')
      await expect(topDialog(form)).toContainText('There was another response in the meantime.')
      await button(topDialog(form), answer).tap()
      // Whoever goes on elsewhere has not agreed to that.
      if (answer === 'Cancel') await description(form).fill('She has read it')
    }
    await expect(heading(form, 'Ask the geust')).toBeVisible()
    expect(task?.title).toBe('Ask the geust')
  })

test('whoever has written in the same paragraph as a colleague reads their words before replacing them', async ({
  page,
  server,
}) => {
  await logIn(page, 'manager', addressIn(server.demo, post('/handovers/edit', SHIFT)))
  await expect(description(page)).toContainText('the blue box.')
  await description(page).press('Control+End')
  await page.keyboard.type(' Call the florist.')
  const handover = postsOf(server.demo).find(({ title }) => title === SHIFT)
  const [before = ''] = [handover?.text]
  // Written after the form has loaded, so the member's text lacks it. Both sentences go directly
  // after "blue box.", which leaves no order in which they could be joined without a decision.
  if (handover) handover.text = before.replace('blue box.', 'blue box. The safe is open.')
  await button(page, 'Save').tap()
  await expect(topDialog(page)).toContainText('The safe is open.”')
  expect(handover?.text).toContain('The safe is open.')
  await button(topDialog(page), 'Overwrite').tap()
  await expect(heading(page, SHIFT)).toBeVisible()
  // "Overwrite" replaces the paragraph by the member's: their sentence is there, that of the
  // colleague is gone.
  expect(handover?.text).toBe(before.replace('blue box.', 'blue box. Call the florist.'))
})

/** Both are for their technician, who may edit them for that alone. */
const entrusted = [
  [SUITE, item('/tasks/edit', SUITE, '/onlyMe'), 'tasks2/edit', entrustTask],
  [SHIFT, post('/handovers/edit', SHIFT), 'handover/change/*', entrustHandover],
] as const

function entrustTask(demo: Demo): void {
  for (const task of tasksOf(demo).filter(({ title }) => title === SUITE)) {
    task.options.recipientEdit = true
    task.realRecipients = audience([USER.technician])
    assignRecipients(demo, task)
  }
}

function entrustHandover(demo: Demo): void {
  const handover = postsOf(demo).find(({ title }) => title === SHIFT)
  // If there is no such handover, the values go to an object that nobody keeps, and the function
  // changes nothing.
  Object.assign(handover ?? {}, { recipientEdit: true, recipients: audience([USER.technician]) })
}

for (const [title, address, endpoint, entrust] of entrusted)
  test(`whoever has passed "${title}" on, and with it their right to edit it, sees it saved after a lost answer`, async ({
    page,
    server: { demo },
  }) => {
    entrust(demo)
    await logIn(page, 'technician', addressIn(demo, address))
    // The technician may edit only as a recipient. The first save takes them off the list, so by
    // the second one they have lost the right, although their edit is stored.
    await button(page, 'Remove Marek Novak').tap()
    await pick(page, 'Recipients', 'Amara Okafor')
    await loseAnswer(page, endpoint)
    await button(page, 'Save').tap()
    await hearOfLostAnswer(page)
    await save(page)
    await expect(heading(page, title)).toBeVisible()
    await expect(page.getByRole('main')).toContainText('Amara Okafor')
    await expect(page.getByRole('dialog')).toHaveCount(0)
  })

test('an edit that never arrived is not called saved once its member may not edit any more', async ({
  page,
  server: { demo },
}) => {
  entrustTask(demo)
  await logIn(page, 'technician', addressIn(demo, item('/tasks/edit', SUITE, '/onlyMe')))
  await description(page).fill('Ask for her pillow')
  await loseRequest(page, 'tasks2/edit')
  await button(page, 'Save').tap()
  await hearOfLostAnswer(page)
  // The counterpart of the test before: the right is gone here as well, but the request never
  // arrived, so a refusal must not be read as a sign that the edit was saved.
  for (const task of tasksOf(demo)) task.options.recipientEdit = false
  const told = page.waitForEvent('dialog')
  // Not awaited yet, because the tap may not finish while the native dialog is open. The alert is
  // caught first, then accepted together with the end of the tap.
  const saving = button(page, 'Save').tap()
  const alert = await told
  expect(alert.message()).toContain('Sorry, saving the entry failed.')
  await Promise.all([saving, alert.accept()])
  // The form keeps the words, so the member can still copy them.
  await expect(description(page)).toHaveText('Ask for her pillow')
})

async function writeVersion(page: Page, title: string): Promise<void> {
  await titleField(page).fill(title)
  await page.getByRole('radio', { name: 'New version' }).check()
  await page.getByRole('textbox', { name: 'Please comment about your changes' }).fill('The new name')
}

for (const isEnded of [false, true])
  test(`the next version of an article is not taken for the one before${isEnded ? ', also after the end of the app' : ''}`, async ({
    page,
    server,
  }) => {
    const address = article(LOST, '/handbooks/edit')(server.demo)
    const titles = () =>
      findArticle(server.demo, Number(address.split('/').at(-1)))?.versions.map(({ title }) => title)
    const before = titles() ?? []
    await logIn(page, 'manager', address)
    await writeVersion(page, 'Lost and found')
    await button(page, 'Save').tap()
    await expect(heading(page, 'Lost and found')).toBeVisible()

    await page.goto(`/#!${address}`)
    await writeVersion(page, 'Lost things')
    // This version does not arrive, so the newest one on the server is "Lost and found", by the
    // same member and with the same comment. If the app took that for the lost one, "Lost things"
    // would never be stored.
    await loseRequest(page, 'article/change/*')
    await button(page, 'Save').tap()
    await hearOfLostAnswer(page)
    const form = isEnded ? await endApp(page) : page
    if (isEnded) {
      await form.goto('/')
      await button(offer(form), 'Edit').tap()
    }
    await button(form, 'Save').tap()
    await expect(heading(form, 'Lost things')).toBeVisible()
    // The order counts too: the two new versions follow the old ones, each of them once.
    expect(titles()).toEqual([...before, 'Lost and found', 'Lost things'])
  })

/** Puts the edit off as a draft, and opens that. */
async function continueDraft(page: Page, title: string): Promise<void> {
  // Moves the installed clock of the page, so a caller has to call `page.clock.install` before.
  await page.clock.fastForward(40_000)
  await button(page, 'Back').tap()
  await button(topDialog(page), 'Save draft').tap()
  await expect(titleField(page)).toHaveCount(0)
  await page.goto('/#!/drafts')
  await itemRow(page, title).tap()
}

test('what a colleague corrects while the draft of an edit is open stays so', async ({ page, server }) => {
  await page.clock.install()
  await logIn(page, 'manager', addressIn(server.demo, item('/tasks/edit', SUITE, '/onlyMe')))
  await description(page).fill('Ask for her pillow')
  await continueDraft(page, SUITE)
  await expect(description(page)).toHaveText('Ask for her pillow')
  // The form was filled before this and still holds the old title. As the member has changed only
  // the description, the save must leave the title alone.
  correct(entries.tasks(server.demo), SUITE, 'Corrected')
  await save(page)
  await expect(heading(page, 'Corrected')).toBeVisible()
  await expect(page.getByRole('main')).toContainText('Ask for her pillow')
})

for (const [name, title, address, endpoint, entriesOf] of items)
  for (const isContinued of [false, true])
    test(`an edit of ${name} with ${isContinued ? 'a continued' : 'an automatic'} draft, whose answer the end of the app has cut off, changes it`, async ({
      page,
      server,
    }) => {
      // Hidden items of drafts are not in this number, so it can be compared at the end although a
      // draft is made in between.
      const count = entriesOf(server.demo).length
      await page.clock.install()
      await logIn(page, 'manager', addressIn(server.demo, address))
      await description(page).fill('Ask for her pillow')
      if (isContinued) await continueDraft(page, title)
      else {
        // Listened for from before the jumps of the clock, 61 seconds in all, during which the app
        // saves the draft by itself.
        const drafted = page.waitForResponse('**/templates/editTemplate_*')
        await page.clock.fastForward(30_000)
        await titleField(page).click()
        await page.clock.fastForward(31_000)
        await drafted
      }
      await expect(description(page)).toHaveText('Ask for her pillow')
      // The server counts in seconds.
      const draft = [...templatesOf(server.demo).records.values()].at(-1)
      // Waits in real time, as the clock of the test process was not replaced. A draft of second
      // 100 lets the test go on at second 102, so the edit is saved in a clearly later second than
      // its draft.
      await expect.poll(() => Math.floor(Date.now() / 1000)).toBeGreaterThan((draft?.createTime ?? 0) + 1)
      const arrived = arrival(page, endpoint)
      await button(page, 'Save').tap()
      const request = await arrived
      const [next] = await Promise.all([endApp(page), request.abort()])
      correct(entriesOf(server.demo), title, 'Corrected')

      await next.goto('/#!/drafts')
      await itemRow(next, title).tap()
      await expect(description(next)).toHaveText('Ask for her pillow')
      // The entry is newer than the draft, but through the member's own edit. That must not be
      // reported to them as a change by somebody else.
      await expect(next.getByRole('main')).not.toContainText('The original has changed')
      await description(next).fill('Ask for her pillows')
      await save(next)
      await expect(heading(next, 'Corrected')).toBeVisible()
      await expect(next.getByRole('main')).toContainText('Ask for her pillows')
      // The continued draft changed the entry that it came from and did not create another.
      expect(entriesOf(server.demo)).toHaveLength(count)
    })
