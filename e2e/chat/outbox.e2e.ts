/*
 * Drives the chat in a real browser while the network, the phone's storage, the session, the live
 * connection or the app itself fails, and checks what becomes of a message or a draft. The demo
 * server runs within reach of the tests, so they read and change its state directly through
 * `server.demo`, while the page sees just what HTTP and the connection bring it. Failures are made
 * with `setOffline`, with routes that abort, delay or answer a request, and with calls that drop
 * connections or clear sessions. Most checks therefore have two sides: what the page shows, and
 * what the server holds.
 */
import { changeRecipients, deleteMessage, sendMessage } from '../../demo-server/chat/actions'
import { dropConnections, restartFor } from '../../demo-server/chat/signals'
import { chatsOf } from '../../demo-server/chat/store'
import { addPicture } from '../../demo-server/files/store'
import { USER } from '../../demo-server/hotel/ids'
import { sessionsOf } from '../../demo-server/session/sessions'
import { nextRefusedOf } from '../../demo-server/socket/chatSocket'
import { ticketsOf, toAttachment } from '../../demo-server/uploads/pools'
import { PICTURE } from '../support/account'
import { chatNamed, choose, message, messageField, messages, openChat, write } from '../support/chat'
import { holdNext } from '../support/holdNext'
import { button, heading, topDialog } from '../support/locators'
import { expect, logIn, submitLogin, test } from '../support/test'

const ROOMS = 'Rooms of the day'
const WORDS = ['First', 'Second', 'Third']

test('what is written without a network survives a reload, and arrives once and in order', async ({
  page,
  context,
  server,
}) => {
  const chat = chatNamed(server.demo, ROOMS)
  // Reads the server's live list at each call. Tags are stripped first, so that `<p>First</p>`
  // counts as `First`, and the chat's other messages fall out. Duplicates stay in: a word
  // delivered twice would give four entries and fail the comparison with `WORDS`.
  const arrived = () =>
    chat.messages.map(({ text }) => text.replace(/<[^>]*>/g, '')).filter((text) => WORDS.includes(text))
  await logIn(page)
  await openChat(page, chat)

  await context.setOffline(true)
  for (const word of WORDS) await write(page, word)
  for (const word of WORDS) await expect(message(page, word)).toContainText('Not sent yet')
  expect(arrived()).toEqual([])
  await choose(page, 'on my way', 'Reply')
  await messageField(page).fill('Half a thought')

  // The app itself comes from the phone; here it needs the network, so only sending stays impossible.
  await page.route('**/chat/*/messages', (route) => route.abort())
  await context.setOffline(false)
  await page.reload()
  for (const word of WORDS) await expect(message(page, word)).toContainText('Not sent yet')
  await expect(messageField(page)).toHaveText('Half a thought')
  // The name in the form shows that the reply begun before the reload came back together with its
  // text.
  await expect(page.getByRole('form', { name: 'Write a message' })).toContainText('Marek Novak')

  // Going offline once more before the route is lifted makes sending possible at the very moment
  // the network returns, and not while the page is already online.
  await context.setOffline(true)
  await page.unroute('**/chat/*/messages')
  await context.setOffline(false)
  // This waits until each mark has gone. `arrived()` below is read once, without retrying, so it
  // has to come after this.
  await expect(page.getByText('Not sent yet')).toHaveCount(0)
  await expect(messages(page).last()).toContainText('Third')
  expect(arrived()).toEqual(WORDS)
})

test('a message outlasts an app that is put away and ended right after "Send"', async ({ page, server }) => {
  const chat = chatNamed(server.demo, ROOMS)
  await logIn(page)
  await openChat(page, chat)
  // No request to send gets through, before or after the reload, so the message seen at the end
  // must have been kept on the phone.
  await page.context().route('**/chat/*/messages', (route) => route.abort())
  await messageField(page).fill('Just before the end')
  // All of this runs in one go inside the page. The two replaced functions return 0 and drop their
  // callback, so a message that waited for a later frame or timer to be stored would be lost. The
  // reload then brings a new window with working timers.
  await button(page, 'Send').evaluate((send: HTMLElement) => {
    // What is put off has no turn any more.
    Object.assign(window, { requestAnimationFrame: () => 0, setTimeout: () => 0 })
    send.click()
    document.dispatchEvent(new Event('visibilitychange'))
  })
  await page.reload()
  await expect(message(page, 'Just before the end')).toBeVisible()
})

