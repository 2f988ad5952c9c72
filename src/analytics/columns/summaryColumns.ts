import { mark } from '@/i18n/lang'
import type { TableRows } from './columnRow'

const CHANGE = { isComparable: 'combined', unitSuffix: '%' } as const

/** The period in a few figures. These tables cannot be exported, so their columns are numbered by themselves. */
export const summaryColumns = {
  housekeepingOverviewTableModule: [
    [1, 'numCleanRooms', '', mark('Total rooms cleaned', 'statistic')],
    [2, 'numInspectedRooms', '', mark('Total rooms inspected', 'statistic')],
    [3, 'numCleanRooms numInspectedRooms', 'percent', mark('Inspected', 'statistic'), { unitSuffix: '%' }],
  ],
  housekeepingWorkTableModule: [
    [1, 'numCleaners', '', mark('Cleaners', 'statistic')],
    [2, 'numInspectors', '', mark('Checkers', 'statistic')],
    [
      3,
      'qv_totalTime_in_progress qv_total_in_progress',
      'averageTimeInMinutes',
      mark('Average cleaning time', 'statistic'),
    ],
    [4, 'qv_totalTime_in_progress qv_total_in_progress', 'avgTimeChangePercent', '', CHANGE],
    [
      5,
      'insp_totalTime_in_progress insp_total_in_progress',
      'averageTimeInMinutes',
      mark('Average inspection time', 'statistic'),
    ],
    [6, 'insp_totalTime_in_progress insp_total_in_progress', 'avgTimeChangePercent', '', CHANGE],
    [7, 'qv_total_in_progress', '', mark('Number of measured cleaning times', 'statistic')],
    [8, 'insp_total_in_progress', '', mark('Number of measured inspection times', 'statistic')],
  ],
} satisfies TableRows
