import { t, tKey } from '@/i18n/lang'
import type { Cluster, ZubName } from '../clusters/clustersApi'
import { endOfDay, startOfDay } from '../period/period'
import type { StatisticColumn } from '../table/column'
import type { TableSource } from '../table/useStatisticTable'

/** What a table shows, as the server's exports and stored reports take it. Points in time are sent as ISO texts. */
export interface ExportParams {
  statOptions: readonly Pick<StatisticColumn, 'uniqueId' | 'headerText'>[]
  /** The part of the analytics, such as "member", "repairTool" or "housekeeping". */
  selectedTool: string
  currentTab?: string
  startDate?: string
  endDate?: string
  start?: Date
  end?: Date
  /** Only when the table compares two periods. */
  startDateCompare?: string
  endDateCompare?: string
  startCompare?: Date
  endCompare?: Date
  zubIds?: readonly number[]
  /** Two clusters side by side. */
  area?: AreaRecord
  areaCompare?: AreaRecord
}

/** A cluster as the server keeps it. What is none has only the zubs. */
interface AreaRecord extends Partial<Cluster> {
  name: string
  zubs: ZubName[]
  zubIDs: readonly number[]
}

/** A table that can be exported, with the names by which the member chooses its columns. */
export interface ExportSubject {
  params: ExportParams
  columns: { ID: number; label: string }[]
}

/** Figures without a title belong to the column before them, and several groups may have a column of one name. */
function namedColumns({ groups }: TableSource) {
  let before = ''
  return groups.flatMap(({ title, columns }) =>
    columns.map(({ uniqueId, headerText, subText }) => {
      if (headerText) before = headerText
      const name = headerText || t('%column: comparison', 'statistic', { '%column': before })
      const label = [title && tKey(title, 'statistic'), name, subText].filter(Boolean).join(' · ')
      return { ID: uniqueId, label }
    }),
  )
}

export function exportSubject(
  source: TableSource,
  place: Pick<ExportParams, 'selectedTool' | 'currentTab'>,
): ExportSubject {
  const { groups, period, comparePeriod, zubIds, sets, zubNames } = source
  const statOptions = groups.flatMap(({ columns }) => columns)
  const [area, areaCompare] = (sets ?? []).map(({ name, zubIDs, cluster }): AreaRecord => {
    const zubs = zubIDs.map((ID) => ({ ID, name: zubNames?.[ID] ?? '' }))
    return { zubs, ...cluster, name, zubIDs }
  })
  return {
    columns: namedColumns(source),
    params: {
      ...place,
      statOptions,
      startDate: period.start,
      endDate: period.end,
      start: startOfDay(period.start) ?? new Date(0),
      end: endOfDay(period.end) ?? new Date(),
      ...(comparePeriod?.start && {
        startDateCompare: comparePeriod.start,
        endDateCompare: comparePeriod.end,
        startCompare: startOfDay(comparePeriod.start),
        endCompare: endOfDay(comparePeriod.end),
      }),
      zubIds,
      area,
      areaCompare,
    },
  }
}

/**
 * The columns that tell of a change. The first is chosen from the start only if periods are compared, the others only
 * if they are not.
 */
const RESOLUTION_TIME_CHANGE = 41
const LEFT_OUT_WHEN_COMPARING = [14, 30, 32]

export const comparesPeriods = ({ startDateCompare, endDateCompare }: ExportParams): boolean =>
  Boolean(startDateCompare && endDateCompare)

export function startingColumns(params: ExportParams): number[] {
  const isChosen = ({ uniqueId, headerText }: ExportParams['statOptions'][number]) =>
    comparesPeriods(params)
      ? !LEFT_OUT_WHEN_COMPARING.includes(uniqueId)
      : headerText !== '' && uniqueId !== RESOLUTION_TIME_CHANGE
  return params.statOptions.filter(isChosen).map(({ uniqueId }) => uniqueId)
}
