import { memberZubs } from '@/core/session/memberZubs'
import { userCore } from '@/core/session/userCore'
import type { ZubRecord } from '@/core/zubs/records'
import { zubs } from '@/core/zubs/zubs'
import { deviceOffsets } from '@/lib/dates/timezone'
import { toNumber } from '@/lib/wire'

/** The time zone of the member's home zub, or else of their first zub. */
function getHomezubzoneInfo(): ZubRecord['timezoneInfo'] {
  const { ID, homezubID } = userCore.get()
  if (!ID) return null
  return [zubs.get()[homezubID], memberZubs.getSortedZubs()[0]]
    .map((zub) => zub?.timezoneInfo)
    .find((info) => info?.offset_winter != null)
}

/** Whether the device keeps another time than the hotel. Screens then name the zone (`getLocalTimezone`). */
export function inDifferentTimezone(): boolean {
  const home = getHomezubzoneInfo()
  const { january, july } = deviceOffsets()
  return (
    Boolean(home) && (toNumber(home?.offset_winter) !== january || toNumber(home?.offset_summer) !== july)
  )
}
