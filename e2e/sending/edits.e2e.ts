/*
 * Sets the edits of two members against each other, or one member's edit against a direct change
 * to the demo server's data, and checks what is left of both. Where a second phone takes part, it
 * comes from `phoneOf` and opens the same address before either side saves, so both start from the
 * same state. Elsewhere the tests reach into the stores through `server.demo`, and the page is not
 * told of the change. The order of steps carries the tests: a form or list loads, the change
 * elsewhere follows, and then the page saves, decides or opens a dialog with what it still
 * believes.
 */
import type { Page } from '@playwright/test'
import { reportsOf } from '../../demo-server/analytics/reports'
import { USER } from '../../demo-server/hotel/ids'
import { momentsOf } from '../../demo-server/moments/store'
import { ideaCategoriesOf } from '../../demo-server/posts/ideaCategories'
import { postsOf } from '../../demo-server/posts/store'
import { attachmentsOf, createPool } from '../../demo-server/uploads/pools'
import { awaitRequests } from '../support/awaitRequests'
import { chooseOption } from '../support/dialogs'
import { sleepDuring } from '../support/hideApp'
import { button, field, topDialog } from '../support/locators'
import { hearOfChange, hearOfLostAnswer, loseRequest } from '../support/lostAnswer'
import { article, chatPage, item, moment, post, screens } from '../support/screens'
import { attachFile, save, stored } from '../support/taskForm'
import { expect, logIn, test } from '../support/test'

/**
 * Relies on the title being the first textbox of the form. The class keeps textboxes elsewhere on
 * the page from matching.
 */
const titleIn = (form: Page) => form.locator('.form-screen').getByRole('textbox').first()
/**
 * The text is an editable element and not an input, so the tests read it with `toHaveText`, while
 * titles are read with `toHaveValue`.
 */
const textIn = (form: Page) => form.locator('.form-screen [contenteditable="true"]').first()

/**
 * Anchored at both ends, so a screen whose name has more words after the kind gets no test. A new
 * kind has to be added here by name.
 */
const KINDS = /^edit (appointment|task|repair order|guest request|complaint|news|idea|handover|article)$/

for (const { name, address } of screens.filter((screen) => KINDS.test(screen.name))) {
  test(`two members ${name}, and one of them then deletes it`, async ({ page, server, phoneOf }) => {
    // Some addresses depend on the demo data and are functions of it. They can be resolved only in
    // here, where the test has its server.
    const form = typeof address === 'string' ? address : address(server.demo)
    await logIn(page, 'manager', form)
    const other = await phoneOf('manager')
    await other.goto(`/#!${form}`)
    await titleIn(page).fill('By the one')
    await textIn(other).fill('By the other')
    // The other phone saves first, so the form on `page` still holds the old text when it is sent.
    // If that save replaced the whole entry, "By the other" would be gone in the check below.
    await save(other)
    await save(page)

    // This newly opened form also serves the second half: it stays open while the other phone
    // deletes the entry.
    await page.goto(`/#!${form}`)
    await expect(titleIn(page)).toHaveValue('By the one')
    await expect(textIn(page)).toHaveText('By the other')

    await chooseOption(other, 'Delete')
    await button(topDialog(other), /^Delete/)
      .last()
      .tap()
    // The closed dialog is the sign that the deletion is through. Sending earlier could still find
    // the entry.
    await expect(topDialog(other)).toHaveCount(0)
    await textIn(page).fill('Too late')
    // The label of the button depends on the kind of entry, hence both words.
    await button(page, /^(Send|Save)$/).tap()
    await expect(topDialog(page)).toContainText('Maybe it has been moved or deleted')
    await button(topDialog(page), 'OK').tap()
    await expect(textIn(page)).toHaveText('Too late')
  })
}

test('two members add participants to a group, and both stay', async ({ page, server, phoneOf }) => {
  const address = chatPage('Heads of department', '/recipient-selection?networkFilter=1')(server.demo)
  const groups = [/^Kitchen/, /^Service/]
  // The order pairs phones with groups by index: the second phone adds Kitchen, and `page` adds
  // Service.
  const phones = [await phoneOf('manager'), page]
  await logIn(page, 'manager', address)
  for (const phone of phones) {
    await phone.goto(`/#!${address}`)
    // Both lists have to be on show before the first confirmation, or the later phone would
    // already know of the other's group.
    await expect(phone.getByRole('checkbox', { name: groups[0] })).toBeVisible()
  }
  for (const [index, phone] of phones.entries()) {
    await phone.getByRole('checkbox', { name: groups[index] }).tap()
    await button(phone, /^Confirm participants/).tap()
    await button(topDialog(phone), 'Continue').tap()
    // Waiting for the chat makes the confirmations follow one another. When `page` confirms
    // Service, its list still shows Kitchen as it was before.
    await expect(phone).toHaveURL(/chat\/\d+$/)
  }
  await page.goto(`/#!${address}`)
  for (const name of groups) await expect(page.getByRole('checkbox', { name })).toBeChecked()
})

