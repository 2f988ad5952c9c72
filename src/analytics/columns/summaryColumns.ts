import { mark } from '@/i18n/lang'
import { change, minutes, type TableRows } from './columnRow'
import { cleaning, inspection } from './works'

/** The period in a few figures. These tables cannot be exported, so their columns are numbered by themselves. */
export const summaryColumns = {
  housekeepingOverviewTableModule: [
    [1, 'numCleanRooms', '', mark('Total rooms cleaned', 'statistic')],
    [2, 'numInspectedRooms', '', mark('Total rooms inspected', 'statistic')],
    [3, 'numCleanRooms numInspectedRooms', 'percent', mark('Inspected', 'statistic'), { unitSuffix: '%' }],
  ],
  housekeepingWorkTableModule: [
    [1, cleaning.team, '', cleaning.titles.team],
    [2, inspection.team, '', inspection.titles.team],
    minutes(3, cleaning.times.whole, cleaning.titles.average),
    change(4, cleaning.times.whole),
    minutes(5, inspection.times.whole, inspection.titles.average),
    change(6, inspection.times.whole),
    [7, 'qv_total_in_progress', '', mark('Number of measured cleaning times', 'statistic')],
    [8, 'insp_total_in_progress', '', mark('Number of measured inspection times', 'statistic')],
  ],
} satisfies TableRows
