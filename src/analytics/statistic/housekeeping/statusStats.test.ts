/*
 * Pins how the counts for works and for rooms are folded into one record of totals, with and
 * without pickup kept apart from dirty.
 */
import { expect, it } from 'vitest'
import { statsOfRooms, statsOfWorks } from './statusStats'

it('counts works by status and occupation, those of nobody apart', () => {
  const stats = statsOfWorks([
    { workStatus: 'failed', vacant: '2', occupied: 1 },
    { workStatus: 'rework', vacant: 1 },
    { workStatus: 'open', occupied: 4, unassigned_occupied: '3' },
    { workStatus: 'no_cleaning', vacant: 5 },
  ])
  // The overall 13 is 3 + 1 + 4 + 5, without the 3 unassigned. Dirty is 5 because the one rework
  // joins the 4 open works.
  expect(stats).toMatchObject({
    overallCount: 13,
    statusCount_failed: 3,
    vacant_statusCount_failed: 2,
    statusCount_dirty: 5,
    occupied_statusCount_dirty: 4,
    statusCount_unassigned: 3,
  })
  expect(statsOfWorks([{ workStatus: 'rework', vacant: 1 }], true)).toMatchObject({ statusCount_pickup: 1 })
})

it('counts rooms that were picked up as dirty unless they are told apart', () => {
  const result = {
    overallCount: '9',
    vacant_statusCount_dirty: 2,
    occupied_statusCount_pickup: '3',
    outOfOrder: 1,
  }
  // Dirty takes 2 vacant and 3 picked up.
  expect(statsOfRooms(result)).toMatchObject({ overallCount: 9, statusCount_dirty: 5, outOfOrder: 1 })
  expect(statsOfRooms(result, true)).toMatchObject({ statusCount_dirty: 2, statusCount_pickup: 3 })
})
