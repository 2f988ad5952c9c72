/*
 * Follows formatted text through reading, editing, pasting and saving, partly in a task of the
 * demo and partly on the gallery's page of editors. On the gallery page a test opens the sample,
 * writes anew or edits, and saves; saving yields the markup that the page sends, and most checks
 * there are made on it. Places outside the demo server are played by routes, which have to be in
 * place before the page asks for them. The last group feeds in markup that tries to load, run or
 * send something and looks at what the page lets happen.
 */
import type { Locator, Page } from '@playwright/test'
import { USER, ZUB } from '../../demo-server/hotel/ids'
import { sampleTextOf } from '../../demo-server/richText/seed'
import type { DemoServer } from '../../demo-server/server'
import { sessionsOf } from '../../demo-server/session/sessions'
import { members } from '../../demo-server/tasks/seed/sketch'
import { addTask } from '../../demo-server/tasks/store'
import { button } from '../support/locators'
import { save as saveTask, stored as storedTasks } from '../support/taskForm'
import { expect, expectAccessible, logIn, test } from '../support/test'

test.use({ client: 'gallery' })

/**
 * Kept in base64 because it serves in three ways: inside a data address, as the body of a routed
 * answer and as a file.
 */
const DOT = 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg=='

const firstButton = (page: Page, name: string) => button(page, name).first()
/**
 * Matches the exact name, since a looser match would accept any text box whose name merely
 * contains the word.
 */
const editor = (page: Page, name = 'Text') => page.getByRole('textbox', { name, exact: true })
/**
 * Leaves out editable areas, so that an open editor is never taken for the finished text.
 */
const shownText = (page: Page) => page.locator('.rich-text > .prose:not([contenteditable])')

function addDesktopTask({ demo }: DemoServer) {
  // The text and its attachment pool are taken from the same sample and have to go into the task
  // together, as the one refers to files of the other.
  const { html: text, poolID: attachementPoolID } = sampleTextOf(demo)
  return addTask(demo, {
    zubID: ZUB.city,
    type: 'TODO',
    createrID: USER.manager,
    title: 'Renovation',
    text,
    attachementPoolID,
    realRecipients: members(USER.technician),
  })
}

async function open(page: Page): Promise<void> {
  await logIn(page, 'manager', '/gallery/TextsAndEditor')
  await expect(firstButton(page, 'Edit')).toBeVisible()
}

async function writeAnew(page: Page): Promise<void> {
  await open(page)
  await firstButton(page, 'Write anew').tap()
  // The tests go on with page.keyboard, which types into whatever has the focus, so the editor
  // needs it first.
  await editor(page).tap()
}

/**
 * Returns the markup as the page sent it, not as the server stored or returned it. The wait begins
 * before the tap, and the Edit button coming back shows that the saving is over.
 */
async function save(page: Page): Promise<string> {
  const request = page.waitForRequest('**/gallery/text')
  await firstButton(page, 'Save').tap()
  await expect(firstButton(page, 'Edit')).toBeVisible()
  return ((await request).postDataJSON() as { html: string }).html
}

/**
 * Builds the event inside the browser, where DataTransfer exists; hence the picture travels there
 * as a base64 string. The browser inserts nothing by itself for an event made by script, so
 * whatever appears is the editor's own work.
 */
function paste(target: Locator, forms: Record<string, string>, png?: string): Promise<void> {
  return target.evaluate(
    (element, { forms, png }) => {
      const clipboardData = new DataTransfer()
      for (const [type, data] of Object.entries(forms)) clipboardData.setData(type, data)
      if (png) {
        // The decoded string holds one character per byte, so the character codes are the bytes of
        // the file.
        const bytes = Uint8Array.from(atob(png), (character) => character.charCodeAt(0))
        clipboardData.items.add(new File([bytes], 'shot.png', { type: 'image/png' }))
      }
      // It has to bubble for listeners further up, and to be cancelable for an editor that takes
      // the paste over.
      element.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
    },
    { forms, png },
  )
}

/**
 * A picture that is still loading or has failed has a natural width of 0 and is not counted: five
 * pictures with one broken give 4. The count must be met exactly.
 */
