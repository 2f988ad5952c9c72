import { mark } from '@/i18n/lang'
import type { TableRows } from './columnRow'

const PRECISE = { precision: 2 }

/** Housekeeping on an average day. */
export const averageColumns = {
  housekeepingTable_1: [
    [1, 'numTotalRooms', 'avgOverDays*', mark('Rooms', 'statistic'), { isComparable: false, precision: 2 }],
    [2, 'numCheckout', 'avgOverDays*', mark('Checkouts', 'statistic'), PRECISE],
    [3, 'numStay', 'avgOverDays*', mark('Stayovers', 'statistic'), PRECISE],
    [4, 'numCheckin', 'avgOverDays*', mark('Checkins', 'statistic'), PRECISE],
    [5, 'qv_total_work', 'avgOverDays*', mark('To do', 'statistic'), PRECISE],
    [6, 'qv_sumAssignedWorks', 'avgOverDays*', mark('Assigned', 'statistic'), PRECISE],
    [7, 'qv_countDone', 'avgOverDays*', mark('Done', 'statistic'), PRECISE],
    [8, 'qv_countNotDone qv_countDelay', 'subtractAvgOverDays*', mark('Not done', 'statistic'), PRECISE],
    [9, 'qv_countDelay', 'avgOverDays*', mark('Rooms DND', 'statistic'), PRECISE],
    [10, 'qv_countReworks', 'avgOverDays*', mark('Rework', 'statistic'), PRECISE],
  ],
  housekeepingTable_2: [
    [
      11,
      'qv_avgTime_checkout_sum_in_progress qv_avgTime_checkout_count_in_progress',
      'averageTimeInMinutes',
      mark('Average cleaning time for checkout', 'statistic'),
    ],
    [
      12,
      'qv_avgTime_stay_sum_in_progress qv_avgTime_stay_count_in_progress',
      'averageTimeInMinutes',
      mark('Average cleaning time for stayover', 'statistic'),
    ],
    [
      13,
      'qv_totalTime_in_progress qv_total_in_progress',
      'averageTimeInMinutes',
      mark('Average cleaning time', 'statistic'),
    ],
    [
      14,
      'qv_totalTime_in_progress qv_total_in_progress',
      'avgTimeChangePercent',
      '',
      { isComparable: 'combined', unitSuffix: '%' },
    ],
    [15, 'qv_total_in_progress', 'avgOverDays*', mark('Number of measured cleaning times', 'statistic')],
  ],
  housekeepingTable_3: [
    [
      16,
      'qv_sumTimeBetweenRooms qv_countTimeBetweenRooms',
      'averageTimeInMinutes',
      mark('Average time between cleanings', 'statistic'),
    ],
    [17, 'numCleaners', 'avgOverDays*', mark('Room attendants', 'statistic')],
    [
      18,
      'insp_totalTime_open insp_total_open',
      'averageTimeInMinutes',
      mark('Average time between cleaning done and inspection started', 'statistic'),
    ],
    [
      19,
      'qv_avgTime_checkout_sum_open qv_avgTime_checkout_count_open',
      'averageTimeInMinutes',
      mark('Average time between checkout and cleaning started', 'statistic'),
    ],
  ],
  inspectionTable_1: [
    [20, 'numTotalRooms', 'avgOverDays*', mark('Rooms', 'statistic'), { isComparable: false, precision: 2 }],
    [21, 'numCheckout', 'avgOverDays*', mark('Checkouts', 'statistic'), PRECISE],
    [22, 'numStay', 'avgOverDays*', mark('Stayovers', 'statistic'), PRECISE],
    [23, 'numCheckin', 'avgOverDays*', mark('Checkins', 'statistic'), PRECISE],
    [24, 'insp_total_work', 'avgOverDays*', mark('To do', 'statistic'), PRECISE],
    [25, 'insp_sumAssignedWorks', 'avgOverDays*', mark('Assigned', 'statistic'), PRECISE],
    [26, 'insp_countDone', 'avgOverDays*', mark('Done', 'statistic'), PRECISE],
    [
      27,
      'insp_countNotDone qv_countDelay insp_countDelay',
      'subtractAvgOverDays*',
      mark('Not done', 'statistic'),
      PRECISE,
    ],
    [28, 'insp_countDelay qv_countDelay', 'addAvgOverDays*', mark('Rooms DND', 'statistic'), PRECISE],
    [29, 'numInspectedRooms', 'avgOverDays*', mark('In PMS', 'statistic'), PRECISE],
    [30, 'numCleanRooms numInspectedRooms', 'percent', '', { unitSuffix: '%' }],
  ],
  inspectionTable_2: [
    [
      31,
      'insp_totalTime_in_progress insp_total_in_progress',
      'averageTimeInMinutes',
      mark('Average inspection time', 'statistic'),
    ],
    [
      32,
      'insp_totalTime_in_progress insp_total_in_progress',
      'avgTimeChangePercent',
      '',
      { isComparable: 'combined', unitSuffix: '%' },
    ],
    [33, 'insp_total_in_progress', 'avgOverDays*', mark('Number of measured inspection times', 'statistic')],
    [
      34,
      'insp_sumTimeBetweenRooms insp_countTimeBetweenRooms',
      'averageTimeInMinutes',
      mark('Average time between inspections', 'statistic'),
    ],
    [35, 'numInspectors', 'avgOverDays*', mark('Checkers', 'statistic')],
  ],
} satisfies TableRows
