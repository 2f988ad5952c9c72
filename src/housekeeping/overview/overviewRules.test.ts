/*
 * Checks the rules by which the overview picks, groups and orders the rooms, works, activities,
 * routines and breaks of a day. The rules are plain functions and are called directly, without a
 * screen or requests. Rooms and works are built from `room` and `workOf`, which use the same wire
 * conversion as real answers, and the results are reduced to the few fields a rule is about.
 */
import { expect, it } from 'vitest'
import { today } from '@/common/housekeeping/day'
import { workUnitName } from '../works/workFacts'
import {
  toStatusChange,
  toWorkGroup,
  toWorkUnit,
  type WireStatusChange,
  type WireWorkGroup,
} from '../works/workWire'
import { activitiesOf } from './activity/activities'
import { breaksOf, isInBreak } from './day/activity'
import { byRecipients } from './day/bundles'
import { roomEntriesOf } from './day/rooms'
import { shownRoutinesOf, type ShownRoutines } from './day/shownRoutines'
import { isShown, type OverviewFilter } from './filter/overviewFilter'

/**
 * The filter cases below depend on this room being dirty and vacant.
 */
const room = {
  ID: 1,
  type: 'location',
  name: 'Room 101',
  housekeepingStatus: 'dirty',
  frontOfficeStatus: 'vacant',
} as const
/**
 * What a test passes in replaces the defaults. Without any, it is an open work in room 1.
 */
const workOf = (wire: Partial<WireWorkGroup>) =>
  toWorkGroup({ routineType: '', workStatus: 'open', date: '', workUnit: room, ...wire })

it('lets the cleaning stand for its room, and lists closed rooms only where rooms are cleaned', () => {
  // Both works are in room 1. Routine 1 is the cleaning and routine 2 the inspection, as the IDs
  // handed over below say.
  const works = [workOf({ ID: 5, routineID: 1 }), workOf({ ID: 6, routineID: 2 })]
  const units = [
    toWorkUnit(room),
    toWorkUnit({ ...room, ID: 2, frontOfficeStatus: 'out_of_order' }),
    toWorkUnit({ ...room, ID: 3 }),
  ]
  const entries = roomEntriesOf(works, units, {
    groups: [],
    routines: [],
    housekeepingID: 1,
    inspectionID: 2,
  })
  // Room 1 appears once with both works. Room 2 has no work but is out of order, so it is listed
  // empty, while room 3 has neither work nor a closed status and is missing.
  expect([...entries].map(([ID, { works }]) => [ID, works.map(({ ID }) => ID)])).toEqual([
    [1, [5, 6]],
    [2, []],
  ])
  // Without a cleaning routine the closed room 2 drops out too, and only the room with works is
  // left.
  expect([...roomEntriesOf(works, units, { groups: [], routines: [] }).keys()]).toEqual([1])
})

// Each row gives a filter, then whether the bare unit and whether the work in it are shown. "done"
// hides the open work but not the unit, which has no work status. In the third row "dirty" fits
// and "occupied" does not, so both are hidden: all conditions must hold.
it.each<[OverviewFilter, unit: boolean, work: boolean]>([
  [{ search: 'ROOM 1', roomStatus: 'dirty', unitIDs: [1] }, true, true],
  [{ workStatus: 'done' }, true, false],
  [{ roomStatus: 'dirty', frontOfficeStatus: 'occupied' }, false, false],
  [{ unitIDs: [2] }, false, false],
])('filters by %j', (filter, unit, work) => {
  const items = [{ workUnit: toWorkUnit(room) }, workOf({})]
  expect(items.map((item) => isShown(item, filter, { zubID: 0 }))).toEqual([unit, work])
})

