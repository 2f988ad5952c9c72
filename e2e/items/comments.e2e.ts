/*
 * Exercises comments from the form to the thread: writing, replying, editing, deleting, drafts,
 * translation, reports and blocking. Most tests log in as the manager, act through the small
 * helpers below and read the result from the articles in the list. Trouble is staged by holding,
 * aborting or refusing requests, and each interception is set up before the tap that sends. Where
 * the app ends in mid-request, the test first awaits that request, then ends the app and aborts
 * together, and goes on in the page that endApp returns.
 */
import type { Page } from '@playwright/test'
import { addComment, threadOf } from '../../demo-server/comments/store'
import { addPicture } from '../../demo-server/files/store'
import { memberOf } from '../../demo-server/hotel/hotel'
import { USER } from '../../demo-server/hotel/ids'
import { inboxOf } from '../../demo-server/notifications/notify'
import { removeTask, tasksOf } from '../../demo-server/tasks/store'
import { createPool } from '../../demo-server/uploads/pools'
import { arrival, endApp, offer } from '../support/endApp'
import { holdNext } from '../support/holdNext'
import { button, commentForm, topDialog } from '../support/locators'
import { hearOfLostAnswer, loseAnswer } from '../support/lostAnswer'
import { attachPhone } from '../support/phone/fakePhone'
import { addressIn, post } from '../support/screens'
import { photo } from '../support/taskForm'
import { expect, expectAccessible, logIn, test } from '../support/test'

/**
 * The bare route: logIn takes it as it is, while goto needs "/#!" in front. Its comments are in
 * the thread 'task:10008', which some tests fill directly.
 */
const REPAIR = '/repair/detail/8/0'
/**
 * Base64 of the picture that pastePicture puts in. It loads one pixel wide, which the naturalWidth
 * checks rely on: a picture that fails to load has a width of 0.
 */
const DOT = 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg=='

/**
 * A locator looks the element up anew at each use, so this holds across reloads and while the form
 * changes between comment, reply and edit.
 */
const field = (page: Page) => commentForm(page).getByRole('textbox')
/**
 * The text matches as a substring regardless of case, so it has to fit one article only, or
 * Playwright refuses to act on it.
 */
const comment = (page: Page, text: string) =>
  page.getByRole('listitem').getByRole('article').filter({ hasText: text })

/**
 * Opens the menu of the one comment that has the text. The dialog is found by its name, so that
 * the option is not sought elsewhere on the page.
 */
async function choose(page: Page, text: string, option: string): Promise<void> {
  await button(comment(page, text), 'Comment options').tap()
  await button(page.getByRole('dialog', { name: 'Comment options' }), option).tap()
}

/**
 * Sends a paste event built by hand. The browser inserts nothing for such an event, so the picture
 * can only come from the app's own handler. The final wait makes sure that it has loaded before
 * the caller goes on.
 */
async function pastePicture(page: Page): Promise<void> {
  // The function runs in the page and cannot see DOT, which is why the text is handed in as an
  // argument.
  await field(page).evaluate((element, png) => {
    const clipboardData = new DataTransfer()
    const bytes = Uint8Array.from(atob(png), (character) => character.charCodeAt(0))
    clipboardData.items.add(new File([bytes], 'shot.png', { type: 'image/png' }))
    element.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  }, DOT)
  await expect(field(page).locator('img')).toHaveJSProperty('naturalWidth', 1)
}

