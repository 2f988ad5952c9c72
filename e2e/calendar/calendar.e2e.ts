/*
 * Takes appointments through their life on a phone: creating, inviting, repeating, changing and
 * deleting them. Many steps are checked twice, on the screen and in the demo server's own data,
 * which the tests read directly and in one case even change. That data also supplies the addresses
 * of some detail screens, so an appointment has to be saved before its address can be built. Two
 * tests set the page's clock before logging in, as their dates depend on it.
 */
import type { Page } from '@playwright/test'
import { tasksOf } from '../../demo-server/tasks/store'
import { button, field, itemRow, rowButton, topDialog } from '../support/locators'
import { item } from '../support/screens'
import { save, stored, titleField } from '../support/taskForm'
import { expect, expectAccessible, logIn, test } from '../support/test'
import { chooseOption } from '../support/dialogs'

/**
 * The name must be followed by a comma or the end, so "Monday, 29. March" also finds a day whose
 * label goes on after a comma, but not one that continues in any other way.
 */
const day = (page: Page, name: string) => button(page, new RegExp(`^${name}(,|$)`))

test.describe('in spring', () => {
  // A few days before the clocks go forward, on a phone that has come from elsewhere.
  test.use({ timezoneId: 'America/New_York' })

  test('an all-day appointment stands on its days, whatever the zone and the season', async ({
    page,
    server,
  }) => {
    // It has to go on: at a time that stands still, Vue drops a tap that two listeners hear.
    await page.clock.install({ time: new Date('2027-03-26T15:00:00Z') })
    await logIn(page, 'manager', '/calendar')
    await expect(page.getByText('March 2027')).toBeVisible()
    await day(page, 'Saturday, 27. March').tap()
    // Either button may be the one on offer. If both were there at once, Playwright would refuse
    // the tap.
    await button(page, 'New appointment').or(button(page, 'Create')).tap()
    await topDialog(page).getByText('Hotel Lindenkai').tap()

    await titleField(page).fill('Easter market')
    await page.getByRole('switch', { name: 'All day' }).check()
    await save(page)
    await expect(page.getByText('Sat 27.03.2027, all-day')).toBeVisible()
    const [market] = stored(server, 'Easter market')
    // A single all-day appointment is stored with a duration of 0, not of one day. Two days of
    // seconds added to it therefore make three days: 27, 28 and 29 March.
    expect(market?.appointment).toMatchObject({ isAllDay: true, duration: 0 })

    // Until the day after the change.
    if (market?.appointment) market.appointment.duration = 2 * 86_400
    await page.goto('/#!/calendar?date=28.03.2027')
    await expect(itemRow(page, 'Easter market')).toBeVisible()
    await day(page, 'Monday, 29. March').tap()
    await expect(itemRow(page, 'Easter market')).toBeVisible()
    // The first day past the end. An appointment that slid on by a day would show up here.
    await day(page, 'Tuesday, 30. March').tap()
    await expect(page.getByText('No appointments')).toBeVisible()
    await expectAccessible(page)
  })
})

test('a member switches a calendar off by a saved view, searches, and goes through the months', async ({
  page,
}) => {
  await logIn(page, 'manager', '/calendar')
  await expect(itemRow(page, 'Fire safety training')).toBeVisible()
  await button(page, 'Filter').tap()
  await topDialog(page).getByLabel('Training').uncheck()
  await topDialog(page).getByLabel('Maintenance').uncheck()
  await button(topDialog(page), 'Save current filter').tap()
  await field(page, 'Name').fill('House only')
  await button(topDialog(page), 'Save').tap()
  // Ticked again so that the saved view has something to undo. Without this step the check after
  // it would pass even if the view did nothing.
  await topDialog(page).getByLabel('Training').check()
  await button(topDialog(page), 'House only').tap()
  await expect(topDialog(page).getByLabel('Training')).not.toBeChecked()
  await expect(topDialog(page).getByLabel('Maintenance')).not.toBeChecked()
  await button(page, 'Show results').tap()
  await expect(itemRow(page, 'Fire safety training')).toHaveCount(0)
  await page.reload()
  // Waits for an appointment that must be there before counting the one that must not. On a list
  // still loading, a count of zero would prove nothing.
  await expect(itemRow(page, 'Nordwind AG')).toBeVisible()
  await expect(itemRow(page, 'Fire safety training')).toHaveCount(0)

  await button(page, 'Next').tap()
  await expect(page).toHaveURL(/view=month&date=\d\d\.\d\d\.\d{4}/)
  await button(page, 'Today').tap()
  await expect(itemRow(page, 'Nordwind AG')).toBeVisible()

  await page.goto('/#!/calendar?search=wedding')
  await expect(itemRow(page, 'Wedding of Lea and Jonas')).toBeVisible()
  await expect(itemRow(page, 'Nordwind AG')).toHaveCount(0)
})

