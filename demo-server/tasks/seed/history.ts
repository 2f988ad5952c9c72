/*
 * Fills the past with finished items so that statistics have something to count. For each hotel
 * and kind, `pastOf` draws plausible items day by day from a seeded sequence, and `seedHistory`
 * stores them and lets their worker complete or discard them through `perform`. Daily tasks are
 * treated apart: `seedDailyPast` copies an existing task backwards in time, so that task must be
 * in the store first. The order of the draws matters, since one more roll changes everything drawn
 * after it.
 */
import { seedAnswers } from '../../checklists/seed'
import { DAY, dayFromToday, dayOfTime, HOUR, now } from '../../clock'
import { USER, ZUB } from '../../hotel/ids'
import { PLACE, ROOM_NUMBERS, roomID } from '../../reference/locations'
import { GUEST_TYPE, REPAIR_TYPE, RESORT_OFFSET, TASK_CATEGORY } from '../../reference/typeTrees'
import type { Demo } from '../../state'
import { COMPLAINT_TYPE } from '../../types/toolTrees'
import { addTask, tasksOf } from '../store'
import { audience, type NewTask } from '../task'
import { perform } from '../workflow'

/** What happens again and again: its title, its category, and how often it comes up among its kind. */
type Routine = [title: string, categoryID: number, weight: number]

interface Kind {
  type: string
  routines: Routine[]
  /** Items on a weekday and on a day of the weekend. */
  perDay: [weekday: number, weekend: number]
  /** How much busier the last day is than the first. */
  trend: number
  /** The hours at which most of them are entered. */
  hours: number[]
  /** Hours until an ordinary one is done. */
  effort: number
  /**
   * Creators and workers are drawn from these lists for the city hotel only. At the resort, one
   * user does both.
   */
  createrIDs: number[]
  workerIDs: number[]
}

const DAYS = 92
/**
 * Each hotel and kind numbers its items so that the newest gets this ticket. The same numbers
 * therefore occur in several kinds.
 */
const LAST_TICKET = 1200

/**
 * `share` scales the number of items, `offset` shifts the category IDs to the hotel's own tree,
 * and `root` is the location of items whose place is typed in.
 */
const HOTELS = [
  { zubID: ZUB.city, share: 1, offset: 0, root: PLACE.cityRoot },
  { zubID: ZUB.resort, share: 0.5, offset: RESORT_OFFSET, root: PLACE.resortRoot },
]

/**
 * An hour listed twice is drawn twice as often: 9 o'clock takes 2 of the 14 places for repairs, so
 * one in seven.
 */
const KINDS: Kind[] = [
  {
    type: 'REPAIR',
    routines: [
      ['Bulb has blown', REPAIR_TYPE.light, 6],
      ['Drain runs slowly', REPAIR_TYPE.blockedDrain, 5],
      ['Tap loses water', REPAIR_TYPE.drippingTap, 4],
      ['Toilet keeps running', REPAIR_TYPE.toilet, 3],
      ['Remote control is missing', REPAIR_TYPE.television, 3],
      ['Room stays too warm', REPAIR_TYPE.tooWarm, 3],
      ['Door lock needs a battery', REPAIR_TYPE.doorLock, 2],
      ['Wi-Fi drops out', REPAIR_TYPE.wifi, 2],
      ['Window is hard to close', REPAIR_TYPE.window, 1],
    ],
    perDay: [3.4, 1.6],
    trend: 0.75,
    hours: [7, 8, 9, 9, 10, 10, 11, 11, 12, 14, 15, 16, 18, 21],
    effort: 9,
    createrIDs: [USER.attendant, USER.reception, USER.supervisor],
    workerIDs: [USER.technician, USER.dispatcher],
  },
  {
    type: 'GUEST',
    routines: [
      ['Extra towels', GUEST_TYPE.towels, 6],
      ['Softer pillow', GUEST_TYPE.pillow, 4],
      ['Wake-up call', GUEST_TYPE.wakeUpCall, 4],
      ['Hypoallergenic bedding', GUEST_TYPE.amenities, 2],
      ['Help with the luggage', GUEST_TYPE.luggage, 3],
      ['Late check-out', GUEST_TYPE.lateCheckOut, 3],
      ['Table for two', GUEST_TYPE.dining + 2, 2],
    ],
    perDay: [3, 5.5],
    trend: 1.4,
    hours: [7, 8, 8, 9, 10, 14, 15, 16, 17, 18, 18, 19, 20, 21, 22],
    effort: 1.2,
    createrIDs: [USER.reception],
    workerIDs: [USER.attendant, USER.reception],
  },
  {
    type: 'TOOL1',
    routines: [
      ['Neighbours were loud at night', COMPLAINT_TYPE.noise, 4],
      ['Long queue at the desk', COMPLAINT_TYPE.waitingTime, 3],
      ['Hair in the bathroom', COMPLAINT_TYPE.cleanliness, 2],
      ['Minibar was charged by mistake', COMPLAINT_TYPE.billing, 2],
    ],
    perDay: [0.4, 0.8],
    trend: 0.8,
    hours: [8, 9, 10, 11, 18, 22],
    effort: 16,
    createrIDs: [USER.reception],
    workerIDs: [USER.manager, USER.supervisor],
  },
  {
    type: 'TASK',
    routines: [
      ['Put a welcome card in the room', TASK_CATEGORY.frontOffice + 1, 5],
      ['Shampoo the bedside rug', TASK_CATEGORY.housekeeping + 1, 4],
      ['Send on what was left behind', TASK_CATEGORY.housekeeping + 3, 3],
      ['Test the smoke detector', TASK_CATEGORY.safety + 1, 3],
      ['Send a copy of the invoice', TASK_CATEGORY.frontOffice + 2, 2],
    ],
    perDay: [3, 1.8],
    trend: 1.1,
    hours: [7, 8, 8, 9, 9, 10, 11, 13, 14, 15],
    effort: 4,
    createrIDs: [USER.manager, USER.supervisor, USER.reception],
    workerIDs: [USER.attendant, USER.reception, USER.technician],
  },
]

