/*
 * Plays through one conversation, the same chat in each test, between the manager's phone and a
 * second phone or the demo server writing in the other's name. To reach moments that depend on
 * timing, requests are held, aborted or refused, or their answers are lost, before the tap that
 * sends them. Checks look at the screen and, where that cannot tell, at the messages stored on the
 * server. A test that counts on live news first awaits isListening; without that, a message could
 * come with a reading of the chat instead of over the connection.
 */
import type { Page } from '@playwright/test'
import { deleteMessage, sendMessage } from '../../demo-server/chat/actions'
import { roomOf } from '../../demo-server/chat/signals'
import { addPicture } from '../../demo-server/files/store'
import { USER } from '../../demo-server/hotel/ids'
import { chatSocketOf } from '../../demo-server/socket/chatSocket'
import type { Demo } from '../../demo-server/state'
import { ticketsOf, toAttachment } from '../../demo-server/uploads/pools'
import { PICTURE } from '../support/account'
import { chatNamed, choose, message, messageField, messages, openChat, write } from '../support/chat'
import { sleepDuring } from '../support/hideApp'
import { holdNext } from '../support/holdNext'
import { button, topDialog } from '../support/locators'
import { hearOfLostAnswer, loseAnswer, loseRequest } from '../support/lostAnswer'
import { attachPhone } from '../support/phone/fakePhone'
import { tryFailedReadsAgain } from '../support/retries'
import { expect, expectAccessible, logIn, test } from '../support/test'

const ROOMS = 'Rooms of the day'

/** Waits for the manager's phone to hear of what happens. With its first connection it reads a chat once more. */
async function isListening(demo: Demo): Promise<void> {
  // Nothing on the screen tells of the connection, so the socket server is asked whether anybody
  // has joined the manager's room. The map of rooms is kept up to date by the adapter, so taking
  // it once is enough and only the question is repeated.
  const { rooms } = chatSocketOf(demo).sockets.adapter
  await expect.poll(() => rooms.has(roomOf(USER.manager))).toBe(true)
}

test('two phones see each other write, answer, edit, react, read and delete', async ({
  page,
  server,
  phoneOf,
}) => {
  const chat = chatNamed(server.demo, ROOMS)
  const other = await phoneOf('attendant')
  await logIn(page)
  await openChat(page, chat)
  await openChat(other, chat)

  // Typed key by key, and not yet sent, so that the other phone can show that somebody is typing.
  await messageField(page).pressSequentially('The lift')
  await expect(other.getByRole('img', { name: 'typing' })).toBeVisible()
  await write(page, 'The lift is free again.')
  await expect(message(other, 'The lift is free again.')).toBeVisible()
  await expect(message(page, 'The lift is free again.').getByRole('img', { name: 'Sent' })).toBeVisible()

  const arrived = message(other, 'The lift is free again.')
  // The button is in place but transparent until the message is tapped. Playwright takes an
  // element with opacity 0 for visible, so the style itself is compared.
  await expect(button(arrived, 'Message options')).toHaveCSS('opacity', '0')
  await arrived.getByText('The lift is free again.').tap()
  await expect(button(arrived, 'Message options')).toHaveCSS('opacity', '1')
  await expect(page.getByRole('img', { name: 'Read by one person' })).toBeVisible()

  await choose(other, 'The lift is free again.', 'Reply')
  await write(other, 'Great, thank you!')
  // The answer quotes the manager's own message, which on her phone is headed "You", while the
  // answer itself bears the name of Amara Okafor.
  await expect(message(page, 'Great, thank you!')).toContainText('You')
  await expect(message(page, 'Great, thank you!')).toContainText('Amara Okafor')

  await choose(page, 'Great, thank you!', 'Like')
  await expect(message(other, 'Great, thank you!').getByRole('link', { name: 'Like (1)' })).toBeVisible()
  await message(page, 'Great, thank you!').getByRole('link', { name: 'Like (1)' }).tap()
  await expect(page.getByText('Helena Brandt')).toBeVisible()
  await page.goBack()

  await choose(other, 'Great, thank you!', 'Edit')
  await expect(messageField(other)).toHaveText('Great, thank you!')
  await messageField(other).fill('Great, thanks a lot!')
  await button(other, 'Save').tap()
  await expect(message(page, 'Great, thanks a lot!')).toContainText('(Edited)')
  await expectAccessible(page)

  // The words now stand in two messages, the original and the answer that quotes it. Anchored at
  // the start, the pattern fits her own message, which begins with "You".
  await choose(page, /^You\s*The lift is free again/, 'Delete')
  // The app finds out by itself that it is deleted.
  await loseAnswer(page, 'chat/*/messages/*')
  await button(topDialog(page), 'Delete').tap()
  // Two places say so: the deleted message and the quote in the answer. On the other phone, too,
  // the last of them is the answer, which keeps its own words.
  await expect(message(page, 'You deleted this message.')).toHaveCount(2)
  await expect(message(other, 'The lift is free again.')).toHaveCount(0)
  await expect(message(other, 'This message was deleted.').last()).toContainText('Great, thanks a lot!')
  // The dialog has to close although the answer to the deletion never came.
  await expect(topDialog(page)).toBeHidden()
})

