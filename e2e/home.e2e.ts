/*
 * Covers what a member meets right after the login: the stream with its announcements, the choice
 * of a default stream, the menu for new entries, starting with a photo, the bell and the search.
 * The helpers below look inside the banner or the main area where the same names could turn up
 * elsewhere. Two tests open a second member's page, one to compare what each is offered, the other
 * so that one member's work becomes the other's news.
 */
import type { Page } from '@playwright/test'
import { USER, ZUB } from '../demo-server/hotel/ids'
import { inboxOf } from '../demo-server/notifications/notify'
import { addTask } from '../demo-server/tasks/store'
import { audience } from '../demo-server/tasks/task'
import { attachPhone } from './support/phone/fakePhone'
import { expect, expectAccessible, logIn, test } from './support/test'

const heading = (page: Page) => page.getByRole('heading', { level: 1 })
/**
 * The exact flag matters for plain strings only; Playwright ignores it when the name is a pattern.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true })
/**
 * The count is part of the button's name, as in "Notifications (1)", so only the beginning is
 * matched.
 */
const bell = (page: Page) => page.getByRole('banner').getByRole('button', { name: /^Notifications/ })
const rows = (page: Page) => page.getByRole('main').getByRole('listitem')

const PHOTO = {
  name: 'leak.svg',
  mimeType: 'image/svg+xml',
  content: '<svg xmlns="http://www.w3.org/2000/svg" width="8" height="8"/>',
}

