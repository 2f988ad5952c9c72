import { memberZubs } from '@/core/session/memberZubs'
import { userCore } from '@/core/session/userCore'
import type { ZubRecord } from '@/core/zubs/records'
import { zubs } from '@/core/zubs/zubs'
import { deviceOffsets } from '@/lib/dates/timezone'
import { toNumber } from '@/lib/wire'

/** The time zone of the member's home zub, or else of their first zub. */
function getHomezubzoneInfo(): NonNullable<ZubRecord['timezoneInfo']> | null {
  const { ID, homezubID } = userCore.get()
  if (!ID) return null
  return zubs.get()[homezubID]?.timezoneInfo ?? memberZubs.getSortedZubs()[0]?.timezoneInfo ?? null
}

/** Whether the device keeps another time than the hotel. Screens then name the zone (`getLocalTimezone`). */
export function inDifferentTimezone(): boolean {
  const home = getHomezubzoneInfo()
  const { january, july } = deviceOffsets()
  return home !== null && (toNumber(home.offset_winter) !== january || toNumber(home.offset_summer) !== july)
}