test('the reader keeps her place: older messages come in above, and new ones move the view only at its end', async ({
  page,
  server,
}) => {
  const chat = chatNamed(server.demo, ROOMS)
  const say = (text: string) => sendMessage(server.demo, chat, USER.attendant, `<p>${text}</p>`)
  await logIn(page)
  // The connection has to stand before the chat is opened. The further reading that comes with it
  // could otherwise move the rows while their place is measured.
  await isListening(server.demo)
  await openChat(page, chat)
  await expect(page.getByText('Unread messages')).toBeInViewport()

  say('At the end')
  await expect(message(page, 'At the end')).toBeInViewport()

  const log = page.getByRole('log')
  const held = await messages(page).count()
  const oldest = messages(page).first()
  // The locator for the oldest message is looked up anew each time and would mean another row once
  // older ones are above it. The ID keeps hold of this one.
  const ID = await oldest.getAttribute('data-message')
  // Scrolling to the top asks for older messages. Their request is held so that the row can be
  // measured after the scrolling has ended and before anything is put in above it.
  const older = await holdNext(page, `**/chat/${chat.ID}/messages?*`)
  await oldest.scrollIntoViewIfNeeded()
  await older.sent
  // Measured from the top of the window and rounded, so that fractions of a pixel do not count. If
  // 1200 pixels of older messages come in above, the list has to scroll on by 1200 for this number
  // to stay the same.
  const place = () =>
    page.locator(`[data-message="${ID}"]`).evaluate((row) => Math.round(row.getBoundingClientRect().top))
  const before = await place()
  await older.release()
  await expect.poll(() => messages(page).count()).toBeGreaterThan(held)
  expect(await place()).toBe(before)

  say('Far below')
  // The message must have arrived before the place is compared and before it is found to be out of
  // view; a message that is not there yet would pass both.
  await expect(message(page, 'Far below')).toBeAttached()
  expect(await place()).toBe(before)
  await expect(message(page, 'Far below')).not.toBeInViewport()

  await button(page, 'Newest message').tap()
  await expect(message(page, 'Far below')).toBeInViewport()

  // As a keyboard does on a phone.
  await page.setViewportSize({ width: 390, height: 480 })
  // A ratio of 1 asks for the whole element. In the lower window neither the field nor the newest
  // message may be cut off.
  await expect(messageField(page)).toBeInViewport({ ratio: 1 })
  await expect(message(page, 'Far below')).toBeInViewport({ ratio: 1 })
  await expect(log).toBeInViewport()
})

