/*
 * Shapes what is sent for an export or stored for a scheduled report, from the parameters of a
 * table and the chosen columns. The data and PDF requests share one builder and differ in the
 * format, while reportPreset wraps the same parameters together with the spans of time. In all of
 * them the columns are sorted, whatever order they were chosen in.
 */
import type { ReportPresetRecord } from '@/tasks/pdf/report'
import { mark, tKey } from '@/i18n/lang'
import type { Period } from '../period/period'
import { comparesPeriods, type ExportParams } from './exportSubject'

const isOfMembers = ({ selectedTool }: ExportParams) => selectedTool === 'member'

const FILE_NAMES: Record<string, string> = {
  tasks2: mark('Tasks', 'statistic'),
  complaints: mark('Glitch', 'statistic'),
  repairTool: mark('Repairs', 'statistic'),
  guestRequest: mark('Guest-request', 'statistic'),
}

export function fileNameOf(params: ExportParams): string {
  const { selectedTool, currentTab } = params
  // For members each tab but 'users' counts as devices, a missing one too. Other tools without an
  // entry in FILE_NAMES are named as housekeeping.
  const name = isOfMembers(params)
    ? currentTab === 'users'
      ? mark('Users', 'statistic')
      : mark('Users-devices', 'statistic')
    : (FILE_NAMES[selectedTool] ?? mark('Housekeeping', 'statistic'))
  return tKey(name, 'statistic')
}

/**
 * Sorting works in place, hence the copy of the caller's columns. Without the comparison numbers
 * would be ordered as text, with 12 before 2.
 */
const ascending = (columns: readonly number[]) => [...columns].sort((a, b) => a - b)

const exportRequest = (format: 'xlsx' | 'pdf', params: ExportParams, columns: readonly number[]) => ({
  reportParams: params,
  exportType: isOfMembers(params) ? `${format}Users` : format,
  reportColumns: ascending(columns),
})

export const dataRequest = (params: ExportParams, columns: readonly number[]) =>
  exportRequest('xlsx', params, columns)

export const pdfRequest = (params: ExportParams, columns: readonly number[]) =>
  exportRequest('pdf', params, columns)

/** A span that moves with the day of each report, or two fixed days. */
export interface ReportSpan {
  /**
   * With 'custom' the period's two days are stored; with any other value reportPreset ignores the
   * period.
   */
  duration: string
  period: Period
}

/** What the schedule form starts out with. It tells a PDF from a data export by the type. */
export function reportPreset(
  params: ExportParams,
  columns: readonly number[],
  outputType: 'Export' | 'PDF',
  span: ReportSpan,
  compared: ReportSpan,
): ReportPresetRecord {
  const { selectedTool, currentTab } = params
  const compareMode = comparesPeriods(params)
  const isCustom = ({ duration }: ReportSpan) => duration === 'custom'
  const filters = {
    exportParams: params,
    duration: span.duration,
    compareMode,
    ...(isCustom(span) && { fromDate: span.period.start, toDate: span.period.end }),
    ...(compareMode && { durationCompare: compared.duration }),
    ...(compareMode &&
      isCustom(compared) && { fromDateCompare: compared.period.start, toDateCompare: compared.period.end }),
    reportColumns: ascending(columns),
  }
  // The tab is part of the type: 'member' with the tab 'users' gives 'member-usersPDF', while
  // 'repairTool' without a tab gives 'repairToolPDF'.
  const type = currentTab ? `${selectedTool}-${currentTab}` : selectedTool
  return { reportType: type + outputType, meta: { filters } }
}
