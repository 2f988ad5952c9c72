import AxeBuilder from '@axe-core/playwright'
import { test as base, expect, type BrowserContext, type Page } from '@playwright/test'
import express from 'express'
import { startDemoServer, type DemoServer } from '../../demo-server/server'
import type { DemoOptions } from '../../demo-server/state'
import { demoBuilds } from '../../tools/demoClient'
import { lookFirst } from './lookFirst'

const PASSWORD = 'demo'

interface Fixtures {
  /** `test.use({ client: 'gallery' })` runs against the build that has the component gallery. */
  client: keyof typeof demoBuilds
  demoOptions: Partial<DemoOptions>
  /** Page errors, and the demo server's complaints. The test fails unless this is empty at its end. */
  problems: string[]
  /** This test's own demo server, freshly seeded. */
  server: DemoServer
  /** Another member's phone, logged in. */
  phoneOf: (login: string) => Promise<Page>
}

export const test = base.extend<Fixtures>({
  client: ['production', { option: true }],
  demoOptions: [{}, { option: true }],

  problems: async ({ client: _client }, use) => {
    const problems: string[] = []
    await use(problems)
    expect(problems).toEqual([])
  },

  server: async ({ client, demoOptions, problems }, use) => {
    const server = await startDemoServer({
      members: 50,
      items: 0,
      password: PASSWORD,
      ...demoOptions,
      client: () => express.static(demoBuilds[client]),
      onProblem: (problem) => problems.push(problem),
    })
    await use(server)
    await server.close()
  },

  baseURL: ({ server }, use) => use(server.url),

  context: async ({ context, problems }, use) => {
    watchForErrors(context, problems)
    await lookFirst(context)
    await use(context)
    await endRoutes(context)
  },

  phoneOf: async ({ browser, server, problems }, use) => {
    const contexts: BrowserContext[] = []
    await use(async (login) => {
      const context = await browser.newContext({ baseURL: server.url })
      contexts.push(context)
      watchForErrors(context, problems)
      await lookFirst(context)
      const page = await context.newPage()
      await logIn(page, login)
      return page
    })
    await Promise.all(contexts.map((context) => endRoutes(context).then(() => context.close())))
  },
})

/** What a test still has on its way through its own hands at its end does not fail it. */
const endRoutes = (context: BrowserContext) =>
  Promise.all(context.pages().map((page) => page.unrouteAll({ behavior: 'ignoreErrors' })))

function watchForErrors(context: BrowserContext, problems: string[]): void {
  context.on('weberror', (event) =>
    problems.push(`Page error: ${event.error().stack ?? event.error().message}`),
  )
  // The app catches what its screens throw, and logs it under this word.
  context.on('console', (message) => {
    if (message.type() === 'error' && message.text().startsWith('Uncaught')) problems.push(message.text())
  })
}

/** Fills and sends the login form, without waiting for what follows. */
export async function submitLogin(page: Page, login: string, password = PASSWORD): Promise<void> {
  const submit = page.getByRole('button', { name: 'Login', exact: true })
  // Where a session has ended, the page and its lock lie below the form.
  const form = page.locator('form').filter({ has: submit })
  await form.getByLabel('Name', { exact: true }).fill(login)
  await form.getByLabel('Password', { exact: true }).fill(password)
  await submit.click()
}

/** Goes to another screen, and ends when the one before has gone: its header has buttons of the same names. */
async function leaveFor(page: Page, address: string): Promise<void> {
  const left = await page.locator('#container > *').first().elementHandle()
  await page.goto(`/#!${address}`)
  await left.waitForElementState('hidden')
  await left.dispose()
}

/** Logs in through the form, and goes on from the home screen to `address` when one is given. */
export async function logIn(page: Page, login = 'manager', address?: string): Promise<void> {
  await page.goto('/')
  await submitLogin(page, login)
  await page.waitForURL(/#!\/home/)
  if (address?.startsWith('/home')) await page.goto(`/#!${address}`)
  else if (address) await leaveFor(page, address)
}

export const WCAG_AA = ['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa', 'wcag22aa']

/** Fails on any violation of WCAG 2.2 AA on the screen as it stands. */
export async function expectAccessible(page: Page): Promise<void> {
  // In an editor the caret scrolls a wide table, which the rules do not know.
  const builder = new AxeBuilder({ page }).withTags(WCAG_AA).exclude('[contenteditable] table')
  const { violations } = await builder.analyze()
  expect(violations.flatMap(({ id, nodes }) => nodes.map((node) => `${id}: ${node.html}`))).toEqual([])
}

export { expect }