test('whoever comes back to an open conversation begins with what came meanwhile', async ({
  page,
  server,
}) => {
  const chat = chatNamed(server.demo, ROOMS)
  const say = (text: string) => sendMessage(server.demo, chat, USER.attendant, `<p>${text}</p>`)
  await logIn(page)
  await isListening(server.demo)
  await openChat(page, chat)
  // Arrives while the reader looks at the end of the conversation, so it must not be counted among
  // what she missed.
  say('Seen')
  await expect(message(page, 'Seen')).toBeInViewport()

  await sleepDuring(page, async () => {
    // Twenty-five messages are more than the screen holds, so the first and the last cannot both
    // be in view. The last one is awaited while the app is still hidden, so that the return
    // decides the view and not a late arrival.
    for (let count = 1; count <= 25; count++) say(`Missed ${count}.`)
    await expect(message(page, 'Missed 25.')).toBeAttached()
  })
  const rows = page.getByRole('log').getByRole('listitem')
  // The full stop matters: "Missed 1" alone would also fit "Missed 10" to "Missed 19".
  await expect(rows.filter({ hasText: 'Unread messages' })).toContainText('Missed 1.')
  await expect(message(page, 'Missed 1.')).toBeInViewport()
  await expect(message(page, 'Missed 25.')).not.toBeInViewport()

  say('Live')
  await expect(message(page, 'Live')).toBeAttached()
  // Nothing arrives during this second absence, and "Live" came while the app was in front. The
  // divider therefore has to stay where it was and not move down to the newest message.
  await sleepDuring(page, () => undefined)
  await expect(rows.filter({ hasText: 'Unread messages' })).toContainText('Missed 1.')
})

test('a message takes its files along, and waits for those that are still on their way', async ({
  page,
  server,
  phoneOf,
}) => {
  const chat = chatNamed(server.demo, ROOMS)
  const other = await phoneOf('attendant')
  await logIn(page)
  await openChat(page, chat)
  await openChat(other, chat)

  // Holds the upload, so that the message is sent while its file is still on the way and the app
  // has to ask what to do.
  const upload = await holdNext(page, '**/chat/attachment/add')
  const chooser = page.waitForEvent('filechooser')
  await button(page, 'Add attachment').tap()
  await button(topDialog(page), 'Upload file').tap()
  await (await chooser).setFiles(PICTURE)
  await upload.sent
  await write(page, 'This is how it looks')
  await button(topDialog(page), 'Wait').tap()
  // "Wait" sends nothing: the words stay in the field until the member taps "Send" herself.
  await expect(messageField(page)).toHaveText('This is how it looks')

  await upload.release()
  await button(page, 'Send').tap()
  await expect(messageField(page)).toHaveText('')
  const expectPicture = async (phone: Page, text: string) => {
    const picture = button(message(phone, text), 'me.svg').getByRole('presentation')
    // The element exists even if its picture is broken, whereas decode succeeds only for one that
    // can be drawn. A failure is turned into false, so that the poll asks again instead of ending
    // with an error.
    const isWhole = (image: Node) =>
      image instanceof HTMLImageElement &&
      image.decode().then(
        () => true,
        () => false,
      )
    await expect.poll(() => picture.evaluate(isWhole)).toBe(true)
  }
  for (const phone of [page, other]) await expectPicture(phone, 'This is how it looks')
  // Only the words are changed. The file has to stay with the message on both phones.
  await choose(page, 'This is how it looks', 'Edit')
  await messageField(page).fill('This is how it looks now')
  await button(page, 'Save').tap()
  for (const phone of [page, other]) await expectPicture(phone, 'This is how it looks now')
  // The shorter text still finds the edited message, whose words begin with it.
  await button(message(other, 'This is how it looks'), 'me.svg').tap()
  await expect(topDialog(other)).toBeVisible()
})

test('an answer shows what it will answer: the present words, and nothing once it has a file', async ({
  page,
  server,
  phoneOf,
}) => {
  const chat = chatNamed(server.demo, ROOMS)
  const other = await phoneOf('attendant')
  await logIn(page)
  await openChat(page, chat)
  await openChat(other, chat)
  await write(other, 'Is 204 free?')
  // The answer is begun before the question changes, so the quote above the field has to follow
  // the edit made on the other phone.
  await choose(page, 'Is 204 free?', 'Reply')
  await messageField(page).fill('Yes, it is')

  await choose(other, 'Is 204 free?', 'Edit')
  await messageField(other).fill('Is 204 taken?')
  await button(other, 'Save').tap()
  // The question also stands in the conversation itself, so the quote is looked for inside the
  // form alone.
  const form = page.getByRole('form', { name: 'Write a message' })
  await expect(form).toContainText('Is 204 taken?')

  const chooser = page.waitForEvent('filechooser')
  await button(page, 'Add attachment').tap()
  await button(topDialog(page), 'Upload file').tap()
  await (await chooser).setFiles(PICTURE)
  // A file in the message takes the quote away but does not forget it: once the file is removed,
  // the message goes out as an answer to the question after all.
  await expect(form).not.toContainText('Is 204 taken?')
  await button(page, 'Remove me.svg').tap()
  await button(page, 'Send').tap()
  await expect(message(page, 'Yes, it is')).toContainText('Is 204 taken?')
})

