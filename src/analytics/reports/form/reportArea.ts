import { zubs } from '@/core/zubs/zubs'
import { mark, tKey } from '@/i18n/lang'
import { columnTable } from '../../columns/columnTable'
import { reportTypesOf } from '../area/areaReports'
import { exportParamsOf, entriesOf, filtersOf, recordOf, textOf, type ReportMeta } from '../reportMeta'

/** One figure or field that a report can hold. */
export interface ReportColumn {
  uniqueId: number | string
  headerText: string
  subText?: string | false
}

/** "repair" or "guest" in any case, a task tool's key, or "task" for the completion of checklists. */
export type AreaType = string

/** The area whose figures a report of this type holds; "" for any other report. */
export function areaOfReport(reportType: string, zubID: number): AreaType {
  const base = reportType.replace(/(Export|PDF)$/, '')
  const area = ['REPAIR', 'GUEST'].find((name) => reportTypesOf(name).reportType === base)
  return area ?? (zubs.getTmToolByKey(base, zubID) ? base : '')
}

/** Those of the analytics table. A report of one period has nothing to compare. */
const figuresOf = (itemType: string): ReportColumn[] =>
  columnTable('createDoneTableModule', { itemType })
    .flatMap(({ columns }) => columns)
    .filter(({ isComparable }) => isComparable !== 'combined')

const CHECKLIST_COLUMNS = {
  checkPointCount: mark('Checkpoint count', 'statistic'),
  averageCompletion: mark('Average completion', 'statistic'),
  problemCount: mark('Problem count', 'statistic'),
  doneCount: mark('Done count', 'statistic'),
  notDoneCount: mark('Not done count', 'statistic'),
  skippedCount: mark('Skipped count', 'statistic'),
  taskDetails: mark('Task details', 'statistic'),
  problemDetails: mark('Problem details', 'statistic'),
}

/** The columns that a new report of an area offers. */
export function columnsOfArea(areaType: AreaType, zubID?: number): ReportColumn[] {
  if (areaType === 'task') {
    return Object.entries(CHECKLIST_COLUMNS).map(([uniqueId, name]) => ({
      uniqueId,
      headerText: tKey(name, 'statistic'),
    }))
  }
  const tool = zubs.getTmToolByKey(areaType, zubID || undefined)
  if (tool) return figuresOf(tool.v2_tasks_type)
  return /^(repair|guest)$/i.test(areaType) ? figuresOf(areaType.toUpperCase()) : []
}

/** The columns that the report's export dialog, or its first form, has offered. */
export function storedColumns(meta: ReportMeta): ReportColumn[] {
  return entriesOf(exportParamsOf(meta).statOptions).flatMap((entry) => {
    const { uniqueId, headerText, subText } = recordOf(entry)
    const isKnown = (typeof uniqueId === 'number' || typeof uniqueId === 'string') && uniqueId !== ''
    return isKnown ? { uniqueId, headerText: textOf(headerText), subText: textOf(subText) } : []
  })
}

/** The completion of a checklist is told apart by what it is grouped by. */
export const isOfChecklists = (areaType: AreaType, meta: ReportMeta): boolean =>
  areaType === 'task' || 'groupBy' in filtersOf(meta)
