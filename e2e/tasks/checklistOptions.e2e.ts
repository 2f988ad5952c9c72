/*
 * Checks the settings of checklist items and the ways to answer them. The first test builds a
 * checklist of mixed kinds in a task's edit form, reorders it through the menus, saves, and
 * compares the stored checklist with what was chosen. The second answers readings on an inspection
 * and follows them into the history. Both find their task in the server's store first, and in the
 * first test the item numbers depend on each step before.
 */
import { checklistOf } from '../../demo-server/checklists/store'
import { PLACE, roomID } from '../../demo-server/reference/locations'
import { REPAIR_TYPE } from '../../demo-server/reference/typeTrees'
import { button, field, topDialog } from '../support/locators'
import { pick, save, stored } from '../support/taskForm'
import { expect, expectAccessible, logIn, test } from '../support/test'

test('every kind of quest is set up in its own settings, and moved by its menu', async ({ page, server }) => {
  const task = stored(server, 'Read the water and power meters')[0]
  const editor = page.locator('.checklist-editor')
  // Waits until the menu has closed, so that the next tap does not land on a dialog that is still
  // on its way out.
  const choose = async (opener: string, action: string) => {
    await button(editor, opener).tap()
    await button(topDialog(page), action).tap()
    await expect(topDialog(page)).toHaveCount(0)
  }
  // The position counts through the whole list and not per kind, so the first added Checkpoint is
  // number 3 after two measurements. The settings are left open for the caller, who closes them
  // with the same button.
  const add = async (kind: string, position: number, text: string) => {
    await choose('Add...', kind)
    await editor.getByRole('textbox', { name: `${kind} ${position}` }).fill(text)
    await button(editor, `Settings of ${kind} ${position}`).tap()
  }
  await logIn(page, 'manager', `/tasks/edit/${task?.taskID}/${task?.dayID}/onlyMe`)

  await button(editor, 'Settings of Measurement 1').tap()
  await button(editor, 'Asset').tap()
  await topDialog(page).getByText('Main water meter').tap()
  await expect(topDialog(page)).toHaveCount(0)
  // Limits are kept as text: 900 typed here is compared with the string '900' below.
  await field(editor, 'Max').fill('900')
  await field(editor, 'Steps').selectOption('0.1')
  await button(editor, 'Settings of Measurement 1').tap()
  await expect(editor).toContainText('Main water meter')

  await add('Checkpoint', 3, 'Boiler')
  await pick(page, 'Location', 'Boiler room', editor)
  // This one choice sets two flags: tagRequired becomes true and nfcRequired false, since a QR tag
  // will do as well.
  await field(editor, 'Tag').selectOption('QR tag or NFC tag required')
  await button(editor, 'Settings of Checkpoint 3').tap()

  await add('Inspection', 4, 'Lamp works')
  await field(editor, 'Response').selectOption('OK / Not OK')
  // Asking for a repair order brings in the fields for its category and place. "Custom" then opens
  // the choice of a room, which is stored apart from the location option.
  await field(editor, 'Create entry if negative answer').selectOption('Repair order')
  await pick(page, 'Category', 'Light', editor)
  await field(editor, 'Location').selectOption('Custom')
  await pick(page, 'Select room', 'Room 204', editor)
  await button(editor, 'Settings of Inspection 4').tap()

  await add('Subtask', 5, 'Colour of the water')
  await field(editor, 'Response').selectOption('Dropdown')
  // A new dropdown comes with options of its own, Option B among them, so entering it again is
  // refused as a duplicate.
  await field(editor, 'Add option...').fill('Option B')
  await button(editor, 'Add').tap()
  await expect(editor).toContainText('You already entered this option!')
  await field(editor, 'Add option...').fill('Brown')
  await button(editor, 'Add').tap()
  await button(editor, 'Remove Option A').tap()
  // With Option A gone, Option B and Brown are left, and their remove buttons disappear: a
  // dropdown keeps at least two options.
  await expect(button(editor, 'Remove Brown')).toBeHidden()
  await expectAccessible(page)

  // The numbers shift with each step. Subtask 5 moves up to 4 and Inspection becomes 5; removing
  // Measurement 2 then makes them 3 and 4, and Checkpoint becomes 2. The subheading is added as
  // number 5, at the end.
  await choose('Options for Subtask 5', 'Move up')
  await choose('Options for Measurement 2', 'Remove')
  await choose('Options for Checkpoint 2', 'Add here: Subheading')
  await editor.getByRole('textbox', { name: 'Subheading 5' }).fill('Done')
  await field(editor, 'Complete in sequential order').check()
  await save(page)

  // The edit was for a single repeat, so the stored task is looked up again by its day.
  const saved = stored(server, 'Read the water and power meters').find(({ dayID }) => dayID === task?.dayID)
  // Arrays must match in length and order here, so a removed measurement that was still stored, or
  // a move that was lost, would fail the test.
  expect(checklistOf(server.demo, saved?.checklistID)).toMatchObject({
    fixedOrder: true,
    quests: [
      {
        questType: 'measurement',
        meta: { assetID: expect.any(Number), numberMax: '900', numberStep: '0.1' },
      },
      {
        questType: 'checkpoint',
        meta: { location: [{ ID: PLACE.boilerRoom }], nfcRequired: false, tagRequired: true },
      },
      { questType: 'quest', response: 'select', meta: { selectOptions: ['Option B', 'Brown'] } },
      {
        questType: 'status',
        meta: {
          statusOption: 'o/n',
          createEntry: 'repair',
          type: [{ ID: REPAIR_TYPE.light }],
          locationOption: 'custom',
          location: [{ ID: roomID(1, 204) }],
        },
      },
      { questType: 'headline' },
    ],
  })
})

