/*
 * Builds the demo client, then the floor page, and hands back the folder each build was written
 * to.
 */
import { resolve } from 'node:path'
import { build } from 'vite'
import { buildDemoClient } from '../tools/demoClient'

/** The folders of the two production builds. */
export interface Builds {
  client: string
  floor: string
}

export async function buildClientAndFloor(): Promise<Builds> {
  const client = await buildDemoClient('production')
  const floor = resolve('.cache/floor')
  // The output folder lies outside the root, where Vite empties it only when told to.
  await build({
    configFile: 'vite.config.ts',
    root: 'bench/floor',
    logLevel: 'warn',
    build: { outDir: floor, emptyOutDir: true },
  })
  return { client, floor }
}
