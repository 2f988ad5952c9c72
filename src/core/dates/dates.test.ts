/*
 * Checks the date texts and the comparison of the device's time zone with the hotel's. The
 * expected values hold for a device on Berlin time, so the suite depends on that zone. Zubs and
 * the member are put into the shared stores, from which the tested functions read them.
 */
import { afterEach, expect, it } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { userCore } from '@/core/session/userCore'
import type { ZubRecord } from '@/core/zubs/records'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { zubs } from '@/core/zubs/zubs'
import { getDateText, getDateTextFromSeconds, getDateTimeText, getTimeText } from './dateTexts'
import { inDifferentTimezone } from './homeTimezone'

afterEach(() => userCore.clear())

it.each([0, '0', '', null, undefined, new Date(NaN)])('shows no time for %j', (value) => {
  expect([getDateText(value), getTimeText(value)]).toEqual(['', ''])
})

it("writes by the zub's format, unless a pattern or the fixed one is asked for", async () => {
  // 12:15 UTC on 1 February 2021, hence 13:15 in Berlin. It is passed as text here and as a number
  // below.
  const stamp = 1612181700
  expect(getDateTimeText(String(stamp))).toBe('01.02.2021 13:15')

  const formats = { date: 'MM/DD/YYYY', time: 'h:mm a', datetime: 'MM/DD/YYYY h:mm a', dateonly: 'MM/DD' }
  fakeServer(() => ({
    success: true,
    zub: { ID: 1, name: 'Harbour', products: [], dateformat: { formats } },
  }))
  // Until this has loaded the zub, the texts come out in the default pattern. Afterwards its own
  // formats apply.
  await zubGlobals.refresh()

  expect([getDateText(stamp), getTimeText(stamp), getDateTimeText(stamp)]).toEqual([
    '02/01/2021',
    '1:15 PM',
    '02/01/2021 1:15 PM',
  ])
  const texts = [getDateText(stamp, { format: 'fixed' }), getDateTextFromSeconds(stamp)]
  expect([...texts, getTimeText(stamp, { format: 'H' })]).toEqual(['01.02.2021', '01.02.2021', '13'])
})

/**
 * Minutes from local time to UTC, so zones east of it are negative. Lagos has no summer time and
 * differs from Berlin in July only.
 */
const berlin = { offset_winter: -60, offset_summer: -120 }
const lagos = { offset_winter: -60, offset_summer: -60 }

it.each([
  { home: berlin, other: lagos, differs: false },
  { home: { offset_winter: '-60', offset_summer: '-120' }, other: lagos, differs: false },
  { home: lagos, other: berlin, differs: true },
  { home: undefined, other: lagos, differs: true },
  { home: undefined, other: undefined, differs: false },
])('compares a device in Berlin with the home zub, else with the first: %j', ({ home, other, differs }) => {
  const zub = (ID: number, name: string, timezoneInfo: ZubRecord['timezoneInfo']): ZubRecord => ({
    ID,
    name,
    timezoneInfo,
    products: [],
    users: {},
    groups: {},
  })
  // The member's home is zub 2, so `other` counts only where `home` is undefined. With neither
  // known, nothing is said to differ.
  zubs.set({ 1: zub(1, 'Harbour', other), 2: zub(2, 'Resort', home) })
  userCore.update({ ID: 7, homezubID: 2 })
  expect(inDifferentTimezone()).toBe(differs)
})
