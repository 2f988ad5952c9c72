/*
 * Runs the gallery client with a fake phone attached and checks both directions between page and
 * phone: answers given through the fake must show in the page, and calls made by the page must be
 * found in the fake's record. Each test attaches the phone before it logs in, then acts on the
 * page. Calls that leave no visible sign are polled for, since they may come after the click has
 * returned.
 */
import { addFile } from '../../demo-server/files/store'
import { memberOf } from '../../demo-server/hotel/hotel'
import { rowButton } from '../support/locators'
import { attachPhone } from '../support/phone/fakePhone'
import { expect, logIn, test } from '../support/test'

test.use({ client: 'gallery' })

const facilities = '/gallery/PhoneFacilities'

test("the phone's dialogs and pickers reach the app", async ({ page }) => {
  const phone = await attachPhone(page)
  await logIn(page, 'manager', facilities)

  // The same row is used for several answers, so each outcome has to replace the one before. A
  // dialog answered without a button counts as 0. The date is picked at midnight and still shows
  // 09:30, so the time does not come from the picked value.
  const trials: [title: string, act: () => Promise<unknown>, outcome: string][] = [
    ['Ask a question', () => phone.answerDialog('Yes'), 'Button 2'],
    ['Ask a question', () => phone.answerDialog(), 'Button 0'],
    ['Pick from a list', () => phone.pick('Roof'), 'Roof'],
    ['Pick from a list', () => phone.pick('Cancel'), 'Nothing'],
    ['Pick a date', () => phone.pickDate('2030-02-28T00:00:00'), 'Feb 28 2030 09:30'],
  ]
  for (const [title, act, outcome] of trials) {
    await rowButton(page, title).click()
    await act()
    await expect(rowButton(page, title)).toContainText(outcome)
  }
})

test('an archive is saved to the downloads folder and opened', async ({ page, server }) => {
  const phone = await attachPhone(page)
  addFile(server.demo, { title: 'note.txt', mimeType: 'text/plain', content: 'Hello' })
  await logIn(page, 'manager', facilities)

  await rowButton(page, 'Save an archive').click()
  await expect(rowButton(page, 'Save an archive')).toContainText('Saved')
  // "UEsDB" is how a ZIP archive begins in Base64.
  expect(phone.callsTo('Filesystem.writeFile')).toMatchObject([
    { path: 'downloads/attachments.zip', data: expect.stringMatching(/^UEsDB/) },
  ])
  // toMatchObject compares the length of an array too, so a second opening would fail here.
  expect(phone.callsTo('FileOpener.openFile')).toMatchObject([{ mimeType: 'application/zip' }])
})

test('links in a text lead to the viewer and the player, and outside only after the warning', async ({
  page,
  server,
}) => {
  // Without the Dialog plugin the warning appears in the page itself, where its text, box and
  // button can be reached.
  const phone = await attachPhone(page, { without: ['Dialog'] })
  await logIn(page, 'manager', '/gallery/LinkedText')
  const manual = page.getByRole('link', { name: "the supplier's manual" })

  await manual.click()
  await expect(page.getByText('You are leaving quivora.example. Do you want to continue?')).toBeVisible()
  await page.getByLabel('Do not show again for https://supplier.example/manual').check()
  await page.getByRole('button', { name: 'Continue' }).click()
  await expect
    .poll(() => phone.callsTo('AppLauncher.openUrl'))
    .toEqual([{ url: 'https://supplier.example/manual' }])
  // The ticked box is kept on the member's record at the server, under the full address.
  await expect
    .poll(() => memberOf(server.demo, 1).record.externalLinkClickAllowedList)
    .toEqual(['https://supplier.example/manual'])

  // Followed, it would act in the reader's name.
  await expect(page.getByText('an old article')).toBeVisible()
  await expect(page.getByRole('link', { name: 'an old article' })).toHaveCount(0)

  await page.getByText('Play the tour').click()
  await expect
    .poll(() => phone.callsTo('FileViewer.previewMediaContentFromUrl'))
    .toEqual([{ url: `${server.url}uploads/f/2/tour.mp4` }])

  await page.getByRole('link', { name: 'floor plan' }).click()
  await expect
    .poll(() => phone.callsTo('FileViewer.openDocumentFromUrl'))
    .toEqual([{ url: `${server.url}/uploads/f/1/plan.pdf?title=Plan` }])
})
