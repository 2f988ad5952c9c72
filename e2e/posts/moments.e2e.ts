/*
 * Covers the feed of moments from the first photo to deletion, with reactions, comments, drafts
 * and the loading of pictures. Helpers address the topmost moment in the feed and its menu, and
 * since they look it up at each use, they mean another moment once one is added or removed. Some
 * tests attach a fake phone for camera, sharing and the back key; others lose, hold or refuse an
 * answer to see how the app recovers. Demo data that a test needs is put in place before the
 * login.
 */
import type { Page } from '@playwright/test'
import { addPicture } from '../../demo-server/files/store'
import { USER, ZUB } from '../../demo-server/hotel/ids'
import { addMoment, momentsOf } from '../../demo-server/moments/store'
import { inboxOf } from '../../demo-server/notifications/notify'
import { createPool } from '../../demo-server/uploads/pools'
import { awaitRequests } from '../support/awaitRequests'
import { chooseOption, tapEntry } from '../support/dialogs'
import { holdNext } from '../support/holdNext'
import { button, commentForm, topDialog } from '../support/locators'
import { loseAnswer } from '../support/lostAnswer'
import { attachPhone } from '../support/phone/fakePhone'
import { moment } from '../support/screens'
import { photo } from '../support/taskForm'
import { expect, expectAccessible, logIn, test } from '../support/test'

/**
 * Matches the end of the label, so the same helper serves for writing a new moment and for editing
 * one.
 */
const text = (page: Page) => page.getByRole('textbox', { name: /moment$/ })
const latest = (page: Page) => page.getByRole('main').getByRole('article').first()

/**
 * Opens the menu of the topmost moment and taps an entry. A moment that should be changed must
 * therefore be first in the feed.
 */
async function choose(page: Page, entry: string): Promise<void> {
  await button(latest(page), 'Change moment').tap()
  await tapEntry(page, entry)
}

test('a moment begins with a photo, reaches a colleague, and is changed, translated and deleted', async ({
  page,
  phoneOf,
  server,
}) => {
  const phone = await attachPhone(page)
  await logIn(page, 'manager', '/moments')
  await button(page, 'Photo').tap()
  await phone.takePicture(photo('snow.svg'))
  await button(page, 'Remove snow.svg').waitFor()
  await text(page).fill('First snow on the terrace #winter')
  await expectAccessible(page)
  // The back key with something unsaved has to ask first. Keeping on editing must leave text and
  // photo in place, because Post is tapped right after.
  await phone.pressBack()
  expect((await phone.answerDialog('Keep editing')).title).toBe('Exit')
  await button(page, 'Post').tap()
  await expect(latest(page).getByText('#winter')).toHaveCSS('font-weight', '700')
  await expect(latest(page).locator('.strip img')).toHaveJSProperty('complete', true)

  const colleague = await phoneOf('reception')
  // Read before the colleague opens the moments, while the notification has to be unread.
  expect(inboxOf(server.demo, USER.reception).at(-1)).toMatchObject({
    actionType: 'addMoment',
    isRead: false,
  })
  await colleague.goto('/#!/moments')
  await button(latest(colleague), 'React').tap()
  await button(latest(colleague).getByRole('group', { name: 'Reactions' }), 'Love').tap()
  await expect(latest(colleague)).toContainText('You')
  await button(latest(colleague), 'Comment').tap()
  await commentForm(colleague).getByRole('textbox').fill('Shall I clear the tables?')
  await button(commentForm(colleague), 'Comment').tap()
  await expect(button(latest(colleague), 'One comment')).toBeVisible()
  await expectAccessible(colleague)

  // A further session of the same user, which has to load the moment and the colleague's comment
  // from the server.
  const author = await phoneOf('manager')
  await author.goto('/#!/moments')
  await choose(author, 'Edit')
  await text(author).fill('First snow on the terrace, and hot chocolate')
  await button(author, 'Save').tap()
  await expect(latest(author)).toContainText('hot chocolate')
  // Editing the text must not cost the moment its comments.
  await expect(button(latest(author), 'One comment')).toBeVisible()
  await choose(author, 'Translate content')
  await expect(latest(author)).toContainText('[Translated] First snow')
  await button(latest(author), 'Show original').tap()
  await expect(latest(author)).not.toContainText('[Translated]')

  // One failed deletion, then a real one. The moment has to remain after the error, or its menu
  // could not be opened a second time.
  await author.route('**/moments/delete/*', (route) => route.fulfill({ status: 500, json: {} }), { times: 1 })
  await choose(author, 'Delete')
  await button(author, 'Delete').tap()
  await expect(topDialog(author)).toContainText('Error deleting moment!')
  await button(author, 'OK').tap()
  await choose(author, 'Delete')
  await button(author, 'Delete').tap()
  // With the new moment gone, the topmost article is the one that was second before.
  await expect(latest(author)).toContainText('Sunset over the harbour')
})

