/*
 * Drives the support form from a disabled button to a stored entry, then compares the demo
 * server's own inbox, so the last check rests on what arrived and not on the screen's word alone.
 */
import { supportInboxOf } from '../../demo-server/support/routes'
import { expect, expectAccessible, logIn, test } from '../support/test'

test('the feedback form sends with an attachment, also after a refusal', async ({ page, server }) => {
  await logIn(page)
  await page.getByRole('button', { name: 'Menu', exact: true }).click()
  await page.getByRole('button', { name: 'Support' }).click()
  const send = page.getByRole('button', { name: 'Send', exact: true })
  await expect(send).toBeDisabled()

  await page.getByLabel('Report error').check()
  await page.getByLabel('Please describe the error').fill('The list is empty')
  await page.getByLabel('Further details about the error').fill('Since this morning')
  // The wait is registered before the click, since the event fires during it and a later wait
  // could miss it.
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: 'Add attachment' }).click()
  const files = ['wrong.txt', 'log.txt'].map((name) => ({
    name,
    mimeType: 'text/plain',
    buffer: Buffer.from(name),
  }))
  await (await chooser).setFiles(files)
  await page.getByRole('button', { name: 'Remove wrong.txt' }).click()
  await expectAccessible(page)

  // Answers in the browser and only once, so the refused attempt never reaches the inbox and the
  // next one does.
  await page.route('**/feedback/submit', (route) => route.fulfill({ json: { success: false } }), { times: 1 })
  await send.click()
  await page.getByRole('dialog', { name: 'Action Failure' }).getByRole('button', { name: 'OK' }).click()

  // The inbox must hold exactly one entry, so a second click that sent again would fail the
  // comparison.
  await send.dblclick()
  await expect(page.getByText('Feedback sent.')).toBeVisible()
  await expect(send).toBeHidden()
  await page.waitForURL(/#!\/home/)
  expect(supportInboxOf(server.demo).feedback).toEqual([
    { type: 'error', t1: 'The list is empty', t2: 'Since this morning', attachments: ['log.txt'] },
  ])
})
