import { mark } from '@/i18n/lang'
import { AVERAGE_PER_DAY, minutes, type ColumnRow, type TableRows } from './columnRow'

const RESOLUTION_TIME = '<TYPE>_resolutionTime_total <TYPE>_done_total'

/** On an average day, and all of them. The second column has the next number. */
const averageAndTotal = (first: number, key: string, headerText: string): ColumnRow[] => [
  [first, key, 'avgOverDays*', headerText, { ...AVERAGE_PER_DAY, showTotal: true, precision: 2 }],
  [first + 1, key, '', headerText, { subText: mark('Total', 'statistic'), showTotal: true }],
]

/** Task items. "<TYPE>" stands for their type. */
export const taskColumns = {
  createDoneTableModule: [
    ...averageAndTotal(36, '<TYPE>_created_total', mark('Created', 'statistic')),
    ...averageAndTotal(38, '<TYPE>_done_total', mark('Done', 'statistic')),
    minutes(40, RESOLUTION_TIME, mark('Average resolution time', 'statistic')),
    [
      41,
      RESOLUTION_TIME,
      'avgTimeChangePercent',
      mark('Average resolution time change', 'statistic'),
      { subText: mark('Change in %', 'statistic'), isComparable: 'combined', unitSuffix: '%' },
    ],
  ],
} satisfies TableRows