test('one invites, another accepts, and the first sees it', async ({ page, server, phoneOf }) => {
  // The address already sets the day and the calendar, so the test only has to fill in what it is
  // about.
  await logIn(page, 'manager', '/calendar/createApp/1?date=05.05.2031&calendarID=1')
  await titleField(page).fill('Menu planning')
  await button(page, 'Participants').tap()
  await topDialog(page).getByRole('searchbox').fill('Marek Novak')
  await topDialog(page).getByText('Marek Novak', { exact: true }).first().tap()
  await topDialog(page).getByRole('button', { name: /^Done/ }).tap()
  await page.getByRole('switch', { name: 'Ask participants whether they come' }).check()
  await rowButton(page, 'Reminders').tap()
  // One day is stored as 1440 minutes, and as text, which the check on the server's data below
  // expects.
  await field(page, 'Remind participants').selectOption({ label: '1 day before start' })
  await rowButton(page.getByRole('main'), 'Notifications').tap()
  await button(page.getByRole('group', { name: 'On creation' }), 'Creator').tap()
  await save(page)
  await expect(page.getByText('Mon 05.05.2031 09:00 - 10:00')).toBeVisible()
  // The list of one also asserts that the appointment was stored only once. Within it, only the
  // named settings are compared.
  expect(stored(server, 'Menu planning')).toMatchObject([
    { passed: { reminder: { RECIPIENTS: '1440' }, notificationConfig: { createCreater: true } } },
  ])

  const colleague = await phoneOf('technician')
  // The address is looked up in the server's data by title, which works only because the first
  // phone has saved by now.
  await colleague.goto(`/#!${item('/calendar/detail', 'Menu planning')(server.demo)}`)
  await button(colleague, 'Accept').tap()
  await expect(colleague.getByText(/^You have accepted at/)).toBeVisible()
  // An answer can be changed: the refusal replaces the acceptance, and it is the refusal that the
  // first member sees after reloading.
  await button(colleague, 'Deny').tap()
  await expect(colleague.getByText(/^You have denied at/)).toBeVisible()

  await page.reload()
  await expect(button(page, /^Denied/)).toBeVisible()
})

test('an appointment begins with a template, and goes on from its draft', async ({ page, server }) => {
  await page.clock.install({ time: new Date('2027-12-29T10:00') })
  await logIn(page, 'manager', '/calendar/createApp/1')
  // Reads the visible name of the chosen option, since the field's value would be the option's
  // value attribute.
  const calendar = field(page, 'Calendar').locator('option:checked')
  await expect(calendar).toHaveText('My calendar')
  await button(page, 'Select template').tap()
  await rowButton(topDialog(page), 'Training').tap()
  await expect(titleField(page)).toHaveValue('Training')
  await expect(calendar).toHaveText('Training')
  await titleField(page).fill('The new tills')
  // Moves the page's clock on by 40 seconds and fires timers that fall due, without the test
  // having to wait.
  await page.clock.fastForward(40_000)
  await button(page, 'Back').tap()
  await button(page, 'Save draft').tap()

  // The form has to be gone before the next address is opened, so that leaving it cannot get mixed
  // up with opening the drafts.
  await expect(page.locator('.form-screen')).toHaveCount(0)
  await page.goto('/#!/drafts')
  await page.getByText('The new tills').tap()
  await expect(titleField(page)).toHaveValue('The new tills')
  await save(page)
  // The template puts the appointment a week after the set date, across the turn of the year: from
  // 29.12.2027 to 05.01.2028.
  await expect(page.getByText('Wed 05.01.2028 14:00 - 16:00')).toBeVisible()
  await expect(page.getByRole('banner')).toContainText('Training')
  // The draft has become the appointment, and has not left a second one beside it.
  expect(stored(server, 'The new tills')).toHaveLength(1)
})

