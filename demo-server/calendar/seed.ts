/*
 * Fills the demo with sample appointments around the current day. `sketches` describes them
 * briefly, with lengths in hours or days, and `seedAppointments` turns each into a full task and
 * hands it to `addTask`. Values in a sketch replace the shared defaults for network, creator and
 * creation time, while options and appointment data are computed for all of them.
 */
import { DAY, HOUR } from '../clock'
import { GROUP, USER, ZUB } from '../hotel/ids'
import type { Demo } from '../state'
import { every, groups, hoursAgo, members, onDay } from '../tasks/seed/sketch'
import { addTask } from '../tasks/store'
import { DEFAULT_OPTIONS, type NewTask } from '../tasks/task'
import { CALENDAR } from './calendars'

/**
 * The added fields are shorthand for seeding. `seedAppointments` takes out those that are not task
 * fields and folds them into the `appointment` record.
 */
interface Sketch extends Partial<NewTask> {
  title: string
  calendarID: number
  deadline: number
  /** In hours. */
  lasts?: number
  /** In place of hours. */
  days?: number
  /**
   * Turns on participation and adds two sample answers.
   */
  isInvitation?: boolean
}

const { manager, supervisor, dispatcher, resort, technician } = USER
const { house, conferences, training, maintenance, personal } = CALENDAR

/**
 * A function rather than a constant, so the relative days are worked out at seeding and not when
 * the module loads.
 */
const sketches = (): Sketch[] => [
  {
    title: 'Morning briefing',
    calendarID: house,
    deadline: onDay(-21, 8, 30),
    lasts: 0.25,
    repeat: { ...every('weekly'), dayOfWeek: [1, 2, 3, 4, 5] },
    text: '<p>Arrivals, VIPs, rooms out of order.</p>',
    realRecipients: groups(GROUP.management, GROUP.frontOffice),
    locExtra: 'Behind reception',
  },
  {
    title: 'Heads of department',
    calendarID: house,
    deadline: onDay(1, 14),
    lasts: 1.5,
    text: '<p>Occupancy for the next quarter, the new breakfast concept, and the staff party.</p>',
    realRecipients: members(manager, supervisor, dispatcher),
    isInvitation: true,
    locExtra: 'Office of the general manager',
  },
  {
    title: 'Autumn Gin Festival',
    calendarID: house,
    deadline: onDay(9, 0),
    days: 3,
    text: '<p>The bar has guests from five distilleries. Expect more walk-ins in the evening.</p>',
  },
  { title: 'Staff party', calendarID: house, deadline: onDay(16, 18), lasts: 7, createrID: supervisor },
  {
    title: 'Nordwind AG, annual meeting',
    calendarID: conferences,
    deadline: onDay(0, 9),
    lasts: 8,
    text: '<p>60 guests. Coffee at 10:30 and 15:00, lunch at 12:30 in the restaurant.</p>',
    tags: ['conference'],
  },
  { title: 'Wedding of Lea and Jonas', calendarID: conferences, deadline: onDay(5, 15), lasts: 11 },
  { title: 'Architects’ congress', calendarID: conferences, deadline: onDay(12, 0), days: 4 },
  { title: 'Tasting for the Brandt family', calendarID: conferences, deadline: onDay(-3, 17), lasts: 1.5 },
  {
    title: 'Fire safety training',
    calendarID: training,
    deadline: onDay(0, 15),
    lasts: 2,
    text: '<p>With the fire brigade, in the yard. Please wear sturdy shoes.</p>',
    realRecipients: groups(GROUP.housekeeping, GROUP.maintenance, GROUP.management),
    isInvitation: true,
  },
  { title: 'First aid refresher', calendarID: training, deadline: onDay(7, 9), lasts: 4 },
  { title: 'Welcome day for new colleagues', calendarID: training, deadline: onDay(-6, 0), days: 1 },
  {
    title: 'Lift inspection',
    calendarID: maintenance,
    deadline: onDay(3, 7, 30),
    lasts: 3,
    text: '<p>Both guest lifts stand still, one after the other.</p>',
    createrID: dispatcher,
  },
  {
    title: 'Pool and boiler service',
    calendarID: maintenance,
    deadline: onDay(0, 0),
    days: 2,
    createrID: dispatcher,
    realRecipients: members(technician, dispatcher),
  },
  {
    title: 'Dentist',
    calendarID: personal,
    deadline: onDay(2, 16, 15),
    lasts: 1,
    isPublic: false,
    realRecipients: members(manager),
  },
  {
    title: 'Beach clean-up',
    calendarID: CALENDAR.resort,
    deadline: onDay(4, 10),
    lasts: 3,
    zubID: ZUB.resort,
    createrID: resort,
  },
]

export function seedAppointments(demo: Demo): void {
  // Pulling the shorthand out here leaves `content` with task fields alone, ready to be spread
  // below.
  for (const { calendarID, lasts = 1, days = 0, isInvitation = false, ...content } of sketches()) {
    // An all-day duration runs from the first day to the last, not to the day after. Three days
    // give 2 * DAY and one day gives 0, as in the save form, and `timesOf` adds the rest of the
    // last day. With hours, 0.25 gives a quarter of an hour.
    const duration = days ? (days - 1) * DAY : lasts * HOUR
    // The position of the spread decides what a sketch may override: `zubID` and `createrID`
    // before it can be replaced, `options` and `appointment` after it cannot.
    const first = addTask(demo, {
      type: 'CALENDAR',
      zubID: ZUB.city,
      createrID: manager,
      createTime: hoursAgo(24 * 40),
      ...content,
      options: { ...DEFAULT_OPTIONS, finishType: 'all' },
      appointment: { calendarID, duration, isAllDay: days > 0, hasParticipation: isInvitation },
    })
    // Answers count just for members who are among the recipients, since `participationOf` goes
    // through the recipients and looks up each answer. Those without one show as pending.
    if (isInvitation)
      first.answers = {
        [supervisor]: { state: 'accepted', since: hoursAgo(50) },
        [dispatcher]: { state: 'maybe', since: hoursAgo(30) },
      }
  }
}
