import type { Chart, Plugin } from 'chart.js'
import { onScopeDispose, ref, shallowRef, watchPostEffect, type Ref } from 'vue'
import { datasetsOf, optionsOf, type ChartOptions } from './chartConfig'
import type { ChartData, ChartKind, ChartSegment } from './chartData'

interface ChartSource extends ChartData {
  options?: ChartOptions
  plugins?: Plugin<ChartKind>[]
}

/** Keeps a chart drawn on `canvas` in step with the reactive `source`. */
export function useChart(canvas: Readonly<Ref<HTMLCanvasElement | null>>, source: ChartSource) {
  const Engine = shallowRef<typeof Chart>()
  const failed = ref(false)
  let chart: Chart<ChartKind> | undefined

  import('./chartEngine').then(
    (engine) => (Engine.value = engine.Chart),
    () => (failed.value = true),
  )

  // Nothing is animated, so drawing afresh costs what an update would and also covers a change of kind.
  watchPostEffect(() => {
    chart?.destroy()
    chart = undefined
    if (!Engine.value || !canvas.value) return
    chart = new Engine.value<ChartKind>(canvas.value, {
      type: source.kind,
      data: datasetsOf(source),
      options: optionsOf(source, source.options),
      plugins: source.plugins,
    })
  })
  onScopeDispose(() => chart?.destroy())

  function segmentAt(event: Event): ChartSegment | undefined {
    const [hit] =
      chart?.getElementsAtEventForMode(event, 'nearest', chart.options.interaction ?? {}, true) ?? []
    return hit && { seriesIndex: hit.datasetIndex, index: hit.index }
  }

  return { failed, segmentAt }
}