test('a series is changed as a whole, but never onto a day that it has already', async ({ page, server }) => {
  await logIn(page, 'manager', '/calendar/createApp/1?date=05.05.2031&calendarID=1')
  await titleField(page).fill('Summer menu')
  await page.getByRole('switch', { name: 'Repeat' }).check()
  await field(page, 'Repetition').selectOption('daily')
  await save(page)
  // The first repeat is skipped: the change starts at the third, and the second is moved later.
  const [, second, third] = stored(server, 'Summer menu')

  await page.goto(`/#!/calendar/detail/${third?.taskID}/${third?.dayID}`)
  await chooseOption(page, 'Edit')
  await button(page, 'Edit all repeats').tap()
  await titleField(page).fill('Autumn menu')
  await save(page)
  await expect(page.getByRole('heading', { name: 'Autumn menu' })).toBeVisible()
  // Changed from the third repeat on, the series keeps its old title on 5 and 6 May, and every
  // later day has the new one.
  expect(stored(server, 'Summer menu')).toHaveLength(2)
  expect(stored(server, 'Autumn menu').length).toBeGreaterThan(2)

  await page.goto(`/#!/calendar/edit/${second?.taskID}/${second?.dayID}/onlyMe`)
  await expect(titleField(page)).toHaveValue('Summer menu')
  // The end goes first. With the start moved first, the appointment would for a moment begin on
  // the 7th and end on the 6th.
  await button(page, 'End').tap()
  await topDialog(page).getByText('7', { exact: true }).tap()
  await button(topDialog(page), 'Confirm').tap()
  await button(page, 'Start').tap()
  await topDialog(page).getByText('7', { exact: true }).tap()
  await button(topDialog(page), 'Confirm').tap()
  await button(page, 'Save').tap()
  // The 7th already holds the third repeat, now called "Autumn menu", so saving is refused and
  // names it.
  await expect(page.getByRole('dialog', { name: 'Colliding repeats' })).toContainText(
    'Autumn menu (Wed 07.05.2031 09:00 - 10:00',
  )
  await button(topDialog(page), 'OK').tap()
  await expect(titleField(page)).toHaveValue('Summer menu')
})

test('one occurrence is changed, and a failed deletion keeps the member where they are', async ({
  page,
  server,
}) => {
  // Counts afresh at each call, so the same function serves before and after a change.
  const occurrences = () => tasksOf(server.demo).filter(({ title }) => title === 'Morning briefing').length
  const before = occurrences()
  await logIn(page, 'manager', item('/calendar/detail', 'Morning briefing')(server.demo))
  await expect(page.getByRole('heading', { name: 'Morning briefing' })).toBeVisible()
  await chooseOption(page, 'Edit')
  await button(page, 'Edit only this appointment').tap()
  await titleField(page).fill('Late briefing')
  await save(page)
  await expect(page.getByRole('heading', { name: 'Late briefing' })).toBeVisible()
  // One occurrence has left the series' title and one has gained the new title; the rest stay as
  // they were.
  expect([occurrences(), stored(server, 'Late briefing').length]).toEqual([before - 1, 1])
  await rowButton(page, 'History').tap()
  await expect(page.getByText('Edited · Helena Brandt')).toBeVisible()

  // Fails only the first deletion. The second one gets through to the server, with no need to take
  // the route away.
  await page.route('**/calendar2/delete', (route) => route.fulfill({ status: 500, json: {} }), { times: 1 })
  await chooseOption(page, 'Delete')
  await button(page, 'Delete').tap()
  await button(page, 'OK').tap()
  await expect(page).toHaveURL(/calendar\/detail/)
  await chooseOption(page, 'Delete')
  await button(page, 'Delete all repeats').tap()
  await expect(page).toHaveURL(/calendar(\?|$)/)
  // The deletion starts from the renamed occurrence, yet it must also remove those that kept the
  // old title.
  expect(occurrences()).toBe(0)
})
