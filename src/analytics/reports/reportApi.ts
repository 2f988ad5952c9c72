import { ajax } from '@/core/http/ajax'
import { ensureHolds, ensureNotRefused } from '@/core/http/answers'
import { path } from '@/lib/path'
import { readEach, type WireList } from '@/lib/wire'
import type { Period } from '../period/period'
import { recordOf, textOf } from './reportMeta'
import { toRepositoryRuns, toRun, type WireRepository, type WireRun } from './run'
import { toSchedule, type WireSchedule } from './schedule'

export interface ReportType {
  key: string
  caption: string
  /** The area under which the analytics show it. */
  moduleGroup: string
  /** The area whose right "report" allows the type. */
  accessedType: string
}

/** A filter that a report of some type may have besides those of its dialog. */
export interface FilterDefinition {
  key: string
  /** None for a filter that only has a value. */
  operators: string[]
  isDate: boolean
}

interface WireFilter {
  operators?: unknown
  detail?: { inputType?: string | null } | null
}

export interface SchedulesAnswer {
  reportSchedulerList?: WireList<WireSchedule>
}

interface ScheduleQuery {
  reportType: string
  zubID?: number
  count?: number
  outputAs?: string
}

const post = <Answer>(action: string, body?: object) => ajax<Answer>(`report/${action}`).post(body)

/** A list of words, or a map whose keys they are. */
const wordsOf = (value: unknown): string[] =>
  Array.isArray(value) ? value.map(textOf).filter(Boolean) : Object.keys(recordOf(value))

async function queue(query: object) {
  const answer = await post<{ reportQueueList?: WireList<WireRun> }>('reportQueueList', query)
  return readEach(ensureHolds(answer, 'reportQueueList').reportQueueList, toRun)
}

async function repository(query: object) {
  const answer = await post<{ reportQueueList?: WireRepository | null }>('reportQueueList', {
    ...query,
    listType: 'analytics',
    outputAs: 'analytics',
  })
  return toRepositoryRuns(ensureHolds(answer, 'reportQueueList').reportQueueList ?? {})
}

/** The server's scheduler, which makes exports and PDFs at a given time, and keeps or sends them. */
export const reportApi = {
  async saveReportSchedule(body: object) {
    const answer = await post<{ reportSchedule?: WireSchedule | null }>('saveReportSchedule', body)
    const { reportSchedule } = ensureNotRefused(answer)
    return { reportSchedule: reportSchedule ? toSchedule(reportSchedule) : undefined }
  },

  async reportSchedulerList(query: ScheduleQuery) {
    const answer = await post<SchedulesAnswer>('reportSchedulerList', query)
    return readEach(ensureHolds(answer, 'reportSchedulerList').reportSchedulerList, toSchedule)
  },

  async reportSchedulerDetail(reportSchedulerID: number) {
    const answer = await post<{ reportScheduler?: WireSchedule }>('reportSchedulerDetail', {
      reportSchedulerID,
    })
    const { reportScheduler } = ensureNotRefused(answer)
    if (!reportScheduler) throw new Error('The answer holds no schedule')
    return toSchedule(reportScheduler)
  },

  deleteReport: (ID: number) =>
    ajax(path`report/deleteReport/${ID}`)
      .post()
      .then(ensureNotRefused),

  pauseReport: (reportSchedulerID: number, status: 'active' | 'paused') =>
    post('changeStatus', { reportSchedulerID, status }).then(ensureNotRefused),

  async reportTypesList(): Promise<ReportType[]> {
    const answer = await post<{ reportTypesList?: unknown }>('reportTypesList')
    return Object.entries(recordOf(ensureHolds(answer, 'reportTypesList').reportTypesList)).map(
      ([key, type]) => {
        const { caption, moduleGroup, accessedType } = recordOf(type)
        return {
          key,
          caption: textOf(caption),
          moduleGroup: textOf(moduleGroup),
          accessedType: textOf(accessedType),
        }
      },
    )
  },

  async reportFiltersList(reportType: string): Promise<FilterDefinition[]> {
    const answer = await post<{ reportFilters?: Record<string, WireFilter> | [] }>('reportFilters', {
      reportType,
    })
    return Object.entries(recordOf(ensureHolds(answer, 'reportFilters').reportFilters)).map(
      ([key, filter]) => {
        const { operators, detail } = recordOf(filter)
        return { key, operators: wordsOf(operators), isDate: recordOf(detail).inputType === 'date' }
      },
    )
  },

  /** The reports that are ready, of all schedules. */
  reportQueueNotifications: () => queue({ status: 'completed', listType: 'notification' }),

  /** The last runs of one schedule. */
  reportQueueHistory: (zubID: number, reportSchedulerID: number) =>
    queue({ zubID, listType: 'queue', reportSchedulerID, limit: '5' }),

  /** What a schedule has made for the analytics. */
  reportRepository: (zubID: number, reportSchedulerID: number) => repository({ zubID, reportSchedulerID }),

  /** What all schedules have made for the analytics within a period. */
  reportsOfPeriod: (zubID: number, { start = '', end = '' }: Period) =>
    repository({ zubID, reportDateFrom: start, reportDateTo: end }),
}
