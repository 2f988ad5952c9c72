/*
 * Changes nothing but the title of each kind of item and compares the stored item before and
 * after. The expected item is the old JSON with TITLE replaced, so a change to another field fails
 * the test, apart from those that the helper below leaves out. Kinds with drafts go the same way a
 * second time, through a saved draft.
 */
import { button } from '../support/locators'
import { save, titleField } from '../support/taskForm'
import { expect, logIn, test } from '../support/test'
import { TITLE, wholeItems } from '../support/wholeItems'

/** What says nothing is stored in several ways, and who has edited and read it changes with every edit. */
const write = (item: object) =>
  JSON.stringify(item, (key, value: unknown) =>
    /^(updateHistory|readTimes)$/.test(key) ? undefined : value || undefined,
  )

for (const { name, hasDrafts, add } of wholeItems) {
  test(`a new title for ${name} leaves everything else as it is`, async ({ page, server }) => {
    const { address, read } = add(server.demo)
    const before = write(read())
    await logIn(page, 'manager', address)
    const title = page.getByRole('textbox', { name: /^(Title|Name|Edit moment)/ })
    await title.fill('Corrected')
    await button(page, /^(Send|Save)$/).tap()
    await expect(title).toHaveCount(0)
    // Both texts are parsed again, so that the order of the keys does not count.
    expect(JSON.parse(write(read()))).toEqual(JSON.parse(before.replace(TITLE, 'Corrected')))
  })

  if (!hasDrafts) continue
  test(`so does one that was put off as a draft of ${name}`, async ({ page, server }) => {
    const { address, read } = add(server.demo)
    const before = write(read())
    // The clock is installed before the app loads, so that the app's timers run on it and 40
    // seconds can pass at once.
    await page.clock.install()
    await logIn(page, 'manager', address)
    await titleField(page).fill('Corrected')
    await page.clock.fastForward(40_000)
    await button(page, 'Back').click()
    await save(page, 'Save draft')

    await page.goto('/#!/drafts')
    await page.getByText('Corrected').click()
    await expect(page.getByText('This draft changes an existing entry.')).toBeVisible()
    await expect(titleField(page)).toHaveValue('Corrected')
    await save(page)
    await expect(page).toHaveURL(/\/detail\//)
    expect(JSON.parse(write(read()))).toEqual(JSON.parse(before.replace(TITLE, 'Corrected')))
  })
}
