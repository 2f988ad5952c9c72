/*
 * Checks which days the month's grid holds and on which of them an appointment stands. `daysOf`
 * joins both steps: it builds the grid of a month, lets `distribute` place one appointment and
 * names the days that got it, so that a table row can state its result as one string. Expected
 * dates are local ones. The all-day test sets the time zone itself, and the hook after each test
 * puts it back.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { toEventEntry } from '../event/eventRecord'
import { distribute, monthGrid } from './monthGrid'

afterEach(() => vi.unstubAllEnvs())

const dayText = (date?: Date) => date?.toDateString()
/**
 * In seconds, as appointments carry them. A text without a zone is read as local time, one that
 * ends in Z as UTC.
 */
const at = (text: string) => new Date(text).getTime() / 1000

// September 2024 begins on a Sunday, so six days of August come before it: 6 + 30 + 6 = 42.
// February 2021 fills exactly four weeks and needs no other month.
it.each([
  ['2024-03-15', 35, 'Mon Feb 26 2024', 'Sun Mar 31 2024'],
  ['2021-02-10', 28, 'Mon Feb 01 2021', 'Sun Feb 28 2021'],
  ['2024-09-01', 42, 'Mon Aug 26 2024', 'Sun Oct 06 2024'],
  ['2026-12-31', 35, 'Mon Nov 30 2026', 'Sun Jan 03 2027'],
])('lays out the month of %s in whole weeks', (day, length, first, last) => {
  const grid = monthGrid(new Date(`${day}T12:00`))
  expect([grid.length, dayText(grid[0]), dayText(grid.at(-1))]).toEqual([length, first, last])
  // Catches days made by adding 24 hours at a time. Where the clocks change, those would drift to
  // 23:00 or 1:00.
  expect(grid.every((date) => date.getHours() === 0)).toBe(true)
})

/** The days of the month's grid, as "month/day", on which an appointment stands. */
function daysOf(month: string, wire: object): string {
  const days = monthGrid(new Date(`${month}-15T12:00`))
  return distribute([toEventEntry(wire)], days)
    .flatMap((entries, index) => {
      const date = days[index]
      return entries.length && date ? `${date.getMonth() + 1}/${date.getDate()}` : []
    })
    .join(' ')
}

// The row for 10/26 has equal start and end. It still gets its day, as the last moment is never
// taken to be before the start.
it.each([
  ['over midnight', '2026-03', '2026-03-10T23:00', '2026-03-11T01:00', '3/10 3/11'],
  ['until midnight', '2026-03', '2026-03-10T20:00', '2026-03-11T00:00', '3/10'],
  ['in the night the clocks go forward', '2026-03', '2026-03-28T23:30', '2026-03-29T03:30', '3/28 3/29'],
  ['on the day after', '2026-03', '2026-03-30T00:00', '2026-03-30T01:00', '3/30'],
  ['in the night they go back', '2026-10', '2026-10-24T23:30', '2026-10-25T23:30', '10/24 10/25'],
  ['on the day after that', '2026-10', '2026-10-26T00:00', '2026-10-26T00:00', '10/26'],
  ['across the new year', '2026-12', '2026-12-31T20:00', '2027-01-01T04:00', '12/31 1/1'],
  ['that ended before the grid begins', '2026-03', '2026-01-10T10:00', '2026-01-10T11:00', ''],
  ['that began before the grid', '2026-03', '2026-02-01T10:00', '2026-02-24T11:00', '2/23 2/24'],
  ['that begins after the grid', '2026-03', '2026-04-06T00:00', '2026-04-06T10:00', ''],
])('puts an appointment %s on the days it covers', (_, month, start, end, days) => {
  // One time goes in as text and the other as a number, so that `toEventEntry` has to cope with
  // both.
  expect(daysOf(month, { startTime: String(at(start)), endTime: at(end) })).toBe(days)
})

it.each(['Europe/Berlin', 'America/Los_Angeles', 'Pacific/Auckland'])(
  'puts all-day appointments on the same days in %s',
  (zone) => {
    vi.stubEnv('TZ', zone)
    // The same moments in each zone. In Los Angeles the first is still the afternoon of March 27,
    // so the days must not be taken from the local date.
    const [start, end] = [at('2026-03-28T00:00Z'), at('2026-03-30T00:00Z')]
    const offsets = { timezoneInfo: { offset_start: -60, offset_end: -120 } }
    const allDay = { ...offsets, isAllDay: '1', startTime: start }
    expect(daysOf('2026-03', { ...allDay, endTime: end })).toBe('3/28 3/29 3/30')
    // Some end with the last second of their last day.
    expect(daysOf('2026-03', { ...allDay, endTime: start + 86_399 })).toBe('3/28')
  },
)
