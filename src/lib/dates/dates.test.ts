/*
 * Covers the date helpers together: patterns written and read, calendar steps, day texts, stamps,
 * zone names and the moment wrapper. Every test starts with the clock fixed, because reading by a
 * pattern fills gaps from the present moment. Some cases also switch the time zone through `TZ`.
 * Clock and zone are both put back after each test, so that none affects the next.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import {
  addMonths,
  getDayStart,
  getDiffDays,
  getMonday,
  getTodayPlusDays,
  getWeek,
  isLeapYear,
} from './calendar'
import { formatDate } from './format'
import { moment } from './moment'
import { compareDates, getDateFromFormat, isDate, parseDate } from './parse'
import { getDateFromText, getTimeStamp } from './stamps'
import { getLocalTimezone } from './timezone'

/** Local time. */
const at = (text: string) => new Date(text.includes('T') ? text : `${text}T00:00`)

// In much of Europe the clocks go forward on the day after this one, so steps beyond it cross a
// day of 23 hours.
beforeEach(() => vi.setSystemTime(at('2024-03-30T10:20:30')))
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllEnvs()
})

describe('patterns', () => {
  // Runs that are no token stay as they are, such as all of `YY DDD MMMM`. At 23:00, `k` counts
  // from 1 and gives 24, while `KK` counts from 0 to 11.
  it.each([
    ['2024-03-05T09:07:03', 'DD.MM.YYYY HH:mm:ss', '05.03.2024 09:07:03'],
    ['2024-03-05', 'd.M.yy', '5.3.24'],
    ['2024-03-05', 'EE, MMM d / E NNN', 'Tuesday, March 5 / Tue Mar'],
    ['2024-03-05', 'YY DDD MMMM', 'YY DDD MMMM'],
    ['2024-03-05T00:30', 'h:mm a', '12:30 AM'],
    ['2024-03-05T13:05', 'h:mm a', '1:05 PM'],
    ['2024-03-05T23:00', 'k KK', '24 11'],
  ])('write %s by %s', (date, pattern, text) => {
    expect(formatDate(at(date), pattern)).toBe(text)
  })

  // What a pattern leaves out shows in the results: 10:20:30 comes from the fixed clock, and a
  // time without a date falls on 1 March. The weekday `tue` is skipped, not checked, for 5 March
  // 2023 was a Sunday.
  it.each([
    ['29.02.2024', 'dd.MM.yyyy', '2024-02-29T10:20:30'],
    [' 5. 3.2024', 'd.M.YYYY', '2024-03-05T10:20:30'],
    ['05.03.70', 'DD.MM.yy', '2070-03-05T10:20:30'],
    ['05.03.71', 'dd.MM.yy', '1971-03-05T10:20:30'],
    ['tue, MAR 5, 2023', 'E, MMM d, y', '2023-03-05T10:20:30'],
    ['12:15 am', 'h:mm a', '2024-03-01T00:15:30'],
    ['12:15 PM', 'h:mm a', '2024-03-01T12:15:30'],
    ['24', 'k', '2024-03-01T23:20:30'],
  ])('read "%s" by %s', (text, pattern, date) => {
    expect(new Date(getDateFromFormat(text, pattern))).toEqual(at(date))
  })

  // In turn: two days that their month lacks, a blank left over at the end, a month name cut
  // short, an hour beyond 23, and `D`, which is a token for writing but not for reading.
  it.each([
    ['29.02.2023', 'dd.MM.yyyy'],
    ['31.04.2024', 'dd.MM.yyyy'],
    ['5.3.2024 ', 'd.M.yyyy'],
    ['Ma 5, 2024', 'MMM d, y'],
    ['24:00', 'HH:mm'],
    ['5', 'D'],
  ])('refuse "%s" by %s', (text, pattern) => {
    expect(isDate(text, pattern)).toBe(false)
  })

  it('are guessed month first unless asked otherwise', () => {
    expect(parseDate('3/4/2024')).toEqual(at('2024-03-04T10:20:30'))
    expect(parseDate('3/4/2024', true)).toEqual(at('2024-04-03T10:20:30'))
    expect(parseDate('soon')).toBeNull()
  })

  it('compare two texts', () => {
    // Both texts get the same time of day from the fixed clock, so equal days compare as 0.
    const withNewYear = (text: string) => compareDates(text, 'd.M.y', '2024-1-1', 'y-M-d')
    expect(['2.1.2024', '1.1.2024', 'never'].map(withNewYear)).toEqual([1, 0, -1])
  })
})

