import type { WorkGroupRecord, WorkUnitRecord } from '../works/workRecords'

export type StatusCounter =
  'dirty' | 'pickup' | 'failed' | 'clean' | 'cleanInspected' | 'waiting' | 'unassigned'
export type Occupancy = 'vacant' | 'occupied'

type Counter =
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
  isInspectionEnabled: boolean
  showUnassignedInOverview?: boolean
  splitDirtyPickup?: boolean
  splitOccupiedVacant?: boolean
}

function add(stats: StatusStatsRecord, counter: Counter, amount = 1): void {
  stats[counter] = (stats[counter] ?? 0) + amount
}

function addStatus(
  stats: StatusStatsRecord,
  counter: StatusCounter,
  { frontOfficeStatus }: WorkUnitRecord,
): void {
  add(stats, `statusCount_${counter}`)
  if (frontOfficeStatus === 'vacant' || frontOfficeStatus === 'occupied')
    add(stats, `${frontOfficeStatus}_statusCount_${counter}`)
}

function counterOfWork({ workStatus }: WorkGroupRecord, rules: StatisticRules): StatusCounter {
  if (workStatus === 'done') return 'cleanInspected'
  if (workStatus === 'failed') return 'failed'
  if (rules.routineType !== 'housekeeping') return workStatus === 'waiting' ? 'waiting' : 'dirty'
  if (workStatus === 'inspection_pending') return 'clean'
  return workStatus === 'rework' && rules.splitDirtyPickup ? 'pickup' : 'dirty'
}

/** A room that is inspected without a cleaning before has no cleaning to count, so its inspection counts instead. */
function addLoneInspection(stats: StatusStatsRecord, work: WorkGroupRecord): void {
  if (work.previousWorkID || work.routineType !== 'inspection') return
  const room = work.workUnit.housekeepingStatus
  if (['open', 'paused'].includes(work.workStatus) && room === 'clean') add(stats, 'statusCount_clean_Insp')
  if (work.workStatus === 'done' && room === 'inspected') add(stats, 'statusCount_cleanInspected_Insp')
}

export function countWork(
  works: readonly WorkGroupRecord[],
  routineTypeOf: (routineID: number) => string | undefined,
  rules: StatisticRules,
): StatusStatsRecord {
  const stats: StatusStatsRecord = {}
  for (const work of works) {
    const type = routineTypeOf(work.routineID)
    if (type !== rules.routineType) {
      if (type === 'inspection') addLoneInspection(stats, work)
      continue
    }
    const isUnassigned = work.workStatus === 'unassigned' || (!work.userID && !rules.showUnassignedInOverview)
    if (isUnassigned && work.workStatus === 'done') continue
    add(stats, 'overallCount')
    addStatus(stats, isUnassigned ? 'unassigned' : counterOfWork(work, rules), work.workUnit)
  }
  return stats
}

export function countUnits(units: readonly WorkUnitRecord[], rules: StatisticRules): StatusStatsRecord {
  const counters: Partial<Record<string, StatusCounter>> = {
    clean: 'clean',
    inspected: 'cleanInspected',
    pickup: rules.splitDirtyPickup ? 'pickup' : 'dirty',
    failed: 'failed',
  }
  const stats: StatusStatsRecord = { overallCount: units.length }
  for (const unit of units) {
    const statuses = [unit.housekeepingStatus, unit.frontOfficeStatus]
    if (statuses.includes('out_of_order')) add(stats, 'outOfOrder')
    else if (statuses.includes('out_of_service')) add(stats, 'outOfService')
    else addStatus(stats, counters[unit.housekeepingStatus ?? ''] ?? 'dirty', unit)
  }
  return stats
}

/** Where nothing is inspected, "inspected" is just "clean". */
export function withoutInspection(given: StatusStatsRecord): StatusStatsRecord {
  const stats = { ...given }
  for (const prefix of ['', 'vacant_', 'occupied_'] as const) {
    add(stats, `${prefix}statusCount_clean`, stats[`${prefix}statusCount_cleanInspected`] ?? 0)
    stats[`${prefix}statusCount_cleanInspected`] = 0
  }
  return stats
}