test('a message whose writer leaves right after "Send" does not wait in the field as well', async ({
  page,
  server,
}) => {
  const chat = chatNamed(server.demo, ROOMS)
  await logIn(page)
  await openChat(page, chat)
  await messageField(page).fill('Only once')
  // Click and change of address happen in one call, so the screen is left without a pause in which
  // the page could settle after sending.
  await button(page, 'Send').evaluate((send: HTMLElement) => {
    send.click()
    location.hash = '#!/home'
  })
  // Waits until the chat screen is really gone. Otherwise the checks below could be met by the old
  // field instead of one that has been filled anew from a stored draft.
  await expect(messageField(page)).toHaveCount(0)
  await openChat(page, chat)
  await expect(message(page, 'Only once').getByRole('img', { name: 'Sent' })).toBeVisible()
  await expect(messageField(page)).toHaveText('')
})

test('a phone that refuses to store anything says so at a message that has not been sent', async ({
  page,
  server,
}) => {
  // An init script runs in every new document before the page's own scripts, so it has to be added
  // before `logIn` loads the app. Replacing the method on the prototype covers `localStorage` and
  // `sessionStorage` alike.
  await page.addInitScript(() => {
    Storage.prototype.setItem = () => {
      throw new DOMException('Refused', 'QuotaExceededError')
    }
  })
  await logIn(page)
  await openChat(page, chatNamed(server.demo, ROOMS))
  await page.route('**/chat/*/messages', (route) => route.abort())
  await write(page, 'Where is the key?')
  await expect(message(page, 'Where is the key?')).toContainText('Only kept while the app is open.')

  await messageField(page).fill('Half a thought')
  // Only the hash changes, so the document stays loaded and the draft can return from memory,
  // although `setItem` throws.
  await page.goto('/#!/home')
  await openChat(page, chatNamed(server.demo, ROOMS))
  await expect(messageField(page)).toHaveText('Half a thought')
})

test('a photo that was refused, since its ticket has expired, is uploaded again', async ({
  page,
  server,
}) => {
  await logIn(page)
  await openChat(page, chatNamed(server.demo, ROOMS))
  // The wait starts before the taps and is awaited after them. Started later, it could miss the
  // event.
  const chooser = page.waitForEvent('filechooser')
  await button(page, 'Add attachment').tap()
  await button(topDialog(page), 'Upload file').tap()
  await (await chooser).setFiles(PICTURE)
  await expect(button(page, 'Remove me.svg')).toBeVisible()
  // The upload is done by now, as the button to remove it shows. Without its ticket the server can
  // no longer find the picture for the message, so the first attempt fails and the second tap has
  // to bring the file along again.
  ticketsOf(server.demo).clear()
  await button(page, 'Send').tap()
  await button(messages(page).last(), 'Not sent yet. Tap to try again.').tap()
  await expect(messages(page).last().getByRole('img', { name: 'Sent' })).toBeVisible()
  await expect(button(messages(page).last(), 'me.svg')).toBeVisible()
})

test('a message whose answer was lost is not sent again', async ({ page, server }) => {
  const chat = chatNamed(server.demo, ROOMS)
  await logIn(page)
  await openChat(page, chat)
  dropConnections(server.demo, USER.manager)
  // `route.fetch()` lets the server take the message, and `abort()` then keeps its answer from the
  // page. To the page this looks like a failed attempt, though the message is stored. With `times:
  // 1` any later request passes untouched, so a careless second attempt would show up as a second
  // entry in `chat.messages`.
  await page.route(
    '**/chat/*/messages',
    async (route) => {
      await route.fetch()
      await route.abort()
    },
    { times: 1 },
  )

  await write(page, 'Only once')
  const sent = message(page, 'Only once').getByRole('img', { name: 'Sent' })
  await expect(sent).toBeVisible({ timeout: 30_000 })
  await expect(message(page, 'Only once')).toHaveCount(1)
  expect(chat.messages.filter(({ text }) => text.includes('Only once'))).toHaveLength(1)
})

test('the first message of a new group outlasts the app, and makes the group once', async ({
  page,
  server,
}) => {
  const groups = () => [...chatsOf(server.demo).values()].filter(({ name }) => name === 'Night shift')
  await logIn(page, 'manager', '/chat/creation/recipient-selection?networkFilter=1')
  await page.getByRole('checkbox', { name: /^Kitchen/ }).tap()
  await button(page, /^Confirm participants/).tap()
  await page.getByLabel('Group name').fill('Night shift')
  await button(page, 'Save').tap()
  await messageField(page).waitFor()
  await page.goto('/#!/home')
  // Nothing would lead back to the group.
  await button(page, 'Stay').tap()

  // The function given to `Promise` runs at once, so `isMade` already is the resolver when the
  // route below is set up. The empty function just satisfies the type until then.
  let isMade = () => {}
  const made = new Promise<void>((resolve) => (isMade = resolve))
  // The app ends before it hears of the group.
  await page.route('**/v2/chat', (route) => route.fetch().then(isMade), { times: 1 })
  await write(page, 'Who has the keys?')
  await made
  await expect(message(page, 'Who has the keys?')).toBeVisible()
  await messageField(page).fill('Half a thought')
  await page.goto('/#!/home')
  await page.reload()

  // One value checks two things: `[1]` is one group with one message. A group made twice would
  // give two numbers, and a message lost on the way would give `[0]`.
  await expect.poll(() => groups().map(({ messages }) => messages.length)).toEqual([1])
  // The draft was written before the app knew the group's ID, and has to be found under that ID
  // now.
  await page.goto(`/#!/chat/${groups()[0]?.ID}`)
  await expect(messageField(page)).toHaveText('Half a thought')
})