test('what is being written waits, with a photo that could not be sent, through an edit and a visit elsewhere', async ({
  page,
  server,
}) => {
  const chat = chatNamed(server.demo, ROOMS)
  await logIn(page)
  await openChat(page, chat)
  await write(page, 'The lift is fre')
  // Fails the first upload only. The later "Try again" is answered by the server.
  await page.route('**/chat/attachment/add', (route) => route.abort(), { times: 1 })
  await messageField(page).fill('This is the leak')
  const chooser = page.waitForEvent('filechooser')
  await button(page, 'Add attachment').tap()
  await button(topDialog(page), 'Upload file').tap()
  await (await chooser).setFiles(PICTURE)
  const retry = button(page, 'Send me.svg again')
  await expect(retry).toBeVisible()

  // The edit uses the same field as the message being written. Words and failed photo have to be
  // put aside now and come back once the edit is saved.
  await choose(page, 'The lift is fre', 'Edit')
  await messageField(page).fill('The lift is free again')
  // Choosing "Edit" again for the message already being edited must not bring back its old text.
  // The changed words are the ones saved in the end, also after the question on leaving was
  // answered with "Stay".
  await choose(page, 'The lift is fre', 'Edit')
  await page.getByRole('banner').getByRole('button', { name: 'Back' }).tap()
  await button(page.getByRole('dialog', { name: 'Edit message' }), 'Stay').tap()
  await button(page, 'Save').tap()
  await expect(message(page, 'The lift is free again')).toBeVisible()
  await expect(messageField(page)).toHaveText('This is the leak')

  await page.goto('/#!/chat')
  // The field has to be gone first. Otherwise the text found afterwards could be from the old
  // screen and not from what was kept.
  await expect(messageField(page)).toHaveCount(0)
  await openChat(page, chat)
  await expect(messageField(page)).toHaveText('This is the leak')
  await expect(retry).toBeVisible()

  // It is not left out unasked. Without a tap elsewhere, one on "Send" would still belong to that on "Save".
  await messageField(page).tap()
  await button(page, 'Send').tap()
  // "Try again" uploads the photo and sends no message. "Remove me.svg" appears once the file is
  // there, and a second "Send" is needed.
  await button(page.getByRole('dialog', { name: 'Upload not completed' }), 'Try again').tap()
  await expect(button(page, 'Remove me.svg')).toBeVisible()
  await button(page, 'Send').tap()
  await expect(button(message(page, 'This is the leak'), 'me.svg')).toBeVisible()
  await expect(retry).toHaveCount(0)
})

test('an edit that was refused, and then got no answer, is not said to be unsent', async ({
  page,
  server,
}) => {
  await logIn(page)
  await openChat(page, chatNamed(server.demo, ROOMS))
  await write(page, 'The lift is free')
  await choose(page, 'The lift is free', 'Edit')
  await messageField(page).fill('The lift is free again')
  const refusal = page.getByText('Your message was not sent.')
  const edit = 'chat/*/messages/*'
  // One refusal, which is certain: the server has not taken the edit, so the app may say that
  // nothing was sent.
  await page.route(`**/${edit}`, (route) => route.fulfill({ status: 400, json: {} }), { times: 1 })
  await button(page, 'Save').tap()
  await expect(refusal).toBeVisible()

  // This time the answer is lost, and the phone cannot know whether the edit was saved. The notice
  // from the first attempt would then claim too much and has to go.
  await loseAnswer(page, edit)
  await messageField(page).tap()
  await button(page, 'Save').tap()
  await hearOfLostAnswer(page)
  // The button can be used again once the second attempt has ended. Checked earlier, the notice
  // might be missing only because a request was still running.
  await expect(button(page, 'Save')).toBeEnabled()
  await expect(refusal).toHaveCount(0)
})

