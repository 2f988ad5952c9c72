import type { Page } from '@playwright/test'
import type { DemoServer } from '../../demo-server/server'
import { signalChange, type CacheKey } from '../../demo-server/signals'
import { awaitRequests } from './awaitRequests'
import { sleepDuring } from './hideApp'

/**
 * The server says that the data under these keys has changed, or all that phones hold. The phone hears of it as it wakes, and
 * has read the data again at the end. A login's first 15 seconds are deaf to "baseData".
 */
export async function signal(page: Page, server: DemoServer, keys?: CacheKey[]): Promise<void> {
  const told = page.waitForResponse((response) => 'x-quivora-cache-update' in response.headers())
  await sleepDuring(page, () => signalChange(server.demo, keys))
  await told
  await awaitRequests(page)
}
