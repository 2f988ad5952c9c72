import { mark } from '@/i18n/lang'
import type { TableRows } from './columnRow'

const AVERAGE_PER_DAY = mark('Average per day', 'statistic')

/** Task items. "<TYPE>" stands for their type. */
export const taskColumns = {
  createDoneTableModule: [
    [
      36,
      '<TYPE>_created_total',
      'avgOverDays*',
      mark('Created', 'statistic'),
      { subText: AVERAGE_PER_DAY, showTotal: true, precision: 2 },
    ],
    [
      37,
      '<TYPE>_created_total',
      '',
      mark('Created', 'statistic'),
      { subText: mark('Total', 'statistic'), showTotal: true },
    ],
    [
      38,
      '<TYPE>_done_total',
      'avgOverDays*',
      mark('Done', 'statistic'),
      { subText: AVERAGE_PER_DAY, showTotal: true, precision: 2 },
    ],
    [
      39,
      '<TYPE>_done_total',
      '',
      mark('Done', 'statistic'),
      { subText: mark('Total', 'statistic'), showTotal: true },
    ],
    [
      40,
      '<TYPE>_resolutionTime_total <TYPE>_done_total',
      'averageTimeInMinutes',
      mark('Average resolution time', 'statistic'),
    ],
    [
      41,
      '<TYPE>_resolutionTime_total <TYPE>_done_total',
      'avgTimeChangePercent',
      mark('Average resolution time change', 'statistic'),
      { subText: mark('Change in %', 'statistic'), isComparable: 'combined', unitSuffix: '%' },
    ],
  ],
} satisfies TableRows