test('the login lands on the stream, under announcements that open their item', async ({ page }) => {
  await logIn(page, 'reception')
  await expect(page.getByRole('tab', { selected: true })).toHaveText('Activitystream')
  // The stream starts with twenty entries.
  await expect(rows(page)).toHaveCount(20)
  const important = page.getByRole('region', { name: 'Important' })
  await expect(important.getByText('New fire safety instructions')).toBeVisible()
  await expectAccessible(page)

  await important.getByRole('button', { name: 'Next' }).click()
  await important.getByRole('button', { name: 'Guest lift: mind the step' }).click()
  await expect(page).toHaveURL(/#!\/repair\/detail\/\d+\/0/)
})

test('the chosen default stream opens next time, and a failed save is told', async ({ page }) => {
  // Used twice on purpose. It looks for the button that still names Activitystream, so the second
  // call also proves that the refused save has not changed the choice.
  const chooseNotifications = async () => {
    await page.getByRole('banner').getByRole('button', { name: 'Options' }).click()
    await button(page, 'Default stream: Activitystream').click()
    await page.getByRole('dialog').getByText('Notifications').click()
  }
  await logIn(page)
  // Only the first save is answered here with a refusal; the second one reaches the demo server.
  await page.route(
    '**/user/saveUserSettings',
    (route) => route.fulfill({ json: { success: false, error: 'Not now' } }),
    { times: 1 },
  )
  await chooseNotifications()
  await expect(page.getByText(/Not now|unexpected error/)).toBeVisible()
  await page.keyboard.press('Escape')

  const saved = page.waitForResponse('**/user/saveUserSettings')
  await chooseNotifications()
  // The address "/" loads the app anew, which could cut off a save that is still under way.
  await saved
  await page.goto('/')
  await expect(page.getByRole('tab', { selected: true })).toHaveText('Notifications')
})

test('"New entry" asks for the zub only where there are several', async ({ page, phoneOf }) => {
  // This member belongs to several zubs, so choosing the kind of entry is followed by the question
  // where it goes. The answer is the 2 in the address.
  await logIn(page, 'manager', '/home?selectEntry=1')
  await button(page, 'Complaint').click()
  await button(page, 'Silberbucht Resort').click()
  await expect(page).toHaveURL(/#!\/tmTool\/complaints\/create\/2\?type=TOOL1$/)
  await expect(heading(page)).toHaveText('New complaint')

  const attendant = await phoneOf('attendant')
  await button(attendant, 'New entry').click()
  await expect(button(attendant, 'Task')).toBeVisible()
  await expect(button(attendant, 'Guest Request')).toBeHidden()
  await expectAccessible(attendant)
  // With a single zub the form opens at once, and its ID 1 is filled in without a question.
  await button(attendant, 'Repair order').click()
  await expect(attendant).toHaveURL(/#!\/repair\/create\/1\/REPAIR$/)
})

test('a photo taken first goes into the form, and that of a dropped entry does not', async ({ page }) => {
  // The phone has to be in place before the app starts, since the login loads the page.
  const phone = await attachPhone(page)
  await logIn(page, 'attendant')
  await button(page, 'Start with a photo').click()
  await phone.takePicture({ ...PHOTO, name: 'dropped.svg' })
  await expect(page.getByRole('dialog').getByRole('img', { name: 'Photo' })).toBeVisible()
  // Going back drops the entry, and the photo taken for it with it.
  await phone.pressBack()

  await button(page, 'Start with a photo').click()
  await phone.takePicture(PHOTO)
  await button(page, 'Repair order').click()
  // Waiting for the right photo first makes sure that the attachments are drawn; otherwise the
  // check that the other is missing could pass on an empty form.
  await expect(page.getByText(/^leak/)).toBeVisible()
  await expect(page.getByText(/^dropped/)).toBeHidden()
})

test('a colleague’s work reaches the stream and the bell, and opening it marks it read', async ({
  page,
  phoneOf,
  server,
}) => {
  // Empties the inbox in place, so that the count on the bell comes from this test alone.
  inboxOf(server.demo, USER.reception).length = 0
  // Reception creates the task and the technician receives it, so the technician's comment and
  // completion are news for reception.
  const { taskID } = addTask(server.demo, {
    ...{ zubID: ZUB.city, type: 'REPAIR', title: 'Door bell is silent', createrID: USER.reception },
    realRecipients: audience([USER.technician]),
  })
  const technician = await phoneOf('technician')
  await technician.goto(`/#!/repair/detail/${taskID}/0`)
  await technician.getByRole('textbox', { name: /comment/i }).fill('The wire was loose')
  await button(technician, 'Comment').click()
  await expect(technician.getByRole('listitem').getByText('The wire was loose')).toBeVisible()
  await technician.reload()
  await button(technician, 'Complete').click()
  // The completion has to be through before reception logs in and the notifications are counted.
  await expect(button(technician, 'Complete')).toBeHidden()

  await logIn(page, 'reception')
  // Two things have happened, but to one task, and the bell counts the task.
  await expect(bell(page)).toHaveAccessibleName('Notifications (1)')
  // The stream has an entry for each event, the latest on top: the completion comes before the
  // comment.
  await expect(rows(page).nth(0)).toContainText(/completed a repair\.\s*Door bell is silent/)
  await expect(rows(page).nth(1)).toContainText(/commented on a repair\..*The wire was loose/)

  await page.getByRole('tab', { name: 'Notifications' }).click()
  // A list with one pattern demands exactly one row. It gathers both events, here in the order in
  // which they happened.
  await expect(rows(page)).toHaveText([/Door bell is silent:.*commented.*completed this/])
  await rows(page).getByRole('button').click()
  await expect(page.getByText('The wire was loose')).toBeVisible()
  // A plain string must match the whole name, so this fails as long as a count is still attached.
  await expect(bell(page)).toHaveAccessibleName('Notifications')
})

test('the search finds items and members, narrows them, and keeps its word on the way back', async ({
  page,
}) => {
  await logIn(page)
  await page.getByRole('searchbox').fill('lift')
  await page.keyboard.press('Enter')
  await expect(rows(page).filter({ hasText: 'Guest lift stops below the floor' })).toBeVisible()
  await expect(rows(page).filter({ hasText: /Lift engineer/i })).toBeVisible()
  await expectAccessible(page)

  await page.getByRole('tab', { name: 'Repair' }).click()
  // The tab is kept in the address as the type, next to the search word, which is how the way back
  // finds both again.
  await expect(page).toHaveURL(/#!\/search\?q=lift&type=10$/)
  await expect(rows(page)).toHaveCount(2)
  await page.getByRole('button', { name: /Service lift door/ }).click()
  await expect(page).toHaveURL(/#!\/repair\/detail\//)
  await page.getByRole('banner').getByRole('button', { name: 'Back' }).click()
  // Still two hits: the step back has kept the tab as well as the word.
  await expect(rows(page)).toHaveCount(2)

  // An address with a barcode leads into the search, with the code as its word.
  await page.goto('/#!/barcode/4006381333931')
  await expect(page.getByRole('searchbox')).toHaveValue('4006381333931')
  await expect(page.getByText('No results')).toBeVisible()
})
