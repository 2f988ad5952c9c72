// Takes the README's pictures from the production build and a fresh demo server.
import { mkdir, writeFile } from 'node:fs/promises'
import { chromium, type Page } from '@playwright/test'
import express from 'express'
import { startDemoServer } from '../demo-server/server'
import { goTo, loaded, logInFor, screens } from '../e2e/support/screens'
import { ensureChromium, launchOptions, phone } from './chromium'
import { buildDemoClient } from './demoClient'

const FOLDER = 'docs/screenshots'
/**
 * Each name must be that of an entry in `screens`, or the run stops with an error.
 */
const PICTURES = [
  ...['home', 'repair orders', 'repair order', 'cleanings', 'cleaning', 'housekeeping overview'],
  ...['conversation', 'news post', 'calendar', 'dashboard', 'article', 'moments'],
]

/** As WebP, which is a third of the size and which only the browser's own protocol offers. */
async function capture(page: Page): Promise<Buffer> {
  const session = await page.context().newCDPSession(page)
  // The scale enlarges the 390 by 844 viewport to a picture of 585 by 1266 pixels.
  const clip = { x: 0, y: 0, ...phone.viewport, scale: 1.5 }
  const { data } = await session.send('Page.captureScreenshot', { format: 'webp', quality: 85, clip })
  return Buffer.from(data, 'base64')
}

// Comes before the build, since it ends the process when no browser can be had.
ensureChromium()
const client = express.static(await buildDemoClient('production'))
const server = await startDemoServer({ password: 'demo', client: () => client, onProblem: console.error })
const browser = await chromium.launch(launchOptions())
await mkdir(FOLDER, { recursive: true })

try {
  for (const name of PICTURES) {
    const screen = screens.find((candidate) => candidate.name === name)
    if (!screen) throw new Error(`There is no screen "${name}"`)

    // Each page gets a browser context of its own, so no login carries over from one picture to
    // the next.
    const page = await browser.newPage({ ...phone, baseURL: server.url, reducedMotion: 'reduce' })
    await logInFor(page, screen)
    await goTo(page, server.demo, screen)
    await loaded(page, screen).waitFor()
    await page.locator('.navbar .sync').waitFor({ state: 'detached' })
    await page.waitForFunction(() =>
      [...document.images].every((image) => {
        // An image wholly below or to the right of the viewport may stay unloaded, as it is not in
        // the picture: at a height of 844, one with its top at 900 holds nothing up.
        const { top, left } = image.getBoundingClientRect()
        return image.complete || top > innerHeight || left >= innerWidth
      }),
    )

    // "repair orders" becomes `repair-orders.webp`.
    const file = `${FOLDER}/${name.replaceAll(' ', '-')}.webp`
    await writeFile(file, await capture(page))
    await page.close()
    console.log(file)
  }
} finally {
  // Also runs when a screen fails, so that neither the browser nor the server stays open.
  await browser.close()
  await server.close()
}
