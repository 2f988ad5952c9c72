/*
 * Holds the calendars and decides who sees them and who may write into them. Seeing needs
 * membership in the calendar's zub and a place in its audience; writing needs all of that and a
 * place among the writers. The map sent to a member is built from these same checks, so it lists
 * just the calendars that the member may subscribe to, each with that member's rights.
 */
import type { CalendarListAnswer } from '@/calendar/calendars/calendarRecord'
import { hotelOf, memberOf, zubIDsOf } from '../hotel/hotel'
import { GROUP, USER, ZUB } from '../hotel/ids'
import { defineState, type Demo } from '../state'
import { audience, type Audience } from '../tasks/task'

export const CALENDAR = {
  house: 1,
  conferences: 2,
  training: 3,
  maintenance: 4,
  personal: 5,
  former: 6,
  resort: 11,
} as const

export interface DemoCalendar {
  ID: number
  zubID: number
  /**
   * Kept HTML-escaped, as the ampersand in the seeded names shows.
   */
  name: string
  color: string
  isActive: boolean
  subscriptions: Audience
  /** Who may write appointments into it. */
  writers: Audience
  personalCalendarForUser?: number
}

const { management, frontOffice, housekeeping, maintenance, kitchen, service } = GROUP
/**
 * Open to all users of the calendar's zub, not beyond it, because maySubscribe checks the zub
 * separately.
 */
const everybody: Audience = { user: [], group: [], all: true }
const leads = audience([USER.supervisor, USER.dispatcher], [management])

/**
 * A template that is copied before use, so it must not be changed at run time.
 */
const seeded: DemoCalendar[] = [
  {
    ID: CALENDAR.house,
    zubID: ZUB.city,
    name: 'Hotel Lindenkai',
    color: '#3b76c4',
    isActive: true,
    subscriptions: everybody,
    writers: leads,
  },
  {
    ID: CALENDAR.conferences,
    zubID: ZUB.city,
    name: 'Conferences &amp; banquets',
    color: '#e08a2e',
    isActive: true,
    subscriptions: audience([], [management, frontOffice, kitchen, service]),
    writers: audience([], [management]),
  },
  {
    ID: CALENDAR.training,
    zubID: ZUB.city,
    name: 'Training',
    color: '#3f9b6b',
    isActive: true,
    subscriptions: everybody,
    writers: leads,
  },
  {
    ID: CALENDAR.maintenance,
    zubID: ZUB.city,
    name: 'Maintenance',
    color: '#8464b8',
    isActive: true,
    subscriptions: audience([], [management, maintenance, housekeeping]),
    writers: audience([USER.dispatcher, USER.technician], [management]),
  },
  {
    ID: CALENDAR.personal,
    zubID: ZUB.city,
    name: 'My calendar',
    color: '#b9588f',
    isActive: true,
    subscriptions: audience([USER.manager]),
    writers: audience([USER.manager]),
    personalCalendarForUser: USER.manager,
  },
  {
    ID: CALENDAR.former,
    zubID: ZUB.city,
    name: 'Renovation',
    color: '#7d8794',
    isActive: false,
    subscriptions: everybody,
    writers: leads,
  },
  {
    ID: CALENDAR.resort,
    zubID: ZUB.resort,
    name: 'Silberbucht',
    color: '#2a9aa8',
    isActive: true,
    subscriptions: everybody,
    writers: audience([USER.manager, USER.resort]),
  },
]

/**
 * Each state starts from its own deep copy, so changes in one do not reach another. Within a copy,
 * calendars that named the same audience still share one object: replace an audience rather than
 * change it in place, or the others change too.
 */
const calendarsOf = defineState(() => structuredClone(seeded))

export const findCalendar = (demo: Demo, ID: number): DemoCalendar | undefined =>
  calendarsOf(demo).find((calendar) => calendar.ID === ID)

/**
 * One match is enough: the flag for all, the user's own ID or one of the user's groups.
 */
function isIn(demo: Demo, { user, group, all }: Audience, userID: number): boolean {
  const { groupIDs } = memberOf(demo, userID)
  return all || user.includes(userID) || group.some((ID) => groupIDs.includes(ID))
}

/**
 * The zub and the role come first, so even a calendar open to all stays closed to a member with
 * the role "outside".
 */
export function maySubscribe(demo: Demo, calendar: DemoCalendar, userID: number): boolean {
  const member = memberOf(demo, userID)
  const isInZub = zubIDsOf(member).includes(calendar.zubID) && member.role !== 'outside'
  return isInZub && isIn(demo, calendar.subscriptions, userID)
}

/**
 * Being a writer is not enough alone: a writer who is not among the subscribers gets false.
 */
export const mayWrite = (demo: Demo, calendar: DemoCalendar, userID: number): boolean =>
  maySubscribe(demo, calendar, userID) && isIn(demo, calendar.writers, userID)

/** The calendars as this member gets them, by ID. */
export function toCalendarMap(demo: Demo, userID: number): CalendarListAnswer['calendar'] {
  // An unknown user counts as no admin.
  const isAdmin = Boolean(hotelOf(demo).members.get(userID)?.record.isAdmin)
  const own = calendarsOf(demo).filter((calendar) => maySubscribe(demo, calendar, userID))
  // Inactive calendars are included, since neither check looks at isActive; the receiver gets the
  // flag and can sort them out.
  const writable = own.filter((calendar) => mayWrite(demo, calendar, userID)).map(({ ID }) => ID)
  // The writers are taken out and reach the client only as the member's own right, editSelf. The
  // right to edit depends on being an admin, not on the calendar. The audience's group is renamed
  // to groups on the way.
  const toWire = ({ writers: _, subscriptions: { all, user, group }, ...calendar }: DemoCalendar) =>
    [
      calendar.ID,
      {
        ...calendar,
        subscriptions: { all, user, groups: group },
        currentUserRights: { edit: isAdmin, editSelf: writable.includes(calendar.ID) },
      },
    ] as const
  // With no calendars the answer is an empty list, not an empty object, so readers must accept
  // both forms.
  return own.length ? Object.fromEntries(own.map(toWire)) : []
}
