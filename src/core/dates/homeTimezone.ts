import { memberZubs } from '@/core/session/memberZubs'
import { userCore } from '@/core/session/userCore'
import type { ZubRecord } from '@/core/zubs/records'
import { zubs } from '@/core/zubs/zubs'
import { lang } from '@/i18n/lang'
import { currentTime } from '@/lib/dates/currentTime'
import { deviceOffsets, getLocalTimezone } from '@/lib/dates/timezone'
import { toNumber } from '@/lib/wire'

/** The time zone of the member's home zub, or else of their first zub. */
function getHomezubzoneInfo(): NonNullable<ZubRecord['timezoneInfo']> | null {
  const { ID, homezubID } = userCore.get()
  if (!ID) return null
  return zubs.get()[homezubID]?.timezoneInfo ?? memberZubs.getSortedZubs()[0]?.timezoneInfo ?? null
}

/** Whether the device keeps another time than the hotel. Screens then name the zone (`localZoneName`). */
export function inDifferentTimezone(): boolean {
  const home = getHomezubzoneInfo()
  const { january, july } = deviceOffsets()
  return home !== null && (toNumber(home.offset_winter) !== january || toNumber(home.offset_summer) !== july)
}

/** The name of the device's time zone on a date. Our own names are English; the browser knows them in every language. */
export function localZoneName(date = currentTime()): string {
  const tag = lang.tag()
  const format = new Intl.DateTimeFormat(tag, { timeZoneName: 'long' })
  const name = format.formatToParts(date).find(({ type }) => type === 'timeZoneName')?.value
  return tag.startsWith('en') || !name ? getLocalTimezone(date) : name
}