/** These daily tasks began long before the days that the lists show. */
const DAILY = ['Count the cash float', 'Night round']
const DAILY_DAYS = 28

/** Who has complained, in turn. */
const GUESTS = ['Ms Albrecht', 'Mr Baptiste', 'Dr Moreau', 'The Horvat family', 'Mrs Lindqvist']

/**
 * The weights add up to 20, so 3 in 20 are high. `haste` multiplies the effort: a repair takes 9
 * hours as a basis, but 1.35 at `max`.
 */
const PRIORITIES: [priority: string, weight: number, haste: number][] = [
  ['normal', 12, 1],
  ['low', 4, 3],
  ['high', 3, 0.35],
  ['max', 1, 0.15],
]

/** The same sequence at every start, so that the figures are too. */
function createDice(seed: number) {
  let state = seed
  const roll = (): number => {
    // The remainder keeps the state below the divisor, so a roll is at least 0 and less than 1.
    state = (state * 1_103_515_245 + 12_345) % 2_147_483_648
    return state / 2_147_483_648
  }
  const pick = <Entry>(entries: readonly Entry[]): Entry => {
    // As a roll stays below 1, the index stays within the list. Only an empty list gives
    // undefined, and then the seeding stops with an error.
    const entry = entries[Math.floor(roll() * entries.length)]
    if (entry === undefined) throw new Error('Nothing to pick from')
    return entry
  }
  return { roll, pick }
}

/**
 * Repeats each entry as often as its weight says, so that a plain `pick` is enough. Weights must
 * be whole numbers.
 */
const weighted = <Entry extends readonly unknown[]>(entries: Entry[], weightOf: (entry: Entry) => number) =>
  entries.flatMap((entry) => Array.from({ length: weightOf(entry) }, () => entry))

const priorities = weighted(PRIORITIES, ([, weight]) => weight)

/** What is not done by midnight waits for the morning. */
const byDay = (time: number): number => (new Date(time * 1000).getHours() < 7 ? time + 7 * HOUR : time)

/**
 * `doneTime` and `workerID` only serve to finish the item and are taken off before it is stored.
 */
type Past = NewTask & { createTime: number; doneTime: number; workerID: number }

/**
 * Items less than an hour old are dropped at the end, and the rest are sorted by creation, because
 * tickets are later dealt out by index.
 */
