import { computed, proxyRefs } from 'vue'
import { useLoad } from '@/core/http/useLoad'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { zubs } from '@/core/zubs/zubs'
import { t } from '@/i18n/lang'
import { getToday } from '@/lib/dates/calendar'
import { toFlag, toNumber } from '@/lib/wire'
import type { BarHost } from '@/shell/list/bar/barConfig'
import type { ChartPart } from '../charts/chartParts'
import { areasOf, findArea, readProperties, roomCounts } from '../clusters/areas'
import { COMPARED_PERIOD, MAIN_PERIOD, periodDefaults, periodIn } from '../filters/periodFilters'
import { useAddressFilters } from '../filters/useAddressFilters'
import { periodText } from '../period/period'
import { mayReadAnalytics } from '../screenAccess'
import type { TableSource } from '../table/useStatisticTable'
import { analyticsTools, findTool, type AnalyticsTool } from './tools'

/** What a table takes beside its columns. */
export type AnalyticsScope = Omit<TableSource, 'groups'>

/** Which areas there are hardly changes, unlike their figures. */
const AREAS_STALE_AFTER_MS = 3_600_000

/** The figures of one or more zubs over a period, beside those of another period, zub or cluster. */
export function useAnalyticsCtrl() {
  const zub = { ID: zubGlobals.zub?.ID ?? 0, name: zubGlobals.zub?.name ?? '' }
  const mayRead = computed(mayReadAnalytics)
  const load = useLoad(() => (mayRead.value ? readProperties(zub) : Promise.resolve(undefined)), mayRead, {
    staleAfterMs: AREAS_STALE_AFTER_MS,
  })
  const zubIDs = computed(() => load.data.value?.zubs.map(({ ID }) => ID) ?? [])
  const rooms = useLoad(
    async () => (zubIDs.value.length ? roomCounts(zubIDs.value) : undefined),
    // They are yesterday's.
    () => [...zubIDs.value, getToday()].join(),
    { staleAfterMs: AREAS_STALE_AFTER_MS },
  )
  // All properties have nothing to be compared with but one of them.
  const address = useAddressFilters('/analytics', ({ view, area: asked }) => ({
    ...periodDefaults(),
    ...(view === 'benchmark' && !asked && { areaCompare: String(zub.ID) }),
  }))
  const host: BarHost = {
    get filters() {
      return address.filters
    },
    get defaults() {
      return address.defaults
    },
    // What the new choice is compared with stays what it is, also if that was a default.
    setFilters(patch) {
      const { view, areaCompare } = address.filters
      return address.setFilters(view === 'benchmark' && 'area' in patch ? { areaCompare, ...patch } : patch)
    },
  }
  const filters = computed(() => host.filters)

  const tools = computed(analyticsTools)
  const tool = computed(() => findTool(tools.value, filters.value.type))

  const isBenchmark = computed(() => filters.value.view === 'benchmark')
  const areas = computed(() => (load.data.value ? areasOf(load.data.value, rooms.data.value) : []))
  const area = computed(() => findArea(areas.value, filters.value, 'area'))
  const areaCompare = computed(() => findArea(areas.value, filters.value, 'areaCompare'))

  const firstZub = computed(() => {
    const times = zubs.getArray().map(({ createTime }) => toNumber(createTime))
    return { createTime: Math.min(...times.filter(Boolean)) }
  })
  const period = computed(() => periodIn(filters.value, MAIN_PERIOD, firstZub.value))
  const comparePeriod = computed(() =>
    !isBenchmark.value && toFlag(filters.value.compareMode)
      ? periodIn(filters.value, COMPARED_PERIOD, firstZub.value)
      : undefined,
  )

  /** A cluster may still have a zub that is no longer connected, and whose name nobody has given the phone. */
  const zubNames = computed(() => {
    const { zubs: connected = [], clusters = [] } = load.data.value ?? {}
    const all = [...clusters.flatMap((cluster) => cluster.zubs), ...connected]
    return Object.fromEntries(
      all.map(({ ID, name }) => [ID, name || zubs.getName(ID) || t('Property', 'statistic')]),
    )
  })
  const scope = computed((): AnalyticsScope => ({
    period: period.value,
    comparePeriod: comparePeriod.value,
    zubIds: area.value?.zubIDs ?? [],
    sets: isBenchmark.value && area.value && areaCompare.value ? [area.value, areaCompare.value] : undefined,
    zubNames: zubNames.value,
  }))

  /** Of several zubs the current one, unless it stands on the other side of the comparison. */
  function defaultZub(zubIDs: readonly number[] = [], opposite?: number): number {
    const others = zubIDs.filter((ID) => ID !== opposite)
    const [first = zub.ID] = others.length ? others : zubIDs
    return others.includes(zub.ID) ? zub.ID : first
  }
  /** Charts count a single zub. These are the ones until others are chosen. */
  const defaultZubs = computed(() => {
    const compared = isBenchmark.value ? areaCompare.value?.zubIDs : undefined
    const zubID = defaultZub(area.value?.zubIDs, compared?.length === 1 ? compared[0] : undefined)
    return { zubID, zubIDCompare: defaultZub(compared, zubID) }
  })
  function chartZub(parameter: 'zubID' | 'zubIDCompare', zubIDs: readonly number[] = []): number {
    const chosen = toNumber(filters.value[parameter])
    return zubIDs.includes(chosen) ? chosen : defaultZubs.value[parameter]
  }
  const chartParts = computed((): ChartPart[] => {
    const nameOf = (zubID: number) => scope.value.zubNames?.[zubID]
    const zubIDs = area.value?.zubIDs ?? []
    const main = { zubID: chartZub('zubID', zubIDs), period: period.value }
    if (isBenchmark.value) {
      const compared = { ...main, zubID: chartZub('zubIDCompare', areaCompare.value?.zubIDs) }
      return [main, compared].map((part) => ({ ...part, title: nameOf(part.zubID) }))
    }
    const name = zubIDs.length > 1 ? nameOf(main.zubID) : undefined
    if (comparePeriod.value) {
      const compared = { ...main, period: comparePeriod.value }
      return [main, compared].map((part) => ({
        ...part,
        title: [name, periodText(part.period)].filter(Boolean).join(' · '),
      }))
    }
    return [{ ...main, title: name }]
  })

  return proxyRefs({
    mayRead,
    load,
    host,
    tools,
    tool,
    selectTool: ({ type, ID }: AnalyticsTool) => host.setFilters({ type: type ?? ID }),
    areas,
    area,
    areaCompare,
    isBenchmark,
    scope,
    chartParts,
    defaultZubs,
    /** Averages over the zubs of each cluster too, so that clusters of different size can be compared. */
    avgPerZub: computed(() => isBenchmark.value && toFlag(filters.value.avgPerZub)),
  })
}

export type AnalyticsCtrl = ReturnType<typeof useAnalyticsCtrl>
