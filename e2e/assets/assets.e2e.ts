/*
 * Walks the asset screens from end to end as a technician, manager or dispatcher, from the first
 * form to smart tags and import. Each test logs in on a given address, acts through the visible
 * labels and checks what the screens then show, so the wording of buttons is part of what is
 * tested. The shared helpers take the last match on the page, open entries of the options menu,
 * and lead from a form over the list to the saved asset. Where timing matters, an answer is held
 * back or lost, or a request is awaited that was listened for before the click.
 */
import type { Page } from '@playwright/test'
import { holdNext } from '../support/holdNext'
import { button, screenRows, topDialog } from '../support/locators'
import { hearOfLostAnswer, loseLine } from '../support/lostAnswer'
import { tryFailedReadsAgain } from '../support/retries'
import { expect, expectAccessible, logIn, test } from '../support/test'

/**
 * Playwright refuses to click when a name matches several elements, so the last one in the markup
 * is taken.
 */
const lastButton = (page: Page, name: string | RegExp) => button(page, name).last()
const field = (page: Page, name: RegExp) => page.getByLabel(name).last()
/**
 * Matches by beginning, so "Boiler" would find "Boiler 1" as well. The name goes into the pattern
 * unescaped: characters such as brackets or a plus would change its meaning.
 */
const row = (page: Page, name: string) => lastButton(page, new RegExp(`^${name}`))

async function fromMenu(page: Page, entry: string): Promise<void> {
  await page.getByRole('banner').getByRole('button', { name: 'Options' }).click()
  await topDialog(page).getByRole('button', { name: entry }).click()
}

/**
 * Works only for forms that lead back to the plain list. The pattern ends right after "assets", so
 * neither a detail address nor a list with a query counts as having arrived. It returns once the
 * detail screen shows the name as its heading, which makes the address fit to be noted.
 */