test('a member writes on while the server makes the chat, and reads it for the first time', async ({
  page,
  server,
}) => {
  await logIn(page, 'manager', '/chat/contacts')
  await button(page, /^Dimitri Pappas/).tap()
  // Both holds are in place before the first message, since that message sets the creation off.
  // The text is then typed in three parts: before the chat exists, while its details are on their
  // way, and after they have come.
  const creation = await holdNext(page, '**/v2/chat')
  const details = await holdNext(page, '**/v2/chat/*?*')
  await write(page, 'Good morning')
  await write(page, 'I am Helena')
  await messageField(page).pressSequentially('How are')
  await creation.release()
  await details.sent
  // `keyboard.type` goes to whatever has the focus and does not look for the field. If the field
  // were replaced or lost its focus when the chat is made, these letters would be missing from
  // "How are you?".
  await page.keyboard.type(' you')
  await expect(message(page, 'I am Helena').getByRole('img', { name: 'Sent' })).toBeVisible()
  await details.release()
  await page.keyboard.type('?')
  await expect(messageField(page)).toHaveText('How are you?')
  await button(page, 'Send').tap()
  await expect(message(page, 'How are you?').getByRole('img', { name: 'Sent' })).toBeVisible()
  const words = ['Good morning', 'I am Helena', 'How are you?']
  // Patterns are used because a message shows more than its text, and the question mark is escaped
  // to be taken literally. A list given to `toHaveText` also checks number and order.
  await expect(messages(page)).toHaveText(words.map((text) => new RegExp(text.replace('?', '\\?'))))
  expect([...chatsOf(server.demo).values()].at(-1)?.messages).toHaveLength(3)

  await page.reload()
  await expect(messages(page)).toHaveCount(3)
})

test('whoever goes elsewhere after the first message of a chat gets there', async ({ page }) => {
  await logIn(page, 'manager', '/chat/contacts')
  await button(page, /^Dimitri Pappas/).tap()
  const creation = await holdNext(page, '**/v2/chat')
  await write(page, 'Good morning')
  let letCodeGo = () => {}
  const gate = new Promise<void>((resolve) => (letCodeGo = resolve))
  await page.route('**/NotificationsScreen*.js', (route) => gate.then(() => route.continue()))
  // The order matters here: the new screen has asked for its code before the creation is released,
  // and gets that code only after the chat has shown its "Settings" button. The answer thus
  // arrives while the writer is between two screens, and must not hold them back.
  const code = page.waitForRequest('**/NotificationsScreen*.js')
  await page.evaluate(() => (location.hash = '#!/notifications'))
  await code
  await creation.release()
  await expect(button(page, 'Settings')).toBeVisible()
  letCodeGo()
  await expect(page.getByRole('banner')).toContainText('Notifications')
  await page.goBack()
  await expect(message(page, 'Good morning')).toBeVisible()
})

test('a message waits for its writer to log in again, whoever logs in meanwhile', async ({
  page,
  server,
}) => {
  const chat = chatNamed(server.demo, ROOMS)
  const writer = chat.participants.find(({ userID }) => userID === USER.manager)
  const sent = () => chat.messages.filter(({ text }) => text.includes('See you at noon'))
  await logIn(page)
  await openChat(page, chat)
  // The sessions are cleared while the first attempt is on its way, so the server gets it from
  // somebody who is no longer logged in.
  await page.route(
    '**/chat/*/messages',
    (route) => {
      sessionsOf(server.demo).clear()
      return route.continue()
    },
    { times: 1 },
  )
  await write(page, 'See you at noon')
  await expect(heading(page, 'Your session has ended')).toBeVisible()

  await submitLogin(page, 'technician')
  await expect(heading(page, 'Your session has ended')).toBeHidden()
  await expect(page.getByRole('banner')).toContainText('Home')
  expect(sent()).toEqual([])

  // Ends the technician's session too, and the reload makes the page ask for a login again.
  sessionsOf(server.demo).clear()
  await page.reload()
  await submitLogin(page, 'manager')
  // A single ID equal to the writer's proves that the message went out once, and in the manager's
  // name rather than the technician's.
  await expect.poll(() => sent().map(({ participantID }) => participantID)).toEqual([writer?.ID])
})

