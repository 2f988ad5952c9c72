import { spawnSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { chromium } from '@playwright/test'

// The headless shell first: it has no browser window to draw, so the tests run faster.
const NAMES = [
  'chromium-headless-shell',
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
]

/** The browser named by CHROMIUM_PATH, else the first on PATH, else Playwright's own. */
function findChromium(): string | undefined {
  const folders = process.env.PATH?.split(delimiter) ?? []
  const onPath = NAMES.flatMap((name) => folders.map((folder) => join(folder, name)))
  return process.env.CHROMIUM_PATH ?? [...onPath, chromium.executablePath()].find((file) => existsSync(file))
}

export function ensureChromium(): void {
  if (findChromium()) return
  const hasApt = process.getuid?.() === 0 && existsSync('/usr/bin/apt-get')
  const command = hasApt
    ? 'apt-get update -qq && apt-get install -y -qq --no-install-recommends chromium-headless-shell fonts-noto-color-emoji'
    : 'npx playwright install chromium'

  console.log('Installing Chromium...')
  spawnSync(command, {
    shell: true,
    stdio: ['ignore', 'ignore', 'inherit'],
    env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
  })
  if (findChromium()) return
  console.error('The browser tests need Chromium: install it, or name its executable in CHROMIUM_PATH.')
  process.exit(1)
}

/** A cheap phone held upright. */
export const phone = {
  viewport: { width: 390, height: 844 },
  isMobile: true,
  hasTouch: true,
  locale: 'en-US',
}

/** Lines have to break at the same words on every machine, so the browser gets its fonts from the project. */
const FONTS = fileURLToPath(new URL('fonts.conf', import.meta.url))

export const launchOptions = () => ({
  executablePath: findChromium(),
  env: { ...process.env, FONTCONFIG_FILE: FONTS },
})
