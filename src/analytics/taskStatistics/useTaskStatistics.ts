/*
 * Derives what the statistics screen shows from the filters in the address. The zubs with
 * statistics for the area give the choices, and the first of them is the fallback wherever the
 * address names none. From zub and period come the chart parts: one normally, two when comparing.
 * All of it is computed, so a changed filter or right carries through.
 */
import { computed, proxyRefs } from 'vue'
import { rights } from '@/core/rights/rights'
import { zubs } from '@/core/zubs/zubs'
import { path } from '@/lib/path'
import { toFlag, toNumber } from '@/lib/wire'
import { typeTranslation } from '@/tasks/item/kinds'
import type { ChartPart } from '../charts/chartParts'
import { COMPARED_PERIOD, MAIN_PERIOD, periodDefaults, periodIn } from '../filters/periodFilters'
import { useAddressFilters } from '../filters/useAddressFilters'
import { periodText, type Period } from '../period/period'
import { reportArea, zubsWithStatistics } from '../screenAccess'

/** The statistics of the repair orders, the guest requests, or a task tool's items. */
export function useTaskStatistics(type: string) {
  const tool = computed(() => zubs.getTmToolByKey(type))
  /** What the area is called in the rights table. */
  const area = computed(() => tool.value?.accessedType ?? type)

  const statsZubs = computed(() => zubsWithStatistics(area.value))
  // Undefined when no zub has statistics. It also decides the default periods and whether reports
  // are on.
  const modalZub = computed(() => statsZubs.value[0])

  const host = useAddressFilters(path`/statistics/${type}`, periodDefaults)
  const filters = computed(() => host.filters)
  // Looks only among the zubs with statistics, so any other ID in the address falls back to the
  // first one.
  const zubIn = (parameter: string) =>
    statsZubs.value.find(({ ID }) => ID === toNumber(filters.value[parameter])) ?? modalZub.value

  const period = computed(() => periodIn(filters.value, MAIN_PERIOD, modalZub.value))
  const isCompared = computed(() => toFlag(filters.value.compareMode))

  const parts = computed((): ChartPart[] => {
    // Without a zub the ID is 0, and an empty name drops out of the title.
    const part = (of: Period, zubID = 0): ChartPart => ({
      zubID,
      period: of,
      title: [periodText(of), zubs.getName(zubID)].filter(Boolean).join(' · '),
    })
    const main = part(period.value, zubIn('zubID')?.ID)
    // A single part needs no period in its title, and a zub's name only where the member has
    // several.
    if (!isCompared.value) return [{ ...main, title: zubs.size() > 1 ? zubs.getName(main.zubID) : undefined }]
    const compared = periodIn(filters.value, COMPARED_PERIOD, modalZub.value)
    return [main, part(compared, zubIn('zubIDCompare')?.ID)]
  })

  // Refs are unwrapped on reading. Destructuring takes the values of that moment, so it belongs
  // inside a computed or a render.
  return proxyRefs({
    title: computed(() => typeTranslation(type, true)),
    statsZubs,
    /** Whether reports can be scheduled and read here. */
    reportsActive: computed(() => {
      const zub = modalZub.value
      return (
        zub !== undefined &&
        zub.products.includes('reports') &&
        rights.hasAccess(zub.ID, reportArea(tool.value?.v2_tasks_type ?? type), 'report')
      )
    }),
    host,
    period,
    isCompared,
    parts,
  })
}

export type TaskStatistics = ReturnType<typeof useTaskStatistics>
