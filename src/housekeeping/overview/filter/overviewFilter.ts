import type { SetupOwner } from '@/common/housekeeping/qvFinishSetup'
import { shownAs } from '@/common/housekeeping/status/roomStatusTexts'
import { holdsText } from '@/lib/collections/foldText'
import { isCounted, type Figure } from '../../statistic/figure'
import { workUnitName } from '../../works/workFacts'
import type { WorkGroupRecord, WorkUnitRecord } from '../../works/workRecords'

export interface OverviewFilter {
  search?: string
  roomStatus?: string
  frontOfficeStatus?: string
  workStatus?: string
  /** The units of the chosen room type. */
  unitIDs?: readonly number[]
  /** The figure that was tapped: only what it counts is shown. */
  figure?: Figure
}

/** A work, or a unit by itself: that has no work status, and is never hidden by one. */
export type Listed = WorkGroupRecord | { workUnit: WorkUnitRecord; workStatus?: string; userID?: number }

/** Either status closes a room. */
const closedAs = (status: string | undefined) =>
  status === 'out_of_order' || status === 'out_of_service' ? [status] : []

export function isShown(item: Listed, filter: OverviewFilter, owner: SetupOwner): boolean {
  const { workUnit, workStatus } = item
  const roomStatuses = [shownAs(workUnit.housekeepingStatus, owner), ...closedAs(workUnit.frontOfficeStatus)]
  const allows = (wanted: string | undefined, ...values: (string | undefined)[]) =>
    wanted === undefined || values.includes(wanted)
  return (
    holdsText(workUnitName(workUnit), filter.search ?? '') &&
    allows(filter.roomStatus, ...roomStatuses) &&
    allows(filter.frontOfficeStatus, workUnit.frontOfficeStatus) &&
    (filter.unitIDs?.includes(workUnit.ID) ?? true) &&
    (workStatus === undefined || allows(filter.workStatus, workStatus)) &&
    (!filter.figure || isCounted(item, filter.figure, owner))
  )
}
