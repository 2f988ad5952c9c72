import { once } from 'node:events'
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import express from 'express'
import { chatSocketOf } from '../../demo-server/socket/chatSocket'
import { signalChange } from '../../demo-server/signals'
import { zubOf } from '../../demo-server/hotel/hotel'
import { ZUB } from '../../demo-server/hotel/ids'
import { demoBuilds } from '../../tools/demoClient'
import { button, commentForm, topDialog } from '../support/locators'
import { expect, submitLogin, test } from '../support/test'

test.use({ client: 'gallery' })

/** The client as it would be built for an API elsewhere: with that address in its settings. */
async function serveClientFor(apiBase: string) {
  const app = express()
  // Has to come before the static files: Express takes the first handler that matches, and the
  // static one would send the page and its scripts unchanged.
  app.get(['/', '/{*path}.js'], async ({ path }, response) => {
    const file = path === '/' ? '/index.html' : path
    const text = await readFile(join(demoBuilds.gallery, file), 'utf8')
    const forOtherOrigin = text
      .replaceAll('localhost,127.0.0.1', '127.0.0.1')
      .replaceAll('https://app.quivora.example/', apiBase)
    response.type(file.endsWith('.js') ? 'js' : 'html').send(forOtherOrigin)
  })
  app.use(express.static(demoBuilds.gallery))
  // Port 0 lets the system pick a free port, which can be read once the server is listening.
  const server = app.listen(0, '127.0.0.1')
  await once(server, 'listening')
  const address = server.address()
  const port = typeof address === 'object' ? address?.port : undefined
  return { url: `http://localhost:${port}/`, close: () => server.close() }
}

test('a client on another origin logs in, uploads, prints, hears of changes and opens the socket', async ({
  page,
  server,
}) => {
  const apiBase = server.url.replace('localhost', '127.0.0.1')
  const client = await serveClientFor(apiBase)
  await page.clock.install()
  await page.goto(client.url)
  // Waiting starts before the login is sent, as a quick answer could otherwise be missed. The file
  // chooser and the download below are awaited in the same way.
  const login = page.waitForResponse('**/user/json-login')
  await submitLogin(page, 'manager')
  // Shows that the login went to the API's origin and not to the one that served the page.
  expect((await login).url()).toBe(`${apiBase}user/json-login`)
  await page.waitForURL(/#!\/home/)

  await page.goto(`${client.url}#!/repair/detail/8/0`)
  await commentForm(page).getByRole('textbox').tap()
  await button(commentForm(page), 'Add attachment').tap()
  const chooser = page.waitForEvent('filechooser')
  await button(topDialog(page), 'Upload file').tap()
  await (await chooser).setFiles({ name: 'parts.csv', mimeType: 'text/csv', buffer: Buffer.from('valve;1') })
  await expect(button(commentForm(page), 'Remove parts.csv')).toBeVisible()
  await button(commentForm(page), 'Comment').tap()
  await expect(page.getByRole('article').getByText('parts.csv')).toBeVisible()

  await page.getByRole('banner').getByRole('button', { name: 'Options' }).click()
  await button(topDialog(page), 'Print as PDF').click()
  const download = page.waitForEvent('download')
  await button(page, 'Create PDF').click()
  expect((await download).suggestedFilename()).toMatch(/^Entry-8/)

  zubOf(server.demo, ZUB.city).name = 'Grand Lindenkai'
  await page.goto(`${client.url}#!/home`)
  // Counted at the server: exactly one socket from this client has to be connected.
  await expect.poll(() => chatSocketOf(server.demo).sockets.sockets.size).toBe(1)
  // Right after a login, hints tell nothing new.
  await page.clock.fastForward(16_000)
  // The name was changed directly in the server's state, so the client gets this hint and a
  // refresh before the header is checked.
  signalChange(server.demo, ['baseData'])
  await page.getByRole('banner').getByRole('button', { name: 'Options' }).click()
  await button(topDialog(page), 'Refresh').click()
  await expect(page.getByRole('banner')).toContainText('Grand Lindenkai')
  client.close()
})
