/*
 * Tests how files get into forms, comments and drafts, and how they are downloaded, renamed,
 * deleted and viewed. The browser plays the member, while the tests reach into the demo server's
 * stores to add files or to clear the upload tickets, which is how a ticket expires here. Requests
 * are hung, aborted or held on purpose, and this is set up before the step that sends them. The
 * last tests replace the phone or the native host with a fake, which has to be attached before the
 * login.
 */
import type { Page } from '@playwright/test'
import { now } from '../../demo-server/clock'
import { addComment, threadOf } from '../../demo-server/comments/store'
import { imageSize } from '../../demo-server/files/imageSize'
import { addPicture, filesOf } from '../../demo-server/files/store'
import { USER, ZUB } from '../../demo-server/hotel/ids'
import { postsOf } from '../../demo-server/posts/store'
import { poolKeyOf } from '../../demo-server/posts/wire'
import type { DemoServer } from '../../demo-server/server'
import { addTask } from '../../demo-server/tasks/store'
import { createPool, ticketsOf } from '../../demo-server/uploads/pools'
import { sampleOf } from '../../demo-server/uploads/sampleItem'
import { creations } from '../support/creations'
import { endApp, offer } from '../support/endApp'
import { holdNext } from '../support/holdNext'
import { button, commentForm, topDialog } from '../support/locators'
import { hearOfLostAnswer, loseAnswer } from '../support/lostAnswer'
import { attachHost } from '../support/phone/fakeHost'
import { attachPhone } from '../support/phone/fakePhone'
import { item, moment, post, work } from '../support/screens'
import { attachFile, photo, pick, save, titleField } from '../support/taskForm'
import { expect, expectAccessible, logIn, test } from '../support/test'

const address = '/tasks/create/1'
const formOf = (page: Page) => page.locator('.upload-form')

/**
 * The task takes over the pool of the server's sample item, so the files need not be uploaded
 * first.
 */
async function openTaskWithFiles(page: Page, { demo }: DemoServer): Promise<void> {
  const { taskID, dayID } = addTask(demo, {
    zubID: ZUB.city,
    type: 'TODO',
    createrID: USER.manager,
    title: 'New pictures',
    attachementPoolID: sampleOf(demo).poolID,
  })
  await logIn(page, 'manager', `/tasks/detail/${taskID}/${dayID}`)
}

/** Moves one finger for each horizontal position. */
async function slideFingers(page: Page, from: number[], to: number[], y = 400): Promise<void> {
  const screen = await page.context().newCDPSession(page)
  // The index serves as the finger's id, which ties its start to its move. Both lists must
  // therefore name the fingers in the same order.
  const at = (places: number[]) => places.map((x, id) => ({ x, y, id }))
  await screen.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: at(from) })
  await screen.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: at(to) })
  await screen.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
}

async function chooseFiles(page: Page, ...names: string[]): Promise<void> {
  // The wait starts before the click, because an event that has already fired cannot be caught.
  const chooser = page.waitForEvent('filechooser')
  await button(page, 'Upload file').click()
  // Playwright expects the bytes under the name buffer, so content is taken out and put back
  // converted.
  const files = names.map(photo).map(({ content, ...file }) => ({ ...file, buffer: Buffer.from(content) }))
  await (await chooser).setFiles(files)
}

