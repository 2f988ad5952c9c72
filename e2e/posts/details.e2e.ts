/*
 * Drives the detail pages of news, ideas and handovers through the interface and compares them
 * with the demo server's state. A test takes its post's address from that state, logs in on it,
 * acts, and often opens a second phone under another role to see the result from the other side.
 * The state lives in the same process, so tests also prepare it beforehand and read it afterwards.
 * Such reads happen once, without retrying, so they come after a visible sign that the action is
 * through.
 */
import { readFile } from 'node:fs/promises'
import type { Page } from '@playwright/test'
import { poolOf } from '../../demo-server/comments/store'
import { membersOfGroup } from '../../demo-server/hotel/hotel'
import { GROUP, USER } from '../../demo-server/hotel/ids'
import { inboxOf, notify } from '../../demo-server/notifications/notify'
import { findPost, postsOf } from '../../demo-server/posts/store'
import { toDemoItem } from '../../demo-server/posts/wire'
import type { Demo } from '../../demo-server/state'
import { chooseOption } from '../support/dialogs'
import { bell, button, commentForm, field, screenRows, topDialog } from '../support/locators'
import { loseAnswer } from '../support/lostAnswer'
import { post } from '../support/screens'
import { expect, expectAccessible, logIn, test } from '../support/test'

/**
 * Each constant is a function from the demo state to an address, because the ID is looked up in
 * the state of the running test's own server.
 */
const PARTY = post('/news/detail', 'What shall we do for the staff party?')
const SENSORS = post('/ideas/detail', 'Motion sensors for the corridor lights')
const DESK = post('/handover/detail', 'Front desk, early to late shift')
const REVIEW = post('/handover/detail', 'Our guest review of the week')
const CAMPER = post('/handover/detail', 'Can I park a camper van?')

/**
 * The slash in the comparison matters: without it, ID 2 would also match an address that ends in
 * /12.
 */
const archiversOf = (demo: Demo, address: string) =>
  postsOf(demo).find(({ ID }) => address.endsWith(`/${ID}`))?.archiverIDs

