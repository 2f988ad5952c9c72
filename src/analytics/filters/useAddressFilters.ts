import { computed } from 'vue'
import type { BarHost } from '@/shell/list/bar/barConfig'
import { applyPatch, withoutDefaults, type Filters } from '@/shell/list/filters/filters'
import { useListAddress } from '@/shell/list/filters/useListAddress'

/** A statistic screen's choices: the query of its address, with the defaults filled in. Those may follow from other choices. */
export function useAddressFilters(path: string, defaults: (params: Filters) => Filters): BarHost {
  const asTheyAre = (params: Filters) => params
  const address = useListAddress({ path, enter: asTheyAre, follow: asTheyAre, onRepeat: () => undefined })
  const filters = computed((): Filters => ({ ...defaults(address.params.value), ...address.params.value }))

  return {
    get filters() {
      return filters.value
    },
    get defaults() {
      return defaults(address.params.value)
    },
    setFilters(patch) {
      const next = applyPatch(address.latest(), patch)
      return address.write(withoutDefaults(next, defaults(next)))
    },
  }
}
