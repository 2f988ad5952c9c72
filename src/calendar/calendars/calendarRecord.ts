import {
  parseId,
  readEach,
  toFlag,
  toNumber,
  type WireFlag,
  type WireList,
  type WireNumber,
} from '@/lib/wire'
import { toRecipientSet, type RecipientSet, type WireRecipientSet } from '@/shell/recipients/recipientSet'

export interface CalendarRecord {
  ID: number
  zubID: number
  name: string
  color: string
  /** An inactive calendar takes no new appointments. */
  isActive: boolean
  /** With `all`, every member of the zub subscribes. */
  subscriptions: Required<RecipientSet>
  /** The member may write appointments into it. */
  mayWrite: boolean
  /** Whose personal calendar it is. */
  personalCalendarForUser: number | null
}

interface WireCalendar {
  ID: WireNumber
  zubID: WireNumber
  name?: string | null
  color?: string | null
  isActive?: WireFlag
  subscriptions?: WireRecipientSet | [] | null
  /** `edit` is for all appointments of the calendar, `editSelf` for the member's own. */
  currentUserRights?: { edit?: WireFlag; editSelf?: WireFlag } | [] | null
  personalCalendarForUser?: WireNumber | null
}

export interface CalendarListAnswer {
  /** By ID. */
  calendar?: WireList<WireCalendar>
}

const WITHOUT_COLOR = '#fff'

const decodeName = (name: string) => name.replaceAll('&amp;', '&').replaceAll('&quot;', '"')

function toCalendar(wire: WireCalendar): CalendarRecord {
  const rights = Array.isArray(wire.currentUserRights) ? undefined : wire.currentUserRights
  return {
    ID: toNumber(wire.ID),
    zubID: toNumber(wire.zubID),
    name: decodeName(wire.name ?? ''),
    color: wire.color ?? WITHOUT_COLOR,
    isActive: toFlag(wire.isActive),
    subscriptions: Array.isArray(wire.subscriptions)
      ? { user: [], group: [], all: false }
      : toRecipientSet(wire.subscriptions ?? {}),
    mayWrite: toFlag(rights?.edit) || toFlag(rights?.editSelf),
    personalCalendarForUser: parseId(wire.personalCalendarForUser) || null,
  }
}

export const toCalendars = ({ calendar }: CalendarListAnswer): CalendarRecord[] =>
  readEach(calendar, toCalendar)
