/*
 * Builds the demo client for production, then for the gallery.
 */
import { buildDemoClient } from '../../tools/demoClient'

export default async function buildClients(): Promise<void> {
  await buildDemoClient('production')
  await buildDemoClient('gallery')
}
