import type { WireMembership } from '@/core/members/records'
import type { WireList, WireNumber } from '@/lib/wire'
import type { HelpZub, WireGroup, WireZub, WireZubGlobals } from './records'

/** Why this device may not enter a zub yet. */
export type LockState = 'no_request' | 'requested' | 'denied' | 'approved'

export interface LockedZub {
  ID: number
  name: string
  state: LockState
}

/** The answers that together describe the member's zubs, by endpoint. */
export interface BaseData {
  'zub.json': {
    success: boolean
    zubs?: WireList<WireZub>
    helpZubs?: Record<string, HelpZub> | null
    /** Also of zubs that the member does not belong to. */
    names?: Record<string, string> | null
    lockedZubs?: Record<string, LockState> | null
  }
  'group.json': { success: boolean; groups?: WireList<WireGroup> }
  'zub2user.json': { success: boolean; zub2user?: Record<string, WireList<WireMembership>> | null }
  'group2user.json': {
    success: boolean
    group2user?: Record<string, WireNumber[]> | null
    user2group?: Record<string, WireNumber[]> | null
  }
}

export interface CurrentZubAnswer {
  success: boolean
  zub?: WireZubGlobals | null
}