test('an older message can still be deleted after a lost request', async ({ page, server: { demo } }) => {
  const chat = chatNamed(demo, ROOMS)
  await logIn(page)
  await openChat(page, chat)
  await isListening(demo)
  await write(page, 'Wrong chat')
  // The message has to be on the server before the others are written, so that all fifty come
  // after it.
  await expect(message(page, 'Wrong chat').getByRole('img', { name: 'Sent' })).toBeVisible()
  for (let count = 1; count <= 50; count++) sendMessage(demo, chat, USER.attendant, `Room ${count} is ready`)
  await expect(message(page, 'Room 50 is ready')).toBeVisible()

  await loseRequest(page, 'chat/*/messages/*')
  // The first deletion is lost on the way and must leave the message in place with its options, or
  // the second round could not choose "Delete" again. That one gets through.
  for (const isLost of [true, false]) {
    await choose(page, 'Wrong chat', 'Delete')
    await button(topDialog(page), 'Delete').tap()
    if (isLost) await hearOfLostAnswer(page, 'done')
  }
  await expect(message(page, 'Wrong chat')).toHaveCount(0)
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('what is deleted on one phone is gone on the other, which may still fetch its photo or be editing it', async ({
  page,
  server: { demo },
}) => {
  const chat = chatNamed(demo, ROOMS)
  await logIn(page)
  await openChat(page, chat)

  await isListening(demo)

  // Puts a picture straight into the pool of uploads and sends a message with its ticket, as if
  // the attendant had uploaded it. The ticket is set anew for each call, so both messages can use
  // the same name.
  const sendPhoto = (text: string) => {
    const photo = toAttachment(addPicture(demo, 'Leak'))
    ticketsOf(demo).set('photo', { added: [photo], removedIDs: [] })
    return sendMessage(demo, chat, USER.attendant, text, { ticket: 'photo' })
  }
  await loseRequest(page, 'messageAttachmentHash/*')
  // Listening begins before the message is sent, since the phone may ask for the photo as soon as
  // the message arrives.
  const lost = page.waitForEvent('requestfailed')
  const kept = sendPhoto('This is the pipe')
  await lost
  await tryFailedReadsAgain(page)
  await expect(button(message(page, 'This is the pipe'), 'Leak.svg')).toBeVisible()

  const signature = await holdNext(page, '**/messageAttachmentHash/*')
  const shown = sendPhoto('Look at this')
  await expect(message(page, 'Look at this')).toBeVisible()
  await signature.sent
  // Deleted while the phone still waits for what it needs to show the photo. The answer is
  // released only after the message is gone, and must not bring it back.
  deleteMessage(demo, chat, USER.attendant, shown.ID)
  await expect(message(page, 'Look at this')).toHaveCount(0)
  await signature.release()
  await expect(messages(page).last()).toContainText('This message was deleted.')

  await write(page, 'At ten')
  await expect(message(page, 'At ten').getByRole('img', { name: 'Sent' })).toBeVisible()
  await choose(page, 'At ten', 'Edit')
  await messageField(page).fill('At eleven')
  // The newest stored message is "At ten", because its sending was awaited and nobody has written
  // since.
  deleteMessage(demo, chat, USER.manager, chat.messages.at(-1)?.ID ?? 0)
  await expect(page.locator('.toast')).toHaveText('This message was deleted.')
  await expect(button(page, 'Save')).toHaveCount(0)
  // Editing ends with the message, but the words typed so far are not thrown away: they stay in
  // the field as a new message.
  await expect(messageField(page)).toHaveText('At eleven')

  // Nor does it come back with a start in the stairwell.
  await page.reload()
  await expect(message(page, 'This is the pipe')).toBeVisible()
  deleteMessage(demo, chat, USER.attendant, kept.ID)
  await expect(message(page, 'This is the pipe')).toHaveCount(0)
  // From here on the phone cannot read the chat and shows what it remembers. The deletion must
  // have reached that memory as well.
  await page.route(`**/chat/${chat.ID}/messages?*`, (route) => route.abort())
  await page.reload()
  // Remembered messages have to be on the screen first; on an empty page the deleted one would be
  // missing in either case.
  await expect(messages(page).first()).toBeVisible()
  await expect(message(page, 'This is the pipe')).toHaveCount(0)
})

test('a message is copied and translated, a like taken back, and what the server refuses dropped or tried again', async ({
  page,
  server,
}) => {
  const phone = await attachPhone(page, { without: ['Dialog'] })
  const chat = chatNamed(server.demo, ROOMS)
  sendMessage(server.demo, chat, USER.attendant, 'Die Suite ist <b>fertig</b>.')
  await logIn(page)
  await openChat(page, chat)
  const suite = message(page, 'Die Suite ist fertig.')

  await choose(page, 'Die Suite', 'Copy')
  // The message was sent with bold markup, but only its plain words may reach the clipboard.
  await expect.poll(() => phone.callsTo('Clipboard.write')).toEqual([{ string: 'Die Suite ist fertig.' }])
  await expect(page.locator('.toast')).toHaveText('Copied')
  await choose(page, 'Die Suite', 'Translate')
  // The original words remain in the message beside the mark, so the same locator finds it before
  // and after.
  await expect(suite).toContainText('[Translated]')
  await button(suite, 'Google Translate').tap()
  await expect(topDialog(page)).toContainText('Google disclaims all warranties')
  await button(topDialog(page), 'Close').tap()
  await choose(page, 'Die Suite', 'Original')
  await expect(suite).not.toContainText('[Translated]')

  const like = suite.getByRole('link', { name: 'Like (1)' })
  await choose(page, 'Die Suite', 'Like')
  // The count can arrive ahead of the answer, which marks it as her own.
  await expect(like).toHaveClass(/own/)
  // A second "Like" takes the first one back only if the app knows that the first was hers. The
  // count then falls from 1 to 0, and the link goes with it.
  await choose(page, 'Die Suite', 'Like')
  await expect(like).toBeHidden()

  // Exactly two refusals, one for each message. The attempt made later with "Try again" therefore
  // reaches the server.
  await page.route('**/chat/*/messages', (route) => route.fulfill({ status: 422, json: {} }), { times: 2 })
  for (const text of ['Never mind', 'The key is here']) {
    await write(page, text)
    await expect(message(page, text)).toContainText('Not sent yet')
  }
  await choose(page, 'Never mind', 'Delete')
  await expect(message(page, 'Never mind')).toHaveCount(0)
  await choose(page, 'The key is here', 'Try again')
  await expect(message(page, 'The key is here').getByRole('img', { name: 'Sent' })).toBeVisible()
  // Of the two texts only one may be stored, and only once: the dropped message was never
  // accepted, and trying again must not send the other twice.
  expect(chat.messages.filter(({ text }) => /Never mind|The key is here/.test(text))).toHaveLength(1)
})

test('a message goes without the blank lines below it, and is copied also where the line is not safe', async ({
  page,
  server,
}) => {
  // Runs ahead of the app's own scripts whenever the page loads, so the app takes the page for one
  // without a secure context from its start. Over plain http, browsers offer no
  // navigator.clipboard, so copying has to work by another way.
  await page.addInitScript(() => Object.defineProperty(window, 'isSecureContext', { value: false }))
  const chat = chatNamed(server.demo, ROOMS)
  await logIn(page)
  await openChat(page, chat)
  // Each line break is typed as the Enter key, which here has to begin a new line and not send the
  // message.
  await messageField(page).pressSequentially('The suite is ready\n\n\n')
  await button(page, 'Send').tap()
  await expect(message(page, 'The suite is ready').getByRole('img', { name: 'Sent' })).toBeVisible()
  // Allows the bare words or one paragraph or div around them, such as "<p>The suite is
  // ready</p>"; \2 asks that the closing tag be the same as the opening one. Blank lines left at
  // the end would stand before the end of the pattern and fail it.
  expect(chat.messages.at(-1)?.text).toMatch(/^(<(p|div)>)?The suite is ready(<\/\2>)?$/)

  await choose(page, 'The suite is ready', 'Copy')
  await expect(page.locator('.toast')).toHaveText('Copied')
  await messageField(page).focus()
  // The toast alone does not prove that anything was copied. Pasting into the field, which is
  // empty after sending, shows what the clipboard really holds.
  await page.keyboard.press('ControlOrMeta+V')
  await expect(messageField(page)).toHaveText('The suite is ready')
})
