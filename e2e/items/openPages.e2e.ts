/*
 * Changes what an open page shows directly in the demo server's stores and checks what the page
 * makes of it. Two tests take away the place that typed words were meant for, and the words must
 * still be offered for copying. The others see to it that a reading, a vote or an acceptance
 * counts only once the member has had the new state before them. Where the outcome lies on the
 * server, the tests read its objects through small functions and poll them until the page's
 * request has arrived.
 */
import type { Page } from '@playwright/test'
import { changeRecipients } from '../../demo-server/chat/actions'
import { DAY } from '../../demo-server/clock'
import { addVersion, articlesOf, currentOf } from '../../demo-server/handbook/store'
import { toDemoItem } from '../../demo-server/handbook/wire'
import { USER } from '../../demo-server/hotel/ids'
import { momentsOf } from '../../demo-server/moments/store'
import { notify } from '../../demo-server/notifications/notify'
import { pollsOf } from '../../demo-server/polls/store'
import type { Demo } from '../../demo-server/state'
import { rewriteOne } from '../../demo-server/tasks/edit/rewrite'
import { tasksOf } from '../../demo-server/tasks/store'
import { awaitRequests } from '../support/awaitRequests'
import { chatNamed, messageField, openChat } from '../support/chat'
import { hideApp } from '../support/hideApp'
import { button, commentForm, itemRow, topDialog } from '../support/locators'
import { hearOfChange } from '../support/lostAnswer'
import { article, item, post } from '../support/screens'
import { expect, logIn, test } from '../support/test'

/** The words that are offered once there is nowhere left to send them. */
async function expectOffered(page: Page, words: string): Promise<void> {
  // Filtered by the words, so that another status message shown at the same time is not taken for
  // the offer.
  await button(page.getByRole('status').filter({ hasText: words }), 'Show').tap()
  await expect(button(topDialog(page), 'Copy')).toBeVisible()
  await expect(topDialog(page)).toContainText(words)
}

test('an article that lies open while its reader is away does not count as read in its new version', async ({
  page,
  server: { demo },
}) => {
  const { attendant, manager } = USER
  const title = 'Lost property'
  const stored = articlesOf(demo).find((one) => currentOf(one).title === title)
  if (!stored) throw new Error('The demo has no such article')
  // Goes through the article each time, because the whole record of read times is replaced further
  // down; a reference kept to the old record would miss later entries.
  const hasRead = () => stored.readTimes[attendant] !== undefined
  // Has to come before the page loads, so that the page's timers run on the clock that the test
  // moves forward below.
  await page.clock.install()
  await logIn(page, 'attendant', article(title)(demo))
  await expect(page.getByRole('article')).toContainText(title)
  await awaitRequests(page)
  await hideApp(page, true)

  addVersion(demo, stored, { ...currentOf(stored), text: '<p>It now lies at the front desk.</p>' })
  // Forgets the earlier reading, so an entry found from here on can only stem from the time after
  // the change.
  stored.readTimes = {}
  notify(demo, [attendant], toDemoItem(demo, stored), {
    actorID: manager,
    actionType: 'edit',
    text: 'changed',
  })
  // Awaited from before the clock moves, as the answer could otherwise arrive before anyone
  // listens for it.
  const told = page.waitForResponse('**/notification/first-page*')
  await page.clock.runFor(61_000)
  await told
  await awaitRequests(page)
  // By now the hidden page has fetched its notifications and finished its requests, so it had its
  // chance to count the new version as read too early.
  expect(hasRead()).toBe(false)

  await hideApp(page, false)
  await expect(page.getByText('It now lies at the front desk.')).toBeVisible()
  await expect.poll(hasRead).toBe(true)
})

