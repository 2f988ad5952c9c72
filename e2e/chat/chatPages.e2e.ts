/*
 * Drives the pages around a chat in a browser (the list, the contacts, the forms for groups, the
 * settings) while the same process calls the demo server's functions to write messages, change
 * members or read what was stored. Where a second person matters, phoneOf opens another phone and
 * the test looks there for what the first one did. Nearly all waiting is done by expectations that
 * try again until they hold. What a test bends, such as stored state, a blocked route or a held
 * request, is therefore put in place before the tap, load or login that is to meet it.
 */
import type { Page } from '@playwright/test'
import { preferencesOf } from '../../demo-server/account/preferences'
import { changeRecipients, sendMessage } from '../../demo-server/chat/actions'
import { dropConnections } from '../../demo-server/chat/signals'
import { addChat, chatsOf, participantOf, unreadOf } from '../../demo-server/chat/store'
import { withMentions } from '../../demo-server/comments/mentions'
import { USER } from '../../demo-server/hotel/ids'
import { PICTURE } from '../support/account'
import { awaitRequests } from '../support/awaitRequests'
import { chatNamed, message, openChat, write } from '../support/chat'
import { endApp, offer } from '../support/endApp'
import { holdNext } from '../support/holdNext'
import { button, field, heading, screenRows, screenTitle } from '../support/locators'
import { chatPage } from '../support/screens'
import { attachPhone } from '../support/phone/fakePhone'
import { expect, logIn, test } from '../support/test'
import { inDialog } from '../support/works'

const navigation = (page: Page) => page.getByRole('navigation', { name: 'Navigation' })
/**
 * The link's text goes on after the chat's name, with the last message and the unread count, so
 * the name is matched at the start alone: "Summer party" finds "Summer party Jonas: The band has
 * said yes 1". The name goes into the pattern as it is, so one with a bracket or a question mark
 * would have to be escaped.
 */
const row = (page: Page, name: string) =>
  page.getByRole('main').getByRole('link', { name: new RegExp(`^${name}`) })

test('a chat started from the contacts shows on the other phone at once', async ({ page, phoneOf }) => {
  const attendant = await phoneOf('attendant')
  await attendant.goto('/#!/chat')
  // The attendant's list has to be there before the chat is begun. Otherwise the new row could
  // come from the first reading of the list and would prove nothing about live news.
  await expect(row(attendant, 'Ines Carvalho')).toBeVisible()

  await logIn(page, 'manager', '/chat')
  await page.getByRole('link', { name: 'New chat' }).tap()
  await expect(screenTitle(page)).toHaveText('New chat')
  await page.getByRole('searchbox').fill('amara')
  // Somebody who does not match has to be gone first, which shows that the search has taken effect
  // and the list no longer moves under the tap.
  await expect(page.getByText('Agnieszka Wójcik')).toBeHidden()
  await button(page, /^Amara Okafor/).tap()
  await expect(screenTitle(page)).toHaveText('Amara Okafor')
  await write(page, 'Welcome back!')

  // Each side sees the chat under the other's name: Amara Okafor on the manager's phone, Helena
  // Brandt on the attendant's.
  await expect(row(attendant, 'Helena Brandt')).toContainText('Welcome back!')
  // The 3 rests on the demo data as well as on this message, so a change to what the attendant has
  // unread there changes it too.
  await expect(button(navigation(attendant), 'Chat (3)')).toBeVisible()

  // The pages that led to the chat are gone from the way back.
  await page.getByRole('banner').getByRole('button', { name: 'Back' }).tap()
  await expect(screenTitle(page)).toHaveText('Chats')
  await expect(row(page, 'Amara Okafor')).toContainText('You: Welcome back!')
})