test('files are sent in turn, cancelled, sent again, cropped and saved', async ({ page, server }) => {
  await logIn(page, 'manager', address)
  const form = formOf(page)
  await titleField(page).fill('Tidy up')
  await pick(page, 'Recipients', 'Marek Novak')
  await attachFile(page, 'early.svg')
  // A handler that does nothing leaves the request open. The upload of stuck.svg hangs and the two
  // files behind it have to queue; later requests pass again, as the route works once.
  await page.route('**/attachement/add', () => undefined, { times: 1 })
  await chooseFiles(page, 'stuck.svg', 'waiting.svg', 'Küche.svg')
  await expect(form.getByRole('progressbar', { name: 'stuck.svg' })).toBeVisible()

  await button(page, 'Send').click()
  await button(page.getByRole('dialog', { name: 'Upload not completed' }), 'Wait').click()
  // Cancelling a file that still queues must not touch the one on its way.
  await button(form, 'Cancel waiting.svg').click()
  await expect(form.getByRole('progressbar', { name: 'stuck.svg' })).toBeVisible()

  // Cancelling stuck.svg makes Küche.svg the next to go, and this route lets exactly that request
  // fail. It must be in place before the click.
  await page.route('**/attachement/add', (route) => route.abort(), { times: 1 })
  await button(form, 'Cancel stuck.svg').click()
  await expect(form.getByRole('alert')).toHaveText('No Internet Connection (offline mode)')
  await expectAccessible(page)

  // The ticket expires, and takes the first file with it.
  ticketsOf(server.demo).clear()
  await button(form, 'Send Küche.svg again').click()
  await button(form, 'Crop Küche.svg').click()
  await button(page.getByRole('dialog'), 'Save').click()
  // The check repeats until the cropped picture has loaded.
  await expect(form.locator('img').first()).toHaveJSProperty('naturalWidth', 640)

  await save(page)
  await expect(page.locator('.attachment-row')).toHaveCount(0)
  await button(page, 'Show all').click()
  // early.svg must be in the task too, although the ticket it was first sent with is gone.
  await expect(page.locator('.attachment-row')).toHaveText(['Küche.svg', 'early.svg'])
})

/**
 * The pattern is bound at both ends, so a creation whose name merely contains one of these words
 * is not taken.
 */
const formsWithFiles = creations.filter(({ name }) =>
  /^an? (item|repair order|appointment|news post|idea|handover|article|moment|asset)$/.test(name),
)

for (const { name, login, address, enter, send } of formsWithFiles) {
  test(`the member hears that the photo of ${name} has gone with its ticket`, async ({ page, server }) => {
    await logIn(page, login, String(address))
    await enter?.(page)
    await attachFile(page, 'leak.svg', name === 'a moment' ? 'Photos' : undefined)
    // The photo is attached and its ticket gone, but the form has not been told; it finds out only
    // on sending.
    ticketsOf(server.demo).clear()
    // Playwright dismisses an alert by itself unless someone listens. This wait keeps it open, so
    // that its message can be read.
    const told = page.waitForEvent('dialog')
    await send?.(page).tap()
    const alert = await told
    expect(alert.message()).toBe('Some files are missing. Please add them again: leak.svg')
    await alert.accept()
  })
}

test('whoever has lost the app before it knew of their photo is asked to look', async ({ page }) => {
  await logIn(page, 'manager', '/tasks/create/1')
  await titleField(page).fill('Leak in the hall')
  await pick(page, 'Recipients', 'Sofia Marchetti')
  await attachFile(page, 'leak.svg')
  // The task is saved, but the app cannot load it afterwards and so never learns whether the photo
  // is in it.
  await page.route('**/tasks2/detail', (route) => route.abort())
  await save(page)
  await expect(page).toHaveURL(/\/tasks\/detail/)
  // Nothing is offered as long as the app is running. Only the page opened after its end asks the
  // member to look.
  await expect(offer(page)).toHaveCount(0)
  const next = await endApp(page)
  await next.goto('/')
  await expect(offer(next)).toContainText('leak.svg: Leak in the hall')
  await expect(offer(next)).toContainText('this may have been done')
})

