import type { Chart, Plugin } from 'chart.js'
import { onScopeDispose, ref, shallowRef, watch, watchPostEffect, type Ref } from 'vue'
import { turns } from '@/lib/dom/turns'
import { onceInView } from '../lazy/onceInView'
import { datasetsOf, optionsOf, type ChartOptions } from './chartConfig'
import type { ChartData, ChartKind, ChartSegment } from './chartData'
import { useSharedPeak } from './sharedScale'
import type { valueLabels } from './valueLabels'

interface ChartSource extends ChartData {
  label: string
  valueLabels?: boolean
  options?: ChartOptions
  plugins?: Plugin<ChartKind>[]
}

const turnToDraw = turns()

/**
 * Keeps a chart drawn on `canvas` in step with the reactive `source`. The library is loaded, and the chart drawn, only
 * when it comes into view.
 */
export function useChart(canvas: Readonly<Ref<HTMLCanvasElement | null>>, source: ChartSource) {
  const engine = shallowRef<{ Chart: typeof Chart; valueLabels: typeof valueLabels }>()
  const failed = ref(false)
  const peak = useSharedPeak(source)
  let chart: Chart<ChartKind> | undefined

  async function loadEngine(): Promise<void> {
    try {
      const loaded = await import('./chartEngine')
      await turnToDraw()
      engine.value = loaded
    } catch {
      failed.value = true
    }
  }
  watch(canvas, (element, _before, onCleanup) => {
    if (element && !engine.value) onCleanup(onceInView(element, () => void loadEngine()))
  })

  // Nothing is animated, so drawing afresh costs what an update would and also covers a change of kind.
  watchPostEffect(() => {
    chart?.destroy()
    chart = undefined
    if (!engine.value || !canvas.value) return
    chart = new engine.value.Chart<ChartKind>(canvas.value, {
      type: source.kind,
      data: datasetsOf(source),
      options: optionsOf(source, source.options, peak.value),
      plugins: [...(source.valueLabels ? [engine.value.valueLabels(source)] : []), ...(source.plugins ?? [])],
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
