/*
 * Checks basic widgets on the gallery's pages, which the tests open through show. A loop makes one
 * test for each listed page, for accessibility and width. The tests after it use widgets as a
 * member would: a sheet, a question, a date dialog, foreign markup, and a layout that changes with
 * its content.
 */
import type { Page } from '@playwright/test'
import { button } from '../support/locators'
import { expect, expectAccessible, test } from '../support/test'

test.use({ client: 'gallery' })

async function show(page: Page, name: string): Promise<void> {
  await page.goto(`/#!/gallery/${name}`)
  await expect(page.locator('.gallery .app-card').first()).toBeVisible()
}

const pages = [
  'ButtonsAndLabels',
  'FormFields',
  'RowsAndSections',
  'LoadingStates',
  'LayoutWidgets',
  'SmallWidgets',
]

for (const name of pages) {
  test(`${name} is accessible and fits a narrow phone`, async ({ page }) => {
    await page.setViewportSize({ width: 320, height: 640 })
    await show(page, name)
    await expectAccessible(page)
    // Content that sticks out would raise scrollWidth above the 320 pixels of the viewport.
    expect(await page.locator('.gallery').evaluate((gallery) => gallery.scrollWidth)).toBe(320)
  })
}

test('a sheet asks before its input is lost, and hands over its result', async ({ page }) => {
  await show(page, 'DialogsAndToasts')
  await button(page, 'Bottom sheet').click()
  await page.getByLabel('Filter name').fill('Mine')

  const question = page.getByRole('dialog', { name: 'Discard the name?' })
  await page.mouse.click(10, 10)
  await expect(question).toBeVisible()
  // The first click outside the sheet raises the question. The second must not dismiss it, and
  // Escape then closes the question alone, so the sheet is still there with "Mine" in its field.
  await page.mouse.click(10, 10)
  await expect(question).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(question).toBeHidden()
  await expect(page.getByLabel('Filter name')).toHaveValue('Mine')

  // A toast stays usable above a dialog.
  await button(page, 'Check').click()
  await button(page, 'Clear').click()
  await expect(page.getByLabel('Filter name')).toHaveValue('')

  await page.getByLabel('Filter name').fill('Urgent')
  await button(page, 'Save').click()
  await expect(page.locator('dialog')).toHaveCount(0)
  await expect(page.getByText('Saved Urgent')).toBeVisible()
  // Focus has to return to the button that opened the sheet, or keyboard users would lose their
  // place.
  await expect(button(page, 'Bottom sheet')).toBeFocused()
})

test('a question reports its check box', async ({ page }) => {
  await show(page, 'DialogsAndToasts')
  await button(page, 'Question').click()
  await expect(page.locator('.confirmModal b')).toHaveText('laundry.example')
  await page.getByLabel('Do not ask again').check()
  await expectAccessible(page)
  await page.getByTestId('modalButton_ok').click()
  await expect(page.getByText('Never again')).toBeVisible()
})

test('the date dialog moves through short months and keeps the time of day', async ({ page }) => {
  await show(page, 'DialogsAndToasts')
  await button(page, 'Date').click()
  await button(page, 'Next').click()
  await button(page, 'Friday, 28 February 2031').click()
  await button(page, 'Confirm').click()
  // No time is entered in this test, so 14:30:00 has to be carried over from the value that the
  // dialog started with.
  await expect(page.getByText('28/02/2031, 14:30:00')).toBeVisible()

  await button(page, 'Date').click()
  await button(page, 'Clear').click()
  await expect(page.getByText('Cleared')).toBeVisible()
})

test("hostile markup neither runs nor covers the app's controls", async ({ page }) => {
  await show(page, 'MemberMarkup')
  await expect(page.getByText('Nothing here runs')).toBeVisible()
  await expect(page.locator('.prose').locator('[onerror], form, style')).toHaveCount(0)
  // A click waits until its target receives pointer events, so it would time out if the markup lay
  // over the link.
  await page.getByRole('link', { name: 'All pages' }).click()
  await expect(page.getByRole('heading', { name: 'Gallery' })).toBeVisible()
})

test('long content folds, and a width group follows its widest member', async ({ page }) => {
  await show(page, 'LayoutWidgets')
  await expect(button(page, 'show more')).toHaveCount(2)
  await button(page, 'show more').last().click()
  await expect(page.getByText('before they leave. show less')).toBeVisible()

  const widthOf = async (text: string) => (await page.getByText(text, { exact: true }).boundingBox())?.width
  // "Air" is far too short to fill 120 pixels by itself: a wider member of its group stretches it.
  // Once that one is removed, the width drops below 60 and equals that of "Clean", the widths
  // being shared still.
  expect(await widthOf('Air')).toBeGreaterThan(120)
  await button(page, 'Remove').first().click()
  await expect.poll(() => widthOf('Air')).toBeLessThan(60)
  expect(await widthOf('Air')).toBe(await widthOf('Clean'))
})
