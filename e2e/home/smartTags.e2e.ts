/*
 * Follows tags through their life: opening what they lead to, being assigned and reset, and being
 * written singly, in bulk or from a printed code. Reading goes through the fake phone or host,
 * while writing is a SCAN_NFC request that the test answers or fails by hand. The codes count up
 * from the server's starting point, so the expected numbers depend on how many tags a test has
 * used before.
 */
import { assetsOf } from '../../demo-server/assets/seed'
import { button, screenTitle } from '../support/locators'
import { attachHost } from '../support/phone/fakeHost'
import { attachPhone } from '../support/phone/fakePhone'
import { expect, expectAccessible, logIn, test } from '../support/test'

/**
 * The request expected for one written tag: writing('tag109') asks for the address ending in
 * /tag109 and for the tag to be locked afterwards.
 */
const writing = (code: string) => ({
  type: 'writeTag',
  data: { url: `https://tag.vessup.example/${code}`, makeReadOnly: true },
})

test('a scanned code opens its room, and a touched tag its asset', async ({ page }) => {
  const phone = await attachPhone(page)
  await logIn(page, 'technician')
  await button(page, 'Scan QR').click()
  await phone.scanCode('https://tag.vessup.example/lifts')
  await expect(screenTitle(page)).toHaveText('Lifts')
  await expect(button(page, /Guest lift stops below the floor/)).toBeVisible()
  await expect(button(page, 'Edit')).toBeHidden()
  await expectAccessible(page)

  await phone.touchTag([1, 2, 3], 'tag.vessup.example/boiler1')
  await page.getByRole('link', { name: /Boiler 1/ }).click()
  await expect(page).toHaveURL(/#!\/assets\/detail\/101$/)

  await phone.touchTag([1, 2, 4], 'tag.vessup.example/room204')
  await button(page, 'New entry').click()
  await button(page, 'Repair order').click()
  // The room travels from the tag into the form as locationID=1204, so the user need not pick it
  // again.
  await expect(page).toHaveURL(/#!\/repair\/create\/1\/REPAIR\?locationID=1204$/)
  await expect(page.getByRole('main').getByText('Room 204').first()).toBeVisible()
})

test('an unassigned tag is assigned, linked and reset', async ({ page, server, phoneOf }) => {
  const route = '/mobileTag/vessup/code/fresh'
  const boiler = assetsOf(server.demo).assets.find(({ name }) => name === 'Boiler 2')
  // Set before the login, so the manager's list already shows the asset as replaced. The condition
  // only satisfies the type of find; without the asset, the link step below would fail.
  if (boiler) boiler.status = ['replaced']
  await logIn(page, 'manager', route)
  await expect(button(page, 'Silberbucht Resort')).toBeVisible()
  await button(page, 'Hotel Lindenkai').click()

  await page.getByRole('button', { name: /^Location/ }).click()
  await page.getByRole('dialog').getByRole('searchbox').fill('305')
  await page.getByRole('dialog').getByText('Room 305').first().click()
  await expect(screenTitle(page)).toHaveText('Room 305')
  await button(page, 'Link an asset').click()
  // Its successor may have the same name.
  await button(page.getByRole('dialog'), /^Boiler 2.*Replaced$/).click()
  await button(page, 'Link an article').click()
  await button(page, 'Hotel Lindenkai').click()
  await button(page, 'Maintenance').click()
  await button(page, 'Restarting the boiler').click()
  // The article is unlinked again, while the boiler stays for the technician to find.
  await button(page, 'Unlink Restarting the boiler').click()
  await expect(page.getByText('Restarting the boiler')).toBeHidden()
  await expectAccessible(page)

  const technician = await phoneOf('technician')
  // The very address that offered the manager an assignment now has to open the room.
  await technician.goto(`/#!${route}`)
  await expect(screenTitle(technician)).toHaveText('Room 305')
  await expect(technician.getByRole('link', { name: /Boiler 2.*Replaced/ })).toBeVisible()

  await button(page, 'Reset smartTag').click()
  await button(page, 'Delete').click()
  // The same reset tag reads differently by role: the manager is told that it can still be
  // assigned, the technician only that it leads nowhere.
  await expect(page.getByText('has not been assigned yet')).toBeVisible()
  await technician.reload()
  await expect(technician.getByText('leads nowhere yet')).toBeVisible()
})

test('a plain tag becomes a smart tag, on the second try with the same code', async ({ page }) => {
  const host = await attachHost(page)
  await logIn(page)
  // The server numbers tags as it meets them, and the touched one comes first.
  const known = page.waitForResponse('**/mobileTags/get')
  await host.touchTag([4, 160], undefined, { isWritable: true, canMakeReadOnly: true })
  await known
  await button(page, 'Create a new smartTag').click()
  const first = await host.nextRequest('SCAN_NFC')
  await first.fail('Tag was lost')
  await expect(page.getByText('could not be written')).toBeVisible()

  await button(page, 'Create a new smartTag').click()
  const second = await host.nextRequest('SCAN_NFC')
  // The touched tag has taken tag108, so the new one gets tag109. The failed write must not use
  // that code up, or the second request would ask for tag110.
  expect([first.payload, second.payload]).toEqual([writing('tag109'), writing('tag109')])
  await second.answer()
  await expect(page.getByText('has not been assigned yet')).toBeVisible()
  await expect(button(page, 'Create a new smartTag')).toBeHidden()
})

test('tags are created in bulk until a write fails, and not at all without a writer', async ({
  page,
  phoneOf,
}) => {
  const host = await attachHost(page)
  await logIn(page, 'manager', '/mobileTagMultiCreate')
  await button(page, 'Hotel Lindenkai').click()
  // No tag was touched here, so the run begins with tag108. Each request comes only after the one
  // before it was answered.
  for (const code of ['tag108', 'tag109']) {
    const write = await host.nextRequest('SCAN_NFC')
    expect(write.payload).toEqual(writing(code))
    await write.answer()
  }
  // This third write carries tag110. Its failure ends the run and is left out of the count, hence
  // 2 tags written.
  await (await host.nextRequest('SCAN_NFC')).fail('Tag was lost')
  await expect(page.getByText('could not be written')).toBeVisible()
  await expect(page.getByText('2 tags written')).toBeVisible()
  // The next run begins with the tag that this one has left empty.
  await button(page, 'Hotel Lindenkai').click()
  expect((await host.nextRequest('SCAN_NFC')).payload).toEqual(writing('tag110'))

  // No host was attached to this second page, so it has nothing to write with.
  const browser = await phoneOf('manager')
  await browser.goto('/#!/mobileTagMultiCreate')
  await expect(browser.getByText('This device cannot write NFC tags.')).toBeVisible()
})

test('a printed code is copied onto a plain tag, which then opens its room', async ({ page }) => {
  const host = await attachHost(page)
  await logIn(page)
  // The undefined content makes this a plain tag, and the two flags let the app offer to write and
  // lock it.
  await host.touchTag([4, 160], undefined, { isWritable: true, canMakeReadOnly: true })
  await button(page, 'Copy from a QR code').click()
  await (await host.nextRequest('SCAN_QR')).answer({ type: 'QR_CODE', data: 'tag.vessup.example/room204' })
  const write = await host.nextRequest('SCAN_NFC')
  // The code is the printed one, not a new number, so both the print and the tag lead to the same
  // room.
  expect(write.payload).toEqual(writing('room204'))
  await write.answer()
  await expect(screenTitle(page)).toHaveText('Room 204')
})
