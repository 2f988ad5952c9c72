/*
 * Has two phones of the manager open the same settings sheet before either saves, so that the
 * later save meets the earlier one. Where both set the same thing, the later must read the rival's
 * value before replacing it; where they change different things, both must stay. The sheets' own
 * `make`, `rival` and `isMade` supply the input and the check.
 */
import { button } from '../support/locators'
import { addressIn } from '../support/screens'
import { formOf, isSaved, openSheet, saveSheet, sheets } from '../support/sheets'
import { expect, logIn, test } from '../support/test'

for (const sheet of sheets) {
  const [first, second] = sheet.changes
  for (const { make, isMade, rival } of sheet.changes) {
    if (!rival) continue
    test(`“${rival.text}”, which a colleague has set in ${sheet.name}, is read before it is replaced`, async ({
      page,
      server,
      phoneOf,
    }) => {
      // It may be found by the very name that changes.
      const opened = { ...sheet, address: addressIn(server.demo, sheet.address) }
      const other = await phoneOf('manager')
      await logIn(page, 'manager')
      await openSheet(page, server.demo, opened)
      await openSheet(other, server.demo, opened)
      await make(formOf(page, sheet))
      await rival.make(formOf(other, sheet))
      await saveSheet(other, sheet)
      await isSaved(other, sheet)
      await saveSheet(page, sheet)
      const question = page.getByRole('dialog', { name: 'Overwrite this?' })
      await expect(question).toContainText('There was another response')
      // Commas are dropped on both sides, so that "a, b" and "a b" count as the same words.
      const withoutCommas = (text: string) => text.replaceAll(',', '')
      expect(withoutCommas(await question.innerText())).toContain(withoutCommas(rival.text))
      await button(question, 'Overwrite').tap()
      await isSaved(page, sheet)
      if (!isMade) return
      await openSheet(page, server.demo, opened)
      await isMade(formOf(page, sheet))
    })
  }

  // A sheet with a single change has nothing to combine.
  if (!second) continue
  test(`two members change ${sheet.name}, and both changes stay`, async ({ page, server, phoneOf }) => {
    const other = await phoneOf('manager')
    await logIn(page, 'manager')
    await openSheet(page, server.demo, sheet)
    await openSheet(other, server.demo, sheet)
    await first.make(formOf(page, sheet))
    await second.make(formOf(other, sheet))
    // The other phone saves first, so this page's save is the one made from an older state.
    for (const phone of [other, page]) {
      await saveSheet(phone, sheet)
      await isSaved(phone, sheet)
    }
    await openSheet(page, server.demo, sheet)
    for (const { isMade } of [first, second]) await isMade?.(formOf(page, sheet))
  })
}
