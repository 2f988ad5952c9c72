import type { LabelRecord } from '@/common/housekeeping/setup/labelRecord'
import { t, tKey } from '@/i18n/lang'
import type { ColumnGroup, FormulaName, StatisticColumn } from '../table/column'
import { averageColumns } from './averageColumns'
import type { AverageName, ColumnRow, TableRows } from './columnRow'
import { memberColumns } from './memberColumns'
import { progressColumns } from './progressColumns'
import { summaryColumns } from './summaryColumns'
import { taskColumns } from './taskColumns'

const tables = { ...taskColumns, ...summaryColumns, ...averageColumns, ...progressColumns, ...memberColumns }

export type TableName = keyof typeof tables

export interface ColumnChoices {
  /** Whose items the table of created and done ones counts: "REPAIR", "TOOL1". */
  itemType?: string
  /** Averages over the zubs of a cluster too. */
  avgPerZub?: boolean
  /** An average per day in place of the period's total, in the tables that offer both. */
  showAverage?: boolean
}

const averages: Record<AverageName, [overDays: FormulaName, perZub: FormulaName]> = {
  'avgOverDays*': ['avgOverDays', 'avgOverDaysPerZub'],
  'addAvgOverDays*': ['addAvgOverDays', 'addAvgOverDaysPerZub'],
  'subtractAvgOverDays*': ['subtractAvgOverDays', 'subtractAvgOverDaysPerZub'],
}

const isAverage = (formula: unknown): formula is AverageName =>
  typeof formula === 'string' && formula in averages

/** The numbers of the others mean nothing to the server. */
export const isExportable = (name: TableName): boolean => !(name in summaryColumns)

const canShowTotals = (name: TableName) => name in progressColumns || name in memberColumns

function toColumn(
  row: ColumnRow,
  isTotal: boolean,
  { itemType = '', avgPerZub }: ColumnChoices,
): StatisticColumn {
  const [uniqueId, keys, formula, headerText, { subText, subFormula, ...extras } = {}] = row
  const resolve = <Named>(name: Named | AverageName) =>
    isAverage(name) ? averages[name][avgPerZub ? 1 : 0] : name
  // The same rooms are counted every day, so a total over several days means nothing.
  const forceTotal = isTotal && !keys.startsWith('numTotalRooms')
  return {
    uniqueId,
    keys: keys.split(' ').map((key) => key.replace('<TYPE>', itemType)),
    formula: formula ? resolve(formula) : undefined,
    subFormula: subFormula && averages[subFormula][avgPerZub ? 1 : 0],
    headerText: headerText && tKey(headerText, 'statistic'),
    subText: subText ? (forceTotal ? t('Total', 'statistic') : tKey(subText, 'statistic')) : false,
    isComparable: 'separate',
    forceTotal,
    ...extras,
  }
}

/** A table in the member's language and for their choices. */
export function columnTable(name: TableName, choices: ColumnChoices = {}): ColumnGroup[] {
  const isTotal = canShowTotals(name) && !choices.showAverage
  const groups: { title: string; columns: StatisticColumn[] }[] = []
  for (const row of tables[name] satisfies TableRows[string]) {
    if (typeof row === 'string') groups.push({ title: row, columns: [] })
    else {
      if (!groups.length) groups.push({ title: '', columns: [] })
      groups.at(-1)?.columns.push(toColumn(row, isTotal, choices))
    }
  }
  return groups
}

/** The credits of works with a label. Most labels have none in a period, so their columns hide then. */
export const labelColumns = (
  labels: Iterable<LabelRecord>,
  { showAverage }: ColumnChoices,
): StatisticColumn[] =>
  [...labels]
    .sort((a, b) => a.ID - b.ID)
    .map(({ ID, name }) => ({
      uniqueId: ID,
      keys: [`label_${name}_credits_sum`],
      formula: 'avgOverDays',
      headerText: name,
      subText: showAverage ? t('Average per day', 'statistic') : t('Total', 'statistic'),
      isComparable: 'separate',
      hideIfNoData: true,
      forceTotal: !showAverage,
    }))