test('an article that has changed is shown before it is approved or declined', async ({
  page,
  server,
  phoneOf,
}) => {
  const address = article('Fire alarm: what to do')(server.demo)
  await logIn(page, 'manager', address)
  await expect(button(page, 'Approve')).toBeVisible()
  const late = await phoneOf('manager')
  // It hears nothing of what the others do.
  await late.route('**/notification/**', (route) => route.abort())
  await late.goto(`/#!${address}`)
  await expect(button(late, 'Approve')).toBeVisible()
  const author = await phoneOf('supervisor')
  // Turns the address of the article into that of its form; `replace` with a string changes the
  // first match and leaves the rest.
  await author.goto(`/#!${address.replace('detail', 'edit')}`)
  await button(page, 'Decline').tap()
  await topDialog(page).getByRole('textbox').fill('Too long')
  await textIn(author).fill('Run')
  await save(author)

  // The dialog was opened before "Run" was saved, so this decision is held back and the dialog
  // shows the new text instead.
  await button(topDialog(page), 'Decline').tap()
  await hearOfChange(page)
  await expect(topDialog(page).getByRole('article')).toContainText('Run')
  await button(topDialog(page), 'Cancel').tap()
  // The reason "Too long" has been entered, so cancelling leads to a second question.
  await button(topDialog(page), 'Discard').tap()
  await chooseOption(author, 'Edit')
  await textIn(author).fill('Walk')
  await save(author)

  // The same check without a dialog: the first tap brings the article up to date and leaves it
  // pending, and the second one approves what is now on show.
  await button(page, 'Approve').tap()
  await hearOfChange(page, 'Fire alarm')
  await expect(page.getByRole('article')).toContainText('Walk')
  await expect(page.getByText('Approval pending')).toBeVisible()
  await button(page, 'Approve').tap()
  await expect(page.getByText('Approval pending')).toBeHidden()

  // There is nothing left to decide.
  await button(late, 'Approve').tap()
  await hearOfChange(late, 'Fire alarm', 'Maybe someone already did it.')
  await expect(late.getByText('Approval pending')).toBeHidden()
})

test('the state that a colleague has given an idea is shown before it is replaced', async ({
  page,
  server,
}) => {
  const idea = postsOf(server.demo).find(({ title }) => title.startsWith('Motion sensors'))
  await logIn(page, 'manager', `/ideas/detail/${idea?.ID}`)
  await button(page, 'Change status').tap()
  await topDialog(page).getByRole('textbox').fill('They come on Monday')
  // `idea` is the object in the store itself, so this changes what the server holds while the
  // dialog is open, and the checks below read the result from it.
  if (idea) idea.status = { ...idea.status, color: 'red', reason: '<p>Too dear</p>' }
  await button(topDialog(page), 'Save').tap()
  await expect(topDialog(page)).toContainText('Too dear')
  // Has to come after the dialog shows the other reason. Before that, the colour would still be
  // red simply because the request had not been handled.
  expect(idea?.status.color).toBe('red')
  await button(topDialog(page), 'Overwrite').tap()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  expect(idea?.status).toMatchObject({ color: 'blue', reason: expect.stringContaining('on Monday') })
})

test('the categories of ideas are edited as colleagues have left them', async ({ page, server }) => {
  await logIn(page, 'manager', '/ideas')
  // Lets the page finish loading with the old name, so that "Climate" can reach the dialog only by
  // a later request.
  await awaitRequests(page)
  for (const category of ideaCategoriesOf(server.demo).list)
    if (category.name === 'Sustainability') category.name = 'Climate'
  await chooseOption(page, 'Manage categories')
  await expect(topDialog(page).getByRole('textbox').nth(2)).toHaveValue('Climate')
})

test('a profile that a manager and its member change at once has the changes of both', async ({
  page,
  phoneOf,
}) => {
  const address = `/settings/profileSettings?userID=${USER.technician}`
  const member = await phoneOf('technician')
  await logIn(page, 'manager', address)
  await member.goto(`/#!${address}`)
  await field(page, 'Position').fill('Engineer')
  await field(member, 'Department').fill('Pool')
  for (const phone of [member, page]) {
    // The member saves first, so the manager's form goes out with the old department. The wait for
    // the address keeps the two saves apart.
    await button(phone, 'Save').last().tap()
    await expect(phone).toHaveURL(/user\/detail/)
  }
  await page.goto(`/#!${address}`)
  await expect(field(page, 'Position')).toHaveValue('Engineer')
  await expect(field(page, 'Department')).toHaveValue('Pool')
})

