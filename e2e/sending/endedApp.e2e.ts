/*
 * Ends the app in the middle of something and checks what the next start makes of it. A test
 * enters words or takes a picture, calls `endApp`, and goes on with the page that this returns;
 * the start then shows an `offer` to edit, show, continue or discard what was left, or the words
 * are back in their place. For pictures a fake phone is attached before a page loads, and can hand
 * the picture over after the restart. Where work was on its way at the end, the tests watch, hold
 * or abort the request, so that the app ends at a known moment.
 */
import type { Page } from '@playwright/test'
import { zubOf } from '../../demo-server/hotel/hotel'
import { USER, ZUB } from '../../demo-server/hotel/ids'
import { sessionsOf } from '../../demo-server/session/sessions'
import { removeTask } from '../../demo-server/tasks/store'
import { PICTURE } from '../support/account'
import { awaitRequests } from '../support/awaitRequests'
import { chooseOption, tapEntry } from '../support/dialogs'
import { arrival, endApp, offer } from '../support/endApp'
import { holdNext } from '../support/holdNext'
import { button, commentForm, field, heading, itemRow, topDialog } from '../support/locators'
import { attachPhone } from '../support/phone/fakePhone'
import { addressIn, chatPage, item, post } from '../support/screens'
import { photo, pick, save, stored, titleField } from '../support/taskForm'
import { expect, logIn, submitLogin, test } from '../support/test'
import { action, openWork, tab } from '../support/works'