test('a video from the phone plays in its moment, and a document that was shared into it can be opened', async ({
  page,
}) => {
  const phone = await attachPhone(page)
  await logIn(page, 'manager', '/moments/create/1')
  // Waited for from before the tap, since the chooser opens at once. Awaiting the same promise
  // twice below gives the same chooser.
  const chooser = page.waitForEvent('filechooser')
  await button(page, 'Photos').tap()
  expect(await (await chooser).element().getAttribute('accept')).toBe('image/*,video/*')
  await (await chooser).setFiles({ name: 'party.mp4', mimeType: 'video/mp4', buffer: Buffer.from('mp4') })
  await button(page, 'Remove party.mp4').waitFor()
  // The chooser accepts pictures and videos, so a document gets in by being shared from the phone
  // while the form is open. The video chosen before has to stay.
  await phone.share({ name: 'Menu.pdf', mimeType: 'application/pdf', content: '%PDF' })
  await button(page, 'Remove Menu.pdf').waitFor()
  await expectAccessible(page)

  await button(page, 'Post').tap()
  await expect(latest(page).getByText('Menu.pdf')).toBeVisible()
  const video = latest(page).locator('video')
  await expect(video).toHaveJSProperty('loop', true)
  await expect(video).toHaveJSProperty('controls', true)
  await expectAccessible(page)
  await button(latest(page), 'Zoom in').tap()
  await expect(topDialog(page)).toContainText('party.mp4')
})

test('a reaction is listed, taken back and given anew', async ({ page }) => {
  await logIn(page, 'manager', '/moments')
  const chooser = page.getByRole('group', { name: 'Reactions' })
  const summary = latest(page).getByRole('button', { name: /^Reactions/ })
  await summary.tap()
  await page.getByRole('tab', { name: /Love/ }).tap()
  await expect(topDialog(page)).toContainText('Helena Brandt')
  // The tab for one reaction must leave out those who gave another.
  await expect(topDialog(page)).not.toContainText('Marek Novak')
  await button(topDialog(page), 'Close').tap()

  // This button stands for the user's own reaction and opens the chooser; tapping the same
  // reaction there takes it back.
  await button(latest(page), 'Love').tap()
  await expectAccessible(page)
  await button(chooser, 'Love').tap()
  // Three remain once the user's own is gone. The new reaction further down makes it "You and 3
  // others", so the same three must still be counted.
  await expect(summary).toHaveText(/: ?\s*3$/)
  await button(latest(page), 'React').tap()
  // The app finds out by itself that it is there.
  await loseAnswer(page, 'moments/reactions/react')
  await button(chooser, 'Celebrate').tap()
  await expect(summary).toContainText('You and 3 others')
  await expect(topDialog(page)).toBeHidden()
})

test('a reaction to a comment is still there once the comments were folded away', async ({ page }) => {
  await logIn(page, 'manager', '/moments')
  const toggle = latest(page).locator('.toggle')
  await toggle.tap()
  // With the comments unfolded there are several such buttons in the article. The last belongs to
  // a comment, not to the moment itself.
  await button(latest(page), 'React').last().tap()
  await button(latest(page), 'Celebrate').tap()
  const given = latest(page).locator('.reacted', { hasText: 'Celebrate' })
  await expect(given).toBeVisible()
  await toggle.tap()
  await expect(given).toBeHidden()
  // Unfolding again must bring the reaction back, so it may not live just in the part that was
  // folded away.
  await toggle.tap()
  await expect(given).toBeVisible()
})

test('a photo from the home screen becomes a moment, and shows in the tab there', async ({ page }) => {
  const phone = await attachPhone(page)
  await logIn(page)
  await button(page, 'Start with a photo').tap()
  await phone.takePicture(photo('breakfast.svg'))
  // The photo is taken before anyone knows what it is for. It has to be carried through both
  // choices, of the kind and of the hotel, into the form.
  await button(topDialog(page), 'Moment').tap()
  await button(topDialog(page), 'Silberbucht Resort').tap()
  await button(page, 'Remove breakfast.svg').waitFor()
  await expect(page.getByLabel('Network')).toHaveValue('2')
  await button(page, 'Post').tap()
  await expect(latest(page)).toContainText('Silberbucht Resort')
  await chooseOption(page, 'Network')
  await topDialog(page).getByText('Hotel Lindenkai').tap()
  await expect(latest(page)).not.toContainText('Silberbucht Resort')
  await page.goto('/#!/home?type=Moments')
  await expect(button(latest(page), 'breakfast.svg')).toBeVisible()
})