test('a reading is typed, negated or slid, and every answer stands in the history', async ({
  page,
  server,
}) => {
  const task = stored(server, 'Kitchen hygiene inspection')[0]
  // Finds the whole row of an item, which holds its message, buttons and slider; the checkbox is
  // looked up by its own name.
  const quest = (name: string) => page.locator('.quest', { hasText: name })
  const checkbox = (name: string) => page.getByRole('checkbox', { name })
  await logIn(page, 'supervisor', `/tasks/detail/${task?.taskID}/${task?.dayID}`)

  const reading = quest('Freezer').getByRole('textbox')
  // 18 is above the limit of the freezer and is refused with a message. Changing the sign turns it
  // into -18, which the next Enter hands in.
  await reading.fill('18')
  await reading.press('Enter')
  await expect(quest('Freezer')).toContainText('The number is too big!')
  await button(quest('Freezer'), 'Change sign').tap()
  await expect(reading).toHaveValue('-18')
  await reading.press('Enter')
  await expect(checkbox('Freezer')).toBeChecked()
  // The first answer starts the work.
  await expect(button(page, 'Pause')).toBeVisible()
  // The slider needs no Enter: moving it answers the item and writes the same value into the text
  // field.
  await quest('Cold room').getByRole('slider').fill('4.5')
  await expect(checkbox('Cold room')).toBeChecked()
  await expect(quest('Cold room').getByRole('textbox')).toHaveValue('4.5')

  const options = button(page, 'Options for Dishwasher, final rinse')
  await options.tap()
  await button(topDialog(page), 'Not needed').tap()
  await field(page, 'Please enter a reason').fill('Out of order')
  await button(topDialog(page), 'Save').tap()
  await expect(topDialog(page)).toHaveCount(0)

  await options.tap()
  await button(topDialog(page), 'Show history').tap()
  const history = page.getByRole('dialog', { name: 'Response details' })
  // The s flag lets the dots run across line breaks, so the pattern checks the order of the
  // entries: the reason just given stands before the older "No response".
  await expect(history).toContainText(/Responses.*Ines Carvalho.*Out of order.*No response.*Helena Brandt/s)
  await expectAccessible(page)
  // The history can be switched to another item without being closed, and it shows the corrected
  // value rather than the refused 18.
  await field(history, 'Subtask').selectOption('Freezer')
  await expect(history).toContainText(/Ines Carvalho.*-18.*Done/s)
})