function pastOf(kind: Kind, { zubID, share, offset, root }: (typeof HOTELS)[number]): Past[] {
  // Each call starts its own sequence, so a change to one kind leaves the draws of the others as
  // they were.
  const { roll, pick } = createDice(zubID * 7919 + kind.type.length)
  const routines = weighted(kind.routines, ([, , weight]) => weight)
  const rooms = ROOM_NUMBERS[zubID].flat()

  function itemOn(day: number): Past {
    const [title, categoryID] = pick(routines)
    const [priority, , haste] = pick(priorities)
    const createTime = day + pick(kind.hours) * HOUR + Math.floor(roll() * HOUR)
    // The factor runs from 0.3 to just under 2.3, and multiplying two rolls makes short times more
    // common. With both at 0.5, a normal repair takes 9 * 0.8 = 7.2 hours.
    const hours = kind.effort * haste * (0.3 + 2 * roll() * roll())
    // Some places are not in the tree, and are typed in.
    const isElsewhere = roll() < 0.06
    // `doneTime` is capped halfway between creation and now, so it can't lie in the future: an
    // item created 4 hours ago is done at least 2 hours ago.
    return {
      zubID,
      type: kind.type,
      title,
      categoryID: categoryID + offset,
      priority,
      createTime,
      deadline: kind.type === 'TASK' ? dayOfTime(createTime, 1) - 6 * HOUR : 0,
      doneTime: Math.min(byDay(createTime + hours * HOUR), (createTime + now()) / 2),
      createrID: zubID === ZUB.city ? pick(kind.createrIDs) : USER.resort,
      workerID: zubID === ZUB.city ? pick(kind.workerIDs) : USER.resort,
      locationID: isElsewhere ? root : roomID(zubID, pick(rooms)),
      locExtra: isElsewhere ? pick(['Corridor by the ice machine', 'Staff entrance', 'Bicycle shed']) : '',
    }
  }

  return Array.from({ length: DAYS }, (_, index) => {
    // The first index is 91 days back and the last is today.
    const day = dayFromToday(index - DAYS + 1)
    const isWeekend = [0, 6].includes(new Date(day * 1000).getDay())
    const usual = kind.perDay[isWeekend ? 1 : 0] * share
    // The trend grows with the index: repairs on a weekday in the city go from 3.4 to about 2.6.
    const count = usual * (1 + ((kind.trend - 1) * index) / DAYS)
    // The second roll, added before rounding down, keeps small averages alive. With a count of 0.4
    // and a first roll of 0.5, it gives one item if it is 0.6 or more, and otherwise none.
    return Array.from({ length: Math.floor(count * (0.6 + 0.8 * roll()) + roll()) }, () => itemOn(day))
  })
    .flat()
    .filter(({ createTime }) => createTime < now() - HOUR)
    .sort((a, b) => a.createTime - b.createTime)
}

/** The recipients take turns, and now and then somebody leaves out the last points. */
function seedDailyPast(demo: Demo, title: string): void {
  const first = tasksOf(demo).find((task) => task.title === title)
  // Without such a task, or if it has no checklist, nothing is added and no error is raised.
  if (!first?.checklistID) return
  for (let index = 1; index <= DAILY_DAYS; index++) {
    const day = new Date(first.deadline * 1000)
    // `setDate` changes the date in place, so each round starts from a fresh one. Counting in
    // calendar days keeps the hour of the deadline when the clocks change.
    const deadline = day.setDate(day.getDate() - index) / 1000
    const task = addTask(
      demo,
      { ...first, deadline, createTime: deadline - DAY, repeat: undefined },
      first.taskID,
    )
    // The copy was stored without `repeat`, and gets it back only now that it is in the series.
    task.repeat = first.repeat
    // If there are no recipients, the index is NaN and finds nobody, so the creator steps in.
    const userID = task.recipients[index % task.recipients.length]?.userID ?? first.createrID
    const time = deadline - (index % 5) * 600
    // On days 9, 18 and 27 only two points are answered. The answers are there before the task is
    // done.
    seedAnswers(demo, first.checklistID, task, { userID, time, count: index % 9 ? undefined : 2 })
    perform(task, { action: 'do', actorID: userID, userID, time })
  }
}

/**
 * Three months of finished items, which the statistics count and the lists show on request. They follow the hotels'
 * weeks: repairs come up on weekdays and grow fewer, guest requests at weekends and grow more.
 */
export function seedHistory(demo: Demo): void {
  for (const hotel of HOTELS) {
    for (const kind of KINDS) {
      const items = pastOf(kind, hotel)
      items.forEach(({ doneTime, workerID, ...item }, index) => {
        const task = addTask(demo, {
          ...item,
          ticket: LAST_TICKET - items.length + index + 1,
          realRecipients: audience([workerID]),
          additionalFields: kind.type === 'TOOL1' ? { guestName: GUESTS[index % GUESTS.length] } : {},
        })
        // Every 29th item is discarded, so the figures contain a few that were never carried out.
        const action = index % 29 === 28 ? 'discard' : 'do'
        perform(task, { action, actorID: workerID, userID: workerID, time: Math.floor(doneTime) })
      })
    }
  }
  for (const title of DAILY) seedDailyPast(demo, title)
}
