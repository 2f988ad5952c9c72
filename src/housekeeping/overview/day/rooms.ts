import type { WorkGroupRecord, WorkUnitRecord } from '../../works/workRecords'
import type { ShownRoutines } from './shownRoutines'

/** A unit with the day's work on it. */
export interface RoomEntry {
  workUnit: WorkUnitRecord
  /** Cleanings, then inspections, then the rest: the first stands for the room. None for a closed room. */
  works: WorkGroupRecord[]
}

export const isInUse = ({ type, activationStatus = '' }: WorkUnitRecord): boolean =>
  type !== 'asset' && !['deactivated', 'deleted'].includes(activationStatus)

export const closedStatusOf = ({ housekeepingStatus, frontOfficeStatus }: WorkUnitRecord) =>
  [housekeepingStatus, frontOfficeStatus].find(
    (status) => status === 'out_of_order' || status === 'out_of_service',
  )

/** The units that have work, by ID. Where rooms are cleaned, closed ones are listed too, so that none seems forgotten. */
export function roomEntriesOf(
  works: readonly WorkGroupRecord[],
  units: readonly WorkUnitRecord[],
  { housekeepingID, inspectionID }: ShownRoutines,
): Map<number, RoomEntry> {
  const rankOf = ({ routineID }: WorkGroupRecord) =>
    [housekeepingID, inspectionID, routineID].indexOf(routineID)
  const entries = new Map<number, RoomEntry>()
  // Of two works of one kind the later one stands for the room.
  for (const work of works.toReversed().sort((a, b) => rankOf(a) - rankOf(b))) {
    const entry = entries.get(work.unitID) ?? { workUnit: work.workUnit, works: [] }
    entry.works.push(work)
    entries.set(work.unitID, entry)
  }

  const closed = (housekeepingID ?? inspectionID) ? units.filter(closedStatusOf) : []
  for (const workUnit of closed) {
    if (!entries.has(workUnit.ID)) entries.set(workUnit.ID, { workUnit, works: [] })
  }
  return entries
}
