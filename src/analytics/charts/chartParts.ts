import type { Period } from '../period/period'
import type { StatisticInputs } from '../statistic/contract/statisticInputs'

/** What one drawing of a chart counts. */
export interface ChartPart {
  /** The period or the zub, where two drawings stand side by side. */
  title?: string
  zubID: number
  period: Period
}

export const inputsOfPart = ({ zubID, period }: ChartPart): StatisticInputs => ({
  zubId: zubID,
  startDate: period.start,
  endDate: period.end,
})
