/*
 * Checks into which months shared entries fall and which link texts open as an address. The clock
 * stands at noon on 20 March 2024 during each test, because the month titles depend on today.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { DEFAULT_LANGUAGE, localeLoader } from '@/i18n/localeLoader'
import { linkAddress } from './linkAddress'
import { byMonth } from './months'

beforeEach(() => void vi.useFakeTimers({ now: new Date(2024, 2, 20, 12) }))
afterEach(() => vi.useRealTimers())

it('groups what was shared by month, the newest first', async () => {
  await localeLoader.activate(DEFAULT_LANGUAGE)
  // Months count from 1 here, and the time is in seconds, as `byMonth` expects it.
  const on = (year: number, month: number, day: number) => ({
    createTime: new Date(year, month - 1, day).getTime() / 1000,
  })
  const groups = byMonth([on(2023, 12, 31), on(2024, 1, 2), on(2024, 3, 1), on(2023, 3, 5), on(2024, 3, 9)])
  expect(groups.map(({ title, entries }) => [title, entries.length])).toEqual([
    ['This month', 2],
    ['January', 1],
    ['2023 - December', 1],
    ['2023 - March', 1],
  ])
  // 9 March was passed in after 1 March but must lead its group.
  expect(groups[0]?.entries[0]).toEqual(on(2024, 3, 9))
})

it.each([
  ['https://spa.example/menu', 'https://spa.example/menu'],
  ['www.spa.example', 'http://www.spa.example/'],
  ['javascript:alert(1)', ''],
  ['intent://spa.example', ''],
  ['spa menu', ''],
])('opens %s as "%s"', (url, address) => {
  expect(linkAddress(url)).toBe(address)
})