test('a comment with a mention, a picture and a file is written, answered, edited and deleted', async ({
  page,
  phoneOf,
  server,
}) => {
  await logIn(page, 'manager', REPAIR)
  await field(page).tap()
  await page.keyboard.type('Order the valve @Amara')
  await page.getByRole('option', { name: /Amara Okafor/ }).tap()
  await pastePicture(page)
  await button(commentForm(page), 'Add attachment').tap()
  // The wait starts before the tap and is awaited after it: started later it could miss the event,
  // and awaited here it would block the tap.
  const chooser = page.waitForEvent('filechooser')
  await button(topDialog(page), 'Upload file').tap()
  await (await chooser).setFiles({ name: 'parts.csv', mimeType: 'text/csv', buffer: Buffer.from('valve;1') })
  // The button to remove the file shows that the form has taken it up before the comment is sent.
  await expect(commentForm(page).getByRole('button', { name: /(Remove|Delete) parts/ })).toBeVisible()
  await expectAccessible(page)
  await button(commentForm(page), 'Comment').tap()

  // Looked up again at each use, so it also finds the comment after the edit, and finds nothing
  // once it is deleted.
  const written = comment(page, 'Order the valve')
  await expect(written.getByRole('link', { name: '@Amara Okafor' })).toBeVisible()
  await expect(written.locator('.rich-text img')).toHaveJSProperty('naturalWidth', 1)
  await expect(written.getByText('parts.csv')).toBeVisible()
  await expect(field(page)).toHaveText('')
  // Takes the last entry of the inbox. One comment tells people different things: the attendant
  // hears of a mention, reception of a new comment.
  const toldTo = (userID: number) => inboxOf(server.demo, userID).at(-1)
  expect(toldTo(USER.attendant)).toMatchObject({ actionType: 'commentMention', item: { itemID: 10_008 } })
  expect(toldTo(USER.reception)).toMatchObject({ actionType: 'addComment', item: { itemID: 10_008 } })

  const colleague = await phoneOf('technician')
  await colleague.goto(`/#!${REPAIR}`)
  await button(colleague, 'Show 1 earlier comment').click()
  await expect(comment(colleague, 'The guest is out')).toBeVisible()
  await button(comment(colleague, 'Order the valve'), 'Reply').click()
  // Keys go to whatever has the focus, so the typing below depends on Reply having moved it to the
  // field.
  await expect(field(colleague)).toBeFocused()
  await colleague.keyboard.type('It is on its way')
  await colleague.keyboard.press('Control+Enter')
  await expect(comment(colleague, 'It is on its way')).toBeVisible()

  await choose(page, 'Order the valve', 'Edit')
  await expect(field(page)).toBeFocused()
  // The leading space shows where the caret is expected: behind the words that are already there.
  await page.keyboard.type(' today')
  await button(commentForm(page), 'Save').tap()
  await expect(written).toContainText('today')
  // Editing the words must leave the picture and the file as they were.
  await expect(written.locator('.rich-text img')).toHaveJSProperty('naturalWidth', 1)
  await expect(written.getByText('parts.csv')).toBeVisible()
  await expect(comment(page, 'It is on its way')).toContainText('New')

  await button(comment(page, 'It is on its way'), 'Reply').tap()
  await expect(field(page)).toHaveText('@Marek Novak')
  await page.keyboard.type('Splendid')
  await button(commentForm(page), 'Reply').tap()
  await expect(comment(page, 'Splendid')).toContainText('@Marek Novak Splendid')

  // The app finds out by itself that it is deleted.
  await loseAnswer(page, '*/comments/delete')
  await choose(page, 'Order the valve', 'Delete')
  await button(page.getByRole('dialog', { name: 'Confirmation' }), 'Delete').tap()
  // The deleted comment leaves a placeholder in its list item, so that the answers to it keep
  // their place. The array asks for both of them in this order.
  const conversation = page.getByRole('listitem').filter({ hasText: 'Deleted comment' })
  await expect(conversation.getByRole('article')).toContainText(['It is on its way', 'Splendid'])
  await expect(written).toHaveCount(0)
  // Though its answer was lost, the deletion counts as done, with no dialog left to close.
  await expect(topDialog(page)).toBeHidden()
})

test('the caret comes behind a picture that is tapped, and the picture leaves the text with its file', async ({
  page,
}) => {
  await logIn(page, 'manager', REPAIR)
  await field(page).tap()
  await page.keyboard.type('It leaks ')
  await pastePicture(page)
  // Takes away focus and selection, so that the caret can only come from the tap on the picture.
  await field(page).evaluate((element) => {
    element.blur()
    getSelection()?.removeAllRanges()
  })
  await field(page).locator('img').tap()
  await page.keyboard.insertText('here')
  // The picture adds no text of its own. A caret at the start would have given "hereIt leaks".
  await expect(field(page)).toHaveText('It leaks here')
  await commentForm(page)
    .getByRole('button', { name: /^Remove/ })
    .tap()
  await expect(field(page).locator('img')).toHaveCount(0)
  // Removing the attachment takes its picture out of the field but leaves the words on both sides.
  await expect(field(page)).toHaveText('It leaks here')
})