test('a reader votes within the limit, likes, comments and archives; the author sees it', async ({
  page,
  phoneOf,
  server,
}) => {
  const address = PARTY(server.demo)
  // Done before the login, so that the app finds the group already empty when it offers names for
  // a mention.
  for (const member of membersOfGroup(server.demo, GROUP.nightAudit))
    member.groupIDs = member.groupIDs.filter((ID) => ID !== GROUP.nightAudit)
  await logIn(page, 'dispatcher', address)
  await page.getByLabel('A boat trip').check()
  await page.getByLabel('A cooking class').check()
  // The two ticks above use up the limit, so the third answer must be locked rather than replace
  // one of them.
  await expect(page.getByLabel('Bowling and pizza')).toBeDisabled()
  // The app finds out by itself that the vote counts.
  await loseAnswer(page, 'news/poll/vote')
  await button(page, 'Vote').tap()
  await expect(page.getByRole('button', { name: /A boat trip/ })).toContainText('4 · ')
  await page.getByRole('button', { name: /A boat trip/ }).tap()
  const voters = page.getByRole('dialog', { name: 'A boat trip' })
  // The flag s lets the dot cross line breaks between the two names. The pattern also fixes their
  // order.
  await expect(voters).toContainText(/Marek Novak.*Tobias Reuter/s)
  await button(voters, 'Close').tap()
  await expect(voters).toBeHidden()

  await button(page, 'Change vote').tap()
  // With both ticks gone, Vote must still work once, because it takes the earlier vote back. After
  // that there is nothing left to send, and the button has to be disabled.
  for (const answer of ['A boat trip', 'A cooking class']) await page.getByLabel(answer).uncheck()
  await button(page, 'Vote').tap()
  await expect(button(page, 'Vote')).toBeDisabled()

  // Three taps switch the like on, off and on again. The odd number leaves it on: four others and
  // this reader make the five that the author reads further down.
  for (const likes of [/^You and 4 other/, /^4/, /^You and 4 other/]) {
    await button(page, 'Like').tap()
    await expect(page.getByText(/persons liked this news/)).toHaveText(likes)
  }
  // Typed key by key, as the list of names opens while one writes. The fill further down replaces
  // the whole text, so this beginning of a mention is not part of the comment.
  await commentForm(page).getByRole('textbox').pressSequentially('@Night')
  // A group without members.
  await expect(page.getByRole('option', { name: 'Night Audit', exact: true })).toBeVisible()
  await commentForm(page).getByRole('textbox').fill('I know the captain.')
  await button(commentForm(page), 'Comment').tap()
  await expect(page.getByRole('article').getByText('I know the captain.')).toBeVisible()
  await expectAccessible(page)

  const author = await phoneOf('manager')
  await author.goto(`/#!${address}`)
  await expect(author.getByText('I know the captain.')).toBeVisible()
  await button(author, '5 persons liked this news.').click()
  await expect(topDialog(author)).toContainText('Tobias Reuter')

  // The refusal holds for one request. After OK the second tap on Create PDF goes through to the
  // server, and works without opening the menu again, so the dialog has to survive the failure.
  await page.route('**/news/pdf/*', (route) => route.fulfill({ status: 500 }), { times: 1 })
  await chooseOption(page, 'Print as PDF')
  await page.getByRole('radio', { name: 'Landscape' }).check()
  await button(page, 'Create PDF').tap()
  await button(page, 'OK').tap()
  // The wait starts before the tap; a download that began at once would otherwise be missed.
  const download = page.waitForEvent('download')
  await button(page, 'Create PDF').tap()
  expect(await readFile(await (await download).path(), 'utf8')).toContain('What shall we do')

  // The field takes the bar away while the keyboard may be up.
  await commentForm(page).getByRole('textbox').blur()
  await button(page, 'Archive').tap()
  // This retries until the page has been left, while the check of the archivers below reads the
  // state a single time. The order of the two must stay.
  await expect(page).not.toHaveURL(/detail/)
  expect(archiversOf(server.demo, address)).toEqual([USER.dispatcher])
})

test('an author adds a poll despite a refusal, edits it, reminds and deletes it', async ({
  page,
  server,
}) => {
  await logIn(page, 'manager', SENSORS(server.demo))
  // A locator is looked up anew at each use, so it can be named before the poll exists and still
  // finds the card after an edit.
  const poll = page.locator('.app-card', { hasText: 'Which floor first?' })
  await expect(page.getByText('Tobias has ordered the sensors.')).toBeVisible()
  await chooseOption(page, 'Add poll')
  await button(page, 'Create').tap()
  await expect(page.getByText('Please enter at least two answers.')).toBeVisible()
  await page.getByLabel('Question').fill('Which floor first?')
  await page.getByRole('textbox', { name: 'Answer 1' }).fill('The fourth')
  await page.getByRole('textbox', { name: 'Answer 2' }).fill('The first')
  // The refusal is in the body of an otherwise successful answer, so the app cannot go by the
  // status alone. Create is then tapped again without filling anything in, which means the form
  // has to keep its question and answers.
  await page.route('**/poll/create', (route) => route.fulfill({ json: { success: false } }), { times: 1 })
  await button(page, 'Create').tap()
  await button(page, 'OK').tap()
  await button(page, 'Create').tap()
  await poll.getByLabel('The first').check()
  await button(poll, 'Vote').tap()

  await button(poll, /^1 of \d+ voted/).tap()
  await topDialog(page).getByText('Marek Novak').tap()
  await button(page, 'Remind selected').tap()
  await expect(page.getByText('The reminder has been sent.')).toBeVisible()
  // The newest notification is the last in the inbox. The message about the sent reminder is
  // awaited first, as this line does not retry.
  expect(inboxOf(server.demo, USER.technician).at(-1)?.actionType).toBe('pollReminder')

  await poll.getByRole('button', { name: /options/i }).tap()
  await button(page, 'Edit poll').tap()
  await button(page, 'Add answer').tap()
  await page.getByRole('textbox', { name: 'Answer 3' }).fill('The garage')
  await page.getByRole('radio', { name: 'Single choice' }).check()
  // A vote was cast above, so the change to a single choice has to warn that it will be lost.
  await expect(page.getByText('all votes cast so far will be deleted')).toBeVisible()
  await button(page, 'Save').tap()
  // Two answers from the creation and the one just added make three.
  await expect(poll.getByRole('checkbox')).toHaveCount(3)

  await poll.getByRole('button', { name: /options/i }).tap()
  await button(page, 'Delete this poll').tap()
  await button(page, 'Delete').tap()
  await expect(poll).toBeHidden()
})

