/*
 * Checks the sheets that manage repair types, a tool's types, data types and templates, and the
 * page of drafts. Most tests enter through a list's Options menu and then work on the topmost
 * dialog, so it matters which sheet is open at each tap. What is set on a type is followed to
 * where it is used: in a subtype or in a new order on a second phone. Two tests fake one failed
 * answer to check that nothing is lost on the screen.
 */
import type { Page } from '@playwright/test'
import { button, topDialog } from '../support/locators'
import { pick, save, stored, titleField } from '../support/taskForm'
import { expect, expectAccessible, logIn, test } from '../support/test'

/**
 * A string matches any button whose name contains it, while a pattern can be stricter: /^Move$/
 * leaves out "Move type". The button is looked for in the topmost dialog only, so a sheet
 * underneath is out of reach until the one above has closed.
 */
const tap = (page: Page, name: string | RegExp) => topDialog(page).getByRole('button', { name }).click()

async function openMenu(page: Page) {
  // Until the list is there, the header still has the menu of the screen before.
  await expect(page.getByRole('main').getByRole('button', { name: /^Filter/ })).toBeVisible()
  await page.getByRole('banner').getByRole('button', { name: 'Options' }).click()
}

async function openFromMenu(page: Page, name: string) {
  await openMenu(page)
  await tap(page, name)
}

test('a repair type is added with a priority of its own, moved and deleted', async ({ page }) => {
  await logIn(page, 'manager', '/repair')
  await openFromMenu(page, 'Manage repair types')
  await tap(page, /^Plumbing/)
  await tap(page, 'Add subtype')
  await topDialog(page).getByRole('textbox', { name: 'Name' }).fill('Shower')
  // The switch gives the subtype a priority of its own, and the combobox of the same name is used
  // only after that.
  await topDialog(page).getByRole('switch', { name: 'Priority' }).click()
  await topDialog(page).getByRole('combobox', { name: 'Priority' }).selectOption({ label: 'High' })
  await expectAccessible(page)

  // The first save is answered with a failure and never reaches the server. The form has to keep
  // the typed name, and the second save goes through.
  await page.route('**/repairTypes/save', (route) => route.fulfill({ json: { success: false } }), {
    times: 1,
  })
  await tap(page, 'Save')
  await tap(page, /^OK$/)
  await expect(topDialog(page).getByRole('textbox', { name: 'Name' })).toHaveValue('Shower')
  await tap(page, 'Save')

  await tap(page, 'Shower')
  // The patterns are matched in order. Recipients is marked as coming from the parent type, while
  // the Priority pattern allows nothing but spaces around the word, so a value set here must not
  // carry that mark.
  await expect(topDialog(page).getByRole('term')).toContainText([
    /Recipients · From parent type/,
    /^\s*Priority\s*$/,
  ])
  await expect(topDialog(page).getByRole('definition')).toContainText(['Maintenance', 'High'])
  await expectAccessible(page)

  await tap(page, 'Options')
  await tap(page, 'Move type')
  // Choosing the type itself as its new parent is refused with a message, and the picker stays
  // open for the next choice.
  await tap(page, 'Shower')
  await expect(topDialog(page)).toContainText('child of itself')
  await tap(page, 'Electrical')
  await tap(page, /^Move$/)
  await expect(topDialog(page).getByRole('button', { name: 'Back to Electrical' })).toBeVisible()

  await tap(page, 'Options')
  await tap(page, 'Delete')
  await tap(page, /^Delete$/)
  // Deleting leads back to the parent, which is now Electrical because of the move.
  await expect(topDialog(page).getByRole('heading', { name: 'Electrical' })).toBeVisible()
  await expect(topDialog(page).getByRole('button', { name: 'Shower' })).toBeHidden()
})

test('a repair type hands its recipients, notifications and data type to a new order, which outlives it', async ({
  page,
  phoneOf,
  server,
}) => {
  await logIn(page, 'manager', '/repair')
  await openFromMenu(page, 'Manage repair types')
  await tap(page, /^Plumbing/)
  await tap(page, 'Add subtype')
  // The form is found by its title because the recipients picker opens above it, and topDialog
  // would then mean the picker.
  const form = page.getByRole('dialog', { name: 'Add subtype to Plumbing' })
  await form.getByRole('textbox', { name: 'Name' }).fill('Shower')
  await form.getByRole('switch', { name: 'Recipients' }).click()
  await tap(page, 'Recipients')
  await topDialog(page).getByRole('searchbox').fill('Marek Novak')
  await topDialog(page).getByText('Marek Novak', { exact: true }).first().click()
  await tap(page, /^Done/)
  await form.getByRole('switch', { name: 'Notifications' }).click()
  // Switches recipients off for comments. The new order must show them as not pressed, while the
  // untouched creator stays pressed.
  await button(form.getByRole('group', { name: 'About comments' }), 'Recipients').click()
  await form.getByRole('switch', { name: 'Data type' }).click()
  await form.getByRole('combobox', { name: 'Data type' }).selectOption({ label: 'Lift fault' })
  await tap(page, 'Save')
  await expect(topDialog(page).getByRole('button', { name: 'Shower' })).toBeVisible()

  // The manager's page stays on the type's sheet meanwhile, so the type can be deleted there once
  // the order is saved.
  const reception = await phoneOf('reception')
  await reception.goto('/#!/repair/create/1/REPAIR')
  await titleField(reception).waitFor()
  await pick(reception, 'Type', 'Shower')
  // This field comes with the data type "Lift fault", so its presence shows that the chosen type
  // handed that on.
  await expect(reception.getByLabel('Error code')).toBeVisible()
  await expect(reception.getByRole('main').getByText('Marek Novak')).toBeVisible()
  await button(reception.getByRole('main'), 'Notifications').click()
  const told = reception.getByRole('group', { name: 'On comments' })
  await expect(button(told, 'Recipients')).toHaveAttribute('aria-pressed', 'false')
  await expect(button(told, 'Creator')).toHaveAttribute('aria-pressed', 'true')

  await titleField(reception).fill('Hand shower drips')
  await reception.getByLabel('Error code').fill('E17')
  await reception.getByRole('radio', { name: 'Service' }).check()
  await save(reception)
  await tap(page, 'Shower')
  await tap(page, 'Options')
  await tap(page, 'Delete')
  await tap(page, /^Delete$/)
  await expect(topDialog(page).getByRole('button', { name: 'Shower' })).toBeHidden()
  // The order's id is known only to the server, so it is read from the store to build the address.
  const [order] = stored(server, 'Hand shower drips')
  await reception.goto(`/#!/repair/edit/${order?.taskID}/0/REPAIR`)
  // A change after the # does not load the document again, so the reload is what makes the phone
  // start afresh.
  await reception.reload()
  // Until the phone has heard that the type is gone, it also names the one above.
  await expect(reception.getByRole('main').getByText(/^(Plumbing > )?Shower$/)).toBeVisible()
  await titleField(reception).fill('Hand shower leaks')
  await save(reception)
  // Saving the edit must not drop the data field, although the type that brought it is deleted.
  await expect(reception.getByRole('main')).toContainText('E17')
})

