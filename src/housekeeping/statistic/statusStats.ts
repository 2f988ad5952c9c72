/*
 * Decides which counters a work or a room adds to and sums them into a record. countersOfWork()
 * and countersOfUnit() return names of counters for one item, and countWork() and countUnits()
 * tally those of many. As a list can ask the same two functions about a single item, it can agree
 * with the number in the chart. The rules passed in choose between the cases, and the given
 * records are not changed.
 */
import type { WorkGroupRecord, WorkUnitRecord } from '../works/workRecords'

export type StatusCounter =
  'dirty' | 'pickup' | 'failed' | 'clean' | 'cleanInspected' | 'waiting' | 'unassigned'
export type Occupancy = 'vacant' | 'occupied'

/**
 * Lone inspections, closures and overallCount have no form by occupancy.
 */
export type Counter =
  | `${'' | `${Occupancy}_`}statusCount_${StatusCounter}`
  | `statusCount_${'clean' | 'cleanInspected'}_Insp`
  | 'overallCount'
  | 'outOfService'
  | 'outOfOrder'

/** A missing counter is 0. */
export type StatusStatsRecord = Partial<Record<Counter, number>>

export interface StatisticRules {
  /** "housekeeping", "inspection" or another kind of routine. */
  routineType: string
  /**
   * Counting does not depend on it here. It shapes how the counts are shown.
   */
  isInspectionEnabled: boolean
  /**
   * If set, work without a user counts by its status instead of as unassigned.
   */
  showUnassignedInOverview?: boolean
  /**
   * If not set, pickups count as dirty.
   */
  splitDirtyPickup?: boolean
  splitOccupiedVacant?: boolean
  /** The server has counted the work, as it does for a dashboard. */
  isServersCount?: boolean
}

/** What is counted of a work. */
export type CountedWork = Pick<
  WorkGroupRecord,
  'userID' | 'routineID' | 'routineType' | 'workStatus' | 'workUnit' | 'previousWorkID'
>

/**
 * A dirty vacant room adds to statusCount_dirty and vacant_statusCount_dirty. With a front office
 * status other than vacant or occupied, only the first is counted, so split series can sum to less
 * than whole ones.
 */
const countersOfStatus = (
  counter: StatusCounter | undefined,
  { frontOfficeStatus: occupancy }: Pick<WorkUnitRecord, 'frontOfficeStatus'>,
): Counter[] => {
  if (!counter) return []
  const key = `statusCount_${counter}` as const
  return occupancy === 'vacant' || occupancy === 'occupied' ? [key, `${occupancy}_${key}`] : [key]
}

/**
 * Done and failed mean the same for every routine, so they come first. Outside housekeeping only
 * waiting stands apart, and inspection_pending counts as dirty there. In housekeeping it is
 * waiting that falls to dirty.
 */
function counterOfWork({ workStatus }: CountedWork, rules: StatisticRules): StatusCounter {
  if (workStatus === 'done') return 'cleanInspected'
  if (workStatus === 'failed') return 'failed'
  if (rules.routineType !== 'housekeeping') return workStatus === 'waiting' ? 'waiting' : 'dirty'
  if (workStatus === 'inspection_pending') return 'clean'
  return workStatus === 'rework' && rules.splitDirtyPickup ? 'pickup' : 'dirty'
}

/** A room that is inspected without a cleaning before has no cleaning to count, so its inspection counts instead. */
function countersOfLoneInspection(work: CountedWork): Counter[] {
  if (work.previousWorkID || work.routineType !== 'inspection') return []
  const room = work.workUnit.housekeepingStatus
  // The room has to fit the work: clean while the inspection is open or paused, inspected once it
  // is done. Otherwise nothing is counted. overallCount is left out in both cases.
  if (['open', 'paused'].includes(work.workStatus) && room === 'clean') return ['statusCount_clean_Insp']
  return work.workStatus === 'done' && room === 'inspected' ? ['statusCount_cleanInspected_Insp'] : []
}

/** The server counts work that waits apart from the rest, and that of nobody whatever its status. */
export const SERVERS_COUNTERS: Partial<Record<string, StatusCounter>> = {
  in_progress: 'dirty',
  paused: 'dirty',
  delay: 'dirty',
  open: 'dirty',
  rework: 'pickup',
  inspection_pending: 'clean',
  done: 'cleanInspected',
  failed: 'failed',
  waiting: 'waiting',
  unassigned: 'unassigned',
}

