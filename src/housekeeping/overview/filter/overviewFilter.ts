import { shownAs } from '@/common/housekeeping/status/roomStatusTexts'
import { holdsText } from '@/lib/collections/foldText'
import type { StatusSeriesRecord } from '../../statistic/statusSeries'
import { workUnitName } from '../../works/workFacts'
import type { WorkUnitRecord } from '../../works/workRecords'

export type StatusCriterion = 'roomStatus' | 'frontOfficeStatus' | 'workStatus'
export type StatusCriteria = Partial<Record<StatusCriterion, readonly string[]>>

export interface OverviewFilter extends StatusCriteria {
  search?: string
  /** The units of the chosen room type. */
  unitIDs?: readonly number[]
}

/** A work, or a unit by itself: that has no work status, and is never hidden by one. */
export interface Listed {
  workUnit: WorkUnitRecord
  workStatus?: string
  userID?: number
}

/** Either status closes a room, and the charts count it once for both. */
const closedAs = (status: string | undefined) =>
  status === 'out_of_order' || status === 'out_of_service' ? [status] : []

export function isShown({ workUnit, workStatus, userID }: Listed, filter: OverviewFilter): boolean {
  const isUnassigned = userID === 0 && workStatus !== 'done'
  const roomStatuses = [
    shownAs(workUnit.housekeepingStatus ?? 'qv_state_unknown'),
    ...closedAs(workUnit.frontOfficeStatus),
  ]
  const allows = <T>(values: readonly T[] | undefined, value: T) => values?.includes(value) ?? true
  return (
    holdsText(workUnitName(workUnit), filter.search ?? '') &&
    roomStatuses.some((status) => allows(filter.roomStatus, status)) &&
    allows(filter.frontOfficeStatus, workUnit.frontOfficeStatus ?? '') &&
    allows(filter.unitIDs, workUnit.ID) &&
    (workStatus === undefined ||
      allows(filter.workStatus, workStatus) ||
      (isUnassigned && allows(filter.workStatus, 'unassigned')))
  )
}

/** What a tap on a series of a work chart filters by, if anything. */
export function criteriaOfWorkSeries(series: StatusSeriesRecord): StatusCriteria | undefined {
  if (!series.workStatus.length) return undefined
  return series.includeInspData ? { roomStatus: series.workUnitStatus } : { workStatus: series.workStatus }
}

export function criteriaOfUnitSeries({
  workUnitStatus,
  frontOfficeStatus,
}: StatusSeriesRecord): StatusCriteria | undefined {
  if (!workUnitStatus.length) return undefined
  return { roomStatus: workUnitStatus, ...(frontOfficeStatus.length === 1 && { frontOfficeStatus }) }
}
