/*
 * Has two phones of the manager open the same sheet, make one change each and save one after the
 * other, then reopens the sheet and looks for both changes. A sheet with fewer than two changes
 * gets no test.
 */
import { formOf, isSaved, openSheet, saveSheet, sheets } from '../support/sheets'
import { logIn, test } from '../support/test'

for (const sheet of sheets) {
  const [first, second] = sheet.changes
  if (!second) continue
  test(`two members change ${sheet.name}, and both changes stay`, async ({ page, server, phoneOf }) => {
    const other = await phoneOf('manager')
    await logIn(page, 'manager')
    await openSheet(page, server.demo, sheet)
    await openSheet(other, server.demo, sheet)
    await first.make(formOf(page, sheet))
    await second.make(formOf(other, sheet))
    // The phone that saves second still has the form it loaded before the first save.
    for (const phone of [other, page]) {
      await saveSheet(phone, sheet)
      await isSaved(phone, sheet)
    }
    await openSheet(page, server.demo, sheet)
    for (const { isMade } of [first, second]) await isMade(formOf(page, sheet))
  })
}