test('recipients and files that two members add at once are all there', async ({ page, server, phoneOf }) => {
  const title = 'Set up the conference room for 24'
  const address = item('/tasks/edit', title, '/onlyMe')(server.demo)
  // The task gets its pool before either form opens, so both have the same one to upload to.
  Object.assign(stored(server, title)[0] ?? {}, { attachementPoolID: createPool(server.demo) })
  const other = await phoneOf('manager')
  await logIn(page, 'manager')
  for (const [phone, name] of [
    [other, 'Amara Okafor'],
    [page, 'Ines Carvalho'],
  ] as const) {
    await phone.goto(`/#!${address}`)
    await expect(titleIn(phone)).toHaveValue(title)
    // The names that are there already lie over the middle of the field.
    await button(phone, 'Recipients').press('Enter')
    await topDialog(phone).getByRole('searchbox').fill(name)
    // The list may also offer the typed words themselves, in an entry that contains the name too.
    // That one is ruled out, so that a real member is chosen.
    const entry = { has: phone.getByText(name, { exact: true }), hasNotText: 'Use as typed' }
    await topDialog(phone).locator('button', entry).first().click()
    await button(topDialog(phone), /^Done/).click()
    await attachFile(phone, `${name}.svg`)
  }
  // Neither phone has saved until here, so the second save knows nothing of the first one's
  // recipient.
  for (const phone of [other, page]) await save(phone)
  const [task] = stored(server, title)
  // `toEqual` compares the order and the length too, so a recipient that is lost or listed twice
  // fails here.
  expect(task?.realRecipients.user).toEqual([USER.technician, USER.attendant, USER.supervisor])
  expect(attachmentsOf(server.demo, task?.attachementPoolID)).toHaveLength(2)
})

test('an edit that is sent again after a lost answer undoes nothing that others have done meanwhile', async ({
  page,
  server,
}) => {
  const title = 'Fire drill on Thursday'
  await logIn(page, 'manager', post('/news/edit', title)(server.demo))
  await titleIn(page).fill('Fire drill on Friday')
  await loseRequest(page, 'news/change/*')
  await button(page, 'Save').tap()
  await hearOfLostAnswer(page)
  // Found by its old title, which shows that the first attempt has not changed the store. The
  // object is kept, since that title no longer finds it after the next save. In this test the name
  // hides the imported helper.
  const stored = postsOf(server.demo).find((one) => one.title === title)
  Object.assign(stored ?? {}, { text: '<p>By the pool</p>' })
  await save(page)
  expect(stored).toMatchObject({ title: 'Fire drill on Friday', text: '<p>By the pool</p>' })
})

test('whoever edits a moment or a report that a colleague deletes hears that, and keeps what they have entered', async ({
  page,
  server,
}) => {
  const GONE = 'Maybe it has been moved or deleted'
  await logIn(page, 'manager', moment('/moments/edit', 'Ten years')(server.demo))
  const words = page.getByRole('textbox', { name: 'Edit moment' })
  await words.fill('Eleven years')
  momentsOf(server.demo).list = []
  await button(page, 'Save').tap()
  await expect(topDialog(page)).toContainText(GONE)
  await button(topDialog(page), 'OK').tap()
  await expect(words).toHaveText('Eleven years')

  await page.goto('/#!/reports/detail/1')
  // The moment still has unsaved words, so leaving its form for the report brings up this question
  // first.
  await button(topDialog(page), 'Discard changes').tap()
  await button(page, 'Edit').tap()
  const name = field(page, 'Title of the report')
  await name.fill('For the owners')
  // Empties the array in place, so whatever holds the same array sees it empty.
  reportsOf(server.demo).schedules.length = 0
  await button(topDialog(page), 'Save').tap()
  await expect(topDialog(page)).toContainText(GONE)
  await button(topDialog(page), 'OK').tap()
  await expect(name).toHaveValue('For the owners')
  // Nothing is done during the sleep; what counts is that the page finds the report gone after
  // waking.
  await sleepDuring(page, () => undefined)
  await expect(page.getByRole('main')).toContainText(GONE)
})

test('an idea keeps to its category, whatever a colleague has made of that meanwhile', async ({
  page,
  server,
}) => {
  const categories = ideaCategoriesOf(server.demo)
  const [first, second] = categories.list
  await logIn(page, 'manager', '/ideas/create/1')
  await field(page, 'Category').selectOption(first?.name ?? '')
  await page.getByLabel('All members').check()
  await field(page, 'Title').fill('A shelf for the keys')
  await textIn(page).fill('By the door.')
  // Puts a new array in place of the old one, while `first` and `second` keep pointing to the
  // category objects.
  categories.list = categories.list.filter((category) => category !== first)
  await button(page, 'Send').tap()
  await expect(page.getByRole('alert').filter({ hasText: 'Select a category.' })).toBeVisible()

  await field(page, 'Category').selectOption(second?.name ?? '')
  // Renamed after it was chosen, so the form still has the old name. The idea has to arrive with
  // the ID, which the last check compares.
  if (second) second.name = 'Renamed'
  await save(page)
  await expect(page).toHaveURL(/#!\/ideas\/detail\//)
  const [idea] = postsOf(server.demo).filter(({ title }) => title === 'A shelf for the keys')
  expect(idea?.categoryID).toBe(second?.ID)
})
