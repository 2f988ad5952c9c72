/*
 * Walks through the handbook as members with different rights use it: reading, searching, deciding
 * on proposals, versions and deletions, managing categories, moving entries and importing.
 * Articles are addressed by their title, which is turned into an address with the running server's
 * data. What matters to other members is checked on a second page or in the demo server's store.
 * Steps that go through dialogs use the topmost one, so their order counts: a question has to be
 * answered before the dialog behind it can be used again.
 */
import type { Page } from '@playwright/test'
import { articlesOf, currentOf } from '../../demo-server/handbook/store'
import { USER } from '../../demo-server/hotel/ids'
import type { Demo } from '../../demo-server/state'
import { chooseOption } from '../support/dialogs'
import { button, field, heading, itemRow, rowButton, screenTitle, topDialog } from '../support/locators'
import { article } from '../support/screens'
import { expect, expectAccessible, logIn, test } from '../support/test'

/**
 * A function, not yet an address: the article's ID is known only once a test hands in its server's
 * data.
 */
const ALARM = article('Fire alarm: what to do')
/**
 * Titles of current versions only, so a title that just an older version had is not in the list.
 */
const titlesOf = (demo: Demo) => articlesOf(demo).map((one) => currentOf(one).title)

/** Opens a category, and waits for one of its entries. */
async function openCategory(page: Page, ID: number, entry: string): Promise<void> {
  await logIn(page, 'manager', `/handbooks?categoryID=${ID}`)
  // Callers go straight on to the options menu, so the list has to be there first.
  await itemRow(page, entry).waitFor()
}

/** Adds a category to the kitchen's, in the dialog that manages them. */
async function addBanquets(page: Page): Promise<void> {
  await openCategory(page, 6070, 'Breakfast')
  await chooseOption(page, 'Manage categories')
  await button(page, 'Add sub category').tap()
  await topDialog(page).getByRole('textbox', { name: 'Name' }).fill('Banquets')
  // Returns without waiting for the new category. Callers look for its button in the dialog next,
  // and that lookup waits.
  await button(topDialog(page), 'Save').tap()
}

