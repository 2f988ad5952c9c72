/*
 * Lays out five housekeeping tables, from room counts through planned, assigned and done work to
 * average times. Cleaning and inspection go through the same builders, which take the statistic
 * prefix, team and titles from a `Work` record and return rows to be spread into a table. Bare
 * strings among the rows name the group that follows and use up no ID. The blocks of IDs adjoin
 * across tables: 63 to 75, 76 to 82, 83 to 95 and 96 to 102, while those from 120 on are placed
 * singly.
 */
import { mark } from '@/i18n/lang'
import {
  AVERAGE_PER_DAY,
  minutes,
  perDay,
  type AverageName,
  type ColumnRow,
  type Rows,
  type TableRows,
} from './columnRow'
import { perWorker } from './perWorker'
import { cleaning, inspection, WAITING, type Work } from './works'

/**
 * Shared by the deviation columns and the two per-worker columns, which each combine two
 * statistics. The cast keeps `subFormula` from widening to `string`.
 */
const ROUNDED_FIRST = { precision: 2, subFormula: 'avgOverDays*' as AverageName }

/** What a room is cleaned for. */
const OCCASIONS = {
  checkout: mark('Checkouts', 'statistic'),
  stay: mark('Stayovers', 'statistic'),
  dnd: mark('Rooms DND', 'statistic'),
  previousDay: mark('Previous day', 'statistic'),
}

/** A kind of work from planned to done. The columns are numbered on from the first. */
function stageColumns({ prefix, team, titles }: Work, first: number): Rows {
  // An occasion's place in the list decides its ID, so reordering the list renumbers columns. Its
  // key also becomes part of the statistic's name: for cleaning, `done` starts at 71, and its
  // fourth occasion gives 74 with `qv_previousDayWork_count_done`. Renaming a key of `OCCASIONS`
  // would therefore ask for another statistic.
  const stage = (name: string, from: number, occasions: (keyof typeof OCCASIONS)[]) =>
    occasions.map((occasion, index) =>
      perDay(from + index, `${prefix}_${occasion}Work_count_${name}`, OCCASIONS[occasion]),
    )
  // Names two statistics in one string, parted by a space, with the planned sum first. For
  // cleaning, the deviation of what was assigned has ID 70 and reads
  // `qv_routineDetails_sum_planned qv_routineDetails_sum_assigned`.
  const deviation = (name: string, uniqueId: number, title: string): ColumnRow => [
    uniqueId,
    `${prefix}_routineDetails_sum_planned ${prefix}_routineDetails_sum_${name}`,
    'percent',
    title,
    ROUNDED_FIRST,
  ]
  // The offsets are written by hand and must match the length of each list: the team takes 0,
  // planned 1 to 3, assigned 4 to 6 with its deviation at 7, done 8 to 11 with its deviation at
  // 12. Starting from 63 this ends at 75, right before the 76 that `timeColumns` starts from, so
  // one more column inside would collide with an ID in use. DND rooms are counted only among those
  // done.
  return [
    [first, team, 'avgOverDays', titles.team, AVERAGE_PER_DAY],
    mark('Planned', 'statistic'),
    ...stage('planned', first + 1, ['checkout', 'stay', 'previousDay']),
    mark('Assigned', 'statistic'),
    ...stage('assigned', first + 4, ['checkout', 'stay', 'previousDay']),
    deviation('assigned', first + 7, mark('Deviation (planned vs. assgined)', 'statistic')),
    mark('Done', 'statistic'),
    ...stage('done', first + 8, ['checkout', 'stay', 'dnd', 'previousDay']),
    deviation('done', first + 12, mark('Deviation (planned vs. done)', 'statistic')),
  ]
}

/** How much was done and how long it took. All but the count of what was done are numbered on from the first. */
const timeColumns = ({ prefix, times, team, titles }: Work, countID: number, first: number): ColumnRow[] => [
  perDay(countID, `${prefix}_countDone`, titles.done),
  [first, team, 'avgOverDays', titles.team, AVERAGE_PER_DAY],
  minutes(first + 1, times.whole, titles.all),
  minutes(first + 2, times.checkout, mark('Checkout', 'statistic')),
  minutes(first + 3, times.stay, mark('Stayover', 'statistic')),
  [first + 4, `${prefix}_total_in_progress`, 'avgOverDays*', mark('Measured', 'statistic')],
  minutes(first + 5, times.between, titles.between),
]

/** How much of a kind of work was given out and done. The IDs follow no order. */
const amountColumns = ({ prefix }: Work, [assigned, done, notAssigned]: [number, number, number]) => [
  perDay(assigned, `${prefix}_sumAssignedWorks`, mark('Assigned', 'statistic')),
  perDay(done, `${prefix}_countDone`, mark('Done', 'statistic')),
  perDay(
    notAssigned,
    `${prefix}_total_work ${prefix}_sumAssignedWorks`,
    mark('Not assigned', 'statistic'),
    'subtractAvgOverDays*',
  ),
]

/** Housekeeping from what was planned to what was done, and the times that it took. */
export const progressColumns = {
  housekeepingTable_new_1: [
    [42, 'numTotalRooms', 'avgOverDays*', mark('Rooms', 'statistic'), { isComparable: false, precision: 2 }],
    [44, 'numCheckout', 'avgOverDays*', mark('Checkouts', 'statistic')],
    [45, 'numStay', 'avgOverDays*', mark('Stayovers', 'statistic')],
    [46, 'numCheckin', 'avgOverDays*', mark('Checkins', 'statistic')],
    mark('Cleaning', 'statistic'),
    ...amountColumns(cleaning, [48, 49, 120]),
    perDay(51, 'qv_countDelay', mark('Rooms DND', 'statistic')),
    mark('Inspection', 'statistic'),
    ...amountColumns(inspection, [54, 55, 121]),
    mark('Team', 'statistic'),
    [59, 'qv_numWorkers_assignedWork', 'avgOverDays*', cleaning.titles.team],
    [60, 'insp_numWorkers_assignedWork', 'avgOverDays*', inspection.titles.team],
    minutes(61, cleaning.times.whole, mark('Cleaning time', 'statistic')),
    minutes(62, inspection.times.whole, mark('Inspection time', 'statistic')),
    [122, 'qv_countDone numCleaners', perWorker, mark('Done per cleaner', 'statistic'), ROUNDED_FIRST],
    [123, 'insp_countDone numInspectors', perWorker, mark('Done per checker', 'statistic'), ROUNDED_FIRST],
  ],
  housekeepingTable_new_2: stageColumns(cleaning, 63),
  housekeepingTable_new_3: [
    ...timeColumns(cleaning, 125, 76),
    minutes(82, WAITING.forCleaning, mark('Average time between checkout and cleaning started', 'statistic')),
    minutes(
      124,
      'qv_avgTime_fromAssignmentToDone_sum qv_avgTime_fromAssignmentToDone_count',
      mark('Average time between assigned & cleaned', 'statistic'),
    ),
  ],
  housekeepingTable_new_4: stageColumns(inspection, 83),
  housekeepingTable_new_5: [
    ...timeColumns(inspection, 126, 96),
    minutes(
      102,
      WAITING.forInspection,
      mark('Average time between cleaning done and inspection started', 'statistic'),
    ),
  ],
} satisfies TableRows
