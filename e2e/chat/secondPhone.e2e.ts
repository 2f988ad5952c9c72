/*
 * Checks that two phones of the same member, and the server, agree on the list of chats after
 * chats are deleted, left, rejoined, read or written in. `page` is one phone and `phoneOf` opens
 * the other, both logged in as the manager. One phone or the server itself makes a change, and the
 * other phone is then expected to follow. The chats taken from the demo's store are live objects,
 * so a test can go on reading their messages, participants and recipients as the server changes
 * them.
 */
import type { Page } from '@playwright/test'
import { changeRecipients, sendMessage } from '../../demo-server/chat/actions'
import { addChat, addMessage, chatsFor, participantOf, unreadOf } from '../../demo-server/chat/store'
import { USER } from '../../demo-server/hotel/ids'
import type { Demo } from '../../demo-server/state'
import { chatNamed, message, messageField, openChat, write } from '../support/chat'
import { button, screenRows, screenTitle } from '../support/locators'
import { expect, logIn, test } from '../support/test'
import { inDialog } from '../support/works'

const { manager, technician, supervisor } = USER
const navigation = (page: Page) => page.getByRole('navigation', { name: 'Navigation' })
/**
 * Anchored at the start only, because the link's name goes on with the latest message and its
 * time. The name goes into the pattern unescaped, so it must not contain characters with a special
 * meaning there.
 */
const row = (page: Page, name: string) =>
  page.getByRole('main').getByRole('link', { name: new RegExp(`^${name}`) })
const back = (page: Page) => button(page.getByRole('banner'), 'Back').tap()

/** The private chats of two members, the latest first. */
const chatsOfTwo = (demo: Demo, one: number, other: number) =>
  chatsFor(demo, one).filter(
    ({ type, participants }) => type === '1To1' && participants.some(({ userID }) => userID === other),
  )

/**
 * Has to start on the list of chats, and ends there as well: waiting for the title lets the caller
 * look at the rows straight away.
 */
async function deleteChat(page: Page, name: string): Promise<void> {
  await row(page, name).tap()
  await button(page, 'Settings').tap()
  await button(page, 'Delete chat').tap()
  await inDialog(page, 'Delete chat').tap()
  await expect(screenTitle(page)).toHaveText('Chats')
}

/** Comes back to the list, and scrolls to its end. */
async function readList(page: Page): Promise<string[]> {
  // Passing through Home makes the app open the list anew even if it is already on screen, since
  // going to the same address would change nothing.
  await page.goto('/#!/home')
  await expect(screenTitle(page)).toHaveText('Home')
  await page.goto('/#!/chat')
  await expect(screenRows(page).first()).toBeVisible()
  // Scrolling to the last row may load further rows, which moves the end. Each attempt scrolls
  // again, until "Load more" stays away.
  await expect(async () => {
    await screenRows(page).last().scrollIntoViewIfNeeded()
    await expect(button(page, 'Load more')).toHaveCount(0, { timeout: 500 })
  }).toPass()
  const rows = await screenRows(page).allInnerTexts()
  // The minute may end between two phones.
  return rows.map((row) => row.replace(/\d+ minutes? ago|just now/, ''))
}

test('what is written to a colleague arrives, though the chat with them was deleted, here or on another phone', async ({
  page,
  server: { demo },
  phoneOf,
}) => {
  const [old] = chatsOfTwo(demo, manager, technician)
  if (!old) throw new Error('The demo has no such chat')
  const other = await phoneOf('manager')
  await openChat(other, old)
  await logIn(page, 'manager', '/chat')
  await deleteChat(page, 'Marek Novak')
  // A row that must be there is awaited first, so that the missing one is not merely a list that
  // has yet to load.
  await expect(row(page, 'Rooms of the day')).toBeVisible()
  await expect(row(page, 'Marek Novak')).toHaveCount(0)

  // The other phone still has it open.
  await write(other, 'I am in the lobby.')
  await expect(message(other, 'I am in the lobby.').getByRole('img', { name: 'Sent' })).toBeVisible()
  await expect(row(page, 'Marek Novak')).toContainText('You: I am in the lobby.')

  await deleteChat(page, 'Marek Novak')
  await page.getByRole('link', { name: 'New chat' }).tap()
  await button(page, /^Marek Novak/).tap()
  await write(page, 'Are you in the house?')
  await expect(message(page, 'Are you in the house?').getByRole('img', { name: 'Sent' })).toBeVisible()

  // It hangs there from an earlier run of the app, in which nobody could say why it was refused.
  await other.reload()
  await expect(message(other, 'Are you in the house?')).toBeVisible()
  await back(page)
  await deleteChat(page, 'Marek Novak')
  // Cuts off the request for this one chat, not the one that sends. The message stays behind as
  // "Not sent yet" all the same.
  await other.route(`**/v2/chat/${old.ID}?*`, (route) => route.abort())
  await write(other, 'By the lifts')
  await expect(message(other, 'By the lifts')).toContainText('Not sent yet')
  await other.unroute(`**/v2/chat/${old.ID}?*`)
  // The reload happens on Home, so the waiting message has to go out without its chat being
  // opened.
  await other.goto('/#!/home')
  await other.reload()
  await expect(row(page, 'Marek Novak')).toContainText('You: By the lifts')
  // All three are in the old chat, in the order written. Had "New chat" started a second
  // conversation with the colleague, the middle one would be missing here.
  expect(old.messages.slice(-3).map(({ text }) => text.replace(/<[^>]*>/g, ''))).toEqual([
    'I am in the lobby.',
    'Are you in the house?',
    'By the lifts',
  ])
})