it('lists who changed which room to what, the newest first', () => {
  const cleaning = workOf({ ID: 5, unitID: 1, routineType: 'housekeeping' })
  const inspection = workOf({ ID: 6, unitID: 1, routineType: 'inspection' })
  const change = { newStatus: 'done', userID: 7, unitID: 1, unitName: 'Lobby' } as const
  // Times arrive as numbers or as text, and two of them are equal, so that the order of a tie is
  // covered as well.
  const changes: WireStatusChange[] = [
    { ...change, createTime: 100, routineType: 'housekeeping', newStatus: 'abort' },
    { ...change, createTime: '300', routineType: 'inspection', newStatus: 'rework' },
    { ...change, createTime: 200, routineType: 'housekeeping', itemID: '6' },
    { ...change, createTime: 300, unitID: 9, newStatus: 'paused' },
  ]
  // Of the two changes at 300 the later in the list comes first. Unit 9 belongs to no known work,
  // so it keeps the name from its change and gets work ID 0. The others take the name of their
  // room, not "Lobby". "rework" finds work 6 by unit and routine type, "done" finds it by its
  // `itemID` despite the other type, and "abort" is listed as "open".
  const activities = activitiesOf(changes.map(toStatusChange), [cleaning, inspection], [])
  expect(
    activities.map(({ workUnit, workStatus, workID }) => [workUnitName(workUnit), workStatus, workID]),
  ).toEqual([
    ['Lobby', 'paused', 0],
    ['Room 101', 'rework', 6],
    ['Room 101', 'done', 6],
    ['Room 101', 'open', 5],
  ])
})

it('covers the routines of all groups in maintenance, and of the standard group in housekeeping', () => {
  const routine = { name: '', enabled: true, followUpID: 0 }
  const routines = [
    { ...routine, ID: 1, type: 'housekeeping', group: 'rooms' },
    { ...routine, ID: 2, type: 'ppm', group: 'boilers' },
    { ...routine, ID: 3, type: 'ppm', group: 'lifts' },
  ]
  // "boilers" has no daily steps on purpose: maintenance must find this group through its routine
  // alone.
  const daily = { involvedRoutineTypes: [] }
  const state = {
    oneTimeSetupSteps: [],
    dailySetupSteps: [
      { ...daily, group: 'rooms', steps: [{ name: 'workAllocation', routineID: 1 }], involvedRoutines: [1] },
      { ...daily, group: 'lifts', steps: [], involvedRoutines: [3] },
    ],
    dailySetupStepsDone: [],
    settings: { basicSettings: {} },
    routines,
    labels: [],
    ableToSendRoomstatusToPms: false,
  }
  const IDs = ({ groups, routines }: ShownRoutines) => [groups, routines.map(({ ID }) => ID)]
  // "lifts" has daily steps too, but housekeeping covers only "rooms".
  expect(IDs(shownRoutinesOf(state, 'housekeeping'))).toEqual([['rooms'], [1]])
  expect(IDs(shownRoutinesOf({ ...state, routines: routines.slice(1) }, 'ppm'))).toEqual([
    ['boilers', 'lifts'],
    [2, 3],
  ])
})

it('puts maintenance without recipients first, and the same recipients together', () => {
  // Both recipients have ID 3, so telling them apart by ID alone would mix up the team and the
  // user.
  const team = { ID: 3, name: 'Workshop', meta: {} }
  const anna = { ID: 3, name: 'Anna' }
  const works = [[anna, team], [], [team, anna], [anna]].map((recipients) =>
    workOf({ primaryTaskID: 1, tasks: [{ ID: 1, name: '', recipients }] }),
  )
  // The first and third work have the same recipients in a different order and share one shelf.
  // Anna alone is a shelf of her own, and the work without recipients comes first although it was
  // second.
  expect(byRecipients(works).map(({ title, bundles }) => [title, bundles[0]?.works.length])).toEqual([
    ['Manual assignment', 1],
    ['Workshop, Anna', 2],
    ['Anna', 1],
  ])
})

it('keeps the breaks of earlier days, but not one that was never ended', () => {
  // Times are in seconds, and 86,400 of them make a day.
  const lastWeek = today() - 7 * 86_400
  const breaks = breaksOf([
    { type: 'pause', userID: 1, startTime: lastWeek, endTime: lastWeek + 600 },
    { type: 'pause', userID: 2, startTime: lastWeek, endTime: 0 },
    { type: 'pause', userID: 3, startTime: today(), endTime: 0 },
    { type: 'work', userID: 4, startTime: today(), endTime: 0 },
  ])
  // User 1 ended the break last week, so it is kept. User 2 never did, so it is dropped. User 3
  // began one today that may still be running, and user 4 has working time, not a break.
  expect([...breaks.keys()]).toEqual([1, 3])
  // Being kept does not mean being in a break: user 1 is back, and only user 3 is still away.
  expect([1, 2, 3, 4].filter((userID) => isInBreak(breaks, userID))).toEqual([3])
})