test('what is being read stays in sight when earlier comments come in above it', async ({ page, server }) => {
  const thread = threadOf(server.demo, 'task:10008')
  // One pool with one picture serves all fifteen notes, so each of them brings a picture into the
  // space above.
  const filePoolID = createPool(server.demo, [addPicture(server.demo, 'Valve')])
  for (let count = 1; count <= 15; count++) {
    // The full stop matters: comment() matches substrings, and "Note 1" alone would also find
    // "Note 10." to "Note 15.".
    const text = `Note ${count}.`
    // Creation times from 1 to 15 put the notes in order and ahead of comments with present-day
    // times, so they are the earlier ones.
    addComment(server.demo, thread, { createrID: USER.technician, createTime: count, text, filePoolID })
  }
  await logIn(page, 'manager', REPAIR)
  const first = page.getByRole('listitem').getByRole('article').first()
  await first.scrollIntoViewIfNeeded()
  // The locator for the first article would mean another one as soon as older comments come in
  // above, so this one is pinned by its ID beforehand.
  const ID = await first.getAttribute('data-comment')
  const read = page.locator(`[data-comment="${ID}"]`)
  const count = await page.getByRole('article').count()
  await button(page, /^Show \d+ earlier comments/).tap()
  // Waits until articles have been added; otherwise the next check would pass before anything
  // could have moved.
  await expect.poll(() => page.getByRole('article').count()).toBeGreaterThan(count)
  await expect(read).toBeInViewport()
  await expect(comment(page, 'Note 1.')).not.toBeInViewport()
})

test('a note about somebody who is mentioned goes with the comment', async ({ page }) => {
  await logIn(page, 'manager', REPAIR)
  const note = page.getByText(/Sofia Marchetti: Absent from/)
  await field(page).tap()
  await page.keyboard.type('Please ask @Sofia')
  await page.getByRole('option', { name: /Sofia Marchetti/ }).tap()
  await expect(note).toBeVisible()
  await button(commentForm(page), 'Comment').tap()
  await expect(comment(page, 'Please ask')).toBeVisible()
  // The note has to leave the form and must not turn up elsewhere on the page either.
  await expect(note).toHaveCount(0)
})

test('an unsent comment leaves the next step within reach once the keyboard has closed', async ({ page }) => {
  await logIn(page, 'technician', REPAIR)
  await field(page).tap()
  await page.keyboard.type('After lunch')
  // While the field is in use, the button for the next step is out of the way; the rest of the
  // test is about its return.
  await expect(button(page, 'Complete')).toBeHidden()
  // As the phone's Back does it: the focus stays.
  await page.setViewportSize({ width: 390, height: 500 })
  // Two changes of size in one frame are none.
  await page.evaluate(() => new Promise((draw) => requestAnimationFrame(() => requestAnimationFrame(draw))))
  // The height goes from 500 back to 844 with the field still focused, so the app has to go by the
  // size and not by a blur.
  await page.setViewportSize({ width: 390, height: 844 })
  // A trial tap checks that the button is visible, stable and not covered, but does not press it.
  // The task stays open, so the same check can be made again in other scroll positions.
  await button(page, 'Complete').tap({ trial: true })
  await page.mouse.wheel(0, -5000)
  await button(page, 'Complete').tap({ trial: true })
  await expect(field(page)).toBeInViewport()
  // Where the comments just begin, the field has no room above the bar.
  await page.getByRole('heading', { name: 'Comments' }).evaluate((heading) => {
    // Leaves the heading 40 pixels above the lower edge of the view. With the heading at 1000 and
    // the edge at 800, it scrolls by 1000 - 800 + 40 = 240, which puts the heading at 760.
    const view = document.getElementById('view')
    view?.scrollBy(0, heading.getBoundingClientRect().top - view.getBoundingClientRect().bottom + 40)
  })
  await button(page, 'Complete').tap({ trial: true })
})

