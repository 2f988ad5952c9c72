import { computed, inject, onScopeDispose, provide, shallowReactive, watch, type InjectionKey } from 'vue'
import { isRound, type ChartData } from './chartData'

const PEAKS: InjectionKey<Map<symbol, { label: string; peak: number }>> = Symbol('Charts that are compared')

/** Charts of one label below the calling component show the same of several periods or houses: equal values look equal. */
export function shareScale(): void {
  provide(PEAKS, shallowReactive(new Map()))
}

function peakOf({ kind, series, labels, stacked }: ChartData): number {
  if (isRound(kind)) return 0
  const values = series.map((one) => one.values.map((value) => value ?? 0))
  const heights = stacked
    ? labels.map((_, index) => values.reduce((sum, one) => sum + (one[index] ?? 0), 0))
    : values.flat()
  return heights.reduce((peak, height) => Math.max(peak, height), 0)
}

/** How far a chart's values reach at least; undefined where each chart has a scale of its own. */
export function useSharedPeak(data: ChartData & { label: string }) {
  const peaks = inject(PEAKS, undefined)
  const own = Symbol()
  if (peaks) {
    watch(
      () => ({ label: data.label, peak: peakOf(data) }),
      (chart) => peaks.set(own, chart),
      { immediate: true },
    )
    onScopeDispose(() => peaks.delete(own))
  }
  return computed(() => {
    const alike = [...(peaks?.values() ?? [])].filter(({ label }) => label === data.label)
    return alike.length ? Math.max(...alike.map(({ peak }) => peak)) : undefined
  })
}