test("a tool's type passes a field's value down", async ({ page }) => {
  await logIn(page, 'manager', '/tmTool/complaints')
  await openFromMenu(page, 'Manage types')
  await tap(page, /^Room/)
  await tap(page, 'Edit')
  await topDialog(page).getByRole('switch', { name: 'Compensation' }).click()
  // Typed key by key with a decimal comma, the amount is shown further down as 10.05.
  await topDialog(page).getByRole('textbox', { name: 'Compensation' }).pressSequentially('10,05')
  await tap(page, 'Save')
  // Noise was given no value in this test, so what it shows comes down from Room.
  await tap(page, 'Noise')
  await expect(topDialog(page).getByRole('definition').last()).toHaveText('10.05')
})

test('a custom field is defined and joins a data type', async ({ page }) => {
  await logIn(page, 'manager', '/repair')
  await openFromMenu(page, 'Manage data types')
  await topDialog(page).getByRole('tab', { name: 'Custom fields' }).click()
  await tap(page, 'New custom field')
  await topDialog(page).getByRole('textbox', { name: 'Name' }).fill('Floor')
  await topDialog(page).getByLabel('Field type').selectOption({ label: 'Drop-down list' })
  await topDialog(page).getByLabel('Option 1').fill('Ground')
  // One option is too few, so this save is refused and the form stays open for the second.
  await tap(page, 'Save')
  await expect(topDialog(page)).toContainText('at least two options')
  await expectAccessible(page)
  await topDialog(page).getByLabel('Option 2').fill('First')
  await tap(page, 'Save')

  await topDialog(page).getByRole('tab', { name: 'Data types' }).click()
  await tap(page, /^Lift fault/)
  await topDialog(page).getByRole('checkbox', { name: 'Floor' }).check()
  await tap(page, 'Save')
  await expect(topDialog(page).getByRole('listitem').first()).toContainText('Error code, Floor')
})

test('a member without the right is offered no editor', async ({ page }) => {
  await logIn(page, 'technician', '/repair')
  await openMenu(page)
  // The sheet must be seen to have its entries first, since an empty one would pass the check
  // below as well.
  await expect(topDialog(page)).toContainText('PDF')
  await expect(topDialog(page)).not.toContainText('Manage')
})

test('templates are searched and deleted', async ({ page }) => {
  await logIn(page, 'manager', '/tasks')
  await openFromMenu(page, 'Manage templates')
  await tap(page, 'Tasks')
  const rows = topDialog(page).getByRole('listitem')
  await expect(rows).toHaveText([/Count the linen/, /VIP arrival/, /beach/, /new colleague/])
  await expectAccessible(page)

  await topDialog(page).getByRole('searchbox').fill('linen')
  await page.keyboard.press('Enter')
  // With four rows there would be four Delete buttons and the tap would be ambiguous, so the
  // search has to have narrowed the list first.
  await expect(rows).toHaveCount(1)
  await tap(page, 'Delete')
  await tap(page, /^Delete$/)
  await expect(topDialog(page)).toContainText('No templates found')
})

test('a draft stays listed until its deletion has succeeded', async ({ page }) => {
  await logIn(page, 'manager', '/drafts')
  const rows = page.getByRole('main').getByRole('listitem')
  const remove = async () => {
    await rows.getByRole('button', { name: 'Delete draft' }).click()
    await tap(page, /^Delete$/)
  }
  await expect(rows).toHaveText([/Plan the staff summer party/])
  await expectAccessible(page)

  // The faked answer keeps the request from the server, so the draft still exists and its row must
  // stay. The second removal is answered by the server and empties the list.
  await page.route('**/templates/deleteDraft', (route) => route.fulfill({ json: { success: false } }), {
    times: 1,
  })
  await remove()
  await tap(page, /^OK$/)
  await expect(rows).toHaveCount(1)
  await remove()
  await expect(page.getByText('No drafts')).toBeVisible()
})
