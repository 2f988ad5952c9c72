import type { Recipient } from '@/common/pickers/recipients/recipientRef'
import { clockIn } from '@/core/dates/hotelClock'
import { storedRecipients } from '@/shell/recipients/recipientSet'
import type { ReportPresetRecord } from '@/tasks/pdf/report'
import { getDayStart, getToday, plusDays } from '@/lib/dates/calendar'
import { getDateFromText, toStamp } from '@/lib/dates/stamps'
import { toNumber } from '@/lib/wire'
import { entriesOf, exportParamsOf, filtersOf, textOf, type ReportMeta } from '../reportMeta'
import { readRunTime, type RepeatBasis, type ReportScheduleRecord } from '../schedule'
import { dayOf, storedFilterEntries, toExtraFilter, type ExtraFilter } from './extraFilter'
import {
  areaOfReport,
  columnsOfArea,
  isOfChecklists,
  storedColumns,
  type AreaType,
  type ReportColumn,
} from './reportArea'

/** What the member does not enter. */
export interface ScheduleSource {
  ID?: number
  zubID: number
  timezone: string
  meta: ReportMeta
  isHskReport: boolean
  offersFormat: boolean
  isOfChecklists: boolean
  columns: ReportColumn[]
}

export interface ScheduleForm {
  /** Nobody has chosen when it runs. */
  runsSoon: boolean
  reportName: string
  reportType: string
  duration: string
  /** Unix seconds, like the other days and the time. */
  fromDate: number | null
  toDate: number | null
  columns: (number | string)[]
  groupBy: string
  filters: ExtraFilter[]

  repeat: RepeatBasis | 'once'
  reportDate: number | null
  reportStartDate: number | null
  reportTime: number | null
  step: number
  /** From Monday on. */
  weekdays: boolean[]
  monthMode: 'fixedDay' | 'weekDay'
  repeatDate: number
  reportWeek: number
  reportWeekDay: number
  reportMonth: number
  reportDay: number

  outputAs: string
  emails: string[]
  recipients: Recipient[]
  articleID: number
}

const SOON_MS = 5 * 60_000
export const OVERALL = 'overall'

/** Held on a day on which no clock changes, so that 02:30 is there. */
const timeOfDay = (hour: number, minute: number) => toStamp(new Date(2001, 0, 1, hour, minute))

const isAreaFormat = (areaType: AreaType) => Boolean(areaType) && areaType !== 'task'

/** In a moment, by the hotel's clock. */
function usualTiming({ timezone }: Pick<ScheduleSource, 'timezone'>) {
  const soon = clockIn(timezone, new Date(Date.now() + SOON_MS))
  return {
    reportDate: toStamp(getDayStart(new Date(soon))),
    reportStartDate: toStamp(plusDays(getToday(), 1)),
    reportTime: timeOfDay(soon.getHours(), soon.getMinutes()),
    reportMonth: soon.getMonth() + 1,
    reportDay: soon.getDate(),
  }
}

/** Whether the time at which it would first run has come, by the hotel's clock. */
export function isLate(
  { repeat, reportDate, reportStartDate, reportTime }: ScheduleForm,
  { timezone }: Pick<ScheduleSource, 'timezone'>,
): boolean {
  const time = new Date((reportTime ?? 0) * 1000)
  const day = new Date(((repeat === 'once' ? reportDate : reportStartDate) ?? 0) * 1000)
  return day.setHours(time.getHours(), time.getMinutes()) <= clockIn(timezone, new Date()).getTime()
}

/** When a new report runs, unless the member says otherwise. Nothing while what its form shows lies ahead. */
export const renewedTiming = (form: ScheduleForm, source: ScheduleSource) =>
  form.runsSoon && isLate(form, source) && usualTiming(source)

/** A new report. `zubID` and `timezone` fill in for a preset that names none. */
export function newSchedule(
  request: ReportPresetRecord,
  zub: { ID: number; timezone: string },
): { source: ScheduleSource; form: ScheduleForm } {
  const { reportName = '', reportType = '', areaType = '', areaTypeLong, isHskReport = false } = request
  const zubID = request.zubID ?? zub.ID
  const columns = columnsOfArea(areaType, zubID)
  const { meta = { filters: {} } } = request
  const filters = filtersOf(meta)
  const exportParams = filters.exportParams ?? {
    statOptions: columns,
    zubIds: [zubID],
    selectedTool: areaTypeLong,
  }
  const source: ScheduleSource = {
    zubID,
    timezone: request.timezone ?? zub.timezone,
    meta: { ...meta, filters: { ...filters, exportParams } },
    isHskReport,
    offersFormat: isAreaFormat(areaType),
    isOfChecklists: areaType === 'task',
    columns,
  }
  return {
    source,
    form: {
      reportName,
      reportType,
      ...contentOf(source),
      duration: textOf(filters.duration) || OVERALL,
      columns: columns.map(({ uniqueId }) => uniqueId),
      repeat: 'once',
      runsSoon: true,
      ...usualTiming(source),
      step: 1,
      weekdays: Array.from({ length: 7 }, () => false),
      monthMode: 'fixedDay',
      repeatDate: 1,
      reportWeek: 1,
      reportWeekDay: 1,
      outputAs: 'email',
      emails: [''],
      recipients: [],
      articleID: 0,
    },
  }
}