for (const [host, address] of [
  ['a repair order', item('/repair/detail', 'Tap drips')],
  ['a news post', post('/news/detail', 'Fire drill on Thursday')],
  ['a moment', moment('/moments', 'Sunset')],
  ['an appointment', item('/calendar/detail', 'Fire safety training')],
  ['a room', work('housekeeping', '101')],
] as const) {
  test(`a member who has left ${host} hears that the photo of their comment has gone with its ticket`, async ({
    page,
    server,
  }) => {
    await logIn(page, 'manager', address(server.demo))
    await button(commentForm(page), 'Add attachment').tap()
    await attachFile(page, 'leak.svg', 'Photos')
    await commentForm(page).getByRole('textbox').fill('Ready for the guest')
    // The comment is held on its way, which leaves time to go elsewhere before the server has seen
    // it.
    const request = await holdNext(page, '**/comments/create')
    await button(commentForm(page), 'Comment').tap()
    await request.sent
    // A new hash moves within the running app, so the pending request and the code that waits for
    // its answer live on.
    await page.evaluate(() => (location.hash = '#!/home'))
    await button(topDialog(page), 'Leave').tap()
    await expect(commentForm(page)).toHaveCount(0)

    // The ticket goes while the comment is still held, so the server looks for the photo too late.
    ticketsOf(server.demo).clear()
    const told = page.waitForEvent('dialog')
    // The release is awaited only after the alert is accepted, since an open alert halts the
    // scripts of the page.
    const released = request.release()
    const alert = await told
    expect(alert.message()).toBe('Some files are missing. Please add them again: leak.svg')
    await alert.accept()
    await released
  })
}

// Each entry has other content in the same form that could be mistaken for the new photo. The
// first names no file to remove, so replaced is undefined there.
for (const [rest, address, replaced] of [
  ['the checklist of an edited repair order', item('/repair/edit', 'Tap drips', '/REPAIR')],
  ['the former photo of a repair order', item('/repair/edit', 'Tap drips', '/REPAIR'), 'Basin.svg'],
  [
    'the former photo of a handover',
    post('/handovers/edit', 'Front desk, early to late shift'),
    'The blue box.svg',
  ],
] as const) {
  test(`${rest} does not stand in for a photo that has gone`, async ({ page, server }) => {
    await logIn(page, 'manager', address(server.demo))
    if (replaced) await button(page, `Remove ${replaced}`).tap()
    await attachFile(page, 'leak.svg')
    ticketsOf(server.demo).clear()
    const told = page.waitForEvent('dialog')
    await button(page, 'Save').tap()
    const alert = await told
    expect(alert.message()).toContain('leak.svg')
    // The second alert may follow as soon as the first is closed, so the wait for it starts before
    // that. Without a removed file, next is undefined and the test ends with the first alert.
    const next = replaced && page.waitForEvent('dialog')
    await alert.accept()
    const last = await next
    // The removal was not carried out either, and the member has to hear of that as well.
    if (last) expect(last.message()).toContain(`still there. Please remove them again: ${replaced}`)
    await last?.accept()
  })
}

// Of the forms above, this keeps the item, the news post and the article.
for (const { name, login, address, enter, title = '' } of formsWithFiles.filter(({ name }) =>
  /item|news post|article/.test(name),
)) {
  test(`the draft of ${name} has its photo, also if the ticket has expired`, async ({ page, server }) => {
    await logIn(page, login, String(address))
    await enter?.(page)
    await attachFile(page, 'leak.svg')
    // The ticket is cleared before the draft is saved, so the draft cannot rely on the upload made
    // under it.
    ticketsOf(server.demo).clear()
    await button(page, 'Back').tap()
    await button(topDialog(page), 'Save draft').tap()
    await expect(titleField(page)).toBeHidden()

    await page.goto('/#!/drafts')
    await page.getByText(title).first().tap()
    await expect(titleField(page)).toHaveValue(title)
    await expect(formOf(page)).toContainText('leak.svg')
  })
}