test('while a comment is on its way, the next one and a reply can be written, and neither is lost', async ({
  page,
}) => {
  await logIn(page, 'manager', REPAIR)
  // A proper answer that says no, unlike an aborted request, which leaves open what the server
  // did.
  const refusal = { json: { success: false, error: 'Not now.' } }
  // The handler decides what the held request gets on release, here the refusal. It applies to one
  // request, so sending again further down goes through.
  const request = await holdNext(page, '**/comments/create', (route) => route.fulfill(refusal))
  await field(page).fill('Order the valve')
  await button(commentForm(page), 'Comment').tap()
  // Until the answer comes, the comment is shown as a status inside the form, which leaves the
  // field free for the next one.
  await expect(commentForm(page).getByRole('status')).toContainText('Order the valve')
  await button(comment(page, 'The guest is out'), 'Reply').tap()
  await expect(commentForm(page)).toContainText('Reply to Jonas Weller')
  await page.keyboard.type('Take the master key')
  await request.release()
  await expect(topDialog(page)).toContainText('Not now.')
  await expect(topDialog(page)).toHaveAccessibleName('Unsaved comment')
  // Brings the refused comment back into the field, and the half-written reply steps aside for it.
  await button(topDialog(page), 'Edit').tap()
  // What is being written there waits.
  await expect(field(page)).toHaveText('Order the valve')
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await button(commentForm(page), 'Comment').tap()
  await expect(comment(page, 'Order the valve')).toBeVisible()
  // Once the comment is sent, the reply returns by itself, still as a reply: the button below is
  // Reply again.
  await expect(field(page)).toHaveText('Take the master key')
  await button(commentForm(page), 'Reply').tap()
  await expect(comment(page, 'Take the master key')).toBeVisible()
  await expect(field(page)).toHaveText('')
})

test('a comment that is edited or answered gives way only if its author agrees', async ({ page }) => {
  await logIn(page, 'manager', REPAIR)
  await button(comment(page, 'The guest is out'), 'Reply').tap()
  await page.keyboard.type('Take the master key')
  await button(commentForm(page), 'Cancel').tap()
  // Cancels the cancelling. The reply must still be there with its words, because the next tap
  // sends it.
  await button(topDialog(page), 'Cancel').tap()
  await button(commentForm(page), 'Reply').tap()

  await choose(page, 'Take the master key', 'Edit')
  await page.keyboard.type(' from Jonas')
  // With no handler given, the request is merely delayed, and the save succeeds after its release.
  const request = await holdNext(page, '**/comments/saveComment')
  await button(commentForm(page), 'Save').tap()
  await choose(page, 'Take the master key', 'Edit')
  // The first save is still on its way, so the field has to start from the words just written, not
  // from the older text on the server.
  await expect(field(page)).toHaveText('Take the master key from Jonas')
  await page.keyboard.type(' Weller')
  await request.release()
  await button(commentForm(page), 'Save').tap()
  // Both edits have to be in the result: "Take the master key", " from Jonas" and " Weller".
  await expect(comment(page, 'Take the master key from Jonas Weller')).toBeVisible()
})

test('a reply takes the place of a comment that has come back only if its author agrees, and no draft gets lost', async ({
  page,
}) => {
  await logIn(page, 'manager', REPAIR)
  await field(page).fill('Order the valve')
  const refusal = { json: { success: false, error: 'Not now.' } }
  const request = await holdNext(page, '**/comments/create', (route) => route.fulfill(refusal))
  await button(commentForm(page), 'Comment').tap()
  // Written while the first comment is on its way, so two texts now compete for one field.
  await field(page).fill('After lunch')
  await request.release()
  await button(topDialog(page), 'Edit').tap()
  await expect(field(page)).toHaveText('Order the valve')
  await button(comment(page, 'The guest is out'), 'Reply').tap()
  // Discards the comment that came back, not the waiting "After lunch", which has to reappear once
  // the reply is cancelled.
  await button(topDialog(page), 'Discard').tap()
  await expect(commentForm(page)).toContainText('Reply to Jonas Weller')
  await expect(field(page)).toHaveText('')
  await button(commentForm(page), 'Cancel').tap()
  await expect(field(page)).toHaveText('After lunch')
})

