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

/** The labels on a work, each once. */
export function labelsOf(work: WorkGroupRecord): LabelRecord[] {
  const IDs = new Set(work.works.flatMap(({ workLabels }) => workLabels.map(({ labelID }) => labelID)))
  const labels = qvFinishSetup.stateOf(work)?.labels ?? []
  return [...IDs].flatMap((ID) => labels.find((label) => label.ID === ID) ?? [])
}
