import { computed } from 'vue'
import type { BarHost } from '@/shell/list/bar/barConfig'
import { applyPatch, withoutDefaults, type Filters } from '@/shell/list/filters/filters'
import { useListAddress } from '@/shell/list/filters/useListAddress'

/** A statistic screen's choices: the query of its address, with the defaults filled in. */
export function useAddressFilters(path: string, defaults: () => Filters): BarHost {
  const asTheyAre = (params: Filters) => params
  const address = useListAddress({ path, enter: asTheyAre, follow: asTheyAre, onRepeat: () => undefined })
  const filters = computed((): Filters => ({ ...defaults(), ...address.params.value }))

  return {
    get filters() {
      return filters.value
    },
    get defaults() {
      return defaults()
    },
    setFilters: (patch) => address.write(withoutDefaults(applyPatch(address.latest(), patch), defaults())),
  }
}
