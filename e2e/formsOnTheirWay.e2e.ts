/*
 * Checks what a form does between being sent and being answered: whether it takes input, where
 * leaving it leads, and whether its entry is stored once. Requests are held, aborted or failed on
 * purpose, so that the member's taps fall within that time. The tests then let the request or the
 * screen's code through, and look at both the address and the demo's store.
 */
import type { Page, Route } from '@playwright/test'
import { creations } from './support/creations'
import { holdNext } from './support/holdNext'
import { button, heading, itemRow, topDialog } from './support/locators'
import { tryFailedReadsAgain } from './support/retries'
import { addressIn } from './support/screens'
import { pick, stored, titleField } from './support/taskForm'
import { expect, logIn, test } from './support/test'

/** Types on where the member would, and not by the test's own reach into the field. */
async function typeOn(page: Page, field = titleField(page)): Promise<void> {
  // A locator's `fill` would wait for the field to become editable and so hide that it is blocked.
  // A raw tap at the middle of the box, such as x = 170 for a box at 20 that is 300 wide, does not
  // wait.
  const box = await field.last().boundingBox()
  if (!box) throw new Error('The field has gone')
  await page.touchscreen.tap(box.x + box.width / 2, box.y + box.height / 2)
  await page.keyboard.type('more')
}

for (const { name, login, address, endpoint, words, enter, send, isKept, isSaved } of creations) {
  test(`${name}: takes no input while it is being sent, and takes it again after a failure`, async ({
    page,
    server,
  }) => {
    await logIn(page, login, addressIn(server.demo, address))
    await enter?.(page)
    const request = await holdNext(page, `**/${endpoint}`)
    // Without `send`, the whole chain yields undefined and nothing is tapped here.
    await send?.(page).tap()
    await request.sent
    // If a creation has no `words`, undefined is passed and `typeOn` falls back to the title
    // field.
    await typeOn(page, words?.(page))
    await isKept(page)
    await request.release()
    await isSaved(page)
  })
}

async function openEdit(page: Page): Promise<void> {
  await button(page.getByRole('banner'), 'Options').tap()
  await button(page, 'Edit').tap()
  // Changes the title, so that leaving the form has something to lose and raises the dialog.
  await titleField(page).fill('Tap drips all night')
}

test('an edit that is left by the browser’s Back is not stepped back to', async ({ page }) => {
  await logIn(page, 'manager', '/repair')
  await itemRow(page, 'Tap drips').tap()
  await openEdit(page)
  await page.goBack()
  await button(topDialog(page), /^Discard|^Delete draft/).tap()
  await expect(heading(page, 'Tap drips')).toBeVisible()
  await button(page, 'Back').tap()
  // The pattern ends after `/repair` or at its query, so an address further down, such as that of
  // an entry, does not match.
  await expect(page).toHaveURL(/#!\/repair(\?|$)/)
})

test('a saved form says so while the next screen cannot be loaded, and leads on by itself', async ({
  page,
  server,
}) => {
  await logIn(page, 'manager', '/repair/create/1/REPAIR')
  await pick(page, 'Type', 'Toilet')
  await titleField(page).fill('The flush runs on')
  const code = '**/*DetailScreen*.js'
  // Only the code of the next screen is kept away. The save itself goes through, so the form has
  // to report success without being able to move on.
  await page.route(code, (route) => route.abort())
  await button(page, 'Send').tap()
  await expect(page.getByRole('status')).toContainText('Your changes have been saved.')

  await page.unroute(code)
  await tryFailedReadsAgain(page)
  await expect(heading(page, 'The flush runs on')).toBeVisible()
  // Trying the screen's code again must not send the form again.
  expect(stored(server, 'The flush runs on')).toHaveLength(1)
})

for (const [name, answer] of [
  ['is saved', (route: Route) => route.continue()],
  ['fails, and is tried again', (route: Route) => route.fulfill({ status: 500 })],
] as const) {
  test(`a form that is left while it is being sent ${name}`, async ({ page, server }) => {
    await logIn(page, 'manager', '/repair/create/1/REPAIR')
    await pick(page, 'Type', 'Toilet')
    await titleField(page).fill('The flush runs on')
    let letGo: () => void = () => undefined
    // The promise runs its function at once, so `letGo` already opens the gate when the route
    // below is set.
    const gate = new Promise<void>((resolve) => (letGo = resolve))
    // Applies to the first request only, so a second try goes to the server without the gate or
    // the failure.
    await page.route('**/tasks2/edit', (route) => gate.then(() => answer(route)), { times: 1 })
    await button(page, 'Send').tap()

    await button(page, 'Back').tap()
    await expect(topDialog(page)).toContainText('still being saved')
    await button(topDialog(page), 'Wait').tap()
    await expect(titleField(page)).toHaveValue('The flush runs on')
    // Only the part after the # changes, so the document lives on, and the held request with it.
    await page.goto('/#!/tasks')
    await button(topDialog(page), 'Leave').tap()
    await expect(page).toHaveURL(/#!\/tasks/)
    letGo()
    if (name.startsWith('fails')) await button(topDialog(page), 'Try again').tap()
    await expect(page.getByText('Saved', { exact: true })).toBeVisible()
    await expect(page).toHaveURL(/#!\/tasks/)
    // The 500 is given by the route without asking the server, so in that case the one stored
    // entry comes from the second try.
    expect(stored(server, 'The flush runs on')).toHaveLength(1)
  })
}