function expectLoaded(images: Locator, count: number): Promise<void> {
  const loaded = () =>
    images.evaluateAll((all: HTMLImageElement[]) => all.filter((image) => image.naturalWidth).length)
  return expect.poll(loaded).toBe(count)
}

test('a text from the desktop shows its pictures, tables, video and embedded page', async ({
  page,
  server,
}) => {
  // Plays the embedded page, so that the test does not depend on another host.
  await page.route('https://plans.example/**', (route) =>
    route.fulfill({ contentType: 'text/html', body: 'Plan 4' }),
  )
  const { taskID, dayID } = addDesktopTask(server)
  await logIn(page, 'manager', `/tasks/detail/${taskID}/${dayID}`)
  const text = shownText(page)

  await expect(text.getByRole('row', { name: 'Fire drill SOP-3 Yearly' })).toBeVisible()
  await expectLoaded(text.locator('img'), 3)
  await expect(text.getByText('keep the corridor free')).toHaveCSS('color', 'rgb(189, 36, 36)')
  await expect(firstButton(page, 'Play video')).toBeVisible()
  // The scroll width grows with whatever sticks out, so a table or picture too wide for the phone
  // would fail here unless it scrolls within itself.
  expect(await page.getByRole('main').evaluate((main) => main.scrollWidth)).toBe(390)
  await expectAccessible(page)

  const days = text.locator('table').first().locator('td:nth-child(3)')
  // Tapping the heading sorts by number: 3 comes before 12, whereas as text 12 would come first.
  // The second tap turns the order round, and the heading stays on top both times.
  await days.first().tap()
  await expect(days).toHaveText(['Days', '3', '12'])
  await days.first().tap()
  await expect(days).toHaveText(['Days', '12', '3'])

  await page.getByLabel('Do not ask again for https://plans.example').check()
  // Listens before the tap that sends it. The choice is remembered for the origin of the embedded
  // page alone, without a path.
  const remembered = page.waitForRequest('**/user/saveUserOption')
  await firstButton(page, 'Load content').tap()
  await expect(text.frameLocator('iframe').getByText('Plan 4')).toBeVisible()
  expect((await remembered).postDataJSON()).toMatchObject({
    key: 'iframeEmbedAllowedUrl',
    value: 'https://plans.example',
  })

  // The film of the sample is empty.
  await firstButton(page, 'Play video').tap()
  const player = page.getByRole('dialog', { name: 'Video' })
  await expect(player).toContainText('This video cannot be played.')
  await button(player, 'Close').tap()
  await expect(player).toBeHidden()

  await firstButton(page, 'Suite 401').tap()
  await expectLoaded(page.getByRole('dialog').locator('img'), 1)
})

