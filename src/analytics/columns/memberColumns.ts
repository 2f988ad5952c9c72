/*
 * Defines two tables of figures by member, one of working times and one of credits. Each row is a
 * tuple of column ID, statistic names, formula, header and options, put together by a helper so
 * that columns of one kind differ only in ID, statistic and header. The IDs run without a gap from
 * 103 to 115 across both tables.
 */
import { mark } from '@/i18n/lang'
import { AVERAGE_PER_DAY, minutes, type ColumnRow, type TableRows } from './columnRow'
import { cleaning, inspection } from './works'

/** All the time that a day's work took. */
const total = (uniqueId: number, seconds: string, headerText: string): ColumnRow => [
  uniqueId,
  seconds,
  'totalTimeInMinutes',
  headerText,
  { subText: mark('Average minutes per day', 'statistic') },
]

/**
 * Uses the shared day-average options where `total` writes its own `subText`. ID 112 becomes 112,
 * `credits_completedWork_sum`, `avgOverDays`, its header and `AVERAGE_PER_DAY`.
 */
const credits = (uniqueId: number, key: string, headerText: string): ColumnRow => [
  uniqueId,
  key,
  'avgOverDays',
  headerText,
  AVERAGE_PER_DAY,
]

/** Housekeeping by member. */
export const memberColumns = {
  activity_table_1: [
    minutes(103, cleaning.times.ofMember, cleaning.titles.average),
    minutes(104, cleaning.times.between, cleaning.titles.between),
    total(105, 'qv_avgTime_sum_in_progress', mark('Total cleaning time', 'statistic')),
    total(106, 'qv_sumTimeBetweenRooms', mark('Total time between cleanings', 'statistic')),
    minutes(107, inspection.times.ofMember, inspection.titles.average),
    minutes(108, inspection.times.between, inspection.titles.between),
    total(109, 'insp_avgTime_sum_in_progress', mark('Total inspection time', 'statistic')),
    total(110, 'insp_sumTimeBetweenRooms', mark('Total time between inspections', 'statistic')),
  ],
  credits_table_1: [
    credits(111, 'credits_allWork_sum', mark('Assigned', 'statistic')),
    credits(112, 'credits_completedWork_sum', mark('Completed', 'statistic')),
    credits(113, 'credits_allWork_sum', mark('Departure', 'statistic')),
    credits(114, 'credits_allWork_sum', mark('Stayovers', 'statistic')),
    credits(115, 'credits_allWork_sum', mark('DND', 'statistic')),
  ],
} satisfies TableRows