test('what is deleted is gone, however far up, from a chat whose connection was down, and from what was shared', async ({
  page,
  server: { demo },
  phoneOf,
}) => {
  const chat = chatNamed(demo, ROOMS)
  // The ticket is put straight into the server's store, which gives the message a picture without
  // an upload through the page.
  ticketsOf(demo).set('photo', { added: [toAttachment(addPicture(demo, 'Leak'))], removedIDs: [] })
  const leak = sendMessage(demo, chat, USER.attendant, 'This is the leak', { ticket: 'photo' })
  for (let round = 1; round <= 12; round++) sendMessage(demo, chat, USER.attendant, `Round ${round}.`)
  await logIn(page)
  await openChat(page, chat)
  await expect(message(page, 'This is the leak')).toBeAttached()
  const other = await phoneOf('attendant')
  await other.goto(`/#!/chat/${chat.ID}/media`)
  await expect(button(other, 'Leak.svg')).toBeVisible()

  // Only the manager's connection is cut. The attendant's phone can hear of the deletion directly,
  // while the manager's has to find out once it is connected again, hence the longer timeout
  // below.
  dropConnections(demo, USER.manager)
  deleteMessage(demo, chat, USER.attendant, leak.ID)
  await expect(button(other, 'Leak.svg')).toHaveCount(0)
  await expect(message(page, 'This is the leak')).toHaveCount(0, { timeout: 20_000 })
})

test('a phone whose connection was down catches up, and a removed member hears no more', async ({
  page,
  server,
}) => {
  const chat = chatNamed(server.demo, ROOMS)
  const say = (text: string) => sendMessage(server.demo, chat, USER.attendant, `<p>${text}</p>`)
  await logIn(page)
  await openChat(page, chat)
  await messageField(page).fill('Still to be said')

  dropConnections(server.demo, USER.manager)
  for (let round = 1; round <= 25; round++) say(`Missed ${round}.`)
  await expect(message(page, 'Missed 25.')).toBeVisible({ timeout: 20_000 })
  // Samples from the whole gap. A page that fetched just the latest few messages would show number
  // 25 but lack number 1.
  for (const round of [1, 9, 17]) await expect(message(page, `Missed ${round}.`)).toBeAttached()

  const { userIDs, groupIDs } = chat.recipients
  const rest = userIDs.filter((ID) => ID !== USER.manager)
  changeRecipients(server.demo, chat, USER.supervisor, { userIDs: rest, groupIDs })
  // The connection may take up to 15 seconds to come back.
  await expect(page.getByText("You're no longer a participant of this group.")).toBeVisible({
    timeout: 20_000,
  })
  say('Among ourselves')
  await page.reload()
  // Waiting for a known message first makes sure the list has loaded. On a screen still empty, the
  // count of 0 below would pass without proving anything.
  await expect(messages(page).last()).toContainText('Missed 25.')
  await expect(message(page, 'Among ourselves')).toHaveCount(0)
})

test('the chat hears again after the server has ended the connection and refused the next one', async ({
  page,
  server: { demo },
}) => {
  const chat = chatNamed(demo, ROOMS)
  const say = (text: string) => sendMessage(demo, chat, USER.attendant, text)
  // Installed before the app loads, so that its timers run on this clock and can be moved forward
  // later.
  await page.clock.install()
  await logIn(page)
  await openChat(page, chat)
  // Each attempt sends the message again until one arrives live, which shows that the connection
  // stands. Several copies may exist by then, hence `first()`.
  await expect(async () => {
    say('Before the restart')
    await expect(message(page, 'Before the restart').first()).toBeVisible({ timeout: 1000 })
  }).toPass()

  restartFor(demo, USER.manager)
  const longestPauseIsOver = () => page.clock.fastForward(15_000)
  // The clock jumps 15 seconds per attempt until the server has no refusal left to give, that is,
  // until the page has tried to connect and was turned away.
  await expect.poll(() => longestPauseIsOver().then(() => nextRefusedOf(demo).size)).toBe(0)
  // Sent once and outside the loop, unlike the message before the restart, so the page has to get
  // this very message however late it reconnects.
  say('After the restart')
  await expect(async () => {
    await longestPauseIsOver()
    await expect(message(page, 'After the restart')).toBeVisible({ timeout: 1000 })
  }).toPass()
})
