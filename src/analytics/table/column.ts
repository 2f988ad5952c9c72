import type { Tone } from '@/ui/theme/tone'

/** What a cell shows. `value` is what rows are sorted by. */
export interface Figure {
  value: number
  text: string
  tone?: Tone
}

/** What turns the sums of a period into averages. */
export interface Scale {
  days: number
  /** How many zubs the row sums up. */
  zubs: number
}

/** Gives nothing where the figures allow no answer, such as an average of no cleanings. */
export type Formula = (
  values: readonly number[],
  scale: Scale,
  format: ColumnFormat,
  compared: readonly number[],
) => Figure | undefined

export interface ColumnFormat {
  /** Significant digits. Whole numbers unless given. */
  precision?: number
  unitSuffix?: string
}

export type FormulaName =
  | 'avgOverDays'
  | 'avgOverDaysPerZub'
  | 'addAvgOverDays'
  | 'addAvgOverDaysPerZub'
  | 'subtractAvgOverDays'
  | 'subtractAvgOverDaysPerZub'
  | 'totalTimeInMinutes'
  | 'averageTimeInMinutes'
  | 'percent'
  | 'avgTimeChangePercent'

/** One column of a statistic table. Exports and stored reports send it to the server as it is. */
export interface StatisticColumn extends ColumnFormat {
  /** Stored reports know the column by it. */
  uniqueId: number
  /** The statistics that the formula takes, in its order. */
  keys: readonly string[]
  /** Without one, the first statistic shows as it is. A function of the client's own is not sent. */
  formula?: FormulaName | Formula
  /** How each statistic is averaged before a formula of the client's own. For the server only. */
  subFormula?: FormulaName
  /** Without a title, the figure belongs to the column before it. */
  headerText: string
  subText: string | false
  /** "combined" needs both periods for its one figure. */
  isComparable: 'separate' | 'combined' | false
  showTotal?: boolean
  hideIfNoData?: boolean
  /** The total of the period in place of an average per day. */
  forceTotal?: boolean
}

/** Columns under a common heading. */
export interface ColumnGroup {
  title: string
  columns: readonly StatisticColumn[]
}
