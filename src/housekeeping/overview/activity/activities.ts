import type { WorkStatus } from '@/common/housekeeping/status/statuses'
import type { WorkGroupRecord, WorkStatusChangeRecord, WorkUnitRecord } from '../../works/workRecords'

/** Who changed which room to what, and when. */
export interface HousekeepingActivity {
  change: WorkStatusChangeRecord
  workUnit: WorkUnitRecord
  /** What the work became: after an aborted start it is open again. */
  workStatus: WorkStatus
  /** 0 where it is not known, and so cannot be opened. */
  workID: number
}

const placeOf = ({ unitID, routineType = '' }: { unitID: number; routineType?: string }) =>
  `${unitID}/${routineType}`

/** The day's status changes, newest first. */
export function activitiesOf(
  changes: readonly WorkStatusChangeRecord[],
  works: readonly WorkGroupRecord[],
  units: readonly WorkUnitRecord[],
): HousekeepingActivity[] {
  const worksByID = new Map(works.map((work) => [work.ID, work]))
  const worksByPlace = new Map(works.map((work) => [placeOf(work), work]))
  const unitsByID = new Map(units.map((unit) => [unit.ID, unit]))

  return changes
    .toReversed()
    .sort((a, b) => b.createTime - a.createTime)
    .map((change) => {
      const { unitID, unitName: name, newStatus, itemID } = change
      const work = worksByID.get(itemID) ?? worksByPlace.get(placeOf(change))
      const unknown = { ID: unitID, type: 'location', objID: 0, sectionID: 0, name } as const
      return {
        change,
        workUnit: work?.workUnit ?? unitsByID.get(unitID) ?? unknown,
        workStatus: newStatus === 'abort' ? 'open' : newStatus,
        workID: work?.ID ?? itemID,
      }
    })
}