test('the words for an entry that has been deleted meanwhile can be copied', async ({ page, server }) => {
  await logIn(page, 'manager', REPAIR)
  await field(page).fill('Order the valve')
  // The wait is set up before the tap, so that the request cannot slip past it.
  const arrived = arrival(page, 'comments/create')
  await button(commentForm(page), 'Comment').tap()
  const request = await arrived
  // Both start together. Aborting first would give the running app time to deal with the failure
  // itself, whereas the next start is meant to do so.
  const [next] = await Promise.all([endApp(page), request.abort()])
  // Removed between the two runs of the app, so the comment that the next page offers has lost its
  // entry. The filter makes a new array, so removing tasks does not disturb the loop.
  for (const task of tasksOf(server.demo).filter(({ title }) => title === 'Air conditioning does not cool'))
    removeTask(server.demo, task)
  await next.goto('/')
  await button(offer(next), 'Edit').tap()
  // The entry closes by itself, and nobody is asked whether to leave it.
  await button(offer(next), 'Show').tap()
  // With no entry left to write in, the words have to remain readable in the dialog.
  await expect(topDialog(next)).toContainText('Order the valve')
})

test('a message to a guest whose answer was lost stays with the guest, and goes out once', async ({
  page,
  server,
}) => {
  // The address is looked up by the title of the request, so the test does not depend on its
  // number.
  const handover = addressIn(server.demo, post('/handover/detail', 'Can I park a camper van?'))
  await logIn(page, 'manager', `${handover}/chat`)
  await field(page).fill('The yard is yours')
  const arrived = arrival(page, 'comments/create')
  await button(commentForm(page), 'Send').tap()
  const request = await arrived
  const [next] = await Promise.all([endApp(page), request.abort()])
  // Collects the writing requests of the restarted app. The listener is there before the first
  // goto, so none can go unseen; the "&&" pushes an address only if the pattern matches.
  const writes: string[] = []
  next.on('request', (one) => /comments\/(create|saveComment)/.test(one.url()) && writes.push(one.url()))
  // Opened from outside, so that nothing lies before it.
  await next.goto(`/#!${handover}`)
  // New words are already in the field when the offer is taken up, so the app has to ask what
  // should become of them.
  await field(next).fill('Who has the key?')
  await button(offer(next), 'Edit').tap()
  await button(topDialog(next), 'Save draft').tap()
  // It is found by itself.
  await expect(field(next)).toHaveText('')
  // Exactly one: the message must be neither missing nor doubled.
  await expect(comment(next, 'The yard is yours')).toHaveCount(1)
  await next.goto(`/#!${handover}`)
  await expect(field(next)).toHaveText('Who has the key?')
  // The restarted app has to recognise the message in the thread without sending anything. Checked
  // last, so that the second visit is covered too; on failure the list names the requests.
  expect(writes).toEqual([])
})

// Both rows go the same way through another menu option, endpoint and button. The edit's words
// begin with a space because they are typed behind existing text, hence the trim where they are
// looked for.
for (const [kind, option, words, endpoint, submit, target] of [
  ['reply', 'Reply', 'Take the master key', 'create', 'Reply', 'Reply to Helena Brandt'],
  ['edit', 'Edit', ' today', 'saveComment', 'Save', 'Edit comment'],
] as const) {
  test(`a comment that was on its way when the app ended goes on as the ${kind} that it was, and is there once`, async ({
    page,
  }) => {
    await logIn(page, 'manager', REPAIR)
    await field(page).fill('Order the valve')
    await button(commentForm(page), 'Comment').tap()
    await choose(page, 'Order the valve', option)
    await page.keyboard.type(words)
    // Set up after choose has found the first comment in the thread: that comment used the create
    // endpoint too, and would otherwise be caught in place of the reply.
    const arrived = arrival(page, `comments/${endpoint}`)
    await button(commentForm(page), submit).tap()
    const request = await arrived
    // A third text, begun while the request is open, which has to be back in the field at the end.
    await field(page).fill('After lunch')
    const [next] = await Promise.all([endApp(page), request.abort()])
    await next.goto('/')
    await button(offer(next), 'Edit').tap()
    // An edit comes back into the form and is sent again by hand, which still leaves one comment.
    // A reply sent twice would stand there twice.
    if (kind === 'edit') {
      await expect(commentForm(next)).toContainText(target)
      await expect(field(next)).toContainText(words.trim())
      await button(commentForm(next), submit).tap()
    }
    // The reply is found by itself.
    await expect(field(next)).toHaveText('After lunch')
    await expect(comment(next, words.trim())).toHaveCount(1)
    // After an edit, both searches find the same article, "Order the valve today"; after a reply
    // they find two different ones.
    await expect(comment(next, 'Order the valve')).toHaveCount(1)
  })
}

