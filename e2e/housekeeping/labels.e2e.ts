/*
 * Takes a label through its whole life in the dialog that manages labels, then checks who is
 * offered that dialog and what the editor sends for labels with a role. The first test is one
 * chain in which each step needs the label as the step before left it: Dog bed is saved, becomes
 * Pet bed, is deactivated and finally deleted. It judges by what the list and the reopened editor
 * show. The tests by role look at the body of the save request instead.
 */
import { button } from '../support/locators'
import { expect, expectAccessible, logIn, test } from '../support/test'
import { inDialog, sentTo } from '../support/works'

test('a label is created, edited, deactivated and deleted', async ({ page }) => {
  const editor = page.getByRole('dialog', { name: /^(Add|Edit) label/ })
  // The name is matched from its start, so Pet bed finds the label itself and not the button
  // called Options: Pet bed. It goes into the pattern unescaped, so it must not contain characters
  // with a special meaning there.
  const entry = (name: string) =>
    page.getByRole('dialog').getByRole('button', { name: new RegExp(`^${name}`) })
  // Finds the dialog by its question, as the editor or the list may be open beneath it with
  // buttons of similar names.
  const confirm = (text: string, name: string) =>
    page.locator('dialog', { hasText: text }).getByRole('button', { name, exact: true }).click()

  await logIn(page, 'manager', '/housekeeping/overview')
  await expect(page.getByRole('region', { name: 'Progress' })).toBeVisible()
  await button(page, 'Options').click()
  await inDialog(page, 'Manage labels').click()
  await expect(entry('Baby cot')).toBeVisible()
  // Means something only after Baby cot has appeared, which shows that the list is loaded.
  await expect(entry('Rush')).toBeHidden()

  await inDialog(page, 'Add label').click()
  // An empty label is refused with a message, and the editor stays open for the entries that
  // follow.
  await inDialog(page, 'Save').click()
  await expect(editor).toContainText('Please specify a name and a color for this label!')
  await editor.getByRole('textbox', { name: 'Name' }).fill('Dog bed')
  await editor.getByRole('switch', { name: 'Cleaning' }).check()
  // Typed with a decimal comma. The reopened editor below has to show it as 4.5, so the half
  // credit was neither lost nor read as 45.
  await editor.getByLabel('Credits: Stayover').fill('4,5')
  await expectAccessible(page)

  // The first save fails and the second goes through. Nothing is typed in between, so the editor
  // must have kept the entries.
  await page.route('**/labels/save', (route) => route.fulfill({ json: { success: false } }), { times: 1 })
  await inDialog(page, 'Save').click()
  await page.getByRole('button', { name: /^ok$/i }).click()
  await inDialog(page, 'Save').click()
  await expect(entry('Dog bed')).toContainText(/Manual activation.*Cleaning: /)

  await entry('Dog bed').click()
  await expect(editor.getByLabel('Credits: Stayover')).toHaveValue('4.5')
  await editor.getByRole('textbox', { name: 'Name' }).fill('Pet bed')
  await editor.getByRole('switch', { name: 'Periodic task' }).check()
  // The choice of 3 comes back in the list as a repetition every 3 days.
  await editor.getByRole('combobox', { name: 'Interval' }).selectOption('3')
  await inDialog(page, 'Add checklist').click()
  await editor.getByRole('button', { name: /^(Sub)?task$/i }).click()
  // Types into whatever has the focus, so the button above must have put it into the new task.
  await page.keyboard.type('Wash the blanket')
  await inDialog(page, 'Save').click()
  await expect(entry('Pet bed')).toContainText('Repeat every 3 Days')
  await entry('Pet bed').click()
  await expect(editor.getByText('Wash the blanket')).toBeVisible()
  await button(editor, 'Remove checklist').click()
  // Confirming takes the list out of the editor, and the save after it makes that last. Reopening
  // the label proves it, by the offer to add a checklist.
  await confirm('Are you sure, you want to remove the whole list?', 'Remove checklist')
  await inDialog(page, 'Save').click()
  // The editor has to be gone before the entry is tapped again, or the next checks could look at
  // the old one.
  await expect(editor).toBeHidden()
  await entry('Pet bed').click()
  await expect(button(editor, 'Add checklist')).toBeVisible()
  await editor.getByRole('button', { name: 'Close' }).click()

  await inDialog(page, 'Options: Pet bed').click()
  await inDialog(page, 'Deactivate').click()
  await confirm('Really deactivate this label?', 'Deactivate')
  // A deactivated label keeps its place in the list and is merely marked, while a deleted one
  // disappears.
  await expect(entry('Pet bed')).toContainText('Deactivated')
  await inDialog(page, 'Options: Pet bed').click()
  await inDialog(page, 'Delete').click()
  await confirm('Really delete this label?', 'Delete')
  await expect(entry('Pet bed')).toBeHidden()
  await inDialog(page, 'Close').click()
  await expect(page.getByRole('dialog')).toBeHidden()
})