test('the pictures of a post and of its comments are saved, several as an archive', async ({
  page,
  server: { demo },
}) => {
  const party = postsOf(demo).find(({ title }) => title.startsWith('What shall we do'))
  if (!party) throw new Error('The demo has no such post')
  // Each call makes a new pool with one picture for each title.
  const picturesOf = (...titles: string[]) =>
    createPool(
      demo,
      titles.map((title) => addPicture(demo, title)),
    )
  const thread = threadOf(demo, poolKeyOf(party))
  const written = { createrID: USER.technician, createTime: now() }
  addComment(demo, thread, {
    ...written,
    text: '<p>Last year</p>',
    filePoolID: picturesOf('Lake', 'Pier'),
  })
  // Three pictures are now spread over two comments. The archive of the comments has to gather
  // them across both pools.
  addComment(demo, thread, { ...written, text: '<p>And this</p>', filePoolID: picturesOf('Fire') })
  await logIn(page, 'manager', `/news/detail/${party.ID}`)

  // The post and its comments each have their own button, so the same steps run once within each.
  for (const place of [page.locator('.item-content'), page.getByRole('region', { name: 'Comments' })]) {
    await button(place, 'Select attachments').click()
    const archive = page.waitForEvent('download')
    await button(topDialog(page), 'Download all').click()
    expect((await archive).suggestedFilename()).toBe('attachments.zip')
    await button(topDialog(page), 'Close').click()
  }

  await button(page, 'Fire.svg').click()
  // As a download: opened in the browser, a drawing could run scripts.
  const saved = page.context().waitForEvent('request', (request) => request.isNavigationRequest())
  await button(topDialog(page), 'Download').click()
  // The address must contain "Fire" and must not contain "noDownload" anywhere; the lookahead at
  // the start checks the whole of it. It is decoded first, so that escaped characters do not hide
  // either word.
  expect(decodeURIComponent((await saved).url())).toMatch(/^(?!.*noDownload).*Fire/)
})

test('attachments are sorted, renamed, zipped and deleted for good', async ({ page, server }) => {
  await openTaskWithFiles(page, server)
  const list = page.locator('.attachment-list')
  const rows = list.locator('.attachment-row')
  // A locator is resolved anew at each use, so this one stands for whichever dialog is on top at
  // that moment.
  const sheet = topDialog(page)

  await button(list, 'Show all').click()
  await button(list, 'Sort').click()
  await sheet.getByText('Alphabetically A-Z').click()
  // Numbers in names count as numbers: Room 2 comes before Room 10, while a comparison by
  // character would put the 1 first.
  await expect(rows).toHaveText([
    'Bathroom.svg',
    'Minibar.stock.csv',
    'Room 2.svg',
    'Room 10.svg',
    'Terrace.svg',
  ])

  // The browser takes a moment to hold requests back, and Enter comes at once.
  await loseAnswer(page, 'attachements/rename')
  // The field leaves out the last extension only: Minibar.stock.csv is edited as Minibar.stock,
  // and Drinks becomes Drinks.csv.
  await button(list, 'Rename Minibar.stock.csv').click()
  await expect(page.getByLabel('Name', { exact: true })).toHaveValue('Minibar.stock')
  await page.getByLabel('Name', { exact: true }).fill('Drinks')
  await page.keyboard.press('Enter')
  await hearOfLostAnswer(page)
  // The server has renamed the file although its answer was lost, so the list must show the new
  // name, and once. The field is still open, and the next name goes straight into it.
  await expect(button(list, 'Rename Drinks.csv')).toHaveCount(1)
  await page.getByLabel('Name', { exact: true }).fill('Aperitifs')
  await page.keyboard.press('Enter')
  // The chosen order still holds after renaming: Aperitifs.csv moves ahead of Bathroom.svg.
  await expect(rows.first()).toHaveText('Aperitifs.csv')

  await button(list, 'Select attachments').click()
  const download = page.waitForEvent('download')
  await button(sheet, 'Download all').click()
  expect((await download).suggestedFilename()).toBe('attachments.zip')

  await sheet.getByLabel('Room 2.svg').check()
  await sheet.getByLabel('Bathroom.svg').check()
  await button(sheet, 'Delete').click()
  await button(page.getByRole('dialog', { name: 'Delete 2 attachments?' }), 'Delete').click()
  await expect(rows).toHaveText(['Aperitifs.csv', 'Room 10.svg', 'Terrace.svg'])
  await expect(button(page.locator('.media-tiles'), 'Room 2.svg')).toBeHidden()
  // The reload shows that the files are gone from the server and not just from the screen.
  await page.reload()
  await button(list, 'Show all').click()
  await expect(rows).toHaveText(['Aperitifs.csv', 'Room 10.svg', 'Terrace.svg'])
})

