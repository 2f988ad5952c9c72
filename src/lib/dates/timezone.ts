import { LZ } from './format'

/** Offsets are in minutes to add to local time to get UTC, so zones east of Greenwich are negative. */
export function deviceOffsets(): { january: number; july: number } {
  const offsetOn = (month: number) => new Date(Date.UTC(2017, month, 1)).getTimezoneOffset()
  return { january: offsetOn(0), july: offsetOn(6) }
}

/** By the offset in January: the name while that offset is in force, and the name for the rest of the year. */
const zoneNames = new Map<number, [inJanuary: string, otherwise?: string]>([
  [660, ['Samoa Standard Time']],
  [600, ['Hawaii Standard Time', 'Hawaii Daylight Time']],
  [570, ['Marquesas Time']],
  [540, ['Alaska Standard Time', 'Alaska Daylight Time']],
  [480, ['Pacific Standard Time', 'Pacific Daylight Time']],
  [420, ['Mountain Standard Time', 'Mountain Daylight Time']],
  [360, ['Central Standard Time', 'Central Daylight Time']],
  [300, ['Eastern Standard Time', 'Eastern Daylight Time']],
  [240, ['Atlantic Standard Time', 'Atlantic Daylight Time']],
  [210, ['Newfoundland Standard Time', 'Newfoundland Daylight Time']],
  [180, ['Brasília Time', 'Brasília Summer Time']],
  [120, ['UTC-2:00']],
  [60, ['Cape Verde Time']],
  [0, ['Western European Time', 'Western European Summer Time']],
  [-60, ['Central European Time', 'Central European Summer Time']],
  [-120, ['Eastern European Time', 'Eastern European Summer Time']],
  [-180, ['Further-Eastern European Time']],
  [-210, ['Iran Standard Time', 'Iran Daylight Time']],
  [-240, ['Gulf Standard Time']],
  [-270, ['Afghanistan Time']],
  [-300, ['Pakistan Standard Time']],
  [-330, ['India Standard Time']],
  [-345, ['Nepal Time']],
  [-360, ['Bangladesh Standard Time']],
  [-390, ['Myanmar Time']],
  [-420, ['Western Indonesian Time']],
  [-480, ['Australian Western Standard Time', 'Australian Western Daylight Time']],
  [-510, ['Pyongyang Time']],
  [-525, ['Australian Central Western Standard Time']],
  [-540, ['Eastern Indonesian Time']],
  [-570, ['Australian Central Daylight Time', 'Australian Central Standard Time']],
  [-660, ['Australian Eastern Time', 'Australian Eastern Standard Time']],
  [-720, ['Kamchatka Time']],
  [-780, ['New Zealand Daylight Time', 'New Zealand Standard Time']],
  [-825, ['Chatham Island Daylight Time', 'Chatham Island Standard Time']],
  [-840, ['West Samoa Time']],
])

/** Zones without daylight saving that share their offset with one above. */
const allYearNames = new Map([
  [0, 'Coordinated Universal Time (UTC)'],
  [-480, 'China Standard Time'],
])

function offsetText(offset: number): string {
  const minutes = Math.abs(offset)
  return `UTC${offset > 0 ? '-' : '+'}${Math.trunc(minutes / 60)}:${LZ(minutes % 60)}`
}

/** The name of the device's time zone on a date. */
export function getLocalTimezone(
  date = new Date(),
  julyOffset = deviceOffsets().july,
  januaryOffset = deviceOffsets().january,
): string {
  const allYear = julyOffset === januaryOffset && allYearNames.get(januaryOffset)
  if (allYear) return allYear

  const offset = date.getTimezoneOffset()
  const [inJanuary = offsetText(offset), otherwise = inJanuary] = zoneNames.get(januaryOffset) ?? []
  return offset === januaryOffset ? inJanuary : otherwise
}
