import { mark } from '@/i18n/lang'
import type { TableName } from '../columns/columnTable'

interface HousekeepingTab {
  name: string
  label: string
  tables: { name: TableName; title: string }[]
}

/** Which tables stand together. */
export const housekeepingTabs: HousekeepingTab[] = [
  {
    name: 'overview',
    label: mark('Overview', 'statistic'),
    tables: [
      { name: 'housekeepingOverviewTableModule', title: mark('Cleaned and inspected', 'statistic') },
      { name: 'housekeepingTable_new_1', title: mark('Overview', 'statistic') },
      { name: 'housekeepingWorkTableModule', title: mark('Team and times', 'statistic') },
    ],
  },
  {
    name: 'cleaning',
    label: mark('Cleaning', 'statistic'),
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
