import { computed } from 'vue'
import { zubs } from '@/core/zubs/zubs'
import type { Cluster } from '../clusters/clustersApi'
import type { Period } from '../period/period'
import { useStatistic } from '../statistic/contract/useStatistic'
import type { ColumnGroup, StatisticColumn } from './column'
import { getDaySums } from './daySums'
import { cellOf, daysOf, sourceRows, totalCells, type SourceRow, type TableRow } from './rows'

/** Several zubs under one name, whose figures are summed. */
export interface ZubSet {
  name: string
  zubIDs: readonly number[]
  /** The one that they have been put together in. */
  cluster?: Cluster
}

export interface TableSource {
  groups: readonly ColumnGroup[]
  period: Period
  /** Taken when both of its days are given. */
  comparePeriod?: Period
  zubIds: readonly number[]
  /** Two sets to put side by side, in place of a row for each zub. */
  sets?: readonly [ZubSet, ZubSet]
  /** Names of zubs that the member is not in. */
  zubNames?: Readonly<Record<number, string>>
}

/** A figure with those that have no title of their own, as places in a row's cells. */
export interface Line {
  column: StatisticColumn
  cells: number[]
}

export interface LineGroup {
  title: string
  lines: readonly Line[]
}

export function linesOf(columns: readonly [StatisticColumn, number][]): Line[] {
  const lines: Line[] = []
  for (const [column, index] of columns) {
    const last = lines.at(-1)
    if (last && !column.headerText) last.cells.push(index)
    else lines.push({ column, cells: [index] })
  }
  return lines
}

async function readRows({ zubIds, types, period, comparePeriod, sets }: TableRequest): Promise<SourceRow[]> {
  if (sets) {
    return Promise.all(
      sets.map(async ({ name, zubIDs }) => ({
        kind: 'cluster' as const,
        name,
        zubs: zubIDs.length,
        sums: await getDaySums(zubIDs, types, period, { groupZubs: false }),
      })),
    )
  }
  const [result, compared] = await Promise.all([
    getDaySums(zubIds, types, period),
    comparePeriod && getDaySums(zubIds, types, comparePeriod),
  ])
  return sourceRows(result, compared)
}

interface TableRequest extends Pick<TableSource, 'zubIds' | 'period' | 'comparePeriod' | 'sets'> {
  types: string[]
}

export function useStatisticTable(source: () => TableSource) {
  const columns = computed(() => source().groups.flatMap((group) => group.columns))
  const comparePeriod = computed(() => {
    const { comparePeriod: period } = source()
    return period?.start && period.end ? period : undefined
  })

  const load = useStatistic((): TableRequest => {
    const { zubIds, period, sets } = source()
    const types = [...new Set(columns.value.flatMap(({ keys }) => keys))]
    return { zubIds, types, period, sets, comparePeriod: comparePeriod.value }
  }, readRows)

  const days = computed(() => ({
    main: daysOf(source().period),
    compare: comparePeriod.value ? daysOf(comparePeriod.value) : 1,
  }))
  const sources = computed(() => load.data.value ?? [])
  const rows = computed((): TableRow[] =>
    sources.value.map((row) => ({
      kind: row.kind,
      ID: row.ID,
      name: row.name ?? (row.kind === 'zub' ? nameOf(row.ID ?? 0) : undefined),
      cells: columns.value.map((column) => cellOf(column, row, days.value)),
    })),
  )
  const nameOf = (zubID: number) => zubs.getName(zubID) || (source().zubNames?.[zubID] ?? '')

  /** A change shows only while there is something to compare with. */
  const isShown = ({ hideIfNoData, isComparable }: StatisticColumn, index: number) =>
    isComparable === 'combined'
      ? Boolean(comparePeriod.value)
      : !hideIfNoData || rows.value.some(({ cells }) => cells[index]?.main)

  return {
    load,
    rows,
    /** Two sets are compared, not added up. */
    totals: computed(() =>
      source().sets ? undefined : totalCells(columns.value, sources.value, days.value),
    ),
    /** Of several houses only one may have figures, and those must not pass for the figures of all. */
    isOfSeveral: computed(() => source().zubIds.length > 1),
    groups: computed((): LineGroup[] => {
      let index = 0
      return source().groups.map(({ title, columns }) => {
        const placed = columns.map((column) => [column, index++] as [StatisticColumn, number])
        return { title, lines: linesOf(placed.filter(([column, place]) => isShown(column, place))) }
      })
    }),
  }
}
