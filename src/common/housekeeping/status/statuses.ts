export type WorkStatus =
  | 'open'
  | 'in_progress'
  | 'paused'
  | 'inspection_pending'
  | 'rework'
  | 'delay'
  | 'failed'
  | 'done'
  | 'waiting'
  | 'inactive'
  | 'unassigned'
  | 'no_cleaning'

export type HousekeepingStatus =
  'dirty' | 'pickup' | 'clean' | 'inspected' | 'out_of_service' | 'out_of_order' | 'qv_state_unknown'

export type FrontOfficeStatus = 'vacant' | 'occupied' | 'out_of_service' | 'out_of_order' | 'fo_state_unknown'

export type SettingCondition = 'checkin' | 'stay' | 'checkout' | 'commonArea'

/** The three status fields of a room, as work units and the rooms of tasks carry them. */
export interface RoomStatuses {
  /** Comma-separated flags, such as "dnd" and "has_arrival". */
  roomStatus?: string | null
  housekeepingStatus?: string | null
  frontOfficeStatus?: string | null
}

export function roomFlagsOf(room: RoomStatuses | undefined): string[] {
  return room?.roomStatus ? room.roomStatus.split(',') : []
}

export function isExtraWork({ flags }: { flags?: readonly string[] }): boolean {
  return flags?.some((flag) => ['extraWork', 'miniWork', 'isRefresh'].includes(flag)) ?? false
}

/** Whoever does the work has nothing left to do, though an inspection may follow. */
export const isFinished = (workStatus: string | undefined): boolean =>
  workStatus === 'done' || workStatus === 'inspection_pending'
