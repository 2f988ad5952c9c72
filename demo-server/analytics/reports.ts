/*
 * Holds the report types and filters on offer and seeds the demo with schedules and their past
 * runs. All seeded dates are counted back from the current day, so the demo looks recently used
 * whenever it starts. A run points to its schedule by schedulerID, and its path carries its own
 * ID, by which the download finds it again. The seeds of schedules and runs are written
 * separately, so their IDs, names and hours have to be kept in step by hand.
 */
import type { WireRun } from '@/analytics/reports/run'
import type { WireSchedule } from '@/analytics/reports/schedule'
import { GROUP, USER, ZUB } from '../hotel/ids'
import { defineState } from '../state'

/**
 * Goes by calendar days at local midnight, so a change to summer time does not shift the date.
 * Date carries a day outside the month over: 3 March 2026 minus 7 is day -4, which becomes 24
 * February.
 */
const plusDays = (date: Date, days: number) =>
  new Date(date.getFullYear(), date.getMonth(), date.getDate() + days)

/** "2026-03-09". */
const dayName = (date: Date) =>
  [date.getFullYear(), date.getMonth() + 1, date.getDate()]
    .map((part) => String(part).padStart(2, '0'))
    .join('-')

export interface DemoSchedule extends WireSchedule {
  ID: number
  reportName: string
  reportType: string
  zubID: number
  createTime: number
}

export interface DemoRun extends WireRun {
  ID: number
  schedulerID: number
}

/**
 * The keys are the values of reportType. accessedType is what access is checked against and can
 * differ from moduleGroup, as with ideasExport. The endings Export and PDF matter, since the
 * schedule list finds both forms of an area by them.
 */
export const REPORT_TYPES: Record<string, { caption: string; moduleGroup: string; accessedType: string }> = {
  repairToolExport: {
    caption: 'Repair figures (spreadsheet)',
    moduleGroup: 'repair',
    accessedType: 'repair',
  },
  repairToolPDF: { caption: 'Repair figures (PDF)', moduleGroup: 'repair', accessedType: 'repair' },
  guestRequestExport: {
    caption: 'Guest request figures (spreadsheet)',
    moduleGroup: 'guest',
    accessedType: 'guest',
  },
  guestRequestPDF: { caption: 'Guest request figures (PDF)', moduleGroup: 'guest', accessedType: 'guest' },
  taskPDF: { caption: 'Task (PDF)', moduleGroup: 'tasks', accessedType: 'tasks' },
  taskExport: { caption: 'Checklist answers (spreadsheet)', moduleGroup: 'tasks', accessedType: 'tasks' },
  checklistCompletionStatisticsPDF: {
    caption: 'Checklist completion (PDF)',
    moduleGroup: 'tasks',
    accessedType: 'tasks',
  },
  assetExport: { caption: 'Assets (spreadsheet)', moduleGroup: 'asset', accessedType: 'asset' },
  assetsMeasurementsExport: {
    caption: 'Meter readings (spreadsheet)',
    moduleGroup: 'asset',
    accessedType: 'asset',
  },
  ideasExport: { caption: 'Ideas (spreadsheet)', moduleGroup: 'ideas', accessedType: 'idea' },
}

const ASSET_FILTERS = {
  createTime: {
    operators: { timeDuration: 1, before: 1, after: 1, custom: 1 },
    detail: { inputType: 'date' },
  },
  manufacturer: { operators: { contains: 1, equals: 1 }, detail: { inputType: 'text' } },
  room: { detail: { inputType: 'text' } },
}

/** The server writes an empty map as a list. */
export const filtersOfType = (reportType: string) => (reportType.startsWith('asset') ? ASSET_FILTERS : [])

/** The columns of a report on repairs or guest requests. */
const FIGURES = [36, 37, 38, 39, 40]

/**
 * The meta of a schedule: the period that the report covers and the columns it shows, none unless
 * given.
 */
const span = (duration: string, reportColumns: number[] = []) => ({
  filters: { duration, reportColumns },
  reportFilterDetails: [],
})

/**
 * Defaults for a weekly, daily or other repeating e-mail report of the city zub. The fields in
 * more come last and win. As createTime equals the ID, a higher ID counts as newer.
 */