test('comments under two moments are kept when folded away, and each asked about once', async ({ page }) => {
  await logIn(page, 'manager', '/moments')
  // Positions count just the articles that have a heading, so that others which unfold in between
  // cannot shift them.
  const moments = page
    .getByRole('main')
    .getByRole('article')
    .filter({ has: page.getByRole('heading') })
  const fold = (position: number) => moments.nth(position).locator('.toggle').tap()
  // Means the comment field of whichever moment is open. It is unambiguous as long as one moment
  // at a time is unfolded, which is why the loop folds each before going on to the next.
  const unfolded = commentForm(page).getByRole('textbox')
  for (const [position, words] of ['Lovely light', 'Who took this?'].entries()) {
    await fold(position)
    await unfolded.fill(words)
    await fold(position)
    await expect(unfolded).toBeHidden()
  }
  await fold(0)
  await expect(unfolded).toHaveText('Lovely light')

  const leave = () => page.getByRole('navigation').getByRole('button', { name: 'Home' }).tap()
  const question = page.getByRole('dialog', { name: 'Unsaved comment' })
  await leave()
  await button(question.filter({ hasText: 'Lovely light' }), 'Discard').tap()
  // Cancel at the second question stops the leaving altogether. The first comment must then still
  // be there, although Discard was chosen for it: nothing may be thrown away before all questions
  // are answered.
  await button(question.filter({ hasText: 'Who took this?' }), 'Cancel').tap()
  await expect(unfolded).toHaveText('Lovely light')

  await leave()
  // The second attempt asks about both again, and with both drafts saved it gets through to the
  // home screen.
  for (const words of ['Lovely light', 'Who took this?'])
    await button(question.filter({ hasText: words }), 'Save draft').tap()
  await expect(page).toHaveURL(/#!\/home/)
  await page.goto('/#!/moments')
  await fold(1)
  await expect(unfolded).toHaveText('Who took this?')
  // The refusal is held back until the comment's form has been folded away. Sent, folded, released
  // is the order that matters: released sooner, the message would appear in a form that is still
  // open.
  const refused = await holdNext(page, '**/comments/create', (route) => route.fulfill({ status: 400 }))
  await button(commentForm(page), 'Comment').tap()
  await refused.sent
  await fold(1)
  await refused.release()
  // Counts what can be seen, as a message inside the folded part would be in the page but tell the
  // user nothing.
  await expect(page.getByText('Your comment was not sent.').filter({ visible: true })).toBeVisible()
})

test('one moment opens with its comments, which its author closes', async ({ page, server }) => {
  await logIn(page, 'reception', moment('/moments', 'Sunset')(server.demo))
  await expect(page.getByText('Can we have this one for the website?')).toBeVisible()
  await choose(page, 'Close comments')
  await expect(page.getByText('Comments are closed.')).toBeVisible()
  await expect(commentForm(page)).toBeHidden()
  await choose(page, 'Disable notifications')
  // Lets the request for the muting finish before the menu is opened again. No check follows: the
  // entry Observe has to be there to be tapped.
  await awaitRequests(page)
  await choose(page, 'Observe')

  // An address that names anything but a moment sends nothing.
  await page.goto('/#!/moments/..%2Fdelete%2F1')
  await expect(page).toHaveURL(/#!\/moments$/)
})

test('pictures are fetched only as they come near', async ({ page, server: { demo } }) => {
  // Nine more moments with a picture each make the feed long enough for the last picture to lie
  // far out of view.
  for (let number = 1; number <= 9; number++) {
    addMoment(demo, {
      zubID: ZUB.city,
      createrID: USER.reception,
      createTime: number,
      text: '',
      poolID: createPool(demo, [addPicture(demo, `Photo ${number}`, 'outdoors')]),
    })
  }
  // Collects from before the login, so that requests of the very first load are included.
  const requested = new Set<string>()
  page.on('request', (request) => requested.add(request.url()))
  await logIn(page, 'manager', '/moments')
  await expect(page.getByRole('main').getByRole('article')).toHaveCount(10)
  const pictures = page.locator('.strip img')
  await expect(pictures.first()).toHaveJSProperty('naturalWidth', 800)
  // Once the network is quiet, a picture that was not requested is one the app did not ask for,
  // and not one that is merely late.
  await page.waitForLoadState('networkidle')
  // The src property gives the full address, in the form in which the requests were recorded. The
  // attribute could be relative and would never match.
  const far = await pictures.last().evaluate((picture: HTMLImageElement) => picture.src)
  expect([...requested]).not.toContain(far)
  await pictures.last().scrollIntoViewIfNeeded()
  // The set is spread anew at each attempt, so that requests which come in after the scrolling are
  // seen.
  await expect.poll(() => [...requested]).toContain(far)
})

test('an empty feed says what it is for', async ({ page, server }) => {
  // Emptied before the login, so the app never gets a moment to show.
  momentsOf(server.demo).list = []
  await logIn(page, 'manager', '/moments')
  await expect(page.getByRole('heading', { name: 'Welcome to Morvaine Moments' })).toBeVisible()
  // A picture that failed to load would have a natural width of 0.
  await expect(page.locator('.empty-feed img')).toHaveJSProperty('naturalWidth', 640)
  await expectAccessible(page)
  await button(page, 'Create').tap()
  await button(topDialog(page), 'Hotel Lindenkai').tap()
  // With neither text nor photo there is nothing to post yet.
  await expect(button(page, 'Post')).toBeDisabled()
})
