import type { ChartDataset, ChartOptions as Options, ChartData as Data } from 'chart.js'
import { edgeOf } from '@/lib/color/shades'
import { colorOf, isRound, type ChartData, type ChartKind } from './chartData'
import { hatchPattern } from './hatchPattern'

export type ChartOptions = Options<ChartKind> & Pick<Options<'doughnut'>, 'cutout'>

const tooltipStyle = {
  backgroundColor: '#fff',
  titleColor: '#000',
  bodyColor: '#000',
  borderColor: '#999999',
  borderWidth: 1,
}

/** A canvas knows no `var()`. */
function drawable(color: string): string {
  const name = /^var\((--[\w-]+)\)$/.exec(color)?.[1]
  return name ? getComputedStyle(document.body).getPropertyValue(name) : color
}

export function datasetsOf(data: ChartData): Data<ChartKind> {
  const { kind, labels, positions } = data
  const datasets = data.series.map(({ name = '', values, hatched }, seriesIndex): ChartDataset<ChartKind> => {
    const fills = values.map((_, index) => drawable(colorOf(data, { seriesIndex, index })))
    return {
      label: name,
      data: values.map((y, index) => (positions && y !== null ? { x: positions[index] ?? 0, y } : y)),
      backgroundColor: fills.map((fill, index) => (hatched?.[index] ? hatchPattern(fill) : fill)),
      borderColor: kind === 'line' ? fills[0] : fills.map(edgeOf),
    }
  })
  return { labels: [...labels], datasets }
}

/** No more than these stand side by side with a name each, if need be aslant. Of more, such as hours, some are left out. */
const NAMED_BARS = 8

/** A long name takes two lines. */
function inLines(label: string): string | string[] {
  if (label.length < 20) return label
  const middle = label.indexOf(' ', label.length / 2 - 4)
  return middle < 0 ? label : [label.slice(0, middle), label.slice(middle + 1)]
}

function scalesOf(data: ChartData, suggestedMax?: number): ChartOptions['scales'] {
  const { positions, positionText = String, stacked = false, overlaid = false, horizontal = false } = data
  const values = {
    beginAtZero: true,
    suggestedMax,
    stacked,
    border: { display: false },
    ticks: { precision: 0, maxTicksLimit: 6 },
  }
  const x = { stacked: stacked || overlaid, grid: { display: false } }
  if (horizontal)
    return {
      x: values,
      y: {
        ...x,
        type: 'category',
        ticks: { autoSkip: false, callback: (_, at) => inLines(data.labels[at] ?? '') },
      },
    }
  return {
    x: positions
      ? {
          ...x,
          type: 'linear',
          bounds: 'data',
          ticks: { maxRotation: 0, callback: (at) => positionText(Number(at)) },
        }
      : {
          ...x,
          type: 'category',
          ticks:
            data.kind === 'bar' && data.labels.length <= NAMED_BARS
              ? { autoSkip: false, callback: (_, at) => inLines(data.labels[at] ?? '') }
              : { maxRotation: 0, autoSkipPadding: 16 },
        },
    y: values,
  }
}

/** A fingertip rarely lands exactly on a low bar or on a point of a line. */
function interactionOf({ kind, horizontal }: ChartData): ChartOptions['interaction'] {
  if (kind === 'bar') return { mode: 'nearest', axis: horizontal ? 'y' : 'x', intersect: false }
  return { mode: 'nearest', intersect: kind !== 'line' }
}

/** One part that is all there is, such as the rooms still to be cleaned in the morning. Its ends show no seam. */
const isWholeRing = ({ kind, series: [ring] }: ChartData) =>
  kind === 'doughnut' && ring?.values.filter(Boolean).length === 1

/**
 * Each top-level key of `overrides` replaces ours, except `plugins`, where each plugin's entry does. The values' axis
 * reaches up to `peak` at least.
 */
export function optionsOf(data: ChartData, overrides: ChartOptions = {}, peak?: number): ChartOptions {
  const { kind, labels } = data
  return {
    animation: false,
    maintainAspectRatio: false,
    indexAxis: data.horizontal ? 'y' : 'x',
    interaction: interactionOf(data),
    elements: {
      arc: { borderWidth: 1, selfJoin: isWholeRing(data) },
      bar: { borderRadius: 3, borderWidth: 1 },
      line: { borderWidth: 2 },
    },
    datasets: { doughnut: { spacing: 2 } },
    ...(isRound(kind) ? { cutout: kind === 'pie' ? 0 : '60%' } : { scales: scalesOf(data, peak) }),
    ...overrides,
    plugins: {
      tooltip: { ...tooltipStyle, callbacks: { title: ([item]) => item && labels[item.dataIndex] } },
      ...overrides.plugins,
    },
  }
}
