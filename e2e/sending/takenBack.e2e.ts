/*
 * Makes the changes of a sheet, loses the answer to saving them, then undoes them and saves again,
 * after which the sheet must read as before.
 */
import { whatItSays } from '../support/everyField'
import { hearOfLostAnswer, loseLine } from '../support/lostAnswer'
import { formOf, isSaved, openSheet, saveSheet, sheets } from '../support/sheets'
import { expect, logIn, test } from '../support/test'

for (const sheet of sheets)
  test(`${sheet.name}: a change that is taken back after a lost answer is not there`, async ({
    page,
    server,
  }) => {
    const form = formOf(page, sheet)
    await logIn(page, 'manager')
    await openSheet(page, server.demo, sheet)
    const before = await whatItSays(form)
    const undos: (() => Promise<unknown>)[] = []
    // `make` resolves to its own undo. With `unshift` the latest comes first: changes A and B are
    // taken back as B, then A.
    for (const { make } of sheet.changes) undos.unshift(await make(form))
    await loseLine(page, sheet.endpoint)
    await saveSheet(page, sheet)
    await hearOfLostAnswer(page, sheet.isAction ? 'done' : 'saved')
    for (const undo of undos) await undo()
    await saveSheet(page, sheet)
    await isSaved(page, sheet)
    await openSheet(page, server.demo, sheet)
    expect(await whatItSays(form)).toEqual(before)
  })
