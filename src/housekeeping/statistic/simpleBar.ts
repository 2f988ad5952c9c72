/*
 * Turns counters into a single bar with a legend, four values and their colours. simpleBarOf()
 * first sums the counters into inspected, clean, closed and open, then picks the legend by routine
 * type. Values and colours are matched by position, so a change to the order of one needs the same
 * change in the other.
 */
import { qvFinishSetup, type SetupOwner } from '@/common/housekeeping/qvFinishSetup'
import { statusText } from './statusSeries'
import type { StatisticRules, StatusStatsRecord } from './statusStats'

export interface SimpleBar {
  legend: { label: string; value: number }[]
  /** Closed, inspected, clean and the rest, from the left. */
  values: number[]
  colors: string[]
}

export function simpleBarOf(stats: StatusStatsRecord, rules: StatisticRules, owner: SetupOwner): SimpleBar {
  const { routineType, isInspectionEnabled } = rules
  const sum = (...counts: (number | undefined)[]) =>
    counts.reduce((total: number, count = 0) => total + count, 0)
  const inspected = sum(stats.statusCount_cleanInspected)
  const clean = sum(stats.statusCount_clean)
  const closed = sum(stats.outOfOrder, stats.outOfService)
  const open = sum(
    stats.statusCount_dirty,
    stats.statusCount_pickup,
    stats.statusCount_failed,
    stats.statusCount_unassigned,
  )
  const entry = (value: number, status: string, type?: string) => ({
    value,
    label: statusText(owner, status, type),
  })

  function legend() {
    if (routineType === 'inspection') {
      const waiting = entry(sum(stats.statusCount_waiting), 'waiting', routineType)
      return [entry(inspected, 'done'), entry(open, 'inspection_pending', 'generic'), waiting]
    }
    // Without inspection, "done" reads the clean count alone, so withoutInspection() has to move
    // the inspected count there first.
    if (routineType !== 'housekeeping')
      return [
        entry(isInspectionEnabled ? inspected : clean, 'done', routineType),
        entry(open, 'open', routineType),
      ]
    const cleaning = [entry(clean, 'inspection_pending'), entry(open, 'open')]
    return isInspectionEnabled ? [entry(inspected, 'done'), ...cleaning] : cleaning
  }

  const colorKeys = ['out_of_order', 'done', isInspectionEnabled ? 'inspection_pending' : 'done', 'open']
  // The last value is what remains of overallCount, so it includes waiting work, which open leaves
  // out. With 6 overall, 5 clean and nothing closed or inspected, it is 1.
  return {
    legend: legend(),
    values: [closed, inspected, clean, sum(stats.overallCount) - closed - inspected - clean],
    colors: colorKeys.map((key) => qvFinishSetup.colorsOf(owner)[key] ?? ''),
  }
}