test('it survives an edit unchanged', async ({ page, server }) => {
  const task = addDesktopTask(server)
  const stored = task.text
  // Joins the texts of all tasks with this title, so a save that made a second task instead of
  // changing the first would not equal the stored text.
  const savedText = () =>
    storedTasks(server, task.title)
      .map(({ text }) => text)
      .join()
  const address = `/tasks/edit/${task.taskID}/${task.dayID}/onlyMe`
  const description = editor(page, 'Description')
  await logIn(page, 'manager', address)
  await expectLoaded(description.locator('img'), 4)
  // Puts the caret into the text but types nothing: loading the markup into the editor and saving
  // it again must not alter a single character.
  await description.getByText('Thank you').tap()
  await expectAccessible(page)
  await saveTask(page)
  expect(savedText()).toBe(stored)

  await expect(shownText(page)).toContainText('Thank you')
  await page.goto(`/#!${address}`)
  await expectLoaded(description.locator('img'), 4)
  await description.getByText('Thank you').tap()
  await page.keyboard.press('End')
  await page.keyboard.type(' all')
  await saveTask(page)
  expect(savedText()).not.toContain('SI=')
  // A real edit may add the attribute for the original source, so it is taken out before
  // comparing. The typed word then has to be the only difference from the stored text.
  expect(savedText().replace(/ data-org-src="[^"]*"/g, '')).toBe(stored.replace('Thank you', 'Thank you all'))
})

test('members and groups are mentioned by tap and by key', async ({ page }) => {
  await writeAnew(page)
  await page.keyboard.type('Hi ')
  await firstButton(page, 'Mention').tap()
  // As a phone's keyboard types: without keys.
  await page.keyboard.insertText('Marek N')
  await page.getByRole('option', { name: /Marek Novak/ }).tap()
  await page.keyboard.type('@Marek N')
  await expect(page.getByRole('option').first()).toContainText('Marek Novak')
  await expectAccessible(page)
  await page.keyboard.press('Enter')
  await page.keyboard.type('look')
  // Both ways, by tap and by Enter, must give the same link. The space after each name comes from
  // the editor, since the word look is typed straight after the mention.
  expect(await save(page)).toMatch(
    /^<p>Hi (<a href="\/user\/show\/3">@Marek Novak<\/a>(&nbsp;| )){2}look<\/p>$/,
  )

  await firstButton(page, 'Write anew').tap()
  await editor(page).tap()
  await page.keyboard.type('@Sofia March')
  await page.getByRole('option', { name: /Sofia Marchetti/ }).tap()
  await expect(page.getByText(/Sofia Marchetti: Absent from/)).toBeVisible()
  await page.keyboard.type('@Kitchen')
  await page.getByRole('option', { name: 'Kitchen', exact: true }).first().tap()
  expect(await save(page)).toMatch(
    /<a href="#!\/user\?groupID=\d+" class="group" style="background: #\w{6}; color: #\w{6}">@Kitchen<\/a>/,
  )
})

test('pasted pictures become attachments, and one that fails keeps its own address', async ({ page }) => {
  // Lets the page read the bytes of a picture from another origin, without which it could show the
  // picture but not upload it.
  const headers = { 'Access-Control-Allow-Origin': '*' }
  await page.route('https://far.test/*', (route) =>
    route.fulfill({ headers, contentType: 'image/png', body: Buffer.from(DOT, 'base64') }),
  )
  // Only the first upload fails, so the first pasted picture has to keep its far address while the
  // later ones are uploaded as usual.
  await page.route('**/attachement/add', (route) => route.fulfill({ status: 500, json: {} }), { times: 1 })
  await writeAnew(page)

  // Pasted twice in the same markup; both copies are expected under the same file name below.
  const embedded = `<img src="data:image/png;base64,${DOT}">`
  await paste(editor(page), {
    'text/html': `<img src="https://far.test/refused.png"><img src="https://far.test/kept.png">${embedded}${embedded}`,
  })
  await expectLoaded(editor(page).locator('img'), 4)

  // The upload ends while the member is in another editor.
  await paste(editor(page), {}, DOT)
  await editor(page, 'Short note').focus()
  await expectLoaded(editor(page).locator('img'), 5)
  await expect(editor(page, 'Short note')).toBeFocused()
  // The editor that was left puts its tools away a moment later, which moves what is below it.
  await expect(button(page, 'Bold')).toHaveCount(1)

  const html = await save(page)
  // The leading blank keeps attributes that merely end in src out of the match, and the match
  // stops before a query. The numbered folder, which may vary, is cut out: /uploads/f/12/kept.png
  // becomes /uploads/kept.png.
  expect([...html.matchAll(/ src="([^"?]*)/g)].map(([, path]) => path?.replace(/f\/\d+\//, ''))).toEqual([
    'https://far.test/refused.png',
    '/uploads/kept.png',
    '/uploads/imagePasted1.png',
    '/uploads/imagePasted1.png',
    '/uploads/shot.png',
  ])
  expect(html).not.toContain('SI=')
  await expectLoaded(shownText(page).locator('img'), 5)
})

