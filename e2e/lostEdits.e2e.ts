/*
 * Edits items whose save reaches the demo server while its answer does not reach the app, because
 * the answer is lost or the app ends at that moment. Before the next save most tests change the
 * stored title directly, as a colleague would, and then check what is kept, asked or replaced. One
 * test loses the request instead, so that nothing is stored by the first try. Where the app has
 * ended, endApp returns the page that takes over, and the later steps have to use that one.
 */
import type { Page } from '@playwright/test'
import { articlesOf, findArticle } from '../demo-server/handbook/store'
import { postsOf } from '../demo-server/posts/store'
import type { Demo } from '../demo-server/state'
import { tasksOf } from '../demo-server/tasks/store'
import { arrival, endApp, offer } from './support/endApp'
import { button, heading, itemRow, topDialog } from './support/locators'
import { hearOfLostAnswer, loseAnswer, loseRequest } from './support/lostAnswer'
import { addressIn, article, item, post } from './support/screens'
import { save, stored, titleField } from './support/taskForm'
import { expect, logIn, test } from './support/test'

const SUITE = 'Prepare the suite for Mrs Lindqvist'

/**
 * The forms label this field differently. The pattern is tied to the beginning only, so a label
 * may go on after the word.
 */
const description = (page: Page) => page.getByRole('textbox', { name: /^(Description|Text|Content)/ })

/**
 * An article keeps its titles in its versions. Flattened, they can be searched by title just like
 * tasks and posts.
 */
const versionsOf = (demo: Demo) => articlesOf(demo).flatMap(({ versions }) => versions)

/** Every kind of item, and where the server keeps what it says. */
const items = [
  ['a task', item('/tasks/edit', SUITE, '/onlyMe'), 'tasks2/edit', tasksOf],
  ['an appointment', item('/calendar/edit', 'Fire safety training', '/onlyMe'), 'calendar2/edit', tasksOf],
  ['an idea', post('/ideas/edit', 'Motion sensors for the corridor lights'), 'ideas/save', postsOf],
  ['an article', article('Lost property', '/handbooks/edit'), 'article/change/*', versionsOf],
] as const

for (const [name, address, endpoint, titlesOf] of items)
  for (const isEnded of [false, true])
    test(`what a colleague has corrected in ${name} after ${isEnded ? 'the end of the app' : 'a lost answer'} stays so`, async ({
      page,
      server,
    }) => {
      // Returns undefined if no record has the expected title, so the expectation around it also
      // proves that the first save was stored although the app never heard so.
      const correct = (now: string, corrected: string) => {
        const found = titlesOf(server.demo).find(({ title }) => title === now)
        if (found) found.title = corrected
        return found?.title
      }
      await logIn(page, 'manager', addressIn(server.demo, address))
      await titleField(page).fill('Ask the geust')
      await description(page).fill('She knows more')
      let form = page
      if (isEnded) {
        // The wait for the request is set up before the tap, otherwise a quick request could pass
        // unnoticed.
        const arrived = arrival(page, endpoint)
        await button(page, 'Save').tap()
        // By now the server has stored the edit, as the search for "Ask the geust" below relies
        // on. The app ends and the request is aborted together, so that no answer gets through in
        // between.
        const request = await arrived
        ;[form] = await Promise.all([endApp(page), request.abort()])
        expect(correct('Ask the geust', 'Ask the guest')).toBe('Ask the guest')
        await form.goto('/')
        await button(offer(form), 'Edit').tap()
        // The form that is opened again has to start from the corrected title, not from the one
        // the app had kept.
        await expect(titleField(form)).toHaveValue('Ask the guest')
      } else {
        await loseAnswer(page, endpoint)
        await button(page, 'Save').tap()
        await hearOfLostAnswer(page)
        expect(correct('Ask the geust', 'Ask the guest')).toBe('Ask the guest')
      }
      // Only the description changes after the correction. In the app that went on, the title was
      // last typed as "Ask the geust", and saving must not bring that back.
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
    // This is the server's own record, so reading its title later shows what has been stored by
    // then.
    const [task] = stored(server, 'Ask the geust')
    if (task) task.title = 'Ask the guest'
    const form = isEnded ? await endApp(page) : page
    if (isEnded) await form.goto('/')
    // Both ways lead to the same notice: the app that went on saves again, the one that was
    // started again takes up its offered edit.
    await button(isEnded ? offer(form) : form, isEnded ? 'Edit' : 'Save').tap()
    await expect(topDialog(form)).toContainText('“Ask the guest”')
    await expect(topDialog(form)).toContainText('There was another response in the meantime.')
    await button(topDialog(form), 'OK').tap()
    // The OK only closes the notice and writes nothing. It takes the save after it, made with the
    // colleague's title known, to replace "Ask the guest".
    expect(task?.title).toBe('Ask the guest')
    await save(form)
    expect(task?.title).toBe('Ask the geust')
  })