test("a poll's new question leaves the answer that a colleague has added meanwhile", async ({
  page,
  server,
  phoneOf,
}) => {
  const address = PARTY(server.demo)
  const other = await phoneOf('manager')
  await other.goto(`/#!${address}`)
  await logIn(page, 'manager', address)
  // Finds the card by one of its answers, because the question is what this test changes.
  const pollOn = (phone: Page) => phone.locator('.app-card', { hasText: 'A boat trip' })
  // Both phones open the form before either one saves. The form on the first phone thus knows
  // three answers while the other adds a fourth; opened later, it would already contain the new
  // answer and the test would prove nothing.
  for (const phone of [page, other]) {
    await pollOn(phone).getByRole('button', { name: 'Options' }).tap()
    await button(phone, 'Edit poll').tap()
  }
  await button(other, 'Add answer').tap()
  await other.getByRole('textbox', { name: 'Answer 4' }).fill('A day at the sea')
  await button(other, 'Save').tap()
  await expect(pollOn(other)).toContainText('A day at the sea')

  await page.getByLabel('Question').fill('Where shall we go?')
  await button(page, 'Save').tap()
  await expect(pollOn(page)).toContainText('Where shall we go?')
  // This form never showed the fourth answer, so saving it must not be taken as a wish to remove
  // that answer.
  await expect(pollOn(page)).toContainText('A day at the sea')
})

test('an idea changes its state only with a reason, which the others then read', async ({
  page,
  phoneOf,
  server,
}) => {
  const address = SENSORS(server.demo)
  await logIn(page, 'manager', address)
  await button(page, 'Change status').tap()
  await page.getByRole('radio', { name: 'Accomplished' }).check()
  const reason = topDialog(page).getByRole('textbox', { name: 'Result' })
  await expect(reason).toHaveText('')
  // The first Save has no reason and must be refused with the dialog still open. The second one
  // follows after filling in the text alone, so the chosen state has to be kept as well.
  await button(page, 'Save').tap()
  await expect(page.getByText('Write some content.')).toBeVisible()
  await expectAccessible(page)
  await reason.fill('Both floors have them.')
  await button(page, 'Save').tap()
  await expect(topDialog(page)).toBeHidden()
  await expect(page.getByRole('article')).toContainText('Accomplished')

  const reader = await phoneOf('technician')
  await reader.goto(`/#!${address}`)
  await expect(reader.getByText('Both floors have them.')).toBeVisible()
  // A check for something hidden passes at once on a page that is still loading. The wait for the
  // reason above makes sure that the idea is there first.
  await expect(button(reader, 'Change status')).toBeHidden()
})