test('a form that was left to be saved when the app ended is there once', async ({ page, server }) => {
  await logIn(page, 'manager', '/repair/create/1/REPAIR')
  await pick(page, 'Type', 'Toilet')
  await titleField(page).fill('Cracked tile')
  // Asked for before the tap, since the request could otherwise pass before anybody waits for it.
  const arrived = arrival(page, 'tasks2/edit')
  await button(page, 'Send').tap()
  const request = await arrived
  await button(page, 'Back').tap()
  await button(topDialog(page), 'Leave').tap()
  await expect(page).toHaveURL(/#!\/home/)

  // Both at once, which leaves the app little time to react to the broken request before it ends.
  const [next] = await Promise.all([endApp(page), request.abort()])
  await next.goto('/')
  await button(offer(next), 'Edit').tap()
  await expect(titleField(next)).toHaveValue('Cracked tile')
  await button(next, 'Send').tap()
  await expect(heading(next, 'Cracked tile')).toBeVisible()
  // The form has been sent twice by now, once before the end and once after it, and must still
  // have made a single entry.
  expect(stored(server, 'Cracked tile')).toHaveLength(1)
})

for (const [name, address, label, words, beside] of [
  [
    'a new address',
    '/settings/emailSettings',
    'E-mail',
    'helena@lindenkai.example',
    'Current address: helena.brandt@hotel.example',
  ],
  ['a name', `/settings/profileSettings?userID=${USER.manager}`, 'First name', 'Lena', 'Helena Brandt'],
  [
    'the name of a group',
    `/chat/creation/add-info?networkFilter=1&participants=u${USER.reception}`,
    'Group name',
    'Night shift',
    'Add group info',
  ],
] as const) {
  // `beside` is a text that belongs to the screen around the field. It shows that the screen has
  // come back with its own content, and not just the words.
  test(`${name} that was being typed when the app ended is still there`, async ({ page }) => {
    await logIn(page, 'manager', address)
    await field(page, label).fill(words)
    const next = await endApp(page)
    await next.goto('/')
    await expect(offer(next)).toContainText(words)
    await button(offer(next), 'Edit').tap()
    await expect(field(next, label)).toHaveValue(words)
    await expect(next.getByText(beside).first()).toBeVisible()
  })
}

test('a form and the one that it has led to are both there after the end of the app', async ({
  page,
  server,
}) => {
  const zub = zubOf(server.demo, ZUB.city)
  // This local name hides the imported `field` helper for the whole test. The extra field is what
  // gives the complaint its "Repair order" button.
  const field = { name: 'repair', label: 'Repair order', type: 'post', meta: { type: 'repair' } }
  // Done before the login, so that the app loads the tools with the field already in them.
  zub.tmTools = zub.tmTools?.map((tool) => ({ ...tool, additionalFields: [field] }))
  await logIn(page, 'manager', '/tmTool/complaints/create/1?type=TOOL1')
  await titleField(page).fill('Cold shower')
  await button(page, 'Repair order').tap()
  // The empty title is the sign that the second form is open. Without this wait, the next `fill`
  // could land in the first form and overwrite "Cold shower".
  await expect(titleField(page)).toHaveValue('')
  await titleField(page).fill('Look at the mixer')

  const next = await endApp(page)
  await next.goto('/')
  // The form that was opened last is offered first. The complaint beneath it has its turn once
  // this one has been discarded.
  await expect(offer(next)).toContainText('Look at the mixer')
  await button(offer(next), 'Discard').tap()
  await button(topDialog(next), 'Discard').tap()
  await expect(offer(next)).toContainText('Cold shower')
  await button(offer(next), 'Edit').tap()
  await expect(titleField(next)).toHaveValue('Cold shower')
})

for (const [name, address, type, kind] of [
  ['a repair order', '/repair/create/1/REPAIR', 'Type', 'Toilet'],
  ['a guest request', '/guest/create/1/GUEST', 'Type', 'Baby cot'],
  ['a task', '/tasks/create/1', 'Recipients', 'Marek Novak'],
] as const) {
  test(`${name} is as it was after the phone has ended the app behind the camera`, async ({
    page,
    server,
  }) => {
    await attachPhone(page)
    await logIn(page, 'manager', address)
    await pick(page, type, kind)
    await titleField(page).fill('Cracked tile')
    // No picture is handed over here: the app ends while the camera is still open.
    await button(page, 'Take picture').tap()

    const next = await endApp(page)
    // The new page needs a phone of its own, attached before it loads, because the app may look
    // for the phone as soon as it starts.
    const phone = await attachPhone(next)
    await next.goto('/')
    // Not awaited yet, so the picture is on its way while the form is being reopened. The promise
    // is awaited after "Edit", and the form must have both its words and the picture.
    const handedOver = phone.handOverPicture(photo('crack.svg'))
    await button(offer(next), 'Edit').tap()
    await handedOver
    await expect(titleField(next)).toHaveValue('Cracked tile')
    await expect(button(next, 'Remove crack.svg')).toBeVisible()
    await save(next)
    expect(stored(server, 'Cracked tile')).toHaveLength(1)
    await expect(next.getByRole('main')).toContainText(kind)
  })
}

/**
 * A point of a checklist has its attachments behind its own menu, whose button carries the name of
 * the point.
 */
async function openFilesOf(page: Page, point: string): Promise<void> {
  await button(page, `Options for ${point}`).tap()
  await tapEntry(page, 'Add attachment')
}
const addTo = (page: Page) => button(page, 'Add attachment').tap()

for (const [name, address, open, picture] of [
  ['a comment', post('/ideas/detail', 'Umbrellas to borrow at the door'), addTo, 'Remove crack.svg'],
  ['a message', chatPage('Rooms of the day'), addTo, 'Remove crack.svg'],
  [
    "a checklist's point",
    item('/repair/detail', 'Tap drips'),
    (page: Page) => openFilesOf(page, 'Shut off the water'),
    'crack.svg',
  ],
] as const) {
  // `open` leads to the sheet with "Take picture", and `picture` is the name of the button by
  // which the result is recognised. In a comment or message that button removes the picture; at a
  // checklist's point it bears just the file name.
  test(`a picture for ${name} comes back to where it was taken, though that is on show first`, async ({
    page,
    server,
  }) => {
    const place = addressIn(server.demo, address)
    await attachPhone(page)
    await logIn(page, 'technician', place)
    await open(page)
    await button(topDialog(page), 'Take picture').tap()

    const next = await endApp(page)
    const phone = await attachPhone(next)
    // An init script runs before the page's own scripts, so the app meets the changed `query` from
    // its first call. Its questions about locks stay unanswered until the "shown" event, which
    // puts off whatever depends on the answer.
    await next.addInitScript(() => {
      // Bound to its owner, because the browser refuses this method when it is called on its own.
      const query = navigator.locks.query.bind(navigator.locks)
      // A promise stays resolved, so questions that come after the event are passed on straight
      // away.
      const shown = new Promise((resolve) => addEventListener('shown', resolve))
      navigator.locks.query = () => shown.then(query)
    })
    await next.goto(`/#!${place}`)
    await expect(button(next, 'Add attachment')).toBeVisible()
    // The place is on show and its loading is over before the locks answer, so the picture has to
    // find its way into a page that is already there.
    await awaitRequests(next)
    await next.evaluate(() => dispatchEvent(new Event('shown')))
    await phone.handOverPicture(photo('crack.svg'))
    await expect(button(next, picture)).toBeVisible()
  })
}

test('a picture comes to the comment that it was taken for, and not to a form that once waited for one', async ({
  page,
  server,
}) => {
  const thread = addressIn(server.demo, post('/ideas/detail', 'Umbrellas to borrow at the door'))
  await attachPhone(page)
  await logIn(page, 'manager', '/repair/create/1/REPAIR')
  await titleField(page).fill('Cracked tile')
  await button(page, 'Take picture').tap()

  const second = await endApp(page)
  await attachPhone(second)
  // The second run goes straight to the thread and leaves the repair form in its offer. From here
  // two places have asked for a picture, and the later one is the comment.
  await second.goto(`/#!${thread}`)
  await expect(offer(second)).toContainText('Cracked tile')
  await button(second, 'Add attachment').tap()
  await button(topDialog(second), 'Take picture').tap()

  const third = await endApp(second)
  const phone = await attachPhone(third)
  await third.goto('/')
  await phone.handOverPicture(photo('crack.svg'))
  await button(offer(third), 'Edit').tap()
  await expect(titleField(third)).toHaveValue('Cracked tile')
  // The form has been reopened, and what is offered now is the photo for the comment. The form
  // itself must show no picture.
  await expect(offer(third)).toContainText('Photo')
  await expect(button(third, 'Remove crack.svg')).toHaveCount(0)
  await button(third, 'Back').tap()
  // The question about leaving is answered through the phone here, and not in the page.
  await phone.answerDialog('Discard')
  await expect(titleField(third)).toHaveCount(0)
  await third.goto(`/#!${thread}`)
  await expect(button(third, 'Remove crack.svg')).toBeVisible()
})

test('a photo for a checklist and a comment on their way, and the words after them, are all there', async ({
  page,
  server,
}) => {
  await logIn(page, 'technician', addressIn(server.demo, item('/repair/detail', 'Tap drips')))
  // Takes the page as an argument, since the same field is looked for before the end and after it.
  const text = (on: Page) => commentForm(on).getByRole('textbox', { name: 'Comment' })
  // The wait for the file chooser starts before the tap that opens it, and is used further down,
  // once the upload can be held.
  const chooser = page.waitForEvent('filechooser')
  await openFilesOf(page, 'Shut off the water')
  await button(topDialog(page), 'Upload file').tap()
  // The hold has to be in place before the files are set, because the upload may start at once.
  const upload = await holdNext(page, '**/attachement/add')
  await (await chooser).setFiles(PICTURE)
  await upload.sent
  await text(page).fill('The washer is worn')
  const comment = await holdNext(page, '**/comments/create')
  await button(commentForm(page), 'Comment').tap()
  await comment.sent
  // At this point three things are open: the upload, the comment that was sent, and these new
  // words in the emptied field.
  await text(page).fill('Please order seal 12')

  const next = await endApp(page)
  await next.goto('/')
  await expect(offer(next)).toContainText('Tap drips: Shut off the water')
  await button(offer(next), 'Edit').tap()
  await expect(offer(next)).toHaveCount(0)
  // It has arrived with the end of the app, which finds that out by itself, and goes on with the next words.
  await expect(text(next)).toHaveText('Please order seal 12')
  // The comment must be in the list exactly once: 0 would mean that it was lost, and 2 that it was
  // sent again.
  await expect(next.getByRole('listitem').getByText('The washer is worn')).toHaveCount(1)
})

test('"Edit" leads to the words of a comment, and not to the top of its entry', async ({ page, server }) => {
  await logIn(page, 'technician', addressIn(server.demo, item('/repair/detail', 'Tap drips')))
  const text = (on: Page) => commentForm(on).getByRole('textbox', { name: 'Comment' })
  await text(page).fill('The washer is worn')
  const comment = await holdNext(page, '**/comments/create')
  await button(commentForm(page), 'Comment').tap()
  // Once the request is out, the app ends without having seen an answer, so it has to keep the
  // words.
  await comment.sent
  const next = await endApp(page)
  await next.goto('/')
  await button(offer(next), 'Edit').tap()
  await expect(text(next)).toHaveText('The washer is worn')
  await expect(text(next)).toBeFocused()
  // A ratio of 1 asks for the whole field to be in view; a field that is partly cut off would
  // fail.
  await expect(text(next)).toBeInViewport({ ratio: 1 })
})

test('a picture for what cannot be opened again can be put elsewhere', async ({ page }) => {
  await attachPhone(page)
  await logIn(page, 'supervisor')
  await openWork(page, 'Room 202')
  await action(page, 'Regress').tap()
  await button(topDialog(page), 'Take picture').tap()

  const next = await endApp(page)
  // Without the phone's own action sheet the app shows the choice in the page, where `topDialog`
  // can find it. Where the phone has one, the tests use `phone.pick` instead.
  const phone = await attachPhone(next, { without: ['ActionSheet'] })
  await next.goto('/')
  await phone.handOverPicture(photo('crack.svg'))
  await button(offer(next), 'Continue').tap()
  // Closing the choice must not use the picture up, so the offer is there to be tapped a second
  // time.
  await button(topDialog(next), 'Close').tap()
  await button(offer(next), 'Continue').tap()
  await button(topDialog(next), 'New entry').tap()
  await button(topDialog(next), 'Repair order').tap()
  await expect(button(next, 'Remove crack.svg')).toBeVisible()
  await expect(offer(next)).toHaveCount(0)
})

/**
 * The type is written out so that the `page` parameters in the entries get theirs.
 * `Promise<unknown>` lets an entry return whatever its last step gives.
 */
const photographed: [name: string, login: string, open: (page: Page) => Promise<unknown>, title: string][] = [
  [
    'the reason why a room is sent back',
    'supervisor',
    async (page) => {
      await openWork(page, 'Room 202')
      await action(page, 'Regress').tap()
      await button(topDialog(page), 'Take picture').tap()
    },
    'Submit result: Room 202',
  ],
  ['a new entry', 'attendant', (page) => button(page, 'Start with a photo').tap(), 'New entry'],
]

for (const [name, login, open, title] of photographed) {
  test(`a photo for ${name} can be put elsewhere after the end of the app`, async ({ page }) => {
    const phone = await attachPhone(page)
    await logIn(page, login)
    await open(page)
    // Here the picture reaches the app before the end, unlike in the tests above, so it has to be
    // kept by the app and is not handed over again afterwards.
    await phone.takePicture(photo('crack.svg'))
    await expect(button(topDialog(page), /^Remove/)).toBeVisible()
    // What keeps it there comes with the first form.
    await page.waitForFunction(() => Object.keys(localStorage).some((key) => key.endsWith('keptForms')))

    const next = await endApp(page)
    await attachPhone(next, { without: ['ActionSheet'] })
    await next.goto('/')
    // The offer names the place and the file, as in "New entry: crack.svg".
    await expect(offer(next)).toContainText(`${title}: crack.svg`)
    await button(offer(next), 'Continue').tap()
    await button(topDialog(next), 'New entry').tap()
    await button(topDialog(next), 'Repair order').tap()
    await expect(next.getByRole('main')).toContainText('crack.svg')
    await expect(offer(next)).toHaveCount(0)
  })
}

test('a picture that a double tap puts elsewhere is there once', async ({ page }) => {
  await logIn(page, 'manager')
  const next = await endApp(page)
  const phone = await attachPhone(next)
  await next.goto('/')
  // Nothing in the app was waiting for a picture when it ended, so this one belongs to no form and
  // is offered by itself.
  await phone.handOverPicture(photo('crack.svg'))
  // The second tap comes before the first has led anywhere. If both counted, the form opened below
  // would have the picture twice.
  await button(offer(next), 'Continue').dblclick()
  await phone.pick('Existing entry')
  await phone.answerDialog()
  await next.goto('/#!/repair/create/1/REPAIR')
  // The count is checked in a form that was opened by its address: the picture has waited for a
  // form that can take it.
  await expect(button(next, 'Remove crack.svg')).toHaveCount(1)
  await expect(offer(next)).toHaveCount(0)
})

for (const [login, isTheirs] of [
  ['supervisor', true],
  ['technician', false],
] as const) {
  test(`the ${login} ${isTheirs ? 'gets' : 'does not get'} a picture that the supervisor was taking`, async ({
    page,
    server,
  }) => {
    await logIn(page, 'supervisor')
    const next = await endApp(page)
    await attachPhone(next)
    // Clearing the sessions on the server makes the next start ask for a login, which is how
    // another member can come to the same phone.
    sessionsOf(server.demo).clear()
    await next.goto('/')
    await submitLogin(next, login)
    await expect(heading(next, 'Home')).toBeVisible()
    // For the technician the poll below expects `false` and would pass at once. The page gets time
    // to settle first, so that a listener added during loading is not overlooked.
    await awaitRequests(next)
    // Asks for the listener and not for a picture: whoever is not listening for a restored result
    // cannot receive one.
    const isAwaited = () => next.evaluate(() => window.fakePhoneListeners.has('App.appRestoredResult'))
    await expect.poll(isAwaited).toBe(isTheirs)
  })
}

test('a reply waits in its thread, and is not offered elsewhere as well', async ({ page, server }) => {
  const place = addressIn(server.demo, item('/repair/detail', 'Tap drips'))
  await logIn(page, 'technician', place)
  await button(page, 'Reply').first().tap()
  const text = (on: Page) => commentForm(on).getByRole('textbox', { name: 'Comment' })
  await text(page).fill('The washer is worn')

  const next = await endApp(page)
  // Goes straight to the thread and not to the start page, so the words are put back there and
  // nothing is left to offer.
  await next.goto(`/#!${place}`)
  await expect(text(next)).toContainText('The washer is worn')
  await expect(commentForm(next)).toContainText('Reply to')
  await expect(offer(next)).toHaveCount(0)
})

test('a moment goes to the network that was chosen before the end of the app, and mentions nobody from the former one', async ({
  page,
}) => {
  const text = (on: Page) => on.getByRole('textbox', { name: 'Create moment' })
  await logIn(page, 'manager', '/moments/create/1')
  // Typed key by key, because the suggestions for a mention come up while typing. The name is left
  // unfinished so that the suggestion has something to complete.
  await text(page).pressSequentially('First snow, says @Marek N')
  await page.getByRole('option', { name: /Marek Novak/ }).tap()
  await expect(text(page).getByRole('link')).toHaveText('@Marek Novak')
  await field(page, 'Network').selectOption('Silberbucht Resort')
  await expect(text(page).getByRole('link')).toHaveCount(0)

  const next = await endApp(page)
  await next.goto('/')
  await button(offer(next), 'Edit').tap()
  await expect(field(next, 'Network').locator('option:checked')).toHaveText('Silberbucht Resort')
  await expect(text(next)).toContainText('First snow, says @Marek Novak')
})

test('what was in a sheet can be copied, but not by anybody else', async ({ page }) => {
  await logIn(page, 'manager', '/repair')
  await chooseOption(page, 'Manage repair types')
  await button(topDialog(page), 'Add subtype').first().tap()
  await topDialog(page).getByLabel(/^Name/).fill('Sun deck')

  const next = await endApp(page)
  await next.goto('/')
  // For a sheet the offer has "Show" and not "Edit": the words can be read there, but the sheet is
  // not filled in again.
  await button(offer(next), 'Show').tap()
  await expect(topDialog(next)).toContainText('Sun deck')
  await button(topDialog(next), 'Close').tap()

  // Logs out and in as another member on the same phone. What the first member entered is still
  // unsaved, and must not be offered to the second.
  await button(next.getByRole('banner'), 'Menu').tap()
  await next.getByText('Logout').tap()
  await button(topDialog(next), 'Logout').tap()
  await submitLogin(next, 'technician')
  await expect(heading(next, 'Home')).toBeVisible()
  await expect(offer(next)).toHaveCount(0)
})

test('a note to a point says in which room it was written, since many have the same points', async ({
  page,
}) => {
  await logIn(page, 'attendant')
  await openWork(page, 'Room 204')
  await button(page, 'Options for Look for things left behind').tap()
  await button(topDialog(page), 'Add note').tap()
  await field(topDialog(page), 'Note').fill('A ring in the safe')
  const next = await endApp(page)
  await next.goto('/')
  // The offer puts the room before the point and the point before the words, so notes to the same
  // point in two rooms can be told apart.
  await expect(offer(next)).toContainText('Room 204: Look for things left behind: A ring in the safe')
})

test('words that were in a sheet are no longer called unsaved once they were sent from there', async ({
  page,
}) => {
  // Leaves the sheet open with its reason filled in. The first caller ends the app at this point,
  // and the second goes on to send it.
  async function sendBack(on: Page): Promise<void> {
    await openWork(on, 'Room 202')
    await action(on, 'Regress').tap()
    await topDialog(on).getByRole('textbox').fill('Mirror is smeared')
  }
  await logIn(page, 'supervisor')
  await sendBack(page)
  const next = await endApp(page)
  await next.goto('/')
  await expect(offer(next)).toContainText('Submit result: Room 202: Mirror is smeared')
  await sendBack(next)
  await button(topDialog(next), 'Regress').tap()
  // Shows that the room really was sent back. After this the offer has to go, although the words
  // it holds were kept by the former run.
  await expect(action(next, 'Start inspecting')).toBeVisible()
  await expect(offer(next)).toHaveCount(0)
})

test('what another window has open is offered only once that has ended', async ({ page }) => {
  await logIn(page, 'manager', '/tasks/create/1')
  await titleField(page).fill('Cracked tile')
  // Gives the app the event by hand, since a page in a test browser need not become hidden when
  // another one opens.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  // Opened in the same context, so both windows share their storage and are logged in as the same
  // member.
  const other = await page.context().newPage()
  await other.goto('/#!/tasks/create/1')
  await titleField(other).fill('Loose handle')

  const next = await endApp(other)
  await next.goto('/')
  await expect(offer(next)).toContainText('Loose handle')
  await button(offer(next), 'Discard').tap()
  await button(topDialog(next), 'Discard').tap()
  // The first window is still open with "Cracked tile" in it, so there is nothing further to offer
  // here. That changes once this window ends too.
  await expect(offer(next)).toHaveCount(0)

  const last = await endApp(page)
  await last.goto('/')
  await expect(offer(last)).toContainText('Cracked tile')
})

test('a logout from the lock asks without naming what was entered, and keeps it for its member', async ({
  page,
}) => {
  await logIn(page, 'pin', '/tasks/create/1')
  await titleField(page).fill('Cracked tile')
  const next = await endApp(page)
  await next.goto('/')
  // The lock is found by its name and not as the top dialog, because the question about logging
  // out comes to lie above it.
  const lock = next.getByRole('dialog', { name: /to unlock/ })
  await button(lock, 'Logout').tap()
  await expect(topDialog(next)).toContainText('This has not been saved.')
  await expect(next.getByText('Cracked tile')).toHaveCount(0)
  // "Wait" takes back the logout and leaves the lock in place, so its button can be tapped again.
  await button(topDialog(next), 'Wait').tap()
  await button(lock, 'Logout').tap()
  await button(topDialog(next), 'Logout').tap()

  await submitLogin(next, 'pin')
  await button(offer(next), 'Edit').tap()
  await expect(titleField(next)).toHaveValue('Cracked tile')
})

/** The app has made a draft by itself, and ended after a further change. */
async function endAfterDraft(page: Page): Promise<Page> {
  // The clock has to be replaced before the page loads, so that the timers of the app run on it
  // from the start.
  await page.clock.install()
  await logIn(page, 'manager', '/tasks/create/1')
  await titleField(page).fill('Cracked')
  await page.getByLabel('All members').check()
  const drafted = page.waitForResponse('**/templates/editTemplate_*')
  await page.clock.fastForward(30_000)
  await titleField(page).fill('Cracked')
  // The clock has now moved 30 + 31 = 61 seconds since the first entry of the title, and 31 since
  // the second. The draft is made in the course of this, with the title "Cracked".
  await page.clock.fastForward(31_000)
  await drafted
  // Entered after the draft has been answered, so the words on the phone are newer than those on
  // the server. The callers tell the two apart by "Cracked tile" and "Cracked".
  await titleField(page).fill('Cracked tile')
  return endApp(page)
}

test('a draft is gone on with as it was last, and goes at the next chance if its removal is lost', async ({
  page,
}) => {
  const next = await endAfterDraft(page)
  await next.goto('/')
  await button(offer(next), 'Edit').tap()
  await expect(titleField(next)).toHaveValue('Cracked tile')
  // `times: 1` breaks the first removal and lets the next one through, which is the one that is
  // awaited around the reload.
  await next.route('**/templates/deleteDraft', (route) => route.abort(), { times: 1 })
  await save(next)
  const removal = next.waitForResponse('**/templates/deleteDraft')
  await next.reload()
  await removal
  await next.goto('/#!/drafts')
  // This other draft shows that the list has loaded. Without it, the count of 0 below would also
  // pass on an empty page.
  await expect(next.getByText('Plan the staff summer party')).toBeVisible()
  await expect(next.getByText(/^Cracked/)).toHaveCount(0)
})

test('what the member lets go of leaves no draft behind', async ({ page }) => {
  const next = await endAfterDraft(page)
  await next.goto('/')
  await button(offer(next), 'Discard').tap()
  const removal = next.waitForResponse('**/templates/deleteDraft')
  // The second button is called "Delete draft" here and not "Discard", since there is a draft on
  // the server to go with the words.
  await button(topDialog(next), 'Delete draft').tap()
  await removal
  await expect(offer(next)).toHaveCount(0)
  await next.goto('/#!/drafts')
  await expect(next.getByText('Plan the staff summer party')).toBeVisible()
  await expect(next.getByText(/^Cracked/)).toHaveCount(0)
})

test('nor does a draft of which the app has not heard before its end', async ({ page }) => {
  await logIn(page, 'manager', '/tasks/create/1')
  await titleField(page).fill('Cracked')
  const arrived = arrival(page, 'templates/editTemplate_*')
  await button(page, 'Back').tap()
  await button(topDialog(page), 'Save draft').tap()
  const request = await arrived
  // The answer to the draft is cut off together with the app, so the next start cannot know
  // whether the draft was made. It must ask for its removal all the same.
  const [next] = await Promise.all([endApp(page), request.abort()])
  await next.goto('/')
  await button(offer(next), 'Discard').tap()
  const removal = next.waitForResponse('**/templates/deleteDraft')
  await button(topDialog(next), 'Delete draft').tap()
  await removal
  await next.goto('/#!/drafts')
  await expect(next.getByText('Plan the staff summer party')).toBeVisible()
  await expect(next.getByText(/^Cracked/)).toHaveCount(0)
})

for (const line of ['a good', 'a slow']) {
  test(`what is left is there also without its draft, and in the place of an empty form, on ${line} line`, async ({
    page,
    phoneOf,
  }) => {
    const next = await endAfterDraft(page)
    const other = await phoneOf('manager')
    await other.goto('/#!/drafts')
    // The draft is removed from another phone while this app is ended, so what the first phone has
    // kept refers to a draft that no longer exists.
    await button(itemRow(other, 'Cracked'), 'Delete draft').tap()
    await button(topDialog(other), 'Delete').tap()
    await expect(itemRow(other, 'Cracked')).toHaveCount(0)

    // Nobody says whether the draft is still there.
    if (line === 'a slow') await next.route('**/templates/drafts.json', () => undefined)
    // Opens an empty form of the same kind first. "Edit" then has to fill that place and not put a
    // second form on top.
    await next.goto('/#!/tasks/create/1')
    await button(offer(next), 'Edit').tap()
    await expect(titleField(next)).toHaveValue('Cracked tile')
    // The draft may have been sent there.
    await button(next, 'Send').tap()
    await expect(heading(next, 'Cracked tile')).toBeVisible()
    await button(next, 'Back').tap()
    // A single step back leads home, so the empty form has not stayed behind in the history.
    await expect(heading(next, 'Home')).toBeVisible()
  })
}

test('an edit that comes back has what the member has changed, and what others have saved since', async ({
  page,
  server,
}) => {
  const address = addressIn(
    server.demo,
    item('/tasks/edit', 'Prepare the suite for Mrs Lindqvist', '/onlyMe'),
  )
  await logIn(page, 'manager', address)
  const text = (on: Page) => on.getByRole('textbox', { name: 'Description' })
  await text(page).fill('Ask for her pillow')
  await button(page, 'Remove Jonas Weller').tap()
  const next = await endApp(page)

  // Changed after the end of the app, so the kept form knows neither the new title nor the new
  // recipient. The object is the one in the store, and is read again after the save.
  const [task] = stored(server, 'Prepare the suite for Mrs Lindqvist')
  if (!task) throw new Error('There is no such task')
  task.title = 'Prepare the corner suite'
  const { user } = task.realRecipients
  // Jonas Weller is still among these recipients on the server, as his removal was never sent. The
  // save therefore has to merge both ways: his removal from the phone, and the added manager from
  // the store.
  task.realRecipients = { ...task.realRecipients, user: [...user, USER.manager] }

  await next.goto('/')
  await button(offer(next), 'Edit').tap()
  await expect(titleField(next)).toHaveValue('Prepare the corner suite')
  await expect(text(next)).toContainText('Ask for her pillow')
  await save(next)
  expect(task.text).toContain('Ask for her pillow')
  await expect(next.getByRole('main')).toContainText('Ines Carvalho')
  await expect(next.getByRole('main')).toContainText('Helena Brandt')
  await expect(next.getByRole('main')).not.toContainText('Jonas Weller')
})

test('a draft that was continued elsewhere opens as it is now, and the words of this phone can be copied', async ({
  page,
  phoneOf,
}) => {
  const next = await endAfterDraft(page)
  const other = await phoneOf('manager')
  // The first phone's clock was moved on by 61 seconds. Starting this one 120 seconds ahead makes
  // its draft the later of the two.
  await other.clock.install({ time: Date.now() + 120_000 })
  await other.goto('/#!/drafts')
  await itemRow(other, 'Cracked').tap()
  await titleField(other).fill('Cracked basin in the spa')
  await other.clock.fastForward(40_000)
  await button(other, 'Back').tap()
  await button(topDialog(other), 'Save draft').tap()
  // The form closes once the draft has been put away, so the first phone does not start before the
  // newer version is there.
  await expect(titleField(other)).toHaveCount(0)

  await next.goto('/')
  await button(offer(next), 'Edit').tap()
  await expect(titleField(next)).toHaveValue('Cracked basin in the spa')
  // The words of this phone are not put into the newer draft; they stay in the offer, where they
  // can be read.
  await button(offer(next), 'Show').tap()
  await expect(topDialog(next)).toContainText('Cracked tile')
})

test('the counts of a minibar come back, and what was booked is not called unsaved', async ({ page }) => {
  await logIn(page, 'attendant')
  await openWork(page, 'Room 204')
  await tab(page, 'Minibar').tap()
  const count = (on: Page) => on.getByRole('textbox', { name: 'Beer' })
  await count(page).fill('3')
  // Kept for the second run, which goes to the room by itself and not through the offer, and must
  // find the count there too.
  const room = page.url()
  const second = await endApp(page)
  await second.goto('/')
  await expect(offer(second)).toContainText('Minibar: Room 204: 3 × Beer')
  await second.goto(room)
  await tab(second, 'Minibar').tap()
  await expect(count(second)).toHaveValue('3')

  await button(second, 'Submit consumption').first().tap()
  const arrived = arrival(second, 'minibar/debitMinibarStock')
  await button(topDialog(second), 'Continue').tap()
  // The app ends as soon as the booking has arrived, without waiting to show a result. That is why
  // the offer speaks of something that may have been done, and not of unsaved words.
  await arrived
  const third = await endApp(second)
  await third.goto('/')
  await expect(offer(third)).toContainText('this may have been done')
})

test('what was written for an item that is gone can be read as a whole', async ({ page, server }) => {
  await logIn(page, 'manager', addressIn(server.demo, item('/tasks/edit', 'Order new key cards', '/onlyMe')))
  await page.getByRole('textbox', { name: 'Description' }).fill('Two hundred will do')
  const next = await endApp(page)
  // Removed after the end of the app, so the form's address leads to nothing when "Edit" is
  // tapped.
  for (const task of stored(server, 'Order new key cards')) removeTask(server.demo, task)
  await next.goto('/')
  await button(offer(next), 'Edit').tap()
  await expect(offer(next)).toContainText('This entry was not found')
  await expect(offer(next)).toContainText('Order new key cards')
  // The offer outlives the failed attempt to open the entry, which leaves "Show" as the way to the
  // description.
  await button(offer(next), 'Show').tap()
  await expect(topDialog(next)).toContainText('Two hundred will do')
})

test('a repair order that was begun from a room is offered after a reload, with its room', async ({
  page,
}) => {
  await logIn(page, 'attendant')
  await openWork(page, 'Room 204')
  await button(page, 'Report a repair').tap()
  await pick(page, 'Type', 'Toilet')
  await titleField(page).fill('The flush runs on')
  let last = page
  // Two rounds, because a form that has been brought back must itself be kept at the next end,
  // together with its room. The address is read before `endApp`, as `last` is another page
  // afterwards.
  for (let time = 0; time < 2; time++) {
    const address = last.url()
    last = await endApp(last)
    await last.goto(address)
    await button(offer(last), 'Edit').tap()
    await expect(titleField(last)).toHaveValue('The flush runs on')
    await expect(last.getByRole('main')).toContainText('Room 204')
  }
})
