/*
 * Checks that a work or a room is listed under exactly the figures that count it. setUp() loads a
 * fake setup for one zub, then figuresWith() builds the series of a chart, turns the counters of
 * each into text and back, and keeps the figures for which isCounted() holds. The tables run this
 * over works, rooms and works counted by the server.
 */
import { expect, it } from 'vitest'
import { qvFinishSetup } from '@/common/housekeeping/qvFinishSetup'
import { isInspecting } from '@/common/housekeeping/setup/setupState'
import { fakeServer } from '@/core/http/fakeServer'
import { toWorkGroup, toWorkUnit, type WireWorkGroup, type WireWorkUnit } from '../works/workWire'
import { figureIn, figureLabel, figureText, isCounted, type Figure } from './figure'
import { seriesOf } from './statusSeries'
import type { StatusStatsRecord } from './statusStats'

const owner = { zubID: 5 }
const BY_DEFAULT = { isInspectionEnabled: true, showUnassignedInOverview: false }

async function setUp(settings: Partial<typeof BY_DEFAULT> = {}) {
  const { isInspectionEnabled, showUnassignedInOverview } = { ...BY_DEFAULT, ...settings }
  fakeServer(() => ({
    success: true,
    oneTimeSetupSteps: [],
    dailySetupSteps: [],
    defaultColors: {},
    routines: [
      { ID: 1, type: 'housekeeping', enabled: 1 },
      { ID: 2, type: 'inspection', enabled: Number(isInspectionEnabled) },
    ],
    settings: { basicSettings: { showUnassignedInOverview: Number(showUnassignedInOverview) } },
  }))
  // All tests use the same owner, so each renews the setup before reading its own.
  qvFinishSetup.renew(owner)
  await qvFinishSetup.read(owner)
}

const COUNTERS = ['dirty', 'pickup', 'failed', 'clean', 'cleanInspected', 'waiting', 'unassigned']
/**
 * Every stage gets a value above 0, because seriesOf() drops empty series and their figures would
 * go untested.
 */
const ONE_OF_EACH: StatusStatsRecord = Object.fromEntries<number>([
  ...COUNTERS.map((counter) => [`statusCount_${counter}`, 1] as const),
  ['outOfOrder', 1],
  ['outOfService', 1],
])

/** Those of a chart's figures that list the item, by name. */
function figuresWith(item: Parameters<typeof isCounted>[0], of: string, isServersCount = false): string[] {
  // A chart of rooms uses the housekeeping series, as "room" is no routine type. In the server's
  // count, dirty and pickup share one figure.
  const rules = {
    routineType: of === 'room' ? 'housekeeping' : of,
    isInspectionEnabled: isInspecting(qvFinishSetup.stateOf(owner)),
    splitDirtyPickup: !isServersCount,
  }
  // The trip through the text shows that an address carries all that isCounted() needs.
  return seriesOf(ONE_OF_EACH, rules, owner)
    .map(({ counters }) => figureIn(figureText(of, counters, isServersCount)))
    .filter((figure): figure is Figure => figure !== undefined && isCounted(item, figure, owner))
    .map((figure) => figureLabel(figure, owner))
}

const TO_CLEAN = 'Cleaning pending / In progress'

// The two lists are the labels expected in the housekeeping and the inspection chart. A delayed
// work falls to dirty. Work with userID 0 is unassigned, or dirty where the setting shows it.
// Routine 9 is not in the setup, so its type is undefined and no chart lists it.
it.each<[Partial<WireWorkGroup>, Partial<typeof BY_DEFAULT>, cleanings: string[], inspections: string[]]>([
  [{ workStatus: 'delay' }, {}, [TO_CLEAN], []],
  [{ workStatus: 'rework' }, {}, ['Pickup'], []],
  [{ userID: 0 }, {}, ['Unassigned'], []],
  [{ userID: 0 }, { showUnassignedInOverview: true }, [TO_CLEAN], []],
  [{ userID: 0, workStatus: 'done' }, {}, [], []],
  [{ workStatus: 'done' }, {}, ['Inspection done'], []],
  [{ workStatus: 'done' }, { isInspectionEnabled: false }, ['Cleaning done'], []],
  // The room is clean, but nobody has cleaned it on this day.
  [{ routineID: 2, routineType: 'inspection' }, {}, ['Cleaning done'], ['Open / Inspection in progress']],
  [{ routineID: 2, routineType: 'inspection', previousWorkID: 4 }, {}, [], ['Open / Inspection in progress']],
  [{ routineID: 9 }, {}, [], []],
])(
  'lists the work %j, with %j, under the figures that count it',
  async (wire, settings, cleanings, inspections) => {
    await setUp(settings)
    const work = toWorkGroup({
      userID: 7,
      routineID: 1,
      routineType: 'housekeeping',
      workStatus: 'open',
      date: '',
      workUnit: { type: 'location', roomType: 'room', housekeepingStatus: 'clean' },
      ...wire,
    })
    expect([figuresWith(work, 'housekeeping'), figuresWith(work, 'inspection')]).toEqual([
      cleanings,
      inspections,
    ])
    // A work never counts in a chart of rooms, even though its unit is a room.
    expect(figuresWith(work, 'room')).toEqual([])
  },
)

// A closed room is listed under its closure alone, even if it is clean. A room without a status
// counts as dirty, and a common area does not match a figure of "room".
it.each<[Partial<WireWorkUnit>, isInspectionEnabled: boolean, string[]]>([
  [{ housekeepingStatus: 'clean', frontOfficeStatus: 'out_of_order' }, true, ['Out of order']],
  [{ housekeepingStatus: 'out_of_service' }, true, ['Out of service']],
  [{ housekeepingStatus: 'inspected' }, true, ['Inspection done']],
  [{ housekeepingStatus: 'inspected' }, false, ['Cleaning done']],
  [{}, true, [TO_CLEAN]],
  [{ roomType: 'commonArea' }, true, []],
])(
  'lists the room %j under the figure that counts it (inspected: %s)',
  async (wire, isInspectionEnabled, figures) => {
    await setUp({ isInspectionEnabled })
    const workUnit = toWorkUnit({ type: 'location', roomType: 'room', ...wire })
    expect(figuresWith({ workUnit }, 'room')).toEqual(figures)
  },
)

// The server counts a rework as pickup, which the joined dirty figure includes. Waiting has its
// own counter, for which the housekeeping chart has no series. Work of nobody stays unassigned
// even when done.
it.each<[Partial<WireWorkGroup>, string[]]>([
  [{ userID: 7, workStatus: 'rework' }, [TO_CLEAN]],
  [{ userID: 7, workStatus: 'waiting' }, []],
  [{ userID: 0, workStatus: 'done' }, ['Unassigned']],
])('lists the work %j under the figure in which the server has counted it', async (wire, figures) => {
  await setUp()
  const work = toWorkGroup({ routineID: 1, routineType: '', workStatus: 'open', date: '', ...wire })
  expect(figuresWith(work, 'housekeeping', true)).toEqual(figures)
})
