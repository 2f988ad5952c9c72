/*
 * Turns the flags of a work and the state of its unit into the list of icons to show. Every icon
 * is first judged by its own condition, and then the caller's selection decides which of those
 * that apply remain. The selection only filters: it neither adds an icon nor changes the order.
 */
import { isExtraWork, roomFlagsOf } from '@/common/housekeeping/status/statuses'
import type { BasicSettingsType } from '@/common/housekeeping/variant'
import type { WorkUnitRecord } from '../works/workRecords'

export type FlagIcon =
  'stay' | 'hasDeparture' | 'hasArrival' | 'is_shared' | 'dnd' | 'out_of_service' | 'occupied' | 'miniWork'

/** The last two are further names of "dnd". Null lets every icon show. */
export type ShowOnly = readonly (FlagIcon | 'service_refused' | 'green_choice')[] | null

export interface FlaggedWork {
  /**
   * Missing and empty differ: only an empty list can make the work a plain room.
   */
  flags?: readonly string[]
  workUnit?: Pick<WorkUnitRecord, 'roomStatus' | 'housekeepingStatus' | 'roomType'>
}

/**
 * Leaves out "out_of_service" and "occupied", which a caller has to ask for by name or with null.
 */
const DEFAULT_ICONS: ShowOnly = ['miniWork', 'stay', 'hasDeparture', 'hasArrival', 'is_shared', 'dnd']

export function flagIconsOf(
  work: FlaggedWork,
  type: BasicSettingsType = 'housekeeping',
  showOnly: ShowOnly = DEFAULT_ICONS,
): FlagIcon[] {
  const { flags, workUnit: unit } = work
  const has = (...names: string[]) => names.some((name) => flags?.includes(name))
  const roomFlags = roomFlagsOf(unit)
  // A guest room without any flag gets the full cleaning of a departure.
  const isPlainRoom = flags?.length === 0 && (!unit || unit.roomType === 'room') && type === 'housekeeping'

  // The order here is the order of the result, whatever order showOnly has.
  const icons: [FlagIcon, boolean][] = [
    ['stay', has('hasStayover')],
    ['hasDeparture', has('hasDeparture') || isPlainRoom],
    ['hasArrival', has('hasArrival')],
    ['is_shared', roomFlags.includes('is_shared')],
    ['dnd', unit !== undefined && has('isDND', 'isServiceRefused', 'isGreenChoice')],
    ['out_of_service', unit?.housekeepingStatus === 'out_of_service'],
    ['occupied', roomFlags.includes('occupied')],
    ['miniWork', isExtraWork(work)],
  ]
  // Both further names become "dnd", so ["green_choice"] also lets the icon through for a work
  // flagged "isServiceRefused".
  const allowed = showOnly?.map((name) =>
    name === 'service_refused' || name === 'green_choice' ? 'dnd' : name,
  )
  // With null there is no list, and the fallback lets all icons pass that apply. An empty list is
  // still a list and lets none pass.
  return icons.filter(([icon, applies]) => applies && (allowed?.includes(icon) ?? true)).map(([icon]) => icon)
}