test('the tools put an emoji, a short code and a picture where the caret is', async ({ page }) => {
  await writeAnew(page)
  await page.keyboard.type('Due .')
  // Steps back over the full stop, so everything that follows has to land between the blank and
  // the stop. If a tool lost the caret, its insertion would turn up behind the stop or at the
  // start.
  await page.keyboard.press('ArrowLeft')
  await firstButton(page, 'Emoji').tap()
  await firstButton(page, '✅').tap()
  await firstButton(page, 'Short codes').tap()
  await page.getByRole('dialog').getByText("Today's date").tap()
  await expect(editor(page)).toHaveText('Due ✅[date].')

  const chooser = page.waitForEvent('filechooser')
  await firstButton(page, 'Insert picture').tap()
  await (
    await chooser
  ).setFiles({ name: 'plan.png', mimeType: 'image/png', buffer: Buffer.from(DOT, 'base64') })
  await expectLoaded(editor(page).locator('img'), 1)
  expect(await save(page)).toMatch(/^<p>Due ✅\[date\]<img [^>]*src="\/uploads\/[^"]*plan\.png[^>]*>\.<\/p>$/)
})

test('text is pasted as text, formatted, and held to its limit', async ({ page }) => {
  await writeAnew(page)
  // Plain text must stay what it reads as: angle brackets and the ampersand are escaped, so an
  // entity in the text is escaped once more. A line break becomes a break within the paragraph,
  // while Enter starts a new one.
  await paste(editor(page), { 'text/plain': 'a <b> &amp;\nnext' })
  await page.keyboard.press('Enter')
  await firstButton(page, 'Bold').tap()
  await page.keyboard.type('now')
  await expect(firstButton(page, 'Bold')).toHaveAttribute('aria-pressed', 'true')
  expect(await save(page)).toBe('<p>a &lt;b&gt; &amp;amp;<br>next</p><p><b>now</b></p>')

  const note = editor(page, 'Short note')
  await note.tap()
  // Sixteen letters are typed and thirteen stay, a to m, which is the limit of this field.
  await page.keyboard.type('abcdefghijklmnop')
  await expect(note).toHaveText('abcdefghijklm')
  await expect(page.getByText('The maximum length has been reached.')).toBeVisible()
  const keyboard = await page.context().newCDPSession(page)
  // Composes text as an input method does, without ordinary key presses, so a limit that only
  // watches keys would let these three letters through. The Backspace afterwards must remove the
  // m, which shows that nothing hidden was left behind.
  await keyboard.send('Input.imeSetComposition', { text: 'xyz', selectionStart: 3, selectionEnd: 3 })
  await keyboard.send('Input.insertText', { text: 'xyz' })
  await expect(note).toHaveText('abcdefghijklm')
  await page.keyboard.press('Backspace')
  await expect(note).toHaveText('abcdefghijkl')

  await editor(page, 'Plain note').tap()
  await page.keyboard.press('Control+End')
  await page.keyboard.type('\nthird')
  // The page shows the value with its line breaks written as a backslash and an n, so the expected
  // string is raw. The tags must come through as mere characters.
  await expect(page.getByText(String.raw`"First line\n<b>Second</b> line\nthird\n"`)).toBeVisible()
})

