import { readEach, toNumber, type WireFields, type WireList, type WireNumber } from '@/lib/wire'
import { recordOf, textOf } from './reportMeta'
import { readRunTime } from './schedule'

/** One report that was made, or is being made. */
export interface ReportRun {
  ID: number
  schedulerID: number
  name: string
  /** Unix seconds. */
  time: number
  status: string
  /** The file's address on the server, if there is one to download. */
  path: string
  fileTitle: string
  reportType: string
}

export interface WireRun extends WireFields<
  'reportDateTime' | 'reportName' | 'reportType' | 'fileTitle' | 'path' | 'status',
  string
> {
  ID?: WireNumber
  schedulerID?: WireNumber
}

export function toRun(wire: WireRun): ReportRun {
  const { year, month, day, hour, minute } = readRunTime(wire.reportDateTime ?? '')
  return {
    ID: toNumber(wire.ID),
    schedulerID: toNumber(wire.schedulerID),
    name: wire.reportName ?? '',
    time: year ? Math.floor(new Date(year, month - 1, day, hour, minute).getTime() / 1000) : 0,
    status: wire.status ?? '',
    path: wire.path ?? '',
    fileTitle: wire.fileTitle ?? '',
    reportType: wire.reportType ?? '',
  }
}

/** The runs kept for the analytics, and the names of the schedules that made them. */
export interface WireRepository {
  scheduleQueue?: WireList<WireRun>
  scheduleReports?: Record<string, WireFields<'reportName' | 'fileTitle' | 'reportType', string>> | []
}

/** The newest first. Each run is named after its schedule. */
export function toRepositoryRuns({ scheduleQueue, scheduleReports }: WireRepository): ReportRun[] {
  const schedules = recordOf(scheduleReports)
  return readEach(scheduleQueue, (wire) => {
    const run = toRun(wire)
    const schedule = recordOf(schedules[run.schedulerID])
    return {
      ...run,
      name: textOf(schedule.reportName) || run.name,
      fileTitle: textOf(schedule.fileTitle) || run.fileTitle,
      reportType: textOf(schedule.reportType) || run.reportType,
    }
  }).sort((a, b) => b.time - a.time)
}
