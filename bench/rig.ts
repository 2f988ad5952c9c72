import type { Browser, BrowserContext } from '@playwright/test'
import express from 'express'
import { startDemoServer } from '../demo-server/server'
import type { Demo, DemoOptions } from '../demo-server/state'
import { phone } from '../tools/chromium'
import type { Builds } from './builds'

export const PASSWORD = 'demo'
export const LARGE_HOTEL = { members: 5000 }

/** The servers and phones of one benchmark. */
export class Rig {
  private readonly opened: { close(): Promise<void> }[] = []
  private readonly demos = new WeakMap<BrowserContext, Demo>()

  constructor(
    private readonly browser: Browser,
    readonly builds: Builds,
    /** Page errors, and the demo servers' complaints. Figures that were taken despite one mean nothing. */
    readonly problems: string[] = [],
  ) {}

  /** A phone with empty storage and cache, and a freshly seeded demo server of its own. */
  async newPhone(hotel: Partial<DemoOptions> = {}, build: keyof Builds = 'client'): Promise<BrowserContext> {
    const server = await startDemoServer({
      members: 50,
      items: 0,
      password: PASSWORD,
      ...hotel,
      client: () => express.static(this.builds[build]),
      onProblem: (problem) => this.problems.push(problem),
    })
    const context = await this.browser.newContext({ ...phone, baseURL: server.url })
    context.on('weberror', (event) => this.problems.push(`Page error: ${event.error().message}`))
    this.opened.push(context, server)
    this.demos.set(context, server.demo)
    return context
  }

  /** What the phone's server holds, for what other members do meanwhile. */
  demoOf(phone: BrowserContext): Demo {
    const demo = this.demos.get(phone)
    if (!demo) throw new Error('This phone is not of this rig')
    return demo
  }

  async close(): Promise<void> {
    for (const thing of this.opened) await thing.close()
  }
}
