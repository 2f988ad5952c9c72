/*
 * Checks which due time a template's rule leads to. `now` is passed in, so the results do not
 * depend on the clock. The minutes count from midnight, 870 being 14:30, or from now if
 * `relativeHour` is 0.
 */
import { expect, it } from 'vitest'
import { relativeDeadline, type DeadlineRule } from './relativeDeadline'

/** A Thursday. */
const now = new Date(2027, 0, 28, 11, 0)
/**
 * 600 minutes are 10:00, an hour before `now`, so a rule that would hit today has to move on.
 */
const next = { timeUntilDeadline: 600, prioritizeRepeatOptions: true }
const counted = { ...next, repeatType: 'monthly', monthType: 'monthlyCount' }

// January and February 2027 have four Mondays each. A fifth one therefore means the last: 25
// January is past, which leaves 22 February.
it.each<[string, DeadlineRule, Date]>([
  ['today', { timeUntilDeadline: 870, daysUntilDeadline: 0 }, new Date(2027, 0, 28, 14, 30)],
  [
    'from now',
    { timeUntilDeadline: 90, daysUntilDeadline: '2', relativeHour: 0 },
    new Date(2027, 0, 30, 12, 30),
  ],
  ['a weekday that is past', { ...next, repeatType: 'weekly', dayOfWeek: [1, 4] }, new Date(2027, 1, 1, 10)],
  [
    'a weekday ahead',
    { ...next, timeUntilDeadline: 720, repeatType: 'weekly', dayOfWeek: ['4'] },
    new Date(2027, 0, 28, 12),
  ],
  ['the second Sunday', { ...counted, repeatNumber: 2, dayInWeekMonth: 7 }, new Date(2027, 1, 14, 10)],
  ['a fifth Friday', { ...counted, repeatNumber: 5, dayInWeekMonth: 5 }, new Date(2027, 0, 29, 10)],
  [
    'a fifth Monday that is none',
    { ...counted, repeatNumber: 5, dayInWeekMonth: 1 },
    new Date(2027, 1, 22, 10),
  ],
  ['a day of the month', { ...next, repeatType: 'monthly', dayInMonth: 3 }, new Date(2027, 1, 3, 10)],
  [
    'a date of the year',
    { ...next, repeatType: 'annual', annualDate: new Date(2020, 0, 6, 12).getTime() / 1000 },
    new Date(2028, 0, 6, 10),
  ],
])('finds %s', (_case, rule, expected) => {
  expect(relativeDeadline(rule, now).deadline).toBe(expected.getTime() / 1000)
})

// A missing day is not moved to the month's end. On 30 January at 11:00, 10:00 is past and
// February has no 30th, so March is next.
it.each([
  ['a short month', new Date(2027, 1, 10), 31, new Date(2027, 2, 31, 10)],
  ['what is past, and a short month', new Date(2027, 0, 30, 11), 30, new Date(2027, 2, 30, 10)],
])('passes over %s for the first month with the day of a series', (_, from, dayInMonth, expected) => {
  const rule = { ...next, repeatType: 'monthly', dayInMonth }
  expect(relativeDeadline(rule, from).deadline).toBe(expected.getTime() / 1000)
})

it('leaves the deadline alone without a distance, and ends a series after its days', () => {
  expect(relativeDeadline({ timeUntilDeadline: 600 }, now)).not.toHaveProperty('deadline')
  // One day ahead is 29 January at 10:00, and the series ends 10 days after that, on 8 February.
  const rule = {
    timeUntilDeadline: 600,
    daysUntilDeadline: 1,
    hasRepeats: 1,
    repetitionEnding: 1,
    repeatEnd: 10,
  }
  expect(relativeDeadline(rule, now)).toMatchObject({
    useRepeats: true,
    repeatEnd: new Date(2027, 1, 8, 10).getTime() / 1000,
  })
})
