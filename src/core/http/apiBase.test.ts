/*
 * Checks which server address results from the page's own address, the platform, the branch and
 * the country. The rows also fix the precedence: the page's own development domain beats a branch,
 * and a branch beats the country.
 */
import { afterEach, expect, test, vi } from 'vitest'

afterEach(() => vi.unstubAllEnvs())

test.each([
  { page: 'https://localhost', expected: 'https://app.quivora.example/' },
  { page: 'https://localhost', country: 'CN', expected: 'https://app.quivora-cn.example/' },
  { page: 'https://localhost', country: 'AT', expected: 'https://app.quivora.example/' },
  {
    page: 'https://localhost',
    branch: 'New_Menu',
    country: 'CN',
    expected: 'https://app-new-menu.quivora-dev.example/',
  },
  { page: 'https://a.quivora-dev.example', branch: 'New_Menu', expected: 'https://a.quivora-dev.example/' },
  { page: 'http://192.168.1.20:8080', os: 'browserapp', branch: 'x', expected: 'http://192.168.1.20:3030/' },
  { page: 'https://m.vorlane.example', os: 'browserapp', expected: 'https://m.vorlane.example/' },
])('$page with %j', async ({ page, os = 'android', branch = 'undefined', country, expected }) => {
  // The country code lives in a module variable, so each row needs a fresh copy, imported after
  // the stubs are in place.
  vi.resetModules()
  vi.stubGlobal('location', new URL(page))
  vi.stubEnv('VITE_APP_OS', os)
  vi.stubEnv('VITE_BRANCHNAME', branch)
  const { apiBase } = await import('./apiBase')

  apiBase.setCountryCode(country)

  expect(apiBase.get()).toBe(expected)
})