test('after a lively hour, both phones of a member show what the server has', async ({
  page,
  server: { demo },
  phoneOf,
}) => {
  for (let team = 1; team <= 32; team++) {
    const recipients = { userIDs: [supervisor], groupIDs: [] }
    const chat = addChat(demo, {
      zubID: 1,
      type: 'group',
      name: `Team ${team}`,
      createrID: manager,
      recipients,
      createTime: team,
    })
    const { ID: participantID } = participantOf(chat, manager)
    addMessage(demo, chat, { participantID, text: `Round ${team}`, createTime: team })
  }
  const [rooms, heads, duty] = ['Rooms of the day', 'Heads of department', 'Maintenance on call'].map(
    (name) => chatNamed(demo, name),
  )
  const [marek] = chatsOfTwo(demo, manager, technician)
  if (!rooms || !heads || !duty || !marek) throw new Error('The demo lacks a chat')
  const other = await phoneOf('manager')
  await logIn(page, 'manager', '/chat')
  await readList(other)

  // Deleted, and written in again by the colleague.
  await deleteChat(page, 'Marek Novak')
  // The 32 teams and the 12 other chats that remain without the deleted one. The second phone must
  // reach the same number without a reload.
  expect(await readList(page)).toHaveLength(44)
  expect(await readList(other)).toHaveLength(44)
  sendMessage(demo, marek, technician, 'The lift works again')
  // The pattern wants the end of the message followed by the count of unread messages, which is 1.
  for (const phone of [page, other]) await expect(row(phone, 'Marek Novak')).toContainText(/again\s*1/)

  // Removed and added back, with the conversation open.
  await openChat(page, rooms)
  // The server must have noted everything as read before the manager is removed, or the later
  // steps would start from an uncertain state.
  await expect.poll(() => unreadOf(rooms, participantOf(rooms, manager)).length).toBe(0)
  const { userIDs, groupIDs } = rooms.recipients
  const without = userIDs.filter((ID) => ID !== manager)
  changeRecipients(demo, rooms, supervisor, { userIDs: without, groupIDs })
  // Shows that the page has noticed the removal. Adding the manager back sooner could let both
  // changes pass as none.
  await expect(messageField(page)).toHaveCount(0)
  sendMessage(demo, rooms, supervisor, 'What do we give Helena?')
  changeRecipients(demo, rooms, supervisor, { userIDs, groupIDs })
  await expect(message(page, 'What do we give Helena?')).toBeVisible()
  await write(page, 'I am back')
  await expect(row(other, 'Rooms of the day')).toContainText('You: I am back')

  // Left.
  await page.goto(`/#!/chat/${duty.ID}/settings`)
  await button(page, 'Leave chat').tap()
  await inDialog(page, 'Leave chat').tap()
  await expect(screenTitle(page)).toHaveText('Chats')

  // Marked as unread elsewhere, mentioned, and given a reaction: read on the other phone.
  const marks = row(page, 'Heads of department').getByRole('img', { name: /mentioned|reaction|Unread/ })
  // Written straight into the store, which tells no phone about it. That is why the list is read
  // again before the marks are counted.
  Object.assign(participantOf(heads, manager), {
    isMarkedUnread: true,
    hasNewMention: true,
    hasNewReaction: true,
  })
  await readList(page)
  await expect(marks).toHaveCount(3)
  await openChat(other, heads)
  await expect.poll(() => participantOf(heads, manager).isMarkedUnread).toBe(false)
  await expect.poll(() => participantOf(heads, manager).hasNewMention).toBe(false)

  const listed = await readList(page)
  expect(listed).toHaveLength(chatsFor(demo, manager).length)
  expect(await readList(other)).toEqual(listed)
  await expect(marks).toHaveCount(0)
  // Counts chats with something unread, not the messages in them, as the number in the navigation
  // does.
  const unread = chatsFor(demo, manager).filter((chat) => unreadOf(chat, participantOf(chat, manager)).length)
  for (const phone of [page, other])
    await expect(button(navigation(phone), `Chat (${unread.length})`)).toBeVisible()
})