test('a group gets its people, its name and a cropped photo', async ({ page, phoneOf }) => {
  await logIn(page, 'manager', '/chat')
  await page.getByRole('link', { name: 'New chat' }).tap()
  await page.getByRole('link', { name: 'New group chat' }).tap()
  await page.getByRole('radio', { name: 'Hotel Lindenkai' }).check()
  await button(page, 'Select').tap()

  await page.getByRole('checkbox', { name: /^Kitchen/ }).tap()
  await page.getByRole('searchbox').fill('jonas')
  await page.getByRole('checkbox', { name: 'Jonas Weller' }).tap()
  // It comes back with the end of the search, and moves the button below the list.
  await expect(navigation(page)).toBeVisible()
  // The number counts people, not ticks: one group and one person are ticked, and it comes to 6.
  await button(page, 'Confirm participants (6)').tap()
  await expect(screenTitle(page)).toHaveText('Add group info')

  // Whoever closes the crop has chosen no photo.
  for (const end of ['Close', 'Save']) {
    // The first round ends with "Close", and the second can find "Add photo" again only because
    // nothing was kept. Once a photo is chosen, the button is called "Edit photo".
    await button(page, 'Add photo').tap()
    // The wait begins before the tap that opens the chooser and is awaited after it, since an
    // event that fires before anybody listens is lost.
    const chooser = page.waitForEvent('filechooser')
    await page.getByRole('dialog').getByText('Photos').tap()
    await (await chooser).setFiles(PICTURE)
    await inDialog(page, end).tap()
    await expect(page.getByRole('dialog')).toBeHidden()
  }
  await field(page, 'Group name').fill('New menu')
  // Name and photo are not saved yet. Going back to the people and forward again must not lose
  // them.
  await page.getByRole('banner').getByRole('button', { name: 'Back' }).tap()
  await button(page, 'Confirm participants (6)').tap()
  await expect(button(page, 'Edit photo')).toBeVisible()
  await expect(field(page, 'Group name')).toHaveValue('New menu')
  await button(page, 'Save').tap()
  await expect(screenTitle(page)).toHaveText('New menu')
  await write(page, 'What do you think of the new menu?')

  const reception = await phoneOf('reception')
  await reception.goto('/#!/chat')
  await expect(row(reception, 'New menu')).toContainText('Helena: What do you think')
  await expect(row(reception, 'New menu').locator('img')).toHaveJSProperty('complete', true)
  await page.getByRole('banner').getByRole('button', { name: 'Back' }).tap()
  await expect(screenTitle(page)).toHaveText('Chats')
})

test('the list follows what others write, and catches up after a dead spot', async ({ page, server }) => {
  const { demo } = server
  const party = chatNamed(demo, 'Summer party')
  // Set before the login, so that the first reading of the list brings the mark along. The chat
  // has no unread message at this point, as the count of 1 further down shows; the mark alone
  // makes it unread.
  participantOf(party, USER.manager).isMarkedUnread = true
  const markedUnread = row(page, 'Summer party').getByRole('img', { name: 'Unread messages' })
  await logIn(page, 'manager', '/chat')
  await expect(row(page, 'Rooms of the day')).toContainText('3')
  await expect(markedUnread).toBeVisible()
  sendMessage(demo, party, USER.reception, '<p>The band has said yes</p>')
  await expect(row(page, 'Summer party')).toContainText(/Jonas: The band has said yes\s*1/)
  await expect(button(navigation(page), 'Chat (4)')).toBeVisible()
  // Regions and rows are taken together in the order in which they stand on the page, and nth(2)
  // counts from zero. The party must therefore be the third of them after its new message.
  await expect(page.getByRole('main').getByRole('region').or(screenRows(page)).nth(2)).toContainText(
    'Summer party',
  )

  await page.getByRole('searchbox').fill('party')
  // Given as a list, the one pattern also demands that exactly one row is left.
  await expect(screenRows(page)).toHaveText([/Summer party/])
  await page.getByRole('searchbox').fill('')

  // Nothing is awaited between these two calls, so the phone cannot connect again before the
  // message is written. It has to learn of it after reconnecting, which may take longer than an
  // expectation usually waits, hence the 30 seconds. The count then goes from 1 to 2.
  dropConnections(demo, USER.manager)
  sendMessage(demo, party, USER.reception, '<p>And they bring their own lights</p>')
  await expect(row(page, 'Summer party')).toContainText(/their own lights\s*2/, { timeout: 30_000 })

  // Looking at them is enough.
  await row(page, 'Summer party').tap()
  await expect(message(page, 'their own lights')).toBeVisible()
  // Asked of the server's state, because the report that the messages were read goes out some time
  // after they are on the screen. Going back before it has arrived could show the old count.
  await expect.poll(() => unreadOf(party, participantOf(party, USER.manager)).length).toBe(0)
  await page.getByRole('banner').getByRole('button', { name: 'Back' }).tap()
  // The end of the pattern allows nothing but blanks after the message, so the 2 that stood there
  // has to be gone.
  await expect(row(page, 'Summer party')).toContainText(/their own lights\s*$/)
  await expect(markedUnread).toBeHidden()
})