const schedule = (ID: number, reportName: string, reportType: string, more: Partial<DemoSchedule>) => ({
  ID,
  reportName,
  reportType,
  zubID: ZUB.city,
  createTime: ID,
  timezone: 'Europe/Berlin',
  outputAs: 'email',
  recipientEmails: null,
  isRepeat: 'Y',
  step: '1',
  reportStatus: 'active',
  reportStartDate: dayName(plusDays(new Date(), -60)),
  recipients: [],
  meta: span('last7Days', FIGURES),
  ...more,
})

/**
 * The zeros in reportDateTime follow the same form that saving demands. The repeatDay '1000000'
 * goes with runs that seedRuns puts on Mondays.
 */
function seedSchedules(): DemoSchedule[] {
  return [
    schedule(1, 'Repairs of the week', 'repairToolExport', {
      recipientEmails: 'helena.brandt@hotel.example;owners@hotel.example',
      repeatBasis: 'weekly',
      repeatDay: '1000000',
      reportDateTime: '0000-00-00 07:00:00',
    }),
    schedule(2, 'Guest requests for the morning meeting', 'guestRequestPDF', {
      outputAs: 'handover',
      recipients: [
        { ID: String(GROUP.frontOffice), meta: {}, isPublic: '1' },
        { ID: String(USER.supervisor) },
      ],
      repeatBasis: 'daily',
      reportDateTime: '0000-00-00 06:30:00',
      meta: span('yesterday', FIGURES),
    }),
    schedule(3, 'Repairs by month', 'repairToolExport', {
      outputAs: 'analytics',
      repeatBasis: 'monthly',
      repeatDate: '1',
      reportDateTime: '0000-00-00 05:00:00',
      meta: span('lastDays_30', FIGURES),
    }),
    schedule(5, 'Meter readings of the month', 'assetsMeasurementsExport', {
      outputAs: 'analytics',
      repeatBasis: 'monthly',
      repeatDate: '1',
      reportDateTime: '0000-00-00 05:30:00',
      meta: span('lastMonth'),
    }),
    schedule(4, 'Asset inventory for the insurance', 'assetExport', {
      recipientEmails: 'insurance@broker.example',
      repeatBasis: 'yearly',
      reportDateTime: '0000-01-05 09:00:00',
      reportStatus: 'paused',
      meta: span('overall'),
    }),
  ]
}

/** The latest days on which each schedule has run. */
function seedRuns(): DemoRun[] {
  const today = new Date()
  // The remainder is the number of days since Monday: 2 on a Wednesday, 6 on a Sunday. On a Monday
  // it is 0, and 7 takes its place, so that the latest run lies a week back and not later today.
  const lastMonday = plusDays(today, -((today.getDay() + 6) % 7 || 7))
  // Months below zero roll into the year before: in January, two months back is month -2, which is
  // November.
  const firstOfMonth = (back: number) => new Date(today.getFullYear(), today.getMonth() - back, 1)
  // The paused schedule 4 has no runs here.
  const times: [schedulerID: number, name: string, hour: string, days: Date[]][] = [
    [1, 'Repairs of the week', '07:00', [0, 7, 14].map((days) => plusDays(lastMonday, -days))],
    [2, 'Guest requests for the morning meeting', '06:30', [1, 2, 3].map((days) => plusDays(today, -days))],
    [3, 'Repairs by month', '05:00', [0, 1, 2].map(firstOfMonth)],
    [5, 'Meter readings of the month', '05:30', [0, 1, 2].map(firstOfMonth)],
  ]
  // IDs are given after flattening and so count through all schedules: 1 to 3 for the first, 4 to
  // 6 for the second, up to 12. The path must use the same number as the ID.
  return times
    .flatMap(([schedulerID, reportName, hour, days]) =>
      days.map((day) => ({
        schedulerID,
        reportName,
        reportDateTime: `${dayName(day)} ${hour}:00`,
      })),
    )
    .map((run, index) => ({
      ...run,
      ID: index + 1,
      status: 'completed',
      fileTitle: `${run.reportName}.csv`,
      path: `report/download?reportQueueID=${index + 1}`,
    }))
}

/**
 * The seeds come from functions, so each new state gets arrays and objects of its own, which the
 * routes may change in place.
 */
export const reportsOf = defineState(() => ({ schedules: seedSchedules(), runs: seedRuns() }))