/**
 * Fills in the form but does not save, so that a caller can first arrange for the request to get
 * lost.
 */
async function writeVersion(page: Page, title: string): Promise<void> {
  await titleField(page).fill(title)
  await page.getByRole('radio', { name: 'New version' }).check()
  await page.getByRole('textbox', { name: 'Please comment about your changes' }).fill('The new name')
}

test('the next version of an article is not taken for the one before', async ({ page, server }) => {
  const address = article('Lost property', '/handbooks/edit')(server.demo)
  const titles = () =>
    findArticle(server.demo, Number(address.split('/').at(-1)))?.versions.map(({ title }) => title)
  // A list of its own, made by map, so versions that are added later do not appear in it.
  const before = titles() ?? []
  await logIn(page, 'manager', address)
  await writeVersion(page, 'Lost and found')
  await button(page, 'Save').tap()
  await expect(heading(page, 'Lost and found')).toBeVisible()

  await page.goto(`/#!${address}`)
  await writeVersion(page, 'Lost things')
  // Here the request itself is lost, so the newest stored version is still "Lost and found" when
  // the app tries again. Taking that one for the version just sent would drop "Lost things".
  await loseRequest(page, 'article/change/*')
  await button(page, 'Save').tap()
  await hearOfLostAnswer(page)
  await button(page, 'Save').tap()
  await expect(heading(page, 'Lost things')).toBeVisible()
  // The exact list shows that each save has added one version, in order, with nothing doubled or
  // left out.
  expect(titles()).toEqual([...before, 'Lost and found', 'Lost things'])
})

for (const isContinued of [false, true])
  test(`${isContinued ? 'a continued draft of an edit' : 'an edit with a draft'}, whose answer the end of the app has cut off, changes its item`, async ({
    page,
    server,
  }) => {
    await page.clock.install()
    await logIn(page, 'manager', addressIn(server.demo, item('/tasks/edit', SUITE, '/onlyMe')))
    await description(page).fill('Ask for her pillow')
    if (isContinued) {
      await page.clock.fastForward(40_000)
      await button(page, 'Back').tap()
      await button(topDialog(page), 'Save draft').tap()
      await expect(titleField(page)).toHaveCount(0)
      await page.goto('/#!/drafts')
      await itemRow(page, SUITE).tap()
    } else {
      // Awaited from before the clock moves, because the draft may be saved during either jump.
      // The two jumps make 61 seconds, with a touch of the form in between.
      const drafted = page.waitForResponse('**/templates/editTemplate_*')
      await page.clock.fastForward(30_000)
      await titleField(page).click()
      await page.clock.fastForward(31_000)
      await drafted
    }
    await expect(description(page)).toHaveText('Ask for her pillow')
    // The server counts in seconds.
    const [{ createTime } = { createTime: 0 }] = stored(server, SUITE).filter(({ isDraft }) => isDraft)
    // Date.now belongs to the test process, which page.clock does not change, so this waits in
    // real time. A draft created at second 100 lets the save go ahead from second 102, clearly
    // later than the draft.
    await expect.poll(() => Math.floor(Date.now() / 1000)).toBeGreaterThan(createTime + 1)
    const arrived = arrival(page, 'tasks2/edit')
    await button(page, 'Save').tap()
    const request = await arrived
    const [next] = await Promise.all([endApp(page), request.abort()])
    // The draft and its item bear the same title, and isDraft tells them apart. Only the item is
    // renamed.
    const [task] = stored(server, SUITE).filter(({ isDraft }) => !isDraft)
    if (task) task.title = 'Prepare the corner suite'

    await next.goto('/#!/drafts')
    await itemRow(next, SUITE).tap()
    await expect(description(next)).toHaveText('Ask for her pillow')
    // The item has changed since the draft was made, through the save that was cut off and through
    // the new title. Neither may be held against the member's own draft.
    await expect(next.getByRole('main')).not.toContainText('The original has changed')
    await description(next).fill('Ask for her pillows')
    await save(next)
    await expect(heading(next, 'Prepare the corner suite')).toBeVisible()
    await expect(next.getByRole('main')).toContainText('Ask for her pillows')
    // No item may bear the old title any more: the save has neither created a second task nor
    // undone the colleague's rename.
    expect(stored(server, SUITE).filter(({ isDraft }) => !isDraft)).toEqual([])
  })
