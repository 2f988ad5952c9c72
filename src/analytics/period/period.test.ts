/*
 * Pins down the date arithmetic of periods: the days a preset stands for, the seconds that are
 * sent, the points a chart is cut into and the counts found for them. Days are built in local
 * time, and the expected seconds hold for a time zone one hour ahead of UTC in winter.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { memberZubs } from '@/core/session/memberZubs'
import { countsAt, groupingOf, pointsOf, type Grouping } from './grouping'
import { periodText, toSeconds } from './period'
import { periodOfPreset } from './presets'

/**
 * With a time but no zone the text is read as local; a bare "2024-03-06" would be midnight in UTC.
 */
const day = (text: string) => new Date(`${text}T00:00`)

describe('presets', () => {
  // A Wednesday.
  beforeEach(() => void vi.setSystemTime('2024-03-06T10:20'))
  // Gives the real clock back, so that later tests do not run on the set date.
  afterEach(() => void vi.useRealTimers())

  // Both ends count, so `last7Days` covers eight days, 28 February to 6 March.
  it.each([
    ['yesterday', '05.03.2024', '05.03.2024'],
    ['lastWeek', '26.02.2024', '03.03.2024'],
    ['lastMonth', '01.02.2024', '29.02.2024'],
    ['last7Days', '28.02.2024', '06.03.2024'],
    ['lastDays_60', '06.01.2024', '06.03.2024'],
    ['overall', '01.01.2020', '06.03.2024'],
    ['custom', undefined, undefined],
  ])('%s is %s to %s', (preset, start, end) => {
    // The creation time is noon UTC on 1 January 2020, far enough from midnight to fall on that
    // day in nearly every time zone.
    expect(periodOfPreset(preset, { createTime: '1577880000' })).toEqual(start ? { start, end } : {})
  })
})

it('asks from midnight to the last second of the day, also where the clocks change', () => {
  // The two lie 82,799 seconds apart, one less than 23 hours: this day loses an hour.
  expect(toSeconds({ start: '31.03.2024', end: '31.03.2024' })).toEqual({
    start: 1_711_839_600,
    end: 1_711_922_399,
  })
  expect(toSeconds({ end: '' })).toEqual({})
})

// The rows step over the limits: 30 days and 31, then 210 and 211 in a leap year. The fifth row
// has 917 days.
it.each([
  ['01.10.2024', '30.10.2024', 'day'],
  ['01.10.2024', '31.10.2024', 'week'],
  ['01.01.2024', '28.07.2024', 'week'],
  ['01.01.2024', '29.07.2024', 'month'],
  ['01.01.2024', '05.07.2026', 'year'],
  ['', '05.07.2026', 'year'],
])('groups %s to %s by %s', (start, end, grouping) => {
  expect(groupingOf({ start, end })).toBe(grouping)
})

// The last column is the period of the first point, which is cut off where the asked period
// begins.
it.each<[Grouping, string, string, string[], string]>([
  ['day', '2024-03-30', '2024-04-01', ['30.03.2024', '31.03.2024', '01.04.2024'], '30.03.2024-30.03.2024'],
  // 1 January 2021 was a Friday, and belongs to the last week of 2020.
  ['week', '2021-01-01', '2021-01-12', ['CW53 2020', 'CW1 2021', 'CW2 2021'], '01.01.2021-03.01.2021'],
  [
    'month',
    '2024-01-31',
    '2024-04-30',
    ['01.2024', '02.2024', '03.2024', '04.2024'],
    '31.01.2024-31.01.2024',
  ],
  ['year', '2023-12-31', '2024-01-01', ['2023', '2024'], '31.12.2023-31.12.2023'],
])('has one point for each %s that the period touches', (grouping, from, to, labels, first) => {
  const points = pointsOf(grouping, day(from), new Date(`${to}T23:59:59`))
  expect(points.map(({ label }) => label)).toEqual(labels)
  expect(`${points[0]?.period.start}-${points[0]?.period.end}`).toBe(first)
})

it('finds the counts of a week by each name that the server may use', () => {
  // The first week has days in both years, so 2 and "3" add up to 5. The others find their count
  // under "01.2021" and "2.2021", with and without the zero.
  const counts = { '53.2020': 2, '53.2021': '3', '01.2021': 4, '2.2021': 5 }
  expect(countsAt(pointsOf('week', day('2020-12-28'), day('2021-01-17')), counts)).toEqual([5, 4, 5])
})

it('writes days as the hotel does', () => {
  // The spy still calls the original while its argument is worked out, so the real format can be
  // copied with just the date changed.
  vi.spyOn(memberZubs, 'getDateFormat').mockReturnValue({
    ...memberZubs.getDateFormat(),
    formats: { ...memberZubs.getDateFormat().formats, date: 'YYYY-MM-DD' },
  })
  expect(periodText({ start: '01.03.2024', end: '07.03.2024' })).toBe('2024-03-01 - 2024-03-07')
  expect(periodText({ start: '01.03.2024', end: '01.03.2024' })).toBe('2024-03-01')
  expect(pointsOf('day', day('2024-03-01'), day('2024-03-01'))).toMatchObject([{ label: '2024-03-01' }])
  vi.restoreAllMocks()
})