test('a new colleague finds the allergen list, and again without a network', async ({ page, context }) => {
  await logIn(page, 'attendant', '/handbooks')
  await itemRow(page, 'Kitchen and service').getByRole('button').tap()
  await itemRow(page, 'Breakfast').getByRole('button').tap()
  await itemRow(page, 'Allergens').getByRole('button').tap()
  await button(page, 'Table of contents').tap()
  await expectAccessible(page)
  await button(page, 'A reaction').tap()
  await expect(heading(page, 'A reaction')).toBeInViewport()
  // The jump to a heading also puts its anchor into the address.
  await expect(page).toHaveURL(/#h3$/)

  // The network goes only after the article has been opened once, so the second opening has to do
  // with what the device has kept.
  await context.setOffline(true)
  await page.goBack()
  await itemRow(page, 'Allergens').getByRole('button').tap()
  // The name of a table row is made of the text of its cells, so the pattern fixes only how it
  // begins.
  await expect(page.getByRole('row', { name: /^Smoked salmon/ })).toBeVisible()
})

test('the search finds articles in all categories', async ({ page }) => {
  await logIn(page, 'attendant', '/handbooks')
  await button(page, 'Find').tap()
  await topDialog(page).getByRole('searchbox').fill('master key')
  await page.keyboard.press('Enter')
  // The member searched from the top of the handbook, and the hit names the path of the category
  // it lies in.
  await expect(itemRow(page, 'Keys and key cards')).toContainText('Front office > Check-in and check-out')
})

test('a proposal is compared and declined; its author reads why and drops it', async ({
  page,
  phoneOf,
  server,
}) => {
  const address = ALARM(server.demo)
  await logIn(page, 'manager', address)
  await button(page, 'Show changes').tap()
  // The comparison marks added words with ins elements; "stoves" is a word that the proposal adds.
  await expect(page.getByRole('article').locator('ins').filter({ hasText: 'stoves' })).toBeVisible()
  await button(page, 'Show current version').tap()

  await button(page, 'Decline').tap()
  await topDialog(page).getByRole('textbox').fill('Too long for an emergency')
  await button(topDialog(page), 'Decline').tap()
  // With the proposal declined there is nothing left to approve, so the button goes as well.
  await expect(button(page, 'Approve')).toBeHidden()

  const author = await phoneOf('supervisor')
  await author.goto(`/#!${address}`)
  await expect(author.getByText('Too long for an emergency')).toBeVisible()
  // Discarding removes the declined proposal together with its feedback. The text in force is
  // checked afterwards, to show that the article itself has stayed.
  await chooseOption(author, 'Discard changes')
  await button(topDialog(author), 'Yes').click()
  await expect(author.getByText('Too long for an emergency')).toBeHidden()
  await expect(author.getByText('Stay calm and stop what you are doing.')).toBeVisible()
})

test('an approved proposal comes into force, and its author hears of it', async ({
  page,
  phoneOf,
  server,
}) => {
  const address = ALARM(server.demo)
  // Installed before the login, so that the timers by which the open page hears of news run on
  // this clock.
  await page.clock.install()
  await logIn(page, 'supervisor', address)
  await expect(page.getByText('Approval pending')).toBeVisible()

  const manager = await phoneOf('manager')
  await manager.goto(`/#!${address}`)
  await button(manager, 'Approve').tap()
  await expect(manager.getByText('Approval pending')).toBeHidden()
  await expect(manager.getByText(/switch off machines and stoves/)).toBeVisible()
  await expect(manager.getByText('SAF-204')).toBeVisible()

  // The author's page is not reloaded. It learns of the approval by itself once 61 seconds have
  // gone by on its clock, which takes no real minute.
  await page.clock.fastForward(61_000)
  // Other status messages may be on screen too, so the right one is picked by its text before its
  // button is tapped.
  await button(page.getByRole('status').filter({ hasText: 'approved your changes.' }), 'Show').tap()
  await expect(page.getByText('Approval pending')).toBeHidden()
})

test('old versions are shown and compared', async ({ page, server }) => {
  await logIn(page, 'manager', article('Cleaning order of a room')(server.demo))
  // The options belong to the article on show, so it has to be there before one is chosen.
  await heading(page, 'Cleaning order of a room').waitFor()
  await chooseOption(page, 'Article versions')
  // The dialog leaves version 2 out until all versions are asked for, whereas versions 1 and 3 can
  // be ticked further down without the switch.
  await expect(button(topDialog(page), /^Version 2/)).toBeHidden()
  await topDialog(page).getByRole('switch', { name: 'Show all versions' }).tap()
  await button(topDialog(page), /^Version 2/).tap()
  await expect(page.getByText('Strip and make the bed.')).toBeVisible()

  await chooseOption(page, 'Article versions')
  await topDialog(page).getByRole('checkbox', { name: 'Version 1' }).check()
  await topDialog(page).getByRole('checkbox', { name: 'Version 3' }).check()
  await expectAccessible(page)
  await button(topDialog(page), 'Compare').tap()
  // A comparison may mark several places. Without first() the locator would match them all, and
  // the check would fail for being ambiguous.
  await expect(page.getByRole('article').locator('ins').first()).toBeVisible()
})

test('an old version is marked for deletion, and kept after all', async ({ page, server }) => {
  const address = article('Cleaning order of a room')(server.demo)
  // A function, so that each call reads the store as it is then. The slash belongs to the
  // comparison: without it an address ending in /15 would also match the article with ID 5.
  const first = () => articlesOf(server.demo).find(({ ID }) => address.endsWith(`/${ID}`))?.versions[0]
  await logIn(page, 'manager', address)
  await heading(page, 'Cleaning order of a room').waitFor()
  await chooseOption(page, 'Compare to previous version')
  await expect(page.getByRole('article').locator('ins').first()).toBeVisible()
  await chooseOption(page, 'Article versions')
  await topDialog(page).getByRole('checkbox', { name: 'Version 1' }).check()
  await button(topDialog(page), 'Delete selected version(s)').tap()
  // The button in the list of versions has opened a question, which is the top dialog now.
  await button(topDialog(page), 'Delete').tap()
  // Both dialogs have to be gone before the store is read, as a sign that the deletion has been
  // dealt with.
  await expect(page.getByRole('dialog')).toHaveCount(0)
  // The version is not removed: it stays in the list and carries the ID of whoever marked it.
  expect(first()?.trashUserID).toBe(USER.manager)

  await chooseOption(page, 'Article versions')
  await expect(button(topDialog(page), /^Version 1/)).toContainText('(Marked for deletion)')
  await button(topDialog(page), 'Cancel deletion').tap()
  // Both dialogs have a button named "Cancel deletion". Finding the question by its text makes
  // sure that the tap does not land on the list behind it.
  const question = page.locator('dialog', { hasText: 'Really want to cancel deletion' })
  await button(question, 'Cancel deletion').tap()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  // A version that no longer existed would give undefined and fail this check, so null proves both
  // that it is still there and that its mark is gone.
  expect(first()?.trashUserID).toBeNull()
})

test('a deletion takes the language on show, and leaves the other', async ({ page, server }) => {
  await logIn(page, 'manager', article('Your first day')(server.demo))
  // Switching the language brings up the article's other version, with a title of its own. The
  // deletion then concerns that one alone.
  await button(page, 'German').tap()
  await expect(heading(page, 'Ihr erster Tag')).toBeVisible()
  await chooseOption(page, 'Delete')
  await button(topDialog(page), 'Delete').tap()
  // The page falls back to the language that is left, which also shows that the deletion is
  // through before the store is read.
  await expect(heading(page, 'Your first day')).toBeVisible()
  expect(titlesOf(server.demo)).not.toContain('Ihr erster Tag')
})

test('a due review is answered, and a marked article voted on', async ({ page, server }) => {
  await logIn(page, 'manager', article('Cleaning agents and cloths')(server.demo))
  await button(page, 'Update not needed').tap()
  await expect(page.getByText(/due for review/)).toBeHidden()

  await page.goto(`/#!${article('Late check-out')(server.demo)}`)
  // The article starts out marked for deletion and would need two approvals to go. One refusal is
  // enough to lift the mark.
  await expect(page.getByText('0 of 2 approvals')).toBeVisible()
  await button(page, 'Decline deletion').tap()
  await expect(itemRow(page, 'Late check-out')).not.toContainText('Marked for deletion')
})

test('a crafted address sends nothing and leads to the handbook', async ({ page }) => {
  await logIn(page, 'manager')
  const asked: string[] = []
  // Recorded only from here on, so the requests of the login do not count.
  page.on('request', (request) => asked.push(request.url()))
  // %2F is an encoded slash, so decoded the ID would read "../article/delete/1" and point a
  // request at another path.
  await page.goto('/#!/handbooks/detail/..%2Farticle%2Fdelete%2F1')
  // The title is awaited first, which gives the app time to handle the address before the recorded
  // requests are looked at.
  await expect(screenTitle(page)).toHaveText('Handbook')
  expect(asked.filter((url) => /\/article[./]/.test(new URL(url).pathname))).toEqual([])
})

test('categories are made, moved and deleted', async ({ page }) => {
  await addBanquets(page)
  await button(topDialog(page), 'Banquets').tap()
  await expectAccessible(page)
  await button(topDialog(page), 'Edit category').tap()
  await topDialog(page).getByRole('textbox', { name: 'Name' }).fill('Events')
  await topDialog(page).getByRole('switch', { name: 'Restrict read access' }).tap()
  await expectAccessible(page)
  await button(topDialog(page), 'Save').tap()
  // The dialog shows the category under its new name once the change is saved.
  await expect(heading(topDialog(page), 'Events')).toBeVisible()
  await button(topDialog(page), 'Delete').tap()
  // The confirmation is found by its name, since the dialog that manages the categories is still
  // open behind it.
  await button(page.getByRole('dialog', { name: 'Confirmation' }), 'Delete').tap()
  // With the category gone the dialog moves up to its parent, and the deleted entry must not be
  // listed there any more.
  await expect(heading(topDialog(page), 'Kitchen and service')).toBeVisible()
  await expect(button(topDialog(page), 'Events')).toBeHidden()
})

test('the handbook follows what the dialog in front of it has changed', async ({ page }) => {
  await addBanquets(page)
  await expect(button(topDialog(page), 'Banquets')).toBeVisible()
  await page.keyboard.press('Escape')
  // No reload took place: the list behind the dialog already has the new category.
  await itemRow(page, 'Banquets').tap()
  // The new category is empty, so the entries of its parent must not show in it.
  await expect(itemRow(page, 'Breakfast')).toBeHidden()

  await chooseOption(page, 'Manage categories')
  // The dialog opens at the category that the handbook is showing, so this deletes Banquets, the
  // very place the page behind is at.
  await button(topDialog(page), 'Delete').tap()
  await button(page.getByRole('dialog', { name: 'Confirmation' }), 'Delete').tap()
  await expect(heading(topDialog(page), 'Kitchen and service')).toBeVisible()
  await page.keyboard.press('Escape')
  // The handbook cannot stay in a category that is gone and shows the parent's entries again.
  await expect(itemRow(page, 'Breakfast')).toBeVisible()
  await expect(itemRow(page, 'Banquets')).toBeHidden()
})

test('entries are moved together, and the member reads which ones stayed', async ({ page }) => {
  await openCategory(page, 6000, 'Maintenance')
  await chooseOption(page, 'Select entries')
  await itemRow(page, 'Maintenance').getByRole('button').tap()
  await itemRow(page, 'Housekeeping').getByRole('button').tap()
  await expect(page.getByText('2 entries selected')).toBeVisible()
  await button(page, 'Move selection').tap()
  // The target is reached through Housekeeping, which is itself one of the two selected entries.
  // It cannot be moved into its own branch, so it stays, and the dialog names it.
  await rowButton(topDialog(page), 'Housekeeping').tap()
  await topDialog(page).getByText('Cleaning agents').tap()

  await expect(topDialog(page)).toContainText('Housekeeping')
  await button(topDialog(page), 'OK').tap()
  await expect(itemRow(page, 'Maintenance')).toBeVisible()
  // Maintenance was listed at the start too. Only together with Housekeeping in the navigation
  // does its row show that it has arrived in the new place.
  await expect(page.getByRole('navigation', { name: 'All categories' })).toContainText('Housekeeping')
})

test('articles are imported from a file', async ({ page }) => {
  await openCategory(page, 6000, 'Maintenance')
  await chooseOption(page, 'Import articles')
  await button(topDialog(page), 'Import').tap()
  // One message for each of the four fields filled in below: the file, the two addresses and the
  // target category.
  await expect(topDialog(page).getByText('This field is required!')).toHaveCount(4)

  // The wait starts before the tap, since an event that fires before anyone listens would be
  // missed. The waits for requests follow the same order.
  const chooser = page.waitForEvent('filechooser')
  await button(topDialog(page), 'Upload file').tap()
  await (await chooser).setFiles({ name: 'articles.xml', mimeType: 'text/xml', buffer: Buffer.from('<a/>') })
  await expect(topDialog(page).getByText('articles.xml')).toBeVisible()
  await field(page, 'Images Url').fill('https://old.hotel.example/images')
  await field(page, 'Files url').fill('https://old.hotel.example/files')
  await button(topDialog(page), 'Target category').tap()
  await topDialog(page).getByText('Hotel Lindenkai').tap()
  const sent = page.waitForRequest('**/handbook/import/articles')
  await button(topDialog(page), 'Import').tap()
  // The chosen category goes out as its ID, 6000, the one opened at the start. The zubID is sent
  // along although the dialog was never asked for it.
  expect((await sent).postDataJSON()).toMatchObject({
    url: 'https://old.hotel.example/images',
    fileUrl: 'https://old.hotel.example/files',
    categoryID: 6000,
    zubID: 1,
  })
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('an import from the wiki names what is no longer there, and is brought up to date', async ({ page }) => {
  await openCategory(page, 6000, 'Maintenance')
  await chooseOption(page, 'Import from the wiki')
  await rowButton(topDialog(page), 'Housekeeping').tap()
  const inactive = page.getByRole('dialog', { name: 'Inactive articles' })
  // The title and the source ID may be parted by any white space, or by none.
  await expect(inactive).toContainText(/The old linen cupboards\s*Source ID: 48377/)
  await expectAccessible(page)
  // The list of inactive articles lies over the import dialog and has to go before "Refresh" can
  // be tapped.
  await button(inactive, 'Close').tap()
  await expect(inactive).toBeHidden()

  const sent = page.waitForRequest('**/confluence/articles/update')
  await button(topDialog(page), 'Refresh').first().tap()
  // Unlike toMatchObject, this also fails on an extra field: the zub and the category are all that
  // is sent.
  expect((await sent).postDataJSON()).toEqual({ zubID: 1, category: 6030 })
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('a member of one hotel finds the common handbook below their own', async ({ page }) => {
  await logIn(page, 'attendant', '/handbooks')
  await itemRow(page, 'Morvaine guide').getByRole('button').tap()
  await itemRow(page, 'Working without a network').getByRole('button').tap()
  await expect(heading(page, 'Before a long way down')).toBeVisible()
  await page.goBack()
  // One step back leads into the common guide; this button leads from there to the top, where the
  // hotel's own categories stand beside it.
  await button(page, 'Handbook').tap()
  await expect(itemRow(page, 'Kitchen and service')).toBeVisible()
})

test('an address that names an article in the listing opens it', async ({ page, server }) => {
  // Turns "/handbooks/detail/12" into "/handbooks?ID=12", the form that names the article in the
  // address of the listing.
  const address = article('Late check-out')(server.demo).replace('/detail/', '?ID=')
  await logIn(page, 'reception', address)
  await expect(heading(page, 'Late check-out')).toBeVisible()
})