describe('calendar', () => {
  it.each([
    ['2024-01-31', 1, '2024-02-29'],
    ['2023-03-31', -1, '2023-02-28'],
    ['2023-12-15T10:30', 1, '2024-01-15T10:30'],
    ['2024-01-31', -14, '2022-11-30'],
  ])('moves %s by %i months', (start, count, end) => {
    const date = at(start)
    // `toBe` makes sure that the very date passed in is moved and returned, not a copy.
    expect(addMonths(date, count)).toBe(date)
    expect(date).toEqual(at(end))
  })

  it('knows leap years', () => {
    expect([1900, 2000, at('2024-01-01'), 2023].map(isLeapYear)).toEqual([false, true, true, false])
  })

  // Where 31 March has 23 hours, adding 48 hours to midnight on the 30th would give 01:00 on 1
  // April. Calendar steps still give midnight.
  it('counts days across a change of the clocks', () => {
    expect(getTodayPlusDays(2)).toEqual(at('2024-04-01'))
    expect(getDayStart(at('2024-03-31T15:00').getTime())).toEqual(at('2024-03-31'))
    expect(getMonday(at('2024-03-31T15:00'))).toEqual(at('2024-03-25T15:00'))
    expect(getDiffDays(at('2024-01-02T12:00'), at('2024-01-01'))).toBe(1)
  })

  // A week belongs to the year of its Thursday. 1 January 2021 was a Friday, so it is still in
  // week 53 of 2020; 30 December 2024 was a Monday and opens week 1 of 2025.
  it.each([
    ['2021-01-01', 53, 'Europe/Berlin'],
    ['2021-01-04', 1, 'Europe/Berlin'],
    ['2024-12-30', 1, 'Europe/Berlin'],
    ['2024-07-01', 27, 'Australia/Sydney'],
  ])('puts %s in week %i in %s', (date, week, zone) => {
    // The zone has to be set before `at` runs, as that reads the text as local time.
    vi.stubEnv('TZ', zone)
    expect(getWeek(at(date))).toBe(week)
  })
})

describe('day texts', () => {
  // February 2021 has 28 days, so the 31st rolls over to 3 March. The `@` row names an instant,
  // which matches 13:15:30 only in a zone one hour ahead of UTC in winter.
  it.each([
    ['1.2.2021', '2021-02-01'],
    ['2021-02-01', '2021-02-01'],
    ['31.02.2021', '2021-03-03'],
    ['@1612181730', '2021-02-01T13:15:30'],
  ])('reads %s', (text, date) => {
    expect(getDateFromText(text)).toEqual(at(date))
  })

  it.each(['', '0000-00-00', '1/2/2021', '1.2.2021 10:00', '@soon'])('finds no date in "%s"', (text) => {
    expect([getDateFromText(text), getTimeStamp(text)]).toEqual([false, ''])
  })

  // 1600 milliseconds round to 2 seconds, a time in 1969 is raised from below 0 to 0, and an
  // invalid date gives the empty text.
  it('gives stamps in whole seconds, never below 0', () => {
    expect(['2021-01-01', '01.01.1969', new Date(1600), new Date(NaN)].map(getTimeStamp)).toEqual([
      1609455600,
      0,
      2,
      '',
    ])
  })
})

describe('time zones', () => {
  it.each([
    ['Europe/Berlin', '2024-01-15', 'Central European Time'],
    ['Europe/Berlin', '2024-07-15', 'Central European Summer Time'],
    ['Europe/London', '2024-01-15', 'Western European Time'],
    ['UTC', '2024-07-15', 'Coordinated Universal Time (UTC)'],
    ['Asia/Kolkata', '2024-07-15', 'India Standard Time'],
    ['Asia/Shanghai', '2024-07-15', 'China Standard Time'],
    ['Pacific/Auckland', '2024-07-15', 'New Zealand Standard Time'],
    ['Australia/Adelaide', '2024-07-15', 'UTC+9:30'],
  ])('names %s on %s', (zone, date, name) => {
    vi.stubEnv('TZ', zone)
    expect(getLocalTimezone(at(date))).toBe(name)
  })

  // 0 is falsy, so defaulting the offsets with `||` would lose them.
  it('takes given offsets, 0 included', () => {
    expect(getLocalTimezone(new Date(), 0, 0)).toBe('Coordinated Universal Time (UTC)')
  })
})

describe('moment', () => {
  const shown = 'y-MM-dd HH:mm'

  // 18 February 2024 ends its week, which therefore starts on Monday the 12th. Only the week keeps
  // the 9:30.
  it.each([
    ['day', '2024-02-18 00:00', '2024-02-18 23:59'],
    ['week', '2024-02-12 09:30', '2024-02-18 09:30'],
    ['month', '2024-02-01 00:00', '2024-02-29 23:59'],
    ['year', '2024-01-01 00:00', '2024-12-31 23:59'],
  ] as const)('bounds the %s of a Sunday', (period, start, end) => {
    const sunday = moment('18.2.2024 9:30', 'd.M.y H:mm')
    expect([sunday.startOf(period).format(shown), sunday.endOf(period).format(shown)]).toEqual([start, end])
  })

  it('moves itself, carries spare days over, and cuts differences towards zero', () => {
    const date = moment(at('2023-01-31'))
    // Cloned first, because `add` moves `date` itself.
    const before = date.clone()
    date.add(1, 'month')
    expect(date.format(shown)).toBe('2023-03-03 00:00')
    // Months are compared by number, March less January. The 47 hours to the later date are -1.96
    // days, cut to -1.
    expect([date.diff(before, 'months'), before.diff(at('2023-02-01T23:00'), 'days')]).toEqual([2, -1])
  })
})