test('an attendant is not offered the labels', async ({ page }) => {
  await logIn(page, 'attendant', '/housekeeping/overview')
  await expect(page.getByRole('heading', { name: 'Home', exact: true })).toBeHidden()
  // A menu of one action shows that action instead.
  await expect(button(page, 'Refresh')).toBeVisible()
  await expect(button(page, 'Options')).toBeHidden()
})

test.describe('by role', () => {
  test.use({ client: 'gallery' })

  test('a label sets the days of cleaning, and another its time of arrival', async ({ page }) => {
    const editor = page.getByRole('dialog', { name: 'Add label' })
    // Looks within a named group, since the same weekday may be offered in more than one.
    const chip = (group: string, name: string) => button(editor.getByRole('group', { name: group }), name)
    // Does what both roles have in common. Cleaning is matched exactly because other switches may
    // contain that word.
    const fill = async (role: string, name: string) => {
      await button(page, role).click()
      await editor.getByRole('textbox', { name: 'Name' }).fill(name)
      await editor.getByRole('switch', { name: 'Cleaning', exact: true }).check()
    }
    const save = () => sentTo(page, 'housekeeping/labels/save', () => button(editor, 'Save').click())
    await logIn(page, 'manager', '/gallery/LabelRoles')

    await fill('greenOption', 'Less is more')
    await chip('Not on these days', 'Sun').click()
    // Moves from leaving out certain days to naming the days of cleaning. The request has to say
    // cleanOnDays with Monday and Thursday, and no longer be about Sunday alone.
    await editor.getByRole('radio', { name: 'Weekdays' }).check()
    await chip('Clean on these days', 'Mon').click()
    await chip('Clean on these days', 'Thu').click()
    await editor.getByRole('switch', { name: 'Skip the first days' }).check()
    await editor.getByRole('combobox', { name: 'Interval' }).selectOption('4')
    await chip('Tasks on cleaning days', 'Linen change').click()
    await editor.getByRole('switch', { name: 'Activated by the PMS' }).check()
    await chip('PMS labels', 'VIP').click()
    await expectAccessible(page)
    // Compares just the fields named here. The chosen labels have to arrive as one number each,
    // whatever their value.
    expect(await save()).toMatchObject({
      role: 'greenOption',
      options: {
        intervalApplyType: 'cleanOnDays',
        cleaningDays: ['monday', 'thursday'],
        skipDays: true,
        skipCleaningStep: 4,
        cleaningDayLabels: [expect.any(Number)],
        activePMSLabels: [expect.any(Number)],
      },
    })
    // The next role opens an editor of the same name, so this one must have closed.
    await expect(editor).toBeHidden()

    await fill('earlyCheckin', 'Early bird')
    await editor.getByRole('switch', { name: 'By time of arrival (ETA)' }).check()
    await expectAccessible(page)
    // The test enters no times, so turning on the switch must be enough to send both limits as
    // numbers.
    expect(await save()).toMatchObject({ options: { etaStart: 420, etaEnd: 660 } })
    await expect(editor).toBeHidden()
  })
})