/** What the report has held so far, as the form shows it. */
export function contentOf({ meta, columns }: Pick<ScheduleSource, 'meta' | 'columns'>) {
  const filters = filtersOf(meta)
  const chosen = entriesOf(filters.reportColumns).map(textOf)
  return {
    duration: textOf(filters.duration),
    fromDate: dayOf(filters.fromDate),
    toDate: dayOf(filters.toDate),
    columns: columns.map(({ uniqueId }) => uniqueId).filter((ID) => chosen.includes(String(ID))),
    groupBy: textOf(filters.groupBy),
    filters: storedFilterEntries(meta).map(toExtraFilter),
  }
}

const startOf = (day: string): number | null => {
  const date = getDateFromText(day)
  return date ? toStamp(date) : null
}

function timingOf(schedule: ReportScheduleRecord) {
  const { repeatBasis, repeatDate, repeatDay, reportDateTime, reportStartDate, step } = schedule
  const { month, day, hour, minute } = readRunTime(reportDateTime)
  const isWeekDay = repeatBasis === 'monthly' && toNumber(repeatDate) > 0 && toNumber(repeatDay) > 0
  const tomorrow = toStamp(plusDays(getToday(), 1))
  return {
    repeat: repeatBasis ?? ('once' as const),
    reportDate: repeatBasis ? toStamp(getToday()) : startOf(reportDateTime.split(' ')[0] ?? ''),
    reportStartDate: repeatBasis ? startOf(reportStartDate) : tomorrow,
    reportTime: timeOfDay(hour, minute),
    step,
    weekdays: Array.from({ length: 7 }, (_, index) => repeatBasis === 'weekly' && repeatDay[index] === '1'),
    monthMode: isWeekDay ? ('weekDay' as const) : ('fixedDay' as const),
    repeatDate: isWeekDay ? 1 : toNumber(repeatDate) || 1,
    reportWeek: isWeekDay ? toNumber(repeatDate) : 1,
    reportWeekDay: isWeekDay ? toNumber(repeatDay) : 1,
    reportMonth: month || 1,
    reportDay: day || 1,
  }
}

/** A stored report, with all that it holds. */
export function loadedSchedule(
  schedule: ReportScheduleRecord,
  { areaType = '', isHskReport = false }: ReportPresetRecord,
  zub: { ID: number; timezone: string },
): { source: ScheduleSource; form: ScheduleForm } {
  const { meta, outputAs, recipientEmails, recipients, outputObjectID } = schedule
  const offered = storedColumns(meta)
  const zubID = schedule.zubID || zub.ID
  // A housekeeping report belongs to its own dialog. All others are the same from wherever they are opened.
  const area = areaType || (isHskReport ? '' : areaOfReport(schedule.reportType, zubID))
  const ofChecklists = isOfChecklists(area, meta)
  // Those of the analytics name where their table stands.
  const isOfTable = !isHskReport && !ofChecklists && Boolean(exportParamsOf(meta).selectedTool)
  const source: ScheduleSource = {
    ID: schedule.ID,
    zubID,
    timezone: schedule.timezone || zub.timezone,
    meta,
    isHskReport,
    offersFormat: isAreaFormat(area) || isOfTable,
    isOfChecklists: ofChecklists,
    columns: offered.length ? offered : columnsOfArea(area, zubID),
  }
  return {
    source,
    form: {
      reportName: schedule.reportName,
      reportType: schedule.reportType,
      ...contentOf(source),
      runsSoon: false,
      ...timingOf(schedule),
      outputAs: outputAs || 'email',
      emails: recipientEmails.length ? recipientEmails : [''],
      recipients: storedRecipients(recipients),
      articleID: outputAs === 'article' ? outputObjectID : 0,
    },
  }
}

/** The stored days that the export itself reads, beside those of the report. */
export const hasExportParams = (meta: ReportMeta): boolean => Object.keys(exportParamsOf(meta)).length > 0