test('the viewer follows swipes and pinches', async ({ page, server }) => {
  await openTaskWithFiles(page, server)
  await button(page.locator('.media-tiles'), 'Room 10.svg').click()
  const viewer = page.getByRole('dialog')
  await expect(viewer.getByRole('img', { name: 'Room 10.svg' })).toHaveJSProperty('naturalWidth', 800)
  await expectAccessible(page)

  // One finger moves 240 pixels to the right and brings up the last of four pictures. The sample
  // files are five, but one of them is a table.
  await slideFingers(page, [60], [300])
  await expect(viewer).toContainText('4 / 4')
  // The fingers start 80 pixels apart and end 240 apart, and 240 / 80 gives the scale of 3.
  await slideFingers(page, [150, 230], [70, 310])
  await expect(viewer.locator('.current')).toHaveAttribute('style', /scale\(3\)/)
  await button(viewer, 'Zoom out').click()
  // The same pinch backwards, begun at normal size, closes the viewer.
  await slideFingers(page, [70, 310], [150, 230])
  await expect(viewer).toBeHidden()
})

/** A photo that lies on its side, as phones save those that are taken upright. */
async function takeLyingPhoto(page: Page): Promise<Buffer> {
  const text = await page.evaluate(() => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 400, height: 200 })
    const context = canvas.getContext('2d')
    // Bars three pixels wide start at changing heights, at 0, 148 and 96 for the first three. So
    // many hard edges at full quality make a large file, which the check for a smaller one relies
    // on.
    for (let x = 0; x < 400; x += 4) context?.fillRect(x, (x * 37) % 200, 3, 90)
    return canvas.toDataURL('image/jpeg', 1)
  })
  // Everything up to the comma is the head of the data URL; the base64 text follows it.
  const photo = Buffer.from(text.replace(/^.*,/, ''), 'base64')
  const orientation = '4d4d002a00000008000101120003000000010006000000000000'
  const exif = Buffer.from(`ffe10022457869660000${orientation}`, 'hex')
  // A JPEG begins with a two-byte marker. The EXIF block has to come right after it, and the rest
  // of the photo follows unchanged.
  return Buffer.concat([photo.subarray(0, 2), exif, photo.subarray(2)])
}

test("photos of the phone's library go out smaller and upright, and anything else as it is", async ({
  page,
  server,
}) => {
  await attachPhone(page)
  await logIn(page, 'manager', '/moments/create/1')
  const taken = await takeLyingPhoto(page)
  const chooser = page.waitForEvent('filechooser')
  await button(page, 'Photos').tap()
  await (
    await chooser
  ).setFiles([
    { name: 'lobby.jpg', mimeType: 'image/jpeg', buffer: taken },
    { name: 'broken.jpg', mimeType: 'image/jpeg', buffer: Buffer.from('no photo') },
  ])
  // The buttons for removal appear once the files are uploaded. Without these waits the last two
  // files in the store could be others.
  await button(page, 'Remove lobby.jpg').waitFor()
  await button(page, 'Remove broken.jpg').waitFor()
  const sent = [...filesOf(server.demo).values()].slice(-2)
  const contentOf = (title: string) => sent.find(({ record }) => record.title === title)?.content
  const lobby = contentOf('lobby.jpg')
  expect(lobby?.length).toBeLessThan(taken.length)
  // The photo was 400 by 200. The sides have changed places, so the pixels themselves were turned.
  expect(lobby && imageSize(lobby)).toEqual({ width: 200, height: 400 })
  // What cannot be read as a picture must arrive byte for byte.
  expect(contentOf('broken.jpg')?.toString()).toBe('no photo')
})

