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
export type TableRows = Record<string, readonly (string | ColumnRow)[]>
