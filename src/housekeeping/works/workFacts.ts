import { qvFinishSetup } from '@/common/housekeeping/qvFinishSetup'
import type { LabelRecord } from '@/common/housekeeping/setup/labelRecord'
import { roomLocations } from '@/core/reference/roomLocations'
import { nameAmongSeveral } from '@/core/zubs/nameAmongSeveral'
import { t } from '@/i18n/lang'
import type { PpmTaskRecord, WorkGroupRecord, WorkUnitRecord } from './workRecords'

/** Where the unit is: for an asset, where it stands. */
export function locationIDOf(unit: WorkUnitRecord): number | undefined {
  return unit.type === 'location' ? unit.objID : unit.asset?.locationID
}

/** Where an asset stands, or what a common area belongs to. */
export function surroundingsOf(unit: WorkUnitRecord): string | undefined {
  return roomLocations.getPath(locationIDOf(unit) ?? 0)?.at(unit.type === 'asset' ? -1 : -2)?.name
}

export function workUnitName(unit: WorkUnitRecord): string {
  const locationName = () => unit.type === 'location' && roomLocations.find(unit.objID)?.name
  return unit.name || locationName() || t('Unnamed location', 'housekeeping')
}

/** For members of several zubs, each of which may have a room of that name, with the zub's. */
export const fullUnitName = ({ workUnit, zubID }: WorkGroupRecord): string =>
  [workUnitName(workUnit), nameAmongSeveral(zubID)].filter(Boolean).join(' · ')

export function primaryTaskOf({ tasks, primaryTaskID }: WorkGroupRecord): PpmTaskRecord | undefined {
  return tasks.find(({ ID }) => ID === primaryTaskID)
}

const labelIDsOf = ({ works }: WorkGroupRecord) => [
  ...new Set(works.flatMap(({ workLabels }) => workLabels.map(({ labelID }) => labelID))),
]

/** The labels on a work, each once. */
export const labelsOf = (work: WorkGroupRecord): LabelRecord[] =>
  labelIDsOf(work).flatMap((ID) => qvFinishSetup.labelOf(work, ID) ?? [])

/** It has a label that was made since the set-up was read. */
export const hasNewLabel = (work: WorkGroupRecord): boolean =>
  qvFinishSetup.stateOf(work) !== undefined && labelsOf(work).length < labelIDsOf(work).length
