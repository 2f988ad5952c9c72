/*
 * Follows members through what hangs on a post: polls, reactions and a chat with a guest. The
 * tests work on gallery pages against the demo server and mostly check what the page shows. Where
 * the page cannot tell, the first test looks into the server's inboxes, and two others change an
 * answer on its way to see how the page takes a refusal or markup in a name.
 */
import { USER } from '../../demo-server/hotel/ids'
import { inboxOf } from '../../demo-server/notifications/notify'
import { button, topDialog } from '../support/locators'
import { expect, expectAccessible, logIn, test } from '../support/test'

test.use({ client: 'gallery' })

test('a member votes within the limit, sees who voted and reminds the rest', async ({ page, server }) => {
  await logIn(page, 'manager', '/gallery/PostPolls')
  await page.getByLabel('A boat trip').check()
  await page.getByLabel('A cooking class').check()
  // Two answers are the limit here: with both ticked, the third can no longer be chosen.
  await expect(page.getByLabel('Bowling and pizza')).toBeDisabled()
  await button(page, 'Vote').tap()
  const boat = page.getByRole('button', { name: /A boat trip/ })
  // The share is counted by voters, not by votes: 3 of the 4 members who voted make 75%, even
  // though one member may tick two answers.
  await expect(boat).toContainText('3 · 75%')
  await expectAccessible(page)

  await boat.tap()
  await expect(topDialog(page)).toContainText('Helena Brandt')
  await expect(topDialog(page)).not.toContainText('Jonas Weller')
  await button(topDialog(page), 'Close').tap()

  await button(page, '4 of 6 voted').tap()
  await topDialog(page).getByText('Amara Okafor').tap()
  await button(page, 'Remind selected').tap()
  // The inboxes below are read once, without waiting, so the confirmation has to appear first.
  await expect(page.getByText('The reminder has been sent.')).toBeVisible()
  const isReminded = (ID: number) =>
    inboxOf(server.demo, ID).some(({ actionType }) => actionType === 'pollReminder')
  expect([USER.attendant, USER.dispatcher].map(isReminded)).toEqual([true, false])
})

test('a poll is created despite a refusal, edited and deleted', async ({ page }) => {
  await logIn(page, 'manager', '/gallery/PostPolls')
  const poll = page.getByRole('region', { name: 'ideas/poll' })
  const choose = async (option: string) => {
    await poll.getByRole('button', { name: /options/i }).tap()
    await button(page, option).tap()
  }
  await button(poll, 'Add a poll').tap()
  await button(page, 'Create').tap()
  await expect(page.getByText('Please enter at least two answers.')).toBeVisible()
  await expectAccessible(page)
  await page.getByLabel('Question').fill('Music at breakfast?')
  await page.getByRole('textbox', { name: 'Answer 1' }).fill('Quiet piano')
  await page.getByRole('textbox', { name: 'Answer 2' }).fill('None')
  // With times set to 1, the refusal meets the first request alone and the next one reaches the
  // server. The form is not filled in again, so it must have kept its question and answers.
  await page.route('**/poll/create', (route) => route.fulfill({ json: { success: false } }), { times: 1 })
  await button(page, 'Create').tap()
  await button(page, 'OK').tap()
  await button(page, 'Create').tap()

  await poll.getByLabel('None').check()
  await button(poll, 'Vote').tap()
  await expect(button(poll, '1 of 6 voted')).toBeVisible()

  await choose('Edit poll')
  await button(page, 'Add answer').tap()
  await page.getByRole('textbox', { name: 'Answer 3' }).fill('Radio')
  await page.getByRole('radio', { name: 'Single choice' }).check()
  await expect(page.getByText('all votes cast so far will be deleted')).toBeVisible()
  await button(page, 'Save').tap()
  await expect(poll.getByRole('radio')).toHaveCount(3)
  // Saving the edit has dropped the vote cast above, so the count falls from 1 of 6 to 0 of 6.
  await expect(button(poll, '0 of 6 voted')).toBeVisible()

  await choose('Delete this poll')
  await button(page, 'Delete').tap()
  await expect(button(poll, 'Add a poll')).toBeVisible()
})

test('a reaction is given, listed and taken back, on a moment and on its comment', async ({ page }) => {
  await logIn(page, 'manager', '/gallery/MomentReactions')
  const chooser = page.getByRole('group', { name: 'Reactions' })
  const summary = page.getByRole('button', { name: /^Reactions/ })
  await button(page, 'React').first().tap()
  await expectAccessible(page)
  await button(chooser, 'Love').tap()
  await expect(summary).toContainText('You and 3 others')

  await summary.tap()
  await page.getByRole('tab', { name: /Love/ }).tap()
  await expect(topDialog(page)).toContainText('Helena Brandt')
  await expect(topDialog(page)).not.toContainText('Jonas Weller')
  await button(topDialog(page), 'Close').tap()

  // The button now bears the name of the member's own reaction. Choosing the same one again takes
  // it back, so "You and 3 others" becomes 3.
  await button(page, 'Love').tap()
  await button(chooser, 'Love').tap()
  await expect(summary).toHaveText(/: ?\s*3$/)

  const comment = page.getByRole('article')
  await button(comment, 'React').tap()
  await button(chooser, 'Celebrate').tap()
  await expect(comment.getByRole('button', { name: /^Reactions/ })).toContainText('1')

  await button(page, 'Who liked a news post').tap()
  await expect(topDialog(page)).toContainText('Ines Carvalho')
})

test('a guest is answered in their own thread, and their name is only text', async ({ page }) => {
  // The route must stand before the login opens the page. It fetches the real answer and puts
  // markup into the guest's name, in the first place where it occurs.
  await page.route('**/gallery/posts/handover', async (route) => {
    const body = await (await route.fetch()).text()
    await route.fulfill({ contentType: 'application/json', body: body.replace('Mira Holm', '<b>Mira</b>') })
  })
  await logIn(page, 'manager', '/gallery/GuestChat')
  // Were the name rendered as markup, the heading would read "Chat with Mira" and not match.
  await expect(page.getByRole('heading', { name: 'Chat with <b>Mira</b>' })).toBeVisible()
  await page.getByRole('textbox').fill('The yard is yours.')
  await button(page, 'Send').tap()
  // The array demands exactly these four messages in this order, so the new answer has to come
  // last and appear once.
  await expect(page.getByRole('article')).toContainText([
    'camper van',
    'garage',
    'Friday',
    'The yard is yours.',
  ])
})
