import { defineConfig } from '@playwright/test'
import { launchOptions, phone } from './tools/chromium'

export default defineConfig({
  testDir: 'e2e',
  testMatch: '*.e2e.ts',
  outputDir: '.cache/e2e-results',
  globalSetup: './e2e/support/buildClients.ts',
  fullyParallel: true,
  // What passes only at the second try is listed at the end of the run: it has a race, in the test or in the app.
  retries: 1,
  forbidOnly: Boolean(process.env.CI),
  workers: '75%',
  timeout: 120_000,
  expect: { timeout: 10_000 },
  reporter: 'list',
  use: {
    ...phone,
    launchOptions: launchOptions(),
    contextOptions: { reducedMotion: 'reduce' },
    actionTimeout: 15_000,
    screenshot: 'only-on-failure',
  },
})
