/*
 * Checks which day of an item is found when the one asked for, day 5, is not among its days. The
 * reader answers from a list in memory and refuses a day that the list lacks.
 */
import { expect, test } from 'vitest'
import { RefusedError } from '@/core/http/answers'
import { readOccurrence } from './readOccurrence'

interface Detail {
  itemID: number
  dayID: number
  eventID: number
  isOnly?: boolean
}

/** The days of item 1 by now. Day 0 stands for the first of them. */
const one: Detail[] = [{ itemID: 1, dayID: 12, eventID: 90, isOnly: true }]
const series: Detail[] = [
  { itemID: 1, dayID: 3, eventID: 70 },
  { itemID: 1, dayID: 12, eventID: 90 },
]

test.each<[string, Detail[], eventID: number | undefined, otherDays: number[], day: number | undefined]>([
  ['an item that has been moved', one, undefined, [0], 12],
  ['an occurrence that has been moved', series, 90, [0, 12], 12],
  ['an occurrence that has been deleted', series, 80, [0, 12], undefined],
  ['an occurrence of which nothing is known', series, undefined, [0, 12], undefined],
])('%s', async (_, days, eventID, otherDays, day) => {
  const reader = {
    read: ({ dayID }: { dayID?: number }) => {
      // Day 0 matches the first entry, as a missing day does. In `series` that is day 3 with event
      // 70, so event 90 is found only under day 12.
      const detail = days.find((one) => !dayID || one.dayID === dayID)
      return detail ? Promise.resolve(detail) : Promise.reject(new RefusedError({ success: false }))
    },
    about: (detail: Detail) => detail,
    otherDays: () => Promise.resolve(otherDays),
  }
  // A rejection counts as no day found.
  const found = await readOccurrence(reader, { ID: 1, dayID: 5 }, eventID).catch(() => undefined)
  expect(found?.dayID).toBe(day)
})
