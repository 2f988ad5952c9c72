import { mark } from '@/i18n/lang'
import type { Formula, FormulaName, StatisticColumn } from '../table/column'

/** These have a variant that also averages over the zubs of a cluster. */
export type AverageName = `${'avgOverDays' | 'addAvgOverDays' | 'subtractAvgOverDays'}*`

interface Extras extends Partial<
  Pick<StatisticColumn, 'precision' | 'unitSuffix' | 'isComparable' | 'showTotal'>
> {
  subText?: string
  subFormula?: AverageName
}

/**
 * A column as data: its ID, the statistics that it is made of, parted by blanks, the formula, and the title. The variant
 * per zub takes the place of a formula with "*" while the member asks for it. Without a formula, the statistic shows as it is.
 */
export type ColumnRow = [
  uniqueId: number,
  keys: string,
  formula: FormulaName | AverageName | Formula | '',
  headerText: string,
  extras?: Extras,
]

/** A table's columns from the left. A text is the heading of those that follow it. */
export type Rows = readonly (string | ColumnRow)[]
export type TableRows = Record<string, Rows>

/** The subtitle of a column that has no average over zubs. */
export const AVERAGE_PER_DAY = { subText: mark('Average per day', 'statistic') }

/** An average per day with two digits. */
export const perDay = (
  uniqueId: number,
  keys: string,
  headerText: string,
  formula: AverageName = 'avgOverDays*',
): ColumnRow => [uniqueId, keys, formula, headerText, { precision: 2 }]

export const minutes = (uniqueId: number, time: string, headerText: string): ColumnRow => [
  uniqueId,
  time,
  'averageTimeInMinutes',
  headerText,
]

/** How a time has changed against the period compared with. It stands beside that time. */
export const change = (uniqueId: number, time: string): ColumnRow => [
  uniqueId,
  time,
  'avgTimeChangePercent',
  '',
  { isComparable: 'combined', unitSuffix: '%' },
]
