import type { ZubGlobalsRecord } from '@/core/zubs/records'
import { toList, toNumber } from '@/lib/wire'

type PinSettings = Pick<
  ZubGlobalsRecord,
  'mobilePinExpiration' | 'mobilePinGroupSetting' | 'mobilePinGroupList'
>

/** Whether the zub locks the phones of at least some members. */
export function hasLock({ mobilePinExpiration: minutes }: PinSettings): boolean {
  return minutes != null && !['', 'false'].includes(String(minutes).trim())
}

/**
 * After how many milliseconds without activity a member of these groups is asked for the PIN; null for never. Unlike
 * an empty setting, "0" asks every time.
 */
export function idleLimit(settings: PinSettings, groupIDs: number[]): number | null {
  const { mobilePinExpiration: minutes, mobilePinGroupSetting: rule } = settings
  if (!hasLock(settings)) return null
  const isListed = toList(settings.mobilePinGroupList).some((ID) => groupIDs.includes(toNumber(ID)))
  const isExempt = (rule === 'onlyGroups' && !isListed) || (rule === 'notGroups' && isListed)
  return isExempt ? null : toNumber(minutes) * 60_000
}
