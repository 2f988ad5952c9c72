import type { GroupRecord } from '@/core/zubs/records'
import { zubs } from '@/core/zubs/zubs'
import { groupStyle, type ChipStyle } from './groupStyle'

export function isDeletedGroup({ isPublic }: GroupRecord): boolean {
  return isPublic === 2
}

export function getGroupName(groupID: number): string {
  return zubs.getGroup(groupID)?.name ?? ''
}

/** The chip colours of a group; grey for one without a colour. */
export function getGroupColor(groupID: number): ChipStyle {
  return groupStyle(zubs.getGroup(groupID)?.meta)
}
