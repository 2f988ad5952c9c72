import { mark } from '@/i18n/lang'
import { change, minutes, perDay, type ColumnRow, type TableRows } from './columnRow'
import { cleaning, inspection, WAITING } from './works'

/** How many rooms and guests there were. `first` is the ID of the first column, and the others count on from it. */
const houseColumns = (first: number): ColumnRow[] => [
  [first, 'numTotalRooms', 'avgOverDays*', mark('Rooms', 'statistic'), { isComparable: false, precision: 2 }],
  perDay(first + 1, 'numCheckout', mark('Checkouts', 'statistic')),
  perDay(first + 2, 'numStay', mark('Stayovers', 'statistic')),
  perDay(first + 3, 'numCheckin', mark('Checkins', 'statistic')),
]

/** Housekeeping on an average day. */
export const averageColumns = {
  housekeepingTable_1: [
    ...houseColumns(1),
    perDay(5, 'qv_total_work', mark('To do', 'statistic')),
    perDay(6, 'qv_sumAssignedWorks', mark('Assigned', 'statistic')),
    perDay(7, 'qv_countDone', mark('Done', 'statistic')),
    perDay(8, 'qv_countNotDone qv_countDelay', mark('Not done', 'statistic'), 'subtractAvgOverDays*'),
    perDay(9, 'qv_countDelay', mark('Rooms DND', 'statistic')),
    perDay(10, 'qv_countReworks', mark('Rework', 'statistic')),
  ],
  housekeepingTable_2: [
    minutes(11, cleaning.times.checkout, mark('Average cleaning time for checkout', 'statistic')),
    minutes(12, cleaning.times.stay, mark('Average cleaning time for stayover', 'statistic')),
    minutes(13, cleaning.times.whole, cleaning.titles.average),
    change(14, cleaning.times.whole),
    [15, 'qv_total_in_progress', 'avgOverDays*', mark('Number of measured cleaning times', 'statistic')],
  ],
  housekeepingTable_3: [
    minutes(16, cleaning.times.between, cleaning.titles.between),
    [17, cleaning.team, 'avgOverDays*', mark('Room attendants', 'statistic')],
    minutes(
      18,
      WAITING.forInspection,
      mark('Average time between cleaning done and inspection started', 'statistic'),
    ),
    minutes(19, WAITING.forCleaning, mark('Average time between checkout and cleaning started', 'statistic')),
  ],
  inspectionTable_1: [
    ...houseColumns(20),
    perDay(24, 'insp_total_work', mark('To do', 'statistic')),
    perDay(25, 'insp_sumAssignedWorks', mark('Assigned', 'statistic')),
    perDay(26, 'insp_countDone', mark('Done', 'statistic')),
    perDay(
      27,
      'insp_countNotDone qv_countDelay insp_countDelay',
      mark('Not done', 'statistic'),
      'subtractAvgOverDays*',
    ),
    perDay(28, 'insp_countDelay qv_countDelay', mark('Rooms DND', 'statistic'), 'addAvgOverDays*'),
    perDay(29, 'numInspectedRooms', mark('In PMS', 'statistic')),
    [30, 'numCleanRooms numInspectedRooms', 'percent', '', { unitSuffix: '%' }],
  ],
  inspectionTable_2: [
    minutes(31, inspection.times.whole, inspection.titles.average),
    change(32, inspection.times.whole),
    [33, 'insp_total_in_progress', 'avgOverDays*', mark('Number of measured inspection times', 'statistic')],
    minutes(34, inspection.times.between, inspection.titles.between),
    [35, inspection.team, 'avgOverDays*', inspection.titles.team],
  ],
} satisfies TableRows