test.describe('hostile markup', () => {
  // So that the page's own policy does not stand in for the sanitiser.
  test.use({ bypassCSP: true })

  test('makes no reader call the server, whatever it is that loads', async ({ page }) => {
    const calls: string[] = []
    await page.route(
      ({ pathname }) => pathname.startsWith('/article/delete/'),
      (route) => {
        calls.push(route.request().url())
        return route.abort()
      },
    )
    // Each way of loading has a number of its own in its address, so a recorded call tells which
    // one got through.
    const hostile = `<img src="/article/delete/1"><img src="article/delete/2" width="9"><img srcset="/article/delete/3 1x">
      <img class="video" src="/article/delete/4.jpg" width="9" height="9"><video autoplay src="/article/delete/5"></video>
      <video poster="/article/delete/6"><source src="/article/delete/7"></video><audio preload="auto" src="/article/delete/8">
      </audio><table background="/article/delete/9"><tr><td background="/article/delete/10">x</td></tr></table>
      <p style="background: url(/article/delete/11)">a</p><p style="background: u\\72l('\\\\article/delete/12')">b</p>
      <p style="--a: url(/article/delete/13); background: var(--a)">c</p>
      <p style="background: image-set('/article/delete/14' 1x)">d</p><p style="content: url(/article/delete/15)">e</p>
      <img src="/placeholder.php?src=/article/delete/16" width="99" height="99">
      <p>Harmless</p><p style="background: url(/images/room/Table.svg?last)">f</p>`
    await open(page)
    // Takes the server's real answer and replaces only its markup; the spread stands first so that
    // the new markup wins.
    await page.route('**/gallery/text', async (route) =>
      route.fulfill({ json: { ...((await (await route.fetch()).json()) as object), html: hostile } }),
    )
    // This picture stands last in the markup and is allowed to load. Once it has been asked for,
    // the page has got through the rest, and only then does an empty list of calls prove anything.
    const last = page.waitForRequest('**/Table.svg?last')
    await page.reload()
    await expect(page.getByText('Harmless')).toBeVisible()
    await last
    expect(calls).toEqual([])

    // An edit keeps what was not shown.
    await firstButton(page, 'Edit').tap()
    await editor(page).getByText('Harmless').tap()
    await page.keyboard.type('x')
    // The picture that readers were not shown is still in the saved markup, and having it in the
    // editor has not loaded it either.
    expect(await save(page)).toContain('<img src="/article/delete/1"')
    expect(calls).toEqual([])
  })

  test('runs nothing and sends no session value abroad, stored or pasted', async ({ page, server }) => {
    const sentAbroad: string[] = []
    await page.route('https://evil.test/**', async (route) => {
      // Records the headers along with the address, so a session value is found in whichever of
      // the two it travels.
      sentAbroad.push(route.request().url() + JSON.stringify(await route.request().allHeaders()))
      await route.abort()
    })
    await open(page)
    const [session] = sessionsOf(server.demo).values()
    // The path of a real upload from the sample, put behind a foreign host below, so the page must
    // tell its own files by more than the look of their path.
    const file = /uploads\/f\/\d+\/Suite_401\.svg/.exec(sampleTextOf(server.demo).html)?.[0] ?? ''

    // Each piece of script sets the same mark on the window, the framed one on its parent, so a
    // single check at the end covers them all.
    const run = 'window.ran = true'
    const hostile = `<p>Harmless</p><img src="data:image/png;base64,AA" onerror="${run}"><script>${run}</script>
      <svg onload="${run}"></svg><iframe srcdoc="<script>parent.ran = true</script>"></iframe>
      <a href="javascript:${run}">Trap</a> https://a.test/"onmouseover="${run}
      <img src="https://evil.test/${file}" alt="Bait"><a href="https://evil.test/${file}">Link</a>
      <img src="/placeholder.php?src=https://evil.test/${file}" width="99" height="99">
      <img src="/placeholder.php?src=javascript:${run}" width="99" height="99">`
    await page.route(
      '**/gallery/text',
      async (route) => {
        await route.fulfill({ json: { ...((await (await route.fetch()).json()) as object), html: hostile } })
      },
      { times: 1 },
    )
    await page.reload()

    await page.getByText('Trap').tap()
    await expect(page.getByText('The content can not be loaded')).toBeVisible()
    // Waits for the frame to really start loading, so that its script has had its chance before
    // the mark is looked for.
    const framed = page.waitForRequest((request) => request.isNavigationRequest())
    await firstButton(page, 'Load content').tap()
    await framed
    await firstButton(page, 'Edit').tap()
    await editor(page).getByText('Harmless').tap()
    await paste(editor(page), { 'text/html': hostile })
    // One from the stored text and one from the paste, which shows that both ways into the editor
    // were taken.
    await expect(editor(page).getByText('Trap')).toHaveCount(2)

    expect(await save(page)).not.toMatch(/<script|<iframe|<svg| on\w+=|href="javascript/)
    expect(await page.evaluate(() => 'ran' in window)).toBe(false)
    // Something must have gone to the foreign host at all, or the loop below would find no session
    // value simply because there was no request.
    expect(sentAbroad).not.toEqual([])
    for (const secret of [session?.ID, session?.hash, session?.xsrfToken]) {
      // A missing value would be searched for as the word undefined and hardly be found, so the
      // check after it would pass without meaning anything.
      expect(secret).toBeTruthy()
      expect(sentAbroad.filter((request) => request.includes(String(secret)))).toEqual([])
    }
  })
})
