/*
 * Lays out the housekeeping statistics as a fixed list of tabs, each with its tables and, for
 * some, charts. The list is built once, when the module loads, so whatever is computed in it keeps
 * the value it had then. The charts of cleaning and inspection come from one helper and differ in
 * routine type and titles.
 */
import { mark } from '@/i18n/lang'
import type { TableName } from '../columns/columnTable'
import type { StatisticInputs } from '../statistic/contract/statisticInputs'

/**
 * Activity and credits leave `charts` out, so a reader has to expect undefined as well as a list.
 */
interface HousekeepingTab {
  name: string
  label: string
  /** Statistics of a single zub: the state of today, or the time that work took. */
  charts?: { type: string; title: string; inputs: StatisticInputs }[]
  /**
   * Titles repeat, as "Planned, assigned and done" does under cleaning and inspection, so a table
   * is told apart by its name.
   */
  tables: { name: TableName; title: string }[]
}

/**
 * Serves two kinds of chart, which differ by their inputs: "workUnit" for the room status, "work"
 * with a routine type for the progress.
 */
const WORK = 'housekeeping-work-statistic-module'
const WORK_TIME = 'housekeeping-work-time-statistic-module'

/**
 * The titles have to come in the order of the charts, progress before time. Both are plain
 * strings, so swapped ones would still compile and stand over the wrong chart. For "inspection"
 * the first chart gets the inputs `type: 'work'` and `routineType: 'inspection'`, the second the
 * routine type alone.
 */
const workCharts = (
  routineType: string,
  [progress, time]: [progress: string, time: string],
): HousekeepingTab['charts'] => [
  { type: WORK, title: progress, inputs: { type: 'work', routineType } },
  { type: WORK_TIME, title: time, inputs: { routineType } },
]

/** Which tables stand together. */
export const housekeepingTabs: HousekeepingTab[] = [
  {
    name: 'overview',
    label: mark('Overview', 'statistic'),
    charts: [{ type: WORK, title: mark('Room status', 'dashboard'), inputs: { type: 'workUnit' } }],
    tables: [
      { name: 'housekeepingOverviewTableModule', title: mark('Share of inspected rooms', 'statistic') },
      { name: 'housekeepingTable_new_1', title: mark('Overview', 'statistic') },
      { name: 'housekeepingWorkTableModule', title: mark('Team and times', 'statistic') },
    ],
  },
  {
    name: 'cleaning',
    label: mark('Cleaning', 'statistic'),
    charts: workCharts('housekeeping', [
      mark('Housekeeping work progress', 'dashboard'),
      mark('Work time - cleaning', 'dashboard'),
    ]),
    tables: [
      { name: 'housekeepingTable_new_2', title: mark('Planned, assigned and done', 'statistic') },
      { name: 'housekeepingTable_new_3', title: mark('Cleaning times', 'statistic') },
      { name: 'housekeepingTable_1', title: mark('An average day', 'statistic') },
      { name: 'housekeepingTable_2', title: mark('Average cleaning times', 'statistic') },
      { name: 'housekeepingTable_3', title: mark('Team and waiting times', 'statistic') },
    ],
  },
  {
    name: 'inspection',
    label: mark('Inspection', 'statistic'),
    charts: workCharts('inspection', [
      mark('Inspection work progress', 'dashboard'),
      mark('Work time - inspection', 'dashboard'),
    ]),
    tables: [
      { name: 'housekeepingTable_new_4', title: mark('Planned, assigned and done', 'statistic') },
      { name: 'housekeepingTable_new_5', title: mark('Inspection times', 'statistic') },
      { name: 'inspectionTable_1', title: mark('An average day', 'statistic') },
      { name: 'inspectionTable_2', title: mark('Average inspection times', 'statistic') },
    ],
  },
  {
    name: 'activity',
    label: mark('Activity', 'statistic'),
    tables: [{ name: 'activity_table_1', title: mark('Activity', 'statistic') }],
  },
  {
    name: 'credits',
    label: mark('Credits', 'statistic'),
    tables: [{ name: 'credits_table_1', title: mark('Credits', 'statistic') }],
  },
]
