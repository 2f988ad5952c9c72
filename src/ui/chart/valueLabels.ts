import { ArcElement, BarElement, Chart, type Plugin } from 'chart.js'
import { lightOrDark } from '@/lib/color/colors'
import { isRound, type ChartData, type ChartKind } from './chartData'

/** A slice below this share is too thin for a label. */
const SMALLEST_PERCENT = 5
const LINE = 15

type Drawn = Chart<ChartKind>

/** What can be read on a slice or bar. A striped one is light enough. */
function inkOn({ options }: ArcElement | BarElement): string {
  const { backgroundColor: fill } = options
  return typeof fill === 'string' && lightOrDark(fill) === 'dark' ? '#fff' : '#000'
}

function labelSlices({ series }: ChartData, chart: Drawn): void {
  const values = series[0]?.values.map(Number) ?? []
  const sum = values.reduce((total, value) => total + value, 0)
  const pen = chart.ctx
  chart.getDatasetMeta(0).data.forEach((slice, index) => {
    const value = values[index] ?? 0
    const percent = Math.round((value / sum) * 100)
    if (!(slice instanceof ArcElement) || !(percent >= SMALLEST_PERCENT)) return
    const { innerRadius, outerRadius, startAngle, endAngle } = slice
    // In the middle of a ring, and at two thirds of a pie.
    const radius = innerRadius + (outerRadius - innerRadius) / (innerRadius ? 2 : 1.5)
    const angle = (startAngle + endAngle) / 2
    const [x, y] = [slice.x + radius * Math.cos(angle), slice.y + radius * Math.sin(angle)]
    pen.fillStyle = inkOn(slice)
    pen.fillText(String(value), x, y)
    pen.fillText(`${percent}%`, x, y + LINE)
  })
}

/** Above the bar, or inside it where that would leave the chart. A text wider than the bar's place is left out. */
function labelBar({ ctx: pen, chartArea }: Drawn, bar: BarElement, text: string, place: number): void {
  const { color } = Chart.defaults
  if (pen.measureText(text).width > place) return
  const fits = bar.y - LINE - 3 >= chartArea.top
  pen.fillStyle = fits && typeof color === 'string' ? color : inkOn(bar)
  pen.fillText(text, bar.x, fits ? bar.y - 3 : bar.y + LINE + 3)
}

/** At the end of a bar that lies on its side, or inside it where there is no room. */
function labelLyingBar({ ctx: pen, chartArea }: Drawn, bar: BarElement, text: string): void {
  const { color } = Chart.defaults
  const fits = bar.x + pen.measureText(text).width + 6 <= chartArea.right
  pen.textAlign = fits ? 'left' : 'right'
  pen.textBaseline = 'middle'
  pen.fillStyle = fits && typeof color === 'string' ? color : inkOn(bar)
  pen.fillText(text, fits ? bar.x + 4 : bar.x - 4, bar.y)
}

function labelBars({ labels, series, overlaid, horizontal }: ChartData, chart: Drawn): void {
  const barsOf = (index: number) =>
    chart.getDatasetMeta(index).data.filter((element) => element instanceof BarElement)
  const rows = overlaid ? 1 : series.length
  const place = chart.chartArea.width / labels.length / rows - 2

  // Bars in one place share a label, above the highest.
  if (overlaid) {
    labels.forEach((_, at) => {
      const bars = series.flatMap((_series, index) => barsOf(index)[at] ?? [])
      const highest = bars.sort((a, b) => a.y - b.y)[0]
      const text = series.map(({ values }) => values[at] ?? 0).join(' / ')
      if (highest) labelBar(chart, highest, text, place)
    })
    return
  }
  series.forEach(({ values }, index) => {
    barsOf(index).forEach((bar, at) => {
      const text = String(values[at] ?? '')
      if (horizontal) labelLyingBar(chart, bar, text)
      else labelBar(chart, bar, text, place)
    })
  })
}

/** Writes the values onto the drawn chart. */
export const valueLabels = (data: ChartData): Plugin<ChartKind> => ({
  id: 'valueLabels',
  afterDatasetsDraw(chart) {
    const { ctx: pen } = chart
    pen.save()
    pen.textAlign = 'center'
    pen.textBaseline = 'bottom'
    pen.font = `12px ${Chart.defaults.font.family ?? 'sans-serif'}`
    if (isRound(data.kind)) labelSlices(data, chart)
    else if (data.kind === 'bar') labelBars(data, chart)
    pen.restore()
  },
})