test('a reader looks up their rights, mutes an idea and leaves it unread', async ({ page, server }) => {
  const address = SENSORS(server.demo)
  // This is the server's own object and not a copy from the page, so the checks below see what the
  // app's requests change in it.
  const idea = postsOf(server.demo, 'idea').find(({ ID }) => address.endsWith(`/${ID}`))
  await logIn(page, 'dispatcher', address)
  await button(page, 'Rights').tap()
  await expect(page.getByRole('article')).toContainText(
    /Read\s*Yes\s*Comment\s*Yes\s*Edit\s*No\s*Delete\s*No/,
  )
  await expectAccessible(page)

  await chooseOption(page, 'Turn off notifications')
  // Polled, because the menu entry gives its request no visible end to wait for before the state
  // is read.
  await expect.poll(() => idea?.ignorerIDs).toContain(USER.dispatcher)
  await expect(page.getByText('Muted by')).toBeVisible()
  await chooseOption(page, 'Turn on notifications')
  await expect.poll(() => idea?.ignorerIDs).not.toContain(USER.dispatcher)
  await button(page, 'Mark unread').tap()
  await expect(page).not.toHaveURL(/detail/)
  expect(idea?.unreadFor).toContain(USER.dispatcher)
})

test("a handover's recipients share its checklist, and a partner is sent a reply", async ({
  page,
  phoneOf,
  server,
}) => {
  await logIn(page, 'manager', DESK(server.demo))
  await page.getByRole('checkbox', { name: 'Count the cash' }).tap()
  await expect(page.getByText('1/3')).toBeVisible()
  const colleague = await phoneOf('reception')
  await colleague.goto(`/#!${DESK(server.demo)}`)
  await expect(colleague.getByText('1/3')).toBeVisible()

  await page.goto(`/#!${REVIEW(server.demo)}`)
  await button(page, 'Reply to the review').tap()
  await button(page, 'Send').tap()
  // Several fields are empty at this point, but a single one may complain: the reply is required,
  // the recipient of a copy is not.
  await expect(topDialog(page).getByText('This field is required!')).toHaveCount(1)
  await topDialog(page).getByRole('textbox', { name: 'Your reply' }).fill('See you next year.')
  await field(page, 'Other').fill('The owner')
  // Both waits are set up before the tap, or a quick request could pass unseen. The body of the
  // first request is compared, and the answer to the second is awaited before the dialog is
  // expected to close.
  const sent = page.waitForRequest('**/api/doAction')
  const hasRun = page.waitForResponse('**/api/runJob')
  await button(page, 'Send').tap()
  // Compares the named properties and ignores further ones. What was typed into Other has to
  // arrive as free text in a list.
  expect((await sent).postDataJSON()).toMatchObject({
    actionType: 'reply',
    itemType: 'handover',
    fields: { 'Send a copy to': { value: [{ freetext: 'The owner' }] } },
  })
  await hasRun
  await expect(topDialog(page)).toBeHidden()
})

