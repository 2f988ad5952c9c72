import type { Period } from '../period/period'

/** What one drawing of a chart counts. The title tells it from the one beside it. */
export interface ChartPart {
  title: string
  zubID: number
  period: Period
}