async function saveAndOpen(page: Page, name: string): Promise<void> {
  await lastButton(page, 'Save').click()
  await page.waitForURL(/#!\/assets$/)
  await row(page, name).click()
  await expect(page.getByRole('heading', { name })).toBeVisible()
}

test('an asset is created with custom fields, copied and replaced', async ({ page }) => {
  await logIn(page, 'technician', '/assets')
  await expect(row(page, 'Boiler 1')).toBeVisible()
  await expectAccessible(page)
  await page.goto('/#!/assets/create/1')
  await field(page, /^Name/).fill('Spare boiler')
  await lastButton(page, /^Asset type/).click()
  await row(page, 'Building services').click()
  await row(page, 'Boiler').click()
  // This field belongs to the chosen type, so it can be filled only after "Boiler" has been
  // picked.
  await expect(field(page, /^Power in kW/)).toBeVisible()
  // Saved too early on purpose: both missing values have to be named at once, and the form has to
  // stay open for the steps below.
  await lastButton(page, 'Save').click()
  await expect(page.getByText('Power in kW is required')).toBeVisible()
  await expect(page.getByText('Status is required')).toBeVisible()
  await expectAccessible(page)

  await lastButton(page, 'In stock').click()
  // Typed with a decimal comma, shown with a point: "17,5" comes back as 17.5, and "4200,5" below
  // as 4,200.50.
  await field(page, /^Power in kW/).fill('17,5')
  await row(page, 'Purchase and life cycle').click()
  await field(page, /^Purchase cost/).fill('4200,5')
  await saveAndOpen(page, 'Spare boiler')
  await expect(page.getByText('17.5', { exact: true })).toBeVisible()
  await expectAccessible(page)
  // The address is kept because the copy made next opens a detail screen of its own, while the
  // replacement has to start from the first asset.
  const first = page.url()

  await fromMenu(page, 'Copy asset')
  await field(page, /^Name/).fill('Second spare')
  await expect(field(page, /^Power in kW/)).toHaveValue('17.5')
  await saveAndOpen(page, 'Second spare')
  await expect(page.getByText('4,200.50')).toBeVisible()

  await page.goto(first)
  await expect(page.getByRole('heading', { name: 'Spare boiler' })).toBeVisible()
  await fromMenu(page, 'Replace asset')
  await field(page, /^Name/).fill('Heat pump')
  await saveAndOpen(page, 'Heat pump')
  // A replacement takes over the power of 17.5 but not the purchase cost, whereas the copy above
  // has kept both.
  await expect(page.getByText('17.5', { exact: true })).toBeVisible()
  await expect(page.getByText('Purchase cost')).toBeHidden()
  await page.goto('/#!/assets?status=replaced')
  // A list of one pattern also demands exactly one row, so neither the copy nor the heat pump may
  // have the status "replaced".
  await expect(screenRows(page)).toHaveText([/^Spare boiler/])
})

test('the assets of one hotel are listed, and reported', async ({ page }) => {
  await logIn(page, 'manager', '/assets')
  await expect(row(page, 'Boiler 1')).toBeVisible()
  for (const tree of ['Asset type', 'Location']) {
    await button(page, 'Filter').click()
    await lastButton(page, new RegExp(`^${tree}`)).click()
    await row(page, 'Silberbucht Resort').click()
    await lastButton(page, 'Show results').click()
    await expect(button(page, 'Remove Silberbucht Resort')).toBeVisible()
    await expect(row(page, 'Boiler 1')).toBeHidden()
    await expect(row(page, 'Sauna heater')).toBeVisible()
    // Taking the filter away again gives the second round the same full list to start from.
    // Otherwise "Boiler 1" would be hidden before the next filter is even set.
    await button(page, 'Remove Silberbucht Resort').click()
    await expect(row(page, 'Boiler 1')).toBeVisible()
  }

  await fromMenu(page, 'Schedule report')
  await topDialog(page).getByText('Measurements').click()
  await expect(topDialog(page)).toContainText('Meter readings (spreadsheet)')
})

test('a refused reading stays on the form; a saved one is charted, with its warning', async ({ page }) => {
  await logIn(page, 'technician', '/assets/detail/111')
  await page.getByRole('button', { name: 'Add measurement' }).click()
  // Zero lies below the previous reading, so it is refused. The value and the address are checked
  // afterwards to show that nothing typed is lost.
  await field(page, /^Value/).fill('0')
  await expect(page.getByRole('button', { name: 'Change sign' })).toHaveCount(0)
  await lastButton(page, 'Save').click()
  await expect(page.getByText(/^The value is below the previous reading/)).toBeVisible()
  await expect(field(page, /^Value/)).toHaveValue('0')
  await expect(page).toHaveURL(/add\/measurement\/111/)

  // More than twice the previous reading only brings a warning: unlike the zero, this value is
  // saved and shows up in the table.
  await field(page, /^Value/).fill('2500,5')
  await lastButton(page, 'Save').click()
  await expect(page.getByText('The value is more than twice the previous reading.')).toBeVisible()
  await expect(page.getByText('2,500.5 m³')).toBeVisible()
  await expect(page.getByRole('table', { name: 'Measurements' })).toContainText(/2,?500\.5/)
  await expectAccessible(page)

  await page.getByRole('button', { name: 'Edit measurement' }).first().click()
  await field(page, /^Value/).fill('1100')
  await lastButton(page, 'Save').click()
  // Saving a changed reading takes a second button, "Edit", before the new value is shown.
  await lastButton(page, 'Edit').click()
  await expect(page.getByText('1,100.0 m³')).toBeVisible()
  await expect(page.getByText(/^Edited by Marek Novak/)).toBeVisible()
})

test('an import tells why a file is refused, and takes only the ticked rows, and those once', async ({
  page,
}) => {
  async function send(csv: string) {
    // Not awaited yet: the listener has to be in place before the click, or the chooser could open
    // unnoticed and the test would wait until it times out.
    const chooser = page.waitForEvent('filechooser')
    await lastButton(page, /^Upload file$/i).click()
    await (await chooser).setFiles({ name: 'assets.csv', mimeType: 'text/csv', buffer: Buffer.from(csv) })
    // The button for removing the file shows that the upload has been taken in, and only then does
    // "Next" make sense.
    await expect(lastButton(page, /^(Remove|Delete)/)).toBeVisible()
    await lastButton(page, 'Next').click()
  }
  await logIn(page, 'technician', '/assets')
  await expect(row(page, 'Boiler 1')).toBeVisible()
  await fromMenu(page, 'Import assets')
  await lastButton(page, 'Next').click()
  await send('Title\nSafe')
  await expect(page.getByText('The file has no column "Name".')).toBeVisible()
  await lastButton(page, 'OK').click()
  // The refused file has to go before another one can be sent through the same step.
  await lastButton(page, /^(Remove|Delete)/).click()

  // Four rows for four cases: a complete one, one with the name of an existing asset, one with a
  // type that does not come in, and one with a location that does not keep it out. Only the first
  // and the last are ticked, hence "Import 2 assets" below.
  await send(
    'Name;Type;Location;Last safety test\nFryer;Cooking;Kitchen;5.12.2026\nBoiler 1;Boiler;;\nPiano;Music;;\nCash box;Safe;Moon;',
  )
  await expect(topDialog(page).getByText('Cooking · Kitchen · Last safety test: 5.12.2026')).toBeVisible()
  await expectAccessible(page)
  // Closing asks first, and "Stay" must leave the ticked rows as they were.
  await lastButton(page, 'Close').click()
  await lastButton(page, 'Stay').click()
  await lastButton(page, 'Import 2 assets').click()
  // Set up before the confirming click, since it is the answer to that very request that gets
  // lost. The second click then repeats an import whose outcome the page never learned.
  await loseLine(page, 'assetManagement/save/assets')
  await lastButton(page, 'Import anyway').click()
  await hearOfLostAnswer(page)
  await lastButton(page, 'Import anyway').click()
  // The list must match in number and order. An asset imported twice would add a row, and "Piano"
  // stands in the name pattern so that it would be noticed if it had come in after all.
  await expect(page.getByRole('button', { name: /^(Fryer|Cash box|Piano|Boiler 1)/ })).toHaveText([
    /^Cash box/,
    /^Fryer/,
    /^Boiler 1/,
  ])
  await row(page, 'Fryer').click()
  await expect(page.getByText('05.12.2026')).toBeVisible()
})

test('a type is added, given a required field, moved and deleted', async ({ page }) => {
  await logIn(page, 'dispatcher', '/assets')
  await expect(row(page, 'Boiler 1')).toBeVisible()
  await fromMenu(page, 'Manage asset types')
  const open = (name: string) =>
    topDialog(page)
      .getByRole('button', { name: new RegExp(`^${name}`) })
      .click()
  await expect(page.getByRole('region', { name: 'Attribute library' })).toContainText('Power in kW')
  await open('Building services')
  await open('Add asset type')
  await field(page, /^Name/).fill('Generator')
  await lastButton(page, 'Save').click()
  await open('Generator')
  await expect(page.getByText('Appliance (inherited)')).toBeVisible()
  // There is no save button here: ticking the box sends the change at once. The request is
  // therefore listened for before the tick.
  const saved = page.waitForRequest((request) => request.method() === 'PATCH')
  await field(page, /^Power in kW/).check()
  // Compared as a whole, so the request may carry the changed flag and nothing else.
  expect((await saved).postDataJSON()).toEqual({ assetTypeCustomFieldData: { required: true } })
  await expect(field(page, /^Power in kW/)).toBeEnabled()
  await expect(field(page, /^Power in kW/)).toBeChecked()
  await expectAccessible(page)

  await open('Move asset type')
  await expect(lastButton(page, 'Move')).toBeDisabled()
  const alerts: string[] = []
  // Playwright dismisses a browser dialog by itself when nobody listens, and its text would be
  // lost. With a listener, the dialog has to be answered, or the click that caused it would hang.
  page.once('dialog', (alert) => {
    alerts.push(alert.message())
    void alert.accept()
  })
  // The type is chosen as its own parent, which the alert refuses. The move then goes on with
  // "Safety" from the same place.
  await open('Generator')
  await expect.poll(() => alerts).toEqual(['A list can not be child of itself'])
  await open('Safety')
  await lastButton(page, 'Move').click()
  await expect(page.getByRole('navigation', { name: 'Parent types' })).toContainText('Safety')

  await lastButton(page, 'Delete asset type').click()
  await lastButton(page, 'Delete').click()
  // After the deletion the member lands at the parent. That is "Safety", because the type was
  // moved there before.
  await expect(page.getByRole('heading', { name: 'Safety' })).toBeVisible()
  await expect(row(page, 'Generator')).toBeHidden()
})

test('an asset shows its work and repairs, and gets a smart tag that can be exported', async ({ page }) => {
  await logIn(page, 'manager', '/assets/detail/103')
  await lastButton(page, 'Add smart tag').click()
  await expect(page.getByRole('img', { name: 'QR code' })).toBeVisible()
  await page.getByRole('tab', { name: 'Tasks' }).click()
  await expect(page.getByRole('heading', { name: 'Test emergency call' })).toBeVisible()
  await page.getByRole('tab', { name: 'Repairs' }).click()
  await page.getByRole('combobox', { name: 'Period' }).selectOption('Overall')
  await page.getByRole('button', { name: /Guest lift stops below the floor/ }).click()
  await expect(topDialog(page).getByText(/^About two centimetres/)).toBeVisible()
  // Closes the repair's dialog, so that the options in the banner can be reached again.
  await page.keyboard.press('Escape')

  await fromMenu(page, 'Export smart tags')
  await field(page, /^Smart tag 1/).check()
  // Listened for on the whole context rather than the page, so that a request from a newly opened
  // tab counts too. The number before the final ".1" may be any.
  const sheet = page
    .context()
    .waitForEvent('request', (request) => /exportPDF\/1\/1\/1\/0\/0\/\d+\.1$/.test(request.url()))
  await lastButton(page, 'PDF').click()
  await sheet
})

test('editing keeps what was not touched, and a repair order starts from the asset', async ({ page }) => {
  // Has to be in place before the login, which goes straight to the edit form and so starts this
  // read.
  const types = await holdNext(page, '**/assetManagement/getTypes')
  await logIn(page, 'manager', '/assets/edit/111')
  await expect(page.locator('.search-input', { hasText: 'Asset type' })).toContainText('Loading')
  await types.release()
  await field(page, /^Where exactly/).fill('Behind the door')
  await field(page, /^Counter type/).selectOption('Electricity')
  await saveAndOpen(page, 'Main water meter')
  // Only the addition "Behind the door" was typed. The location before it must have survived a
  // form that opened while its types were still loading.
  await expect(page.getByText('Back of house > Boiler room, Behind the door')).toBeVisible()
  await page.getByRole('tab', { name: 'Asset details' }).click()
  // The counter type was switched to electricity, so the reading now carries kWh, while the same
  // asset counts in m³ in the test of the readings above.
  await expect(page.getByText('410.0 kWh', { exact: true })).toBeVisible()
  await expect(page.getByRole('main').getByText('Marek Novak')).toBeVisible()

  // The asset's details are held back until the order has been sent. The location must be filled
  // in without them, and their late arrival must not disturb the order.
  const asset = await holdNext(page, '**/assetManagement/detail')
  await fromMenu(page, 'New repair order')
  await page.waitForURL(/repair\/create\/1/)
  await expect(lastButton(page, 'Remove Back of house > Boiler room')).toBeVisible()
  await lastButton(page, 'Type').click()
  // Accepts either role for the search field, whichever the dialog uses.
  await topDialog(page).getByRole('searchbox').or(topDialog(page).getByRole('combobox')).fill('Dripping')
  await topDialog(page).getByText('Dripping tap').first().click()
  await field(page, /^Title/).fill('Glass is cracked')
  await lastButton(page, 'Send').click()
  await asset.release()
  await page.waitForURL((address) => !address.hash.includes('/create/'))
  await page.goto('/#!/assets/detail/111')
  await page.getByRole('tab', { name: 'Repairs' }).click()
  await expect(page.getByRole('button', { name: /Glass is cracked/ })).toBeVisible()
})

test('statuses and data types that cannot be read say so, and come with another try', async ({ page }) => {
  // The answers succeed but hold no lists, so the failure lies in reading them and not in the
  // connection.
  await page.route(/\/(listConfiguration|listDataTypes)/, (route) => route.fulfill({ json: {} }))
  await logIn(page, 'dispatcher', '/assets')
  const notice = page.getByText('Could not load the status filter.')
  await expect(row(page, 'Boiler 1')).toBeVisible()
  await expect(notice).toBeVisible()
  await fromMenu(page, 'Manage asset types')
  await lastButton(page, 'Add asset type').click()
  await field(page, /^Name/).fill('Generator')
  await expect(topDialog(page).getByText('Could not load')).toBeVisible()

  await expect(button(topDialog(page), 'Try again')).toBeVisible()
  // Must come before the retry, which would otherwise get the same empty answers again.
  await page.unrouteAll()
  await tryFailedReadsAgain(page)
  await field(page, /^Data type/).selectOption({ label: 'Appliance' })
  // Trying again must not reset the form: the name typed before the retry is still there.
  await expect(field(page, /^Name/)).toHaveValue('Generator')
  await lastButton(page, 'Save').click()
  await expect(row(page, 'Generator')).toBeVisible()
  await button(topDialog(page), /^(Close|Back)$/).click()

  // The list behind the dialog has its statuses again as well, so its notice is gone and the
  // filter offers them.
  await expect(notice).toBeHidden()
  await button(page, 'Filter').click()
  await expect(topDialog(page)).toContainText('In use')
})
