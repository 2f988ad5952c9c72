import { getToday } from '@/lib/dates/calendar'
import { dateDiffInDays } from '@/lib/dates/dateDiffInDays'
import { isRecord } from '@/lib/wire'
import { startOfDay, type Period } from '../period/period'
import type { Figure, Scale, StatisticColumn } from './column'
import type { Sums } from './daySums'
import { formulas } from './formulas'

export interface Cell {
  /** Without a figure it shows "-". */
  main?: Figure
  /** The same for the period compared with. */
  compare?: Figure
}

/** The sums that one row is computed from. */
export interface SourceRow {
  /** The ID of a zub or a member. A cluster has none. */
  ID?: number
  /** The cluster's name. */
  name?: string
  kind: 'zub' | 'member' | 'cluster'
  sums: Sums
  compared?: Sums
  zubs?: number
}

export interface TableRow extends Omit<SourceRow, 'sums' | 'compared'> {
  cells: Cell[]
}

/** Calendar days, the first and the last included. An open period runs from the server's first day until today. */
export const daysOf = ({ start, end }: Period): number =>
  dateDiffInDays(startOfDay(start) ?? new Date(0), startOfDay(end) ?? getToday()) + 1

/** Nothing when a statistic is missing. A 0 is a figure like any other. */
function valuesOf(keys: readonly string[], sums: Sums): number[] | undefined {
  const values = keys.map((key) => sums[key])
  return values.some((value) => value === undefined || value === null || value === '')
    ? undefined
    : values.map(Number)
}

function compute(column: StatisticColumn, scale: Scale, values?: number[], compared: number[] = []) {
  const { formula, forceTotal } = column
  if (!values) return undefined
  if (!formula) {
    const [value = NaN] = values
    return Number.isFinite(value) ? { value, text: String(value) } : undefined
  }
  const apply = typeof formula === 'string' ? formulas[formula] : formula
  return apply(values, forceTotal ? { ...scale, days: 1 } : scale, column, compared)
}

interface Days {
  main: number
  compare: number
}

export function cellOf(
  column: StatisticColumn,
  { sums, compared, zubs = 1 }: Pick<SourceRow, 'sums' | 'compared' | 'zubs'>,
  days: Days,
): Cell {
  const values = valuesOf(column.keys, sums)
  const comparedValues = compared && column.isComparable ? valuesOf(column.keys, compared) : undefined
  const scale = { days: days.main, zubs }
  if (column.isComparable === 'combined') {
    return comparedValues ? { main: compute(column, scale, values, comparedValues) } : {}
  }
  return {
    main: compute(column, scale, values),
    compare: compute(column, { days: days.compare, zubs }, comparedValues),
  }
}

const sumsAt = (result: Sums, key: string): Sums | undefined => {
  const sums = result[key]
  return isRecord(sums) ? sums : undefined
}

const isID = (key: string | undefined) => /^\d+$/.test(key ?? '')

/** One row for each zub, or for each member if the figures of a single zub came by member. */
export function sourceRows(result: Sums, compared: Sums | undefined): SourceRow[] {
  const zubIDs = Object.keys(result)
  const [only = ''] = zubIDs
  const members = zubIDs.length === 1 ? sumsAt(result, only) : undefined
  if (members && isID(Object.keys(members)[0])) {
    return rowsOf('member', members, compared && (sumsAt(compared, only) ?? {}))
  }
  return rowsOf('zub', result, compared)
}

/** What is missing in one of two compared periods has no row. */
function rowsOf(kind: SourceRow['kind'], result: Sums, compared: Sums | undefined): SourceRow[] {
  return Object.keys(result).flatMap((key) => {
    const [sums, before] = [sumsAt(result, key), compared && sumsAt(compared, key)]
    return sums && (before || !compared) ? { kind, ID: Number(key), sums, compared: before } : []
  })
}

/** All rows taken together, for the columns that have a total. */
export function totalCells(
  columns: readonly StatisticColumn[],
  rows: readonly SourceRow[],
  days: Days,
): Cell[] | undefined {
  if (rows.length < 2 || !columns.some(({ showTotal }) => showTotal)) return undefined
  const sumOver = (key: string, of: 'sums' | 'compared') =>
    rows.reduce((total, row) => total + (Number(row[of]?.[key]) || 0), 0)
  const totals = (keys: readonly string[], of: 'sums' | 'compared') =>
    Object.fromEntries(keys.map((key) => [key, sumOver(key, of)]))
  const isCompared = rows.some(({ compared }) => compared)
  return columns.map((column) =>
    column.showTotal
      ? cellOf(
          column,
          {
            sums: totals(column.keys, 'sums'),
            compared: isCompared ? totals(column.keys, 'compared') : undefined,
          },
          days,
        )
      : {},
  )
}
