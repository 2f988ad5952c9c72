/*
 * Works through checklists in the gallery's `ChecklistViews`: answering without a network,
 * answering with a photo, writing a list in a dialog and linking tags for a walk. `openChecklist`
 * logs in and waits for the view before each test acts. Where the camera, the code scanner or NFC
 * is needed, `attachPhone` supplies a fake phone, attached before the app loads, and the test
 * plays its part after the page has asked for it.
 */
import type { Page } from '@playwright/test'
import { attachPhone } from './support/phone/fakePhone'
import { expect, expectAccessible, logIn, test } from './support/test'

test.use({ client: 'gallery' })

/**
 * Waits for the first checklist before it chooses another, as the choice needs the loaded view.
 * Without `item` the view stays as it opens.
 */
async function openChecklist(page: Page, login: string, item?: string): Promise<void> {
  await logIn(page, login, '/gallery/ChecklistViews')
  await expect(page.getByRole('checkbox', { name: 'Shut off the water' })).toBeVisible()
  if (item) await page.getByLabel('Item').selectOption({ label: item })
}

/**
 * `exact` keeps short names such as "Save" or "Cause" from also matching longer ones that contain
 * them.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

test('answers given without network show at once and reach the server when it returns', async ({
  page,
  context,
  phoneOf,
}) => {
  await openChecklist(page, 'technician')
  await context.setOffline(true)
  await page.getByRole('checkbox', { name: 'Shut off the water' }).tap()
  await page.getByRole('textbox', { name: 'Replace the worn part' }).fill('New cartridge')
  await page.keyboard.press('Enter')
  await button(page, 'Cause').tap()
  await page.getByRole('dialog').getByText('Worn seal').tap()
  await button(page, 'Options for Leave the bathroom clean and dry').tap()
  await button(page, 'Problem').tap()
  // Saved without a reason on purpose: the dialog stays open and marks its field as invalid, and
  // saving works after the reason is filled in.
  await button(page, 'Save').tap()
  await expect(page.getByRole('dialog').getByRole('textbox')).toHaveAttribute('aria-invalid', 'true')
  await page.getByRole('dialog').getByRole('textbox').fill('The guest is in')
  await button(page, 'Save').tap()

  await expect(page.getByText('4/5')).toBeVisible()
  // One mark for each answer given above: the tick, the text, the cause and the reported problem.
  // They also make up the 4 in "4/5".
  await expect(page.getByText('Not saved yet', { exact: true })).toHaveCount(4)
  await expectAccessible(page)
  await context.setOffline(false)
  // The second phone is opened after this has gone, because it can show only what has reached the
  // server.
  await expect(button(page, 'Retry sending')).toBeHidden()

  const manager = await phoneOf('manager')
  await manager.goto('/#!/gallery/ChecklistViews')
  await expect(manager.getByText('4/5')).toBeVisible()
  await expect(manager.getByText('The guest is in')).toBeVisible()
  await expect(manager.getByRole('textbox', { name: 'Replace the worn part' })).toHaveValue('New cartridge')
})

test('a photo ticks its quest off and stays with the answer', async ({ page }) => {
  const phone = await attachPhone(page)
  await openChecklist(page, 'technician')
  await button(page, 'Options for Shut off the water').tap()
  await button(page, 'Add attachment').tap()
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /photo|camera/i })
    .first()
    .tap()
  await phone.takePicture({ name: 'valve.jpg', mimeType: 'image/jpeg', content: 'picture' })
  // Nobody tapped the checkbox, so the tick comes from the photo alone.
  await expect(page.getByRole('checkbox', { name: 'Shut off the water' })).toBeChecked()
  await expect(page.getByText('valve.jpg')).toBeVisible()
})

test('a checklist is written, pasted, dragged into order and saved in its dialog', async ({ page }) => {
  await openChecklist(page, 'manager')
  await button(page, 'New in a dialog').tap()
  await button(page, 'Save').tap()
  await expect(page.getByText('Please add a task or remove the checklist.')).toBeVisible()

  const rows = page.getByRole('dialog').getByRole('textbox')
  await rows.first().focus()
  // A real paste would need the system's clipboard, so the event is built by hand. The two lines
  // become the rows "Doors" and "Lights", with an empty row after them that takes "Safe". Tab then
  // leads to a fourth row, index 3.
  await rows.first().evaluate((field) => {
    const clipboardData = new DataTransfer()
    clipboardData.setData('text/plain', 'Doors\nLights')
    field.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  })
  await expect(page.getByText('Please add a task or remove the checklist.')).toBeHidden()
  await rows.last().fill('Safe')
  await page.keyboard.press('Tab')
  await expect(rows.nth(3)).toBeFocused()
  await page.keyboard.type('Keys')

  await page.locator('.drag-handle').first().hover()
  await page.mouse.down()
  // The place is measured after the button is pressed, with the rows as they then lie. Moving in
  // ten steps sends a series of pointer events, as a finger would, instead of a single jump.
  const second = await rows.nth(1).boundingBox()
  await page.mouse.move(40, (second?.y ?? 0) + 40, { steps: 10 })
  // The rows have to change places during the drag already, before the mouse is let go.
  await expect(rows.first()).toHaveText('Lights')
  await page.mouse.up()
  await expect(rows).toHaveText(['Lights', 'Doors', 'Safe', 'Keys'])
  await expect(page.getByRole('textbox', { name: 'Subtask 1' })).toHaveText('Lights')
  await expectAccessible(page)

  await button(page, 'Save').tap()
  await expect(page.getByText('Saved with 4 entries')).toBeVisible()
})

test('the tags of a walk are set up by QR code and NFC, and a cancelled scan unbinds nothing', async ({
  page,
}) => {
  const phone = await attachPhone(page)
  await openChecklist(page, 'manager', 'Fire safety walk')
  await button(page, 'Start setup').tap()
  const linked = page.getByText('Tag linked')

  await button(page, 'Scan QR code').first().tap()
  await phone.scanCode('https://tag.vessup.example/panel')
  await expect(linked).toHaveCount(1)
  // A second scan is begun and cancelled. The count then goes from 1 to 2 with the next tag, so
  // the cancelled scan neither took the first link away nor used up a step.
  await button(page, 'Scan QR code').first().tap()
  await phone.cancelScan()
  await phone.touchTag([1, 2, 3])
  await expect(linked).toHaveCount(2)
  await expectAccessible(page)
  await phone.touchTag([4, 5, 6])
  await expect(page.getByText('Tag setup completed')).toBeVisible()
})