test('a comment under a moment that was deleted meanwhile can still be copied', async ({ page, server }) => {
  await logIn(page, 'manager', '/moments')
  await page.getByRole('main').getByRole('article').first().locator('.toggle').tap()
  await commentForm(page).getByRole('textbox').fill('Lovely light')
  // The keyboard covers the navigation.
  await commentForm(page).getByRole('textbox').blur()
  // Only the server's list is emptied; the page still shows the moment and its comment form. The
  // draft is therefore saved for something that no longer exists, which is what makes the app
  // offer the words.
  momentsOf(server.demo).list = []
  await page.getByRole('navigation').getByRole('button', { name: 'Home' }).tap()
  await button(topDialog(page), 'Save draft').tap()
  await expectOffered(page, 'Lovely light')
})

test('whoever is removed from a chat can still copy what they were writing', async ({ page, server }) => {
  const chat = chatNamed(server.demo, 'Rooms of the day')
  await logIn(page)
  await openChat(page, chat)
  await awaitRequests(page)
  await messageField(page).fill('Room 204 is next')
  const { userIDs, groupIDs } = chat.recipients
  // The login without a name has to be the manager's, since it is the manager who is taken out
  // while everybody else stays.
  const others = userIDs.filter((ID) => ID !== USER.manager)
  changeRecipients(server.demo, chat, USER.supervisor, { userIDs: others, groupIDs })
  await expect(page.getByText("You're no longer a participant of this group.")).toBeVisible()
  await expectOffered(page, 'Room 204 is next')
})

test('a vote goes only to the answer that its member has read', async ({ page, server: { demo } }) => {
  const poll = [...pollsOf(demo).values()].find(({ title }) => title === 'Where do we go?')
  const boat = poll?.answers.find(({ text }) => text === 'A boat trip')
  if (!poll || !boat) throw new Error('The demo has no such poll')
  const votes = () => poll.replies.filter(({ userID }) => userID === USER.dispatcher).length
  await logIn(page, 'dispatcher', post('/news/detail', 'What shall we do for the staff party?')(demo))
  await page.getByLabel('A boat trip').check()
  await page.getByLabel('A cooking class').check()
  // Changed under the tick: the page still says boat trip, and a vote sent now would count for a
  // museum tour that the dispatcher has never read.
  boat.text = 'A museum tour'

  await button(page, 'Vote').tap()
  await hearOfChange(page, 'What shall we do')
  // Only the reworded answer loses its tick, the untouched one keeps it. No reply is stored until
  // the second tap, so the count goes from 0 to 1.
  await expect(page.getByLabel('A museum tour')).not.toBeChecked()
  await expect(page.getByLabel('A cooking class')).toBeChecked()
  expect(votes()).toBe(0)
  await button(page, 'Vote').tap()
  await expect.poll(votes).toBe(1)
})

const READER = 'Key card reader does not respond'

/**
 * Moves every task of that title, so a case need not know which of them its screen shows.
 */
function postpone(demo: Demo, title: string): void {
  for (const task of tasksOf(demo).filter((one) => one.title === title))
    rewriteOne(demo, task, { ...task, deadline: task.deadline + DAY })
}

for (const [place, title, address, done] of [
  [
    'an appointment',
    'Fire safety training',
    item('/calendar/detail', 'Fire safety training'),
    /You have accepted/,
  ],
  ['a repair order', READER, item('/repair/detail', READER), /Open.*Marek Novak/],
  ['a repair order in the list', READER, () => '/repair', /Open.*Marek Novak/],
] as const) {
  test(`${place} that was moved meanwhile is shown before it is accepted`, async ({ page, server }) => {
    await logIn(page, 'technician', address(server.demo))
    // In the list other rows may have an Accept button too, so the button is sought within the row
    // of this title; on a detail page the whole page will do.
    const shown = place.endsWith('list') ? itemRow(page, title) : page.getByRole('main')
    const accept = button(place.endsWith('list') ? shown : page, 'Accept')
    await expect(accept).toBeVisible()
    postpone(server.demo, title)
    // The first tap only brings up the news of the move. The acceptance is the second tap, made
    // after the page has fetched the item again.
    await accept.tap()
    await hearOfChange(page, title)
    await awaitRequests(page)
    await accept.tap()
    await expect(shown).toContainText(done)
  })
}
