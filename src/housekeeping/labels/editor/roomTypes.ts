/*
 * Gathers setting groups into the room types that a member can pick, and words a hint about picked
 * ones that are not activated. Groups that share a super group form one room type, whose name and
 * kind come from the first of them.
 */
import type { BasicSettingsType } from '@/common/housekeeping/variant'
import { t } from '@/i18n/lang'
import { groupBy } from '@/lib/collections/groupBy'
import type { SettingGroupRecord } from '../../resources/settingGroups'

export type RoomTypeKind = 'rooms' | 'commonAreas' | 'assets'

/** The setting groups of one room type across the routines. `ID` is their super group's. */
export interface RoomType {
  ID: number
  name: string
  kind: RoomTypeKind
  groups: SettingGroupRecord[]
}

/**
 * The first work setting decides, and a group without any counts as rooms. Assets exist for 'ppm'
 * alone.
 */
function kindOf({ assetTypeID, workSettings }: SettingGroupRecord, variant: BasicSettingsType): RoomTypeKind {
  if (variant === 'ppm' && assetTypeID) return 'assets'
  return workSettings[0]?.settingCondition === 'commonArea' ? 'commonAreas' : 'rooms'
}

export function roomTypesOf(
  settingGroups: readonly SettingGroupRecord[],
  variant: BasicSettingsType,
): RoomType[] {
  // A group of type 'all' covers everything and is no room type to pick.
  const specific = settingGroups.filter(({ type }) => type !== 'all')
  return [...groupBy(specific, ({ superSettingGroupID }) => superSettingGroupID)].flatMap(([ID, groups]) =>
    groups.slice(0, 1).map((first) => ({ ID, name: first.name, kind: kindOf(first, variant), groups })),
  )
}

export function roomTypeHintOf(chosen: readonly RoomType[]): string {
  // A type is named if none of its groups is activated and at least one is deactivated; one
  // activated group keeps it off the list.
  const has = ({ groups }: RoomType, status: string) =>
    groups.some(({ activationStatus }) => activationStatus === status)
  const names = chosen
    .filter((type) => !has(type, 'activated') && has(type, 'deactivated'))
    .map(({ name }) => name)
  const text = t(
    'A selected room type is not activated. Please activate the following room types for all workflows:',
    'housekeeping',
  )
  return names.length ? `${text} ${names.join(', ')}` : ''
}
