import { mark } from '@/i18n/lang'
import type { TableRows } from './columnRow'

const AVERAGE_PER_DAY = mark('Average per day', 'statistic')
const MINUTES_PER_DAY = mark('Average minutes per day', 'statistic')

/** Housekeeping by member. */
export const memberColumns = {
  activity_table_1: [
    [
      103,
      'qv_avgTime_sum_in_progress qv_avgTime_count_in_progress',
      'averageTimeInMinutes',
      mark('Average cleaning time', 'statistic'),
    ],
    [
      104,
      'qv_sumTimeBetweenRooms qv_countTimeBetweenRooms',
      'averageTimeInMinutes',
      mark('Average time between cleanings', 'statistic'),
    ],
    [
      105,
      'qv_avgTime_sum_in_progress',
      'totalTimeInMinutes',
      mark('Total cleaning time', 'statistic'),
      { subText: MINUTES_PER_DAY },
    ],
    [
      106,
      'qv_sumTimeBetweenRooms',
      'totalTimeInMinutes',
      mark('Total time between cleanings', 'statistic'),
      { subText: MINUTES_PER_DAY },
    ],
    [
      107,
      'insp_avgTime_sum_in_progress insp_avgTime_count_in_progress',
      'averageTimeInMinutes',
      mark('Average inspection time', 'statistic'),
    ],
    [
      108,
      'insp_sumTimeBetweenRooms insp_countTimeBetweenRooms',
      'averageTimeInMinutes',
      mark('Average time between inspections', 'statistic'),
    ],
    [
      109,
      'insp_avgTime_sum_in_progress',
      'totalTimeInMinutes',
      mark('Total inspection time', 'statistic'),
      { subText: MINUTES_PER_DAY },
    ],
    [
      110,
      'insp_sumTimeBetweenRooms',
      'totalTimeInMinutes',
      mark('Total time between inspections', 'statistic'),
      { subText: MINUTES_PER_DAY },
    ],
  ],
  credits_table_1: [
    [111, 'credits_allWork_sum', 'avgOverDays', mark('Assigned', 'statistic'), { subText: AVERAGE_PER_DAY }],
    [
      112,
      'credits_completedWork_sum',
      'avgOverDays',
      mark('Completed', 'statistic'),
      { subText: AVERAGE_PER_DAY },
    ],
    [113, 'credits_allWork_sum', 'avgOverDays', mark('Departure', 'statistic'), { subText: AVERAGE_PER_DAY }],
    [114, 'credits_allWork_sum', 'avgOverDays', mark('Stayovers', 'statistic'), { subText: AVERAGE_PER_DAY }],
    [115, 'credits_allWork_sum', 'avgOverDays', mark('DND', 'statistic'), { subText: AVERAGE_PER_DAY }],
  ],
} satisfies TableRows