test('an unsent reply survives failed sends and a reload, and is forgotten once sent', async ({ page }) => {
  // Answers the browser's own questions, such as the one on reloading with unsent words. Once a
  // listener is there, Playwright leaves the dialog to it, and the page stands still until it is
  // answered.
  page.on('dialog', (question) => void question.accept())
  await logIn(page, 'manager', REPAIR)
  await button(comment(page, 'The guest is out'), 'Reply').tap()
  await expect(field(page)).toBeFocused()
  await page.keyboard.type('Take the master key')
  await pastePicture(page)

  // The first try gets no answer and the second a refusal. Both routes work once, so the third
  // try, after the reload, reaches the server.
  await page.route('**/comments/create', (route) => route.abort(), { times: 1 })
  await button(commentForm(page), 'Reply').tap()
  await hearOfLostAnswer(page)
  await page.route(
    '**/comments/create',
    (route) => route.fulfill({ json: { success: false, error: 'Not now.' } }),
    { times: 1 },
  )
  await button(commentForm(page), 'Reply').tap()
  await expect(commentForm(page)).toContainText('Not now.')

  await page.reload()
  await expect(field(page)).toHaveText('Take the master key')
  // Besides the words, the draft has to remember whom it answers; otherwise it would go out as a
  // separate comment.
  await expect(commentForm(page)).toContainText('Reply to Jonas Weller')
  await button(commentForm(page), 'Reply').tap()
  await expect(comment(page, 'master key').locator('.rich-text img')).toHaveJSProperty('naturalWidth', 1)

  await page.reload()
  // Waits for the thread before looking at the field, since an empty field proves little while the
  // page is still loading.
  await expect(comment(page, 'master key')).toBeVisible()
  await expect(field(page)).toHaveText('')
})

test('a file that another app has shared is offered, and goes out as a comment', async ({ page }) => {
  // Attached before log-in, so that the fake phone is in place when the app starts.
  const phone = await attachPhone(page)
  await logIn(page)
  await phone.share(photo('valve.svg'))
  await phone.pick('Comment')
  await phone.answerDialog()

  await page.goto(`/#!${REPAIR}`)
  await phone.answerDialog('Yes')
  // The shared file has to be in the form as an attachment before it is sent, though nobody has
  // chosen it there.
  await expect(button(commentForm(page), 'Remove valve.svg')).toBeVisible()
  await button(commentForm(page), 'Comment').tap()
  await expect(button(page.getByRole('article'), 'valve.svg')).toBeVisible()
})

test('leaving asks whether to keep a draft', async ({ page }) => {
  await logIn(page, 'manager', REPAIR)
  await field(page).fill('Half a thought')
  // The order matters: the first round leaves its words behind as a draft, and the second needs
  // them in the field to be asked again and to discard them.
  for (const [answer, expected] of [
    ['Save draft', 'Half a thought'],
    ['Discard', ''],
  ] as const) {
    // Changes the address from within the page, as a link in the app would, so that the app can
    // step in with its question.
    await page.evaluate(() => (location.hash = '#!/home'))
    await button(page.getByRole('dialog', { name: 'Unsaved comment' }), answer).tap()
    // Waits until the page has really been left before the test returns to it.
    await expect(field(page)).toHaveCount(0)
    await page.goto(`/#!${REPAIR}`)
    await expect(field(page)).toHaveText(expected)
  }
})