test('a guest is answered on a page of their own, and reads nothing that is meant for colleagues', async ({
  page,
  server,
}) => {
  const address = CAMPER(server.demo)
  // The key is made from the last part of the address: one that ends in /12 gives handover:12. The
  // threads are the server's live array, so the test can reorder them and later read the comments
  // in them.
  const { threads } = poolOf(server.demo, `handover:${Number(address.split('/').at(-1))}`)
  // Turns the threads round before each fetch of the handover, so their order differs from one
  // load to the next. Code that took a thread by its position would sooner or later pick the wrong
  // one.
  await page.route(/handover\.json\/\d+/, async (route) => {
    // The order of the threads is the server's affair.
    threads.reverse()
    const body = await (await route.fetch()).text()
    // Puts tags into the guest's name, at its first occurrence in the body. The banner must show
    // them as characters; if they were read as markup, the text there would lack them.
    await route.fulfill({ contentType: 'application/json', body: body.replace('Mira Holm', '<b>Mira</b>') })
  })
  await logIn(page, 'manager', `${address}/chat`)
  await expect(page.getByRole('banner')).toContainText('<b>Mira</b>')
  await page.getByRole('textbox', { name: 'Message' }).fill('The yard is yours.')
  await button(page, 'Send').tap()
  // Names no label on purpose to be met by one box: with a second textbox on the page this check
  // would fail. It also shows that the field is emptied after sending.
  await expect(page.getByRole('textbox')).toHaveText('')
  await expect(page.getByText('The yard is yours.')).toBeVisible()
  // The message to the guest is awaited first, so the conversation is on screen when this remark
  // is found missing. Back on the handover itself, the same remark must be visible.
  await expect(page.getByText('I will move the tools')).toBeHidden()
  await page
    .getByRole('img', { name: /^Delivered: / })
    .last()
    .tap()
  await expect(page.locator('.toast')).toHaveText(/^Delivered: \d/)

  await button(page.getByRole('banner'), 'Back').tap()
  await expect(page).toHaveURL(new RegExp(`${address}$`))
  await expect(page.getByText('I will move the tools')).toBeVisible()
  await expect(page.getByRole('article').getByText('The yard is yours.')).toHaveCount(1)

  // Two comments in a row, so that the second is also written after whatever the first one caused
  // to load.
  for (const text of ['She wants it for free.', 'She always does.']) {
    await commentForm(page).getByRole('textbox').fill(text)
    await button(commentForm(page), 'Comment').tap()
    await expect(page.getByRole('article').getByText(text)).toBeVisible()
  }
  const lastIn = (type: string) => threads.find((thread) => thread.type === type)?.comments.at(-1)?.text
  // Looks the threads up by type, since their order keeps changing. The guest's thread must still
  // end with the message to the guest, and both remarks must have gone to the colleagues' thread,
  // or a guest would read them.
  expect([lastIn('BOT'), lastIn('STANDARD')]).toEqual([
    expect.stringContaining('The yard is yours.'),
    expect.stringContaining('She always does.'),
  ])
})

test('a link that names another endpoint sends nothing, and one without access leads to the list', async ({
  page,
  server,
}) => {
  await logIn(page, 'manager')
  const sent: string[] = []
  // Listens from after the login, so that what the app loads at the start is not counted.
  page.on('request', (request) => sent.push(request.url()))
  // Decoded, the ID would read ../news/delete/1, and a request path built from it would end at the
  // deletion instead of a post.
  await page.goto('/#!/news/detail/..%2Fnews%2Fdelete%2F1')
  await expect(page).not.toHaveURL(/detail/)
  expect(sent.filter((url) => /news\.json\/|news\/delete/.test(url))).toEqual([])
  expect(findPost(server.demo, 'news', 1)).toBeDefined()
})

test('a post opens from the home stream, the search, the watch list and a notification', async ({
  page,
  server,
}) => {
  const title = page.getByRole('article').getByRole('heading', { level: 2 }).first()
  await logIn(page, 'manager')
  for (const [address, name] of [
    ['/home', 'Fire drill on Thursday'],
    ['/search?q=umbrellas', 'Umbrellas to borrow at the door'],
    ['/memorized', 'Night shift: quiet, one late arrival'],
  ] as const) {
    await page.goto(`/#!${address}`)
    const row = screenRows(page).filter({ hasText: name }).first()
    // The stream goes on where it is scrolled to.
    await expect(async () => {
      await screenRows(page).last().scrollIntoViewIfNeeded()
      await expect(row).toBeVisible({ timeout: 500 })
    }).toPass()
    await row.getByRole('button').first().tap()
    await expect(title).toHaveText(name)
  }

  const party = postsOf(server.demo).find(({ ID }) => PARTY(server.demo).endsWith(`/${ID}`))
  if (!party) throw new Error('The party is off')
  const happening = { actorID: USER.reception, actionType: 'addComment', text: 'commented' }
  // Written straight into the server's state instead of by a second phone. The reload then makes
  // the app fetch the notifications afresh.
  notify(server.demo, [USER.manager], toDemoItem(server.demo, party), happening)
  await page.reload()
  await bell(page).tap()
  // Longer than a double tap, whose second half the panel ignores.
  await page
    .getByRole('region', { name: 'Notifications' })
    .getByRole('button', { name: 'What shall we do' })
    .click({ delay: 250 })
  await expect(title).toHaveText('What shall we do for the staff party?')
})
