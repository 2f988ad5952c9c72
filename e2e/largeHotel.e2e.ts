/*
 * Checks the app with more data than a list or a record carries at once: hundreds of likes, a
 * large group chat and a long comment thread. Each test first writes its data straight into the
 * demo server's state and logs in afterwards, so that the app finds it there from the start. What
 * is looked for lies beyond the first entries, so a screen that stops at the first portion fails.
 */
import { addChat, addMessage, participantOf } from '../demo-server/chat/store'
import { addComment, threadOf } from '../demo-server/comments/store'
import { membersOfZub } from '../demo-server/hotel/hotel'
import { USER, ZUB } from '../demo-server/hotel/ids'
import { notify } from '../demo-server/notifications/notify'
import { addPost } from '../demo-server/posts/store'
import { toDemoItem } from '../demo-server/posts/wire'
import { audience } from '../demo-server/tasks/task'
import { message, openChat } from './support/chat'
import { bell, button, screenTitle, topDialog } from './support/locators'
import { expect, logIn, test } from './support/test'
import { inDialog } from './support/works'

const now = () => Math.floor(Date.now() / 1000)

test.describe('in a hotel of 900 members', () => {
  test.use({ demoOptions: { members: 900 } })

  test('nobody who likes a post is left out, and its many recipients hide nothing', async ({
    page,
    server,
  }) => {
    // The manager is both author and reader of the post and is left out, so that the numbers on
    // the screen count other people only.
    const IDs = membersOfZub(server.demo, ZUB.city)
      .map(({ ID }) => ID)
      .filter((ID) => ID !== USER.manager)
    const fans = IDs.slice(0, 600)
    // Recipients and likes come from the same 600 members, so the two buttons below must both name
    // 600, and neither may push the other out of view.
    const { ID } = addPost(server.demo, {
      kind: 'news',
      zubID: ZUB.city,
      createrID: USER.manager,
      title: 'The pool is open',
      recipients: audience(fans),
      likes: Object.fromEntries(fans.map((fan) => [fan, now()])),
    })
    await logIn(page, 'manager', `/news/detail/${ID}`)
    await expect(button(page, 'Show all (600)')).toBeInViewport()
    await button(page, '600 persons liked this news.').tap()
    const rows = topDialog(page).locator('.result-row')
    // Scrolling to the row that is last at the moment makes the list grow, so this is repeated
    // until 600 are there. The short timeout lets the next scroll follow soon instead of waiting
    // out the default one.
    await expect(async () => {
      await rows.last().scrollIntoViewIfNeeded()
      await expect(rows).toHaveCount(600, { timeout: 200 })
    }).toPass()
    // Each key would have to draw all of them anew.
    await topDialog(page).getByRole('searchbox').fill('a')
    await expect(rows).toHaveCount(30)
  })
})

test('a chat of 40 knows its other manager and whom a quote is of, though its record names only 20', async ({
  page,
  server,
}) => {
  const { demo } = server
  const userIDs = membersOfZub(demo, ZUB.city).map(({ ID }) => ID)
  const chat = addChat(demo, {
    zubID: ZUB.city,
    type: 'group',
    name: 'Whole house',
    createrID: USER.manager,
    recipients: { userIDs, groupIDs: [] },
  })
  // Guards the setup: with 20 participants or fewer, the chat's record could name everybody and
  // the test would prove nothing.
  expect(chat.participants.length).toBeGreaterThan(30)
  // Searched from the end, so that with more than 30 participants the one found stands beyond the
  // first 20 even if the manager is the very last.
  const last = chat.participants.findLast(({ userID }) => userID !== USER.manager)
  const own = participantOf(chat, USER.manager)
  if (!last) throw new Error('Nobody else is in the chat')
  // This gives the chat a second manager, so that the first one can leave at the end with a single
  // confirmation.
  last.role = 1
  const asked = addMessage(demo, chat, { participantID: last.ID, text: 'Who has the key?' })
  addMessage(demo, chat, { participantID: own.ID, text: 'I have it.', replyToID: asked.ID })

  await logIn(page, 'manager')
  await openChat(page, chat)
  // Whose name it is depends on the demo data. One word character is enough to tell a name from an
  // empty place.
  await expect(message(page, 'I have it.').locator('blockquote b')).toHaveText(/\w/)

  await page.goto(`/#!/chat/${chat.ID}/settings`)
  await button(page, 'Leave chat').tap()
  await inDialog(page, 'Leave chat').tap()
  await expect(screenTitle(page)).toHaveText('Chats')
})

test('a new reply to an old comment of a long thread is on show', async ({ page, server }) => {
  const { demo } = server
  // The post counts as read a minute ago, which lies after the 40 ideas and before the reply.
  const post = addPost(demo, {
    kind: 'news',
    zubID: ZUB.city,
    createrID: USER.manager,
    title: 'Ideas for the summer',
    recipients: audience([USER.manager, USER.reception]),
    readTimes: { [USER.manager]: now() - 60 },
  })
  const thread = threadOf(demo, `news:${post.ID}`)
  // The times run from 4000 to 3961 seconds ago, in the order of the ideas, so the whole series is
  // older than the last reading.
  const comments = Array.from({ length: 40 }, (_, index) =>
    addComment(demo, thread, {
      createrID: USER.manager,
      text: `<p>Idea ${index + 1}</p>`,
      createTime: now() - 4000 + index,
    }),
  )
  // Index 4 is "Idea 5", so the newest comment belongs near the beginning of the thread and not at
  // its end.
  addComment(demo, thread, {
    createrID: USER.reception,
    text: '<p>With lemonade</p>',
    createTime: now(),
    isReplyTo: comments[4]?.ID,
  })
  notify(demo, [USER.manager], toDemoItem(demo, post), {
    actorID: USER.reception,
    actionType: 'addComment',
    text: 'commented',
  })
  await logIn(page, 'manager')
  await bell(page).tap()
  const news = page.getByRole('region', { name: 'Notifications' }).getByText('Ideas for the summer')
  // Longer than a double tap, whose second half the panel ignores.
  await news.click({ delay: 250 })
  // Being in the document is not enough: the page has to have scrolled to the reply.
  await expect(page.getByText('With lemonade')).toBeInViewport()
})