test('a comment is translated and reported, and its author blocked and unblocked', async ({ page }) => {
  await logIn(page, 'manager', REPAIR)
  // The first translation fails and is told in a dialog with OK; the same choice then has to work
  // the second time.
  await page.route('**/ugcTranslation/translate', (route) => route.abort(), { times: 1 })
  await choose(page, 'The guest is out', 'Translate content')
  await button(page, 'OK').tap()
  await choose(page, 'The guest is out', 'Translate content')
  await button(comment(page, '[Translated]'), 'Show original').tap()
  await expect(comment(page, '[Translated]')).toHaveCount(0)

  await choose(page, 'The guest is out', 'Report content')
  // Sent without a reason at first, so the dialog has to stay open with its message and accept the
  // same report once a reason is ticked.
  await button(topDialog(page), 'Send').tap()
  await expect(topDialog(page)).toContainText('Please select a reason!')
  await page.getByLabel('Deceptive content').check()
  await button(topDialog(page), 'Send').tap()
  await expect(topDialog(page)).toContainText('Your feedback has been submitted successfully!')
  await expect(page.getByRole('dialog')).toHaveCount(0)

  const alerts: string[] = []
  // The outcome of blocking comes as a browser alert, which is not in the page. Its text is kept
  // for the checks below, and it has to be accepted, or the page would stand still.
  page.on('dialog', (alert) => {
    alerts.push(alert.message())
    void alert.accept()
  })
  await page.goto(`/#!/user/detail/${USER.reception}`)
  await expect(page.getByRole('heading', { name: 'Jonas Weller' })).toBeVisible()
  // The same steps twice: the first round blocks, the second has to say that this is already so.
  // The texts differ, so the alert of the first round cannot satisfy the second.
  for (const outcome of ['Jonas Weller successfully blocked.', 'Jonas Weller is already blocked.']) {
    await page
      .getByRole('banner')
      .getByRole('button', { name: /options/i })
      .tap()
    await button(page, 'Moderation').tap()
    await button(page.getByRole('dialog', { name: 'Moderation' }), 'Block user').tap()
    await button(page.getByRole('dialog', { name: 'Block user' }), 'Block user').tap()
    await expect.poll(() => alerts.at(-1)).toContain(outcome)
  }
  await page.goto('/#!/settings')
  await button(page, 'Blocked users').tap()
  await expect(topDialog(page)).toContainText('Jonas Weller')
  await expectAccessible(page)
  await button(page, 'Unblock').tap()
  await expect(topDialog(page)).toContainText('You have not blocked anybody.')
})

test.describe('without the page policy', () => {
  // The page's policy could stop inline scripts by itself and hide what the app lets through. With
  // it off, the result depends on the app's own handling.
  test.use({ bypassCSP: true })

  test('hostile markup in a comment or a name runs nothing', async ({ page, server }) => {
    // The picture cannot load, so its error handler would run and set the title to 1234, which the
    // end of the test looks for.
    const attack = '<img src="data:," onerror="document.title=1234">'
    // The quotes and the bracket would end an attribute and its tag if the name were put into
    // markup as it is.
    const name = `Eve "'>${attack}`
    memberOf(server.demo, USER.dispatcher).record.name = name
    // Brings three ways to run code into one comment: an event handler, a script element and a
    // javascript link. All three would change the title.
    addComment(server.demo, threadOf(server.demo, 'task:10008'), {
      createrID: USER.technician,
      createTime: 1,
      text: `Trap ${attack}<script>document.title=1234</script><a href="javascript:document.title=1234">here</a>`,
    })
    await logIn(page, 'manager', REPAIR)
    // The link would run only when followed, so it is tapped; its word has to be there as text in
    // any case.
    await comment(page, 'Trap').getByText('here').tap()
    await button(comment(page, 'Trap'), 'Reply').tap()
    await expect(commentForm(page)).toContainText('Trap here')

    await button(comment(page, 'Did you check'), 'Reply').tap()
    // The name has to appear letter by letter, tags included, both in the field and in the comment
    // that is sent.
    await expect(field(page)).toHaveText(`@${name}`)
    await button(commentForm(page), 'Reply').tap()
    await expect(page.getByRole('article', { name: 'Helena Brandt' }).first()).toContainText(`@${name}`)
    // Looks through the whole document, so that remains which have not run are found as well.
    await expect(page.locator('[onerror], [href^="javascript"], article script')).toHaveCount(0)
    // Comes last because it passes at once: by now the comment, the quoted text and the mention
    // have all been shown.
    await expect(page).not.toHaveTitle('1234')
  })
})
