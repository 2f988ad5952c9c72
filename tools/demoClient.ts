import { build } from 'vite'

/** Where the builds that talk to the demo server go. `dist/` is kept for the real server. */
export const demoBuilds = { production: '.cache/client', gallery: '.cache/gallery' }

/** Makes the client that Vite serves or builds next talk to the origin that it came from. */
export function pointClientAtOwnOrigin(): void {
  process.env.VITE_LOCAL_DEVELOPMENT_DOMAIN = 'localhost,127.0.0.1'
}

/** The production client; in the mode "gallery", with the component gallery added. */
export async function buildDemoClient(mode: keyof typeof demoBuilds): Promise<string> {
  pointClientAtOwnOrigin()
  await build({ mode, logLevel: 'warn', build: { outDir: demoBuilds[mode] } })
  return demoBuilds[mode]
}