test('a photo and shared files reach the form through the phone', async ({ page }) => {
  const phone = await attachPhone(page)
  await logIn(page)
  await phone.share()
  expect((await phone.answerDialog()).message).toBe('You can only share files.')
  // Neither this file nor the next, which is given up with the back button, may turn up in the
  // form later. The list at the end would show them.
  await phone.share(photo('dropped.svg'))
  await phone.pick('Cancel')
  await phone.share(photo('called off.svg'))
  await phone.pick('New entry')
  await page.getByRole('dialog', { name: 'New entry' }).waitFor()
  await phone.pressBack()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  // The second comes before the question about the first is answered.
  await phone.share(photo('shared #1, 50 %.svg'))
  await phone.share(photo('shared next.svg'))
  await phone.pick('Comment')
  expect((await phone.answerDialog()).message).toBe('Please go to the entry, where you want to add the file.')
  // The third comes on the way to that entry.
  await phone.share(photo('shared last.svg'))
  await phone.pick('Existing entry')
  await phone.answerDialog()
  // Whoever calls off the fourth keeps the others.
  await phone.share(photo('not meant.svg'))
  await phone.pick('Cancel')

  await page.goto(`/#!${address}`)
  // The three files that were kept have waited for a form to open. This one must arrive with the
  // #, the comma and the % in its name intact.
  await expect(button(page, 'Remove shared #1, 50 %.svg')).toBeVisible()
  await button(page, 'Remove shared next.svg').click()
  await button(page, 'Remove shared last.svg').click()
  // With a form open, a shared file goes straight into it and no question is asked.
  await phone.share(photo('shared.svg'))
  // Two quick taps must open the camera once. The last line checks this, as its list has a single
  // call.
  await button(page, 'Take picture').dblclick()
  await phone.takePicture(photo('taken.svg'))
  await button(page, 'Remove taken.svg').waitFor()
  await button(page, 'Remove shared.svg').click()
  await expect(formOf(page).getByRole('listitem')).toHaveText(['shared #1, 50 %.svg', 'taken.svg'])
  expect(phone.callsTo('Camera.getPhoto')).toMatchObject([{ quality: 50, saveToGallery: true }])
})

test('a native host takes the photo and sends it', async ({ page, server }) => {
  const host = await attachHost(page)
  await logIn(page, 'manager', address)
  await button(page, 'Take picture').click()
  // The host answers with the path of the photo on the device, not with its content.
  await (await host.nextRequest('OPEN_CAMERA')).answer('file:///photos/leak.jpg')

  // The host does the upload itself, so the page has to give it the full address, the file and the
  // ticket.
  const failing = await host.nextRequest('UPLOAD_IMAGE')
  expect(failing.payload).toMatchObject({
    url: `${server.url}tasks/attachement/add`,
    file: 'file:///photos/leak.jpg',
    parameters: { ticket: [...ticketsOf(server.demo).keys()][0] },
  })
  // The host reports success, but the server's answer in it names no file. The form must take this
  // as a failure and offer to send the photo again.
  await failing.answer({ successfulUploads: [{ response: { body: '{}' } }] })
  await button(page, 'Send leak.jpg again').click()

  // Only an answer that lists the stored file completes the upload.
  const body = JSON.stringify({ files: [{ ID: 99, title: 'leak.jpg', role: 'attachement' }] })
  await (await host.nextRequest('UPLOAD_IMAGE')).answer({ successfulUploads: [{ response: { body } }] })
  await expect(button(page, 'Remove leak.jpg')).toBeVisible()
})