test('the number of unread chats shows, even if its code could not be loaded at once', async ({ page }) => {
  // Both this wait and the block come before the login, which loads the app. The block holds for
  // one request, so a second attempt gets through. Awaiting the failure proves that the number did
  // not simply come from an undisturbed start.
  const lost = page.waitForEvent('requestfailed', (request) => request.url().includes('behindStart'))
  await page.route('**/behindStart-*.js', (route) => route.abort(), { times: 1 })
  await logIn(page)
  await lost
  await expect(button(navigation(page), /^Chat \(\d/)).toBeVisible()
})

test('when the list cannot be read, it shows what the phone remembers, and contacts lead to their chats', async ({
  page,
}) => {
  await logIn(page, 'manager', '/chat')
  await expect(row(page, 'Rooms of the day')).toBeVisible()
  // Blocked only after the list has been read once, so that the phone has something to remember.
  // Requests to other addresses still get through.
  await page.route('**/v2/chat?*', (route) => route.abort())
  await page.reload()
  await expect(row(page, 'Rooms of the day')).toBeVisible()
  await expect(page.getByText('Could not refresh')).toBeVisible()

  await page.getByRole('link', { name: 'New chat' }).tap()
  await page.getByRole('searchbox').fill('ines')
  await button(page, /^Ines Carvalho/).tap()
  // The address has to end with the number of a chat, so the tap has led into a conversation and
  // to no other page under /chat.
  await expect(page).toHaveURL(/#!\/chat\/\d+$/)
})

// One test, run for two addresses. Both are functions of the demo state, because the address of an
// existing chat can be told only once the test has its server; the one for a new group needs
// nothing from it.
for (const [kind, address] of [
  ['a new', () => '/chat/creation/recipient-selection?networkFilter=1'],
  ['an existing', chatPage('Heads of department', '/recipient-selection?networkFilter=1')],
] as const) {
  test(`the people chosen for ${kind} group are given up only if the member says so`, async ({
    page,
    server,
  }) => {
    await logIn(page, 'manager', address(server.demo))
    const kitchen = (on: Page) => on.getByRole('checkbox', { name: /^Kitchen/ })
    await kitchen(page).tap()
    // Leaving with people chosen brings up a question, and "Stay" must keep the choice as it was.
    await page.goBack()
    await inDialog(page, 'Stay').tap()
    await expect(kitchen(page)).toBeChecked()
    // The choice also has to outlast the end of the app: the page that endApp returns starts at
    // the front, where the offer leads back to the same ticks. The number on the button is left
    // open, as the two groups can differ in it.
    const next = await endApp(page)
    await next.goto('/')
    await button(offer(next), 'Edit').tap()
    await expect(kitchen(next)).toBeChecked()
    await expect(button(next, /^Confirm participants \(/)).toBeEnabled()
  })
}

test('an answer that comes late leads nobody away', async ({ page, server }) => {
  const { demo } = server
  const party = chatPage('Summer party', '')(demo)
  const save = () => button(page, 'Save').tap()
  /** Where each action begins, what it takes, and the request that it sends. */
  const actions: [address: string, request: string, act: () => Promise<void>][] = [
    [`${party}/edit`, '**/edit/name', () => field(page, 'Group name').fill('Winter party').then(save)],
    [
      `${party}/recipient-selection`,
      '**/edit/recipients',
      async () => {
        // The people are left as they are. Confirming them sends the request all the same, after
        // one more question.
        await button(page, /^Confirm participants/).tap()
        await inDialog(page, 'Continue').tap()
      },
    ],
    [
      chatPage('Rooms of the day', '/settings')(demo),
      '**/leave',
      async () => {
        await button(page, 'Leave chat').tap()
        await inDialog(page, 'Leave chat').tap()
      },
    ],
    [
      '/chat/contacts',
      '**/v2/chat',
      async () => {
        // This action has to stay the last one: after the loop, the way back is followed into the
        // chat that it began.
        await page.getByRole('searchbox').fill('amara')
        await button(page, /^Amara Okafor/).tap()
        await write(page, 'Welcome back!')
      },
    ],
  ]
  await logIn(page, 'manager', '/chat')
  for (const [address, request, act] of actions) {
    await page.goto(`/#!${address}`)
    // The hold is set before the action, so that its request cannot slip through. Awaiting "sent"
    // makes sure that it is under way before the member leaves.
    const held = await holdNext(page, request)
    await act()
    await held.sent
    // Only the part after the # changes, so the browser does not load the app anew, and the code
    // that waits for the held answer lives on. That code is what might lead the member away. Of
    // the four addresses, the first two end in "edit" or "selection" and ask before they let go.
    await page.goto('/#!/notifications')
    // What a form has sent is on its way, and goes on without the member.
    if (/edit$|selection$/.test(address)) await inDialog(page, 'Leave').tap()
    await expect(screenTitle(page)).toHaveText('Notifications')
    // The answer arrives only now, with another page open. Without waiting for the requests to
    // end, the address would be checked before the app had the chance to act on it.
    await held.release()
    await awaitRequests(page)
    await expect(page).toHaveURL(/#!\/notifications$/)
  }

  // The way back to what was a chat to be started leads to the chat.
  await page.goBack()
  await expect(message(page, 'Welcome back!')).toBeVisible()
})

test('a member pins a chat, changes a role and leaves', async ({ page, server, phoneOf }) => {
  await logIn(page, 'manager', chatPage('Summer party', '/settings')(server.demo))
  await page.getByRole('switch', { name: 'Pin' }).check()
  await button(page, 'Leave chat').tap()
  // The warning is why the test takes a detour: it cancels, makes Jonas a manager and only then
  // leaves.
  await expect(page.getByRole('dialog')).toContainText('You are the only Chat Manager')
  await inDialog(page, 'Cancel').tap()

  await page.getByRole('link', { name: /^Group participants/ }).tap()
  const jonas = page.getByText('Jonas Weller')
  await expect(jonas).toBeVisible()
  await page.getByRole('searchbox').fill('jonas')
  // With Helena gone from the list, "Options" means the button of Jonas, and the label "Group
  // manager" further down can only be his. She is a manager too.
  await expect(page.getByText('Helena Brandt')).toBeHidden()
  await page.getByRole('main').getByRole('button', { name: 'Options' }).tap()
  await inDialog(page, 'Make manager').tap()
  await expect(page.getByText('Group manager')).toBeVisible()

  await page.getByRole('banner').getByRole('button', { name: 'Back' }).tap()
  await button(page, 'Leave chat').tap()
  await inDialog(page, 'Leave chat').tap()
  await expect(screenTitle(page)).toHaveText('Chats')
  // Leaving does not take the chat off the list. It goes when it is deleted, at the end of this
  // test.
  await expect(row(page, 'Summer party')).toBeVisible()

  const reception = await phoneOf('reception')
  await openChat(reception, chatNamed(server.demo, 'Summer party'))
  await expect(reception.getByText('Helena Brandt has left the chat.')).toBeVisible()

  await page.goto(`/#!${chatPage('Summer party', '/settings')(server.demo)}`)
  await button(page, 'Delete chat').tap()
  await inDialog(page, 'Delete chat').tap()
  await expect(screenTitle(page)).toHaveText('Chats')
  // A chat that stays is awaited first. On a list that has not been drawn yet, the missing party
  // would prove nothing.
  await expect(row(page, 'Rooms of the day')).toBeVisible()
  await expect(row(page, 'Summer party')).toBeHidden()
})

test('a member without chats can begin one, name a group and have their phone tell of chats alone', async ({
  page,
  server: { demo },
}) => {
  // Clears the chats of the whole demo, not just the manager's. Like the switch set next, this has
  // to happen before the login, so that the app starts from it.
  chatsOf(demo).clear()
  preferencesOf(demo, USER.manager).push.switch = false
  await logIn(page, 'manager', '/chat')
  await expect(page.getByRole('link', { name: 'Start conversation' })).toBeVisible()
  await expect(page.getByRole('link', { name: 'New chat' })).toBeVisible()

  await page.goto('/#!/chat/settings')
  await page.getByRole('link', { name: 'App notification settings' }).tap()
  // Four switches in all: "Select all" and the three kinds of chat news that it covers.
  await expect(page.getByRole('switch')).toHaveCount(4)
  for (const name of ['Select all', 'New messages', 'Mentions', 'Reactions'])
    await expect(page.getByRole('switch', { name })).toBeVisible()
  await page.getByRole('switch', { name: 'Select all' }).check()
  // Switching all on must also reach the single kinds, here the reactions. The optional steps
  // allow for preferences in which the entry for chats does not exist yet; the poll then sees
  // undefined and asks again.
  await expect
    .poll(() => preferencesOf(demo, USER.manager).push.types.chat?.types.reaction?.active)
    .toBe(true)

  const recipients = { userIDs: [USER.reception], groupIDs: [] }
  // A group called "Group Chat" is treated as one without a name: its settings offer to add one,
  // and the field begins empty instead of with these words.
  const group = { zubID: 1, type: 'group', name: 'Group Chat', createrID: USER.manager, recipients } as const
  const { ID } = addChat(demo, group)
  // Each round adds a chat of its own with one message from somebody else, while the first chat
  // stays without any. That makes 120, and the bubble has to show all three digits.
  for (let count = 1; count <= 120; count++)
    sendMessage(demo, addChat(demo, group), USER.reception, `Message ${count}`)
  await page.goto(`/#!/chat/${ID}/settings`)
  await page.getByRole('link', { name: 'Add group name' }).tap()
  await expect(page.getByLabel('Group name')).toHaveValue('')
  await expect(button(navigation(page), 'Chat (120)').locator('.notification-bubble-eternal')).toHaveText(
    '120',
  )
})

test('somebody who is removed from a group sees no further message', async ({ page, server }) => {
  const { demo } = server
  const party = chatNamed(demo, 'Summer party')
  await logIn(page, 'reception', '/chat')
  await expect(row(page, 'Summer party')).toContainText('jollof')
  const others = party.recipients.userIDs.filter((ID) => ID !== USER.reception)
  changeRecipients(demo, party, USER.manager, { ...party.recipients, userIDs: others })
  sendMessage(demo, party, USER.manager, '<p>A surprise for Jonas</p>')
  // Sent last, to a chat that Jonas is still in. Once it shows, news written after his removal has
  // reached his phone, so the absence of the earlier surprise means something.
  sendMessage(demo, chatNamed(demo, 'Rooms of the day'), USER.manager, '<p>Good night</p>')
  await expect(row(page, 'Rooms of the day')).toContainText('Good night')
  await expect(row(page, 'Summer party')).toContainText('jollof')
  // He can still open the chat and read what was written while he belonged to it.
  await row(page, 'Summer party').tap()
  await expect(page.getByText('jollof')).toBeVisible()
  await expect(page.getByText('A surprise')).toBeHidden()
})

test('a notification and a push lead into the chat', async ({ page, server }) => {
  const phone = await attachPhone(page)
  const { demo } = server
  await logIn(page)
  const heads = chatNamed(demo, 'Heads of department')
  // The mention names the manager, whose phone this is, and the tap on the notifications page then
  // has to open the chat with these words.
  sendMessage(demo, heads, USER.sso, withMentions(demo, `@${USER.manager} the figures are in`))
  await page.goto('/#!/notifications')
  await page.getByRole('main').getByText('Heads of department').first().tap()
  await expect(page.getByText('the figures are in')).toBeVisible()

  const party = chatNamed(demo, 'Summer party')
  await phone.tapPush({ itemType: 'chMessage', itemID: party.messages[0]?.ID, chatID: party.ID })
  await expect(screenTitle(page)).toHaveText('Summer party')
})

test('the bottom navigation leaves room for what floats, and gives way to the keyboard', async ({ page }) => {
  await logIn(page)
  const create = await button(page, 'New entry').boundingBox()
  const bar = await navigation(page).boundingBox()
  // The button's top and height give its lower edge, which must lie above the upper edge of the
  // bar: with a top of 600 and a height of 56, say, the bar has to begin below 656. Were the bar
  // missing, the right side would be 0 and the check would fail.
  expect((create?.y ?? 0) + (create?.height ?? 0)).toBeLessThan(bar?.y ?? 0)

  // No keyboard opens in this browser, so the focus in the field has to be enough to hide the bar,
  // and losing it brings the bar back.
  await page.getByRole('searchbox').tap()
  await expect(navigation(page)).toBeHidden()
  await page.getByRole('searchbox').blur()
  await button(navigation(page), /^Chat/).tap()
  await expect(screenTitle(page)).toHaveText('Chats')
  await row(page, 'Heads of department').tap()
  // The bar is away inside a conversation too, so the way back to the list comes before the tap on
  // "Home".
  await expect(navigation(page)).toBeHidden()
  await page.goBack()
  await button(navigation(page), 'Home').tap()
  await expect(heading(page, 'Home')).toBeVisible()
})