/**
 * A unit that is not occupied counts as vacant here, whatever its front office status. A work
 * status that the table does not have adds nothing, and overallCount is not among the results.
 */
function countersOnServer({ userID, workStatus, workUnit }: CountedWork): Counter[] {
  const counter = userID ? SERVERS_COUNTERS[workStatus] : 'unassigned'
  const isOccupied = workUnit.frontOfficeStatus === 'occupied'
  return countersOfStatus(counter, { frontOfficeStatus: isOccupied ? 'occupied' : 'vacant' })
}

/** The counters that a work adds to. `type` is that of its routine. */
export function countersOfWork(
  work: CountedWork,
  type: string | undefined,
  rules: StatisticRules,
): Counter[] {
  // Comes first because the server's count takes no lone inspections and ignores
  // showUnassignedInOverview.
  if (rules.isServersCount) return type === rules.routineType ? countersOnServer(work) : []
  if (type !== rules.routineType) return type === 'inspection' ? countersOfLoneInspection(work) : []
  // A paused work with userID 0 gives overallCount and statusCount_unassigned. With
  // showUnassignedInOverview it gives statusCount_dirty instead.
  const isUnassigned = work.workStatus === 'unassigned' || (!work.userID && !rules.showUnassignedInOverview)
  // Finished work of nobody does not even add to overallCount.
  if (isUnassigned && work.workStatus === 'done') return []
  const counter = isUnassigned ? 'unassigned' : counterOfWork(work, rules)
  return ['overallCount', ...countersOfStatus(counter, work.workUnit)]
}

/**
 * A status that is not listed, or none at all, makes the room dirty in countersOfUnit().
 */
const COUNTERS_OF_ROOMS: Partial<Record<string, StatusCounter>> = {
  clean: 'clean',
  inspected: 'cleanInspected',
  pickup: 'pickup',
  failed: 'failed',
}

export function countersOfUnit(
  unit: WorkUnitRecord,
  { splitDirtyPickup }: Pick<StatisticRules, 'splitDirtyPickup'>,
): Counter[] {
  // Either status can close a room, so both are checked, and before the cleaning state. A clean
  // room that is out of order adds to outOfOrder and not to clean. Out of order wins over out of
  // service.
  const statuses = [unit.housekeepingStatus, unit.frontOfficeStatus]
  if (statuses.includes('out_of_order')) return ['overallCount', 'outOfOrder']
  if (statuses.includes('out_of_service')) return ['overallCount', 'outOfService']
  const counter = COUNTERS_OF_ROOMS[unit.housekeepingStatus ?? ''] ?? 'dirty'
  const isDirty = counter === 'pickup' && !splitDirtyPickup
  return ['overallCount', ...countersOfStatus(isDirty ? 'dirty' : counter, unit)]
}

/**
 * A name counts as often as it occurs: two dirty rooms give overallCount 2 and statusCount_dirty
 * 2.
 */
function tally(counters: readonly Counter[]): StatusStatsRecord {
  const stats: StatusStatsRecord = {}
  for (const counter of counters) stats[counter] = (stats[counter] ?? 0) + 1
  return stats
}

/**
 * A routine without a known type adds nothing, as undefined matches no chart.
 */
export const countWork = (
  works: readonly CountedWork[],
  routineTypeOf: (routineID: number) => string | undefined,
  rules: StatisticRules,
): StatusStatsRecord =>
  tally(works.flatMap((work) => countersOfWork(work, routineTypeOf(work.routineID), rules)))

export const countUnits = (units: readonly WorkUnitRecord[], rules: StatisticRules): StatusStatsRecord =>
  tally(units.flatMap((unit) => countersOfUnit(unit, rules)))

/** Where nothing is inspected, "inspected" is just "clean". */
export function withoutInspection(given: StatusStatsRecord): StatusStatsRecord {
  const stats = { ...given }
  for (const prefix of ['', 'vacant_', 'occupied_'] as const) {
    const [clean, inspected] = [`${prefix}statusCount_clean`, `${prefix}statusCount_cleanInspected`] as const
    // With 2 clean and 3 inspected, clean becomes 5 and inspected 0. Work only moves between
    // counters, so overallCount stays right, and a second run changes nothing.
    stats[clean] = (stats[clean] ?? 0) + (stats[inspected] ?? 0)
    stats[inspected] = 0
  }
  return stats
}
