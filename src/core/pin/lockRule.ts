import type { ZubGlobalsRecord } from '@/core/zubs/records'
import { toFlag, toList, toNumber } from '@/lib/wire'

type PinSettings = Pick<
  ZubGlobalsRecord,
  'mobilePinExpiration' | 'mobilePinGroupSetting' | 'mobilePinGroupList'
>

/** After how many milliseconds without activity a member of these groups is asked for the PIN; null for never. */
export function idleLimit(settings: PinSettings, groupIDs: number[]): number | null {
  const { mobilePinExpiration: minutes, mobilePinGroupSetting: rule } = settings
  if (!toFlag(minutes)) return null
  const isListed = toList(settings.mobilePinGroupList).some((ID) => groupIDs.includes(toNumber(ID)))
  const isExempt = (rule === 'onlyGroups' && !isListed) || (rule === 'notGroups' && isListed)
  return isExempt ? null : toNumber(minutes) * 60_000
}
