/*
 * Checks how works and rooms are counted and how the counts are shown. The table runs single works
 * through countWork(), the second test takes rooms from countUnits() to seriesOf(), and the last
 * one starts from given counts and compares the series with the simple bar.
 */
import { expect, it } from 'vitest'
import { toWorkGroup, toWorkUnit, type WireWorkGroup, type WireWorkUnit } from '../works/workWire'
import { simpleBarOf } from './simpleBar'
import { seriesOf } from './statusSeries'
import {
  countUnits,
  countWork,
  withoutInspection,
  type StatisticRules,
  type StatusStatsRecord,
} from './statusStats'

/**
 * No setup is loaded here, so the expected labels and colours are those of an owner without one.
 */
const NO_ZUB = { zubID: 0 }
/**
 * The index is the routineID: 1 is housekeeping, 2 is inspection, and 9 lies outside and gives
 * undefined.
 */
const TYPES = [undefined, 'housekeeping', 'inspection']
const RULES: StatisticRules = { routineType: 'housekeeping', isInspectionEnabled: true }
const cleanRoom: WireWorkUnit = { type: 'location', housekeepingStatus: 'clean' }
const inspection = { routineID: 2, routineType: 'inspection', workUnit: cleanRoom }

// Each case overrides an open cleaning by user 7. An inspection by itself adds no overallCount,
// and with a previousWorkID it adds nothing to the housekeeping chart.
it.each<[string, Partial<WireWorkGroup>, Partial<StatisticRules>, StatusStatsRecord]>([
  ['work of nobody', { userID: 0, workStatus: 'paused' }, {}, { overallCount: 1, statusCount_unassigned: 1 }],
  ['work of nobody that is done', { userID: 0, workStatus: 'done' }, {}, {}],
  [
    'work of nobody, where that is shown',
    { userID: 0 },
    { showUnassignedInOverview: true },
    { overallCount: 1, statusCount_dirty: 1 },
  ],
  ['a rework', { workStatus: 'rework' }, {}, { overallCount: 1, statusCount_dirty: 1 }],
  [
    'a rework, apart',
    { workStatus: 'rework' },
    { splitDirtyPickup: true },
    { overallCount: 1, statusCount_pickup: 1 },
  ],
  ['an unknown routine', { routineID: 9 }, {}, {}],
  ['an inspection by itself', inspection, {}, { statusCount_clean_Insp: 1 }],
  ['an inspection after a cleaning', { ...inspection, previousWorkID: 4 }, {}, {}],
  [
    'a waiting inspection',
    { ...inspection, workStatus: 'waiting' },
    { routineType: 'inspection' },
    { overallCount: 1, statusCount_waiting: 1 },
  ],
])('counts %s', (_name, wire, rules, expected) => {
  const work = toWorkGroup({
    userID: 7,
    routineID: 1,
    routineType: 'housekeeping',
    workStatus: 'open',
    date: '',
    workUnit: { type: 'location' },
    ...wire,
  })
  // Comparing the whole record also shows that no other counter was touched.
  expect(countWork([work], (ID) => TYPES[ID], { ...RULES, ...rules })).toEqual(expected)
})

it('shows rooms by occupancy, and a closed one as closed only', () => {
  const rules = { ...RULES, splitOccupiedVacant: true }
  // All four rooms are clean, but the last is out of order and must not add to the clean count.
  const units = (['vacant', 'occupied', 'occupied', 'out_of_order'] as const).map((frontOfficeStatus) =>
    toWorkUnit({ ...cleanRoom, frontOfficeStatus }),
  )
  // The array has to match in length too, so this also checks that empty series are left out.
  expect(seriesOf(countUnits(units, rules), rules, NO_ZUB)).toMatchObject([
    { label: 'Vacant & Clean', value: 1, fillThePattern: false },
    { label: 'Occupied & Clean', value: 2, fillThePattern: true },
    { label: 'Out of order', value: 1 },
  ])
})

it('shows finished work as clean where nothing is inspected, leaving given counts alone', () => {
  const rules = { ...RULES, isInspectionEnabled: false }
  // Frozen, so that a write to the given record would throw.
  const given = Object.freeze({
    overallCount: 6,
    statusCount_dirty: 1,
    statusCount_clean: 2,
    statusCount_cleanInspected: 3,
  })
  const stats = withoutInspection(given)
  expect(seriesOf(stats, rules, NO_ZUB)).toMatchObject([
    { label: 'Cleaning pending / In progress', value: 1 },
    { value: 5, color: '#dff0d8' },
  ])
  // Clean is 2 + 3 = 5, and the rest is 6 - 0 - 0 - 5 = 1.
  expect(simpleBarOf(stats, rules, NO_ZUB)).toMatchObject({
    legend: [{ value: 5 }, { value: 1 }],
    values: [0, 0, 5, 1],
  })
  // Another routine has one finished stage. Without inspection it sums clean and inspected, 5 + 0.
  expect(seriesOf(stats, { ...rules, routineType: 'ppm' }, NO_ZUB)).toMatchObject([
    { label: 'Open / in progress', value: 1 },
    { label: 'Done', value: 5 },
  ])
})
