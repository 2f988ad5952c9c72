export type ChartKind = 'doughnut' | 'pie' | 'bar' | 'line'

interface ChartSeries {
  name?: string
  /** One value for each label; null leaves a gap. */
  values: readonly (number | null)[]
  /** One colour for the series, or one for each value: a CSS colour or `var()`. The palette's unless given. */
  color?: string | readonly string[]
  /** Which values are drawn striped. */
  hatched?: readonly boolean[]
}

export interface ChartData {
  kind: ChartKind
  labels: readonly string[]
  series: readonly ChartSeries[]
  /** Where each label lies on a continuous axis, such as its time. Labels are evenly spaced otherwise. */
  positions?: readonly number[]
  /** What a tick of that axis says. */
  positionText?: (position: number) => string
  stacked?: boolean
  /** The bars of a label stand in one place, the first series in front. For parts of a whole, such as done of all. */
  overlaid?: boolean
  /** The bars lie on their side, which leaves room for long labels. */
  horizontal?: boolean
}

/** One slice, bar or point. */
export interface ChartSegment {
  seriesIndex: number
  index: number
}

const PALETTE = [1, 2, 3, 4, 5, 6, 7, 8].map((number) => `var(--color-chart-${number})`)

/** The colours repeat after the last. */
export const paletteColor = (position: number): string => PALETTE[position % PALETTE.length] ?? 'grey'

export function isRound(kind: ChartKind): boolean {
  return kind === 'doughnut' || kind === 'pie'
}

export function colorOf({ kind, series }: ChartData, { seriesIndex, index }: ChartSegment): string {
  const color = series[seriesIndex]?.color
  const given = typeof color === 'string' ? color : color?.[index]
  return given ?? paletteColor(isRound(kind) ? index : seriesIndex)
}
