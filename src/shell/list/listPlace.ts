import type { Ref } from 'vue'
import type { Filters } from './filters/filters'
import type { useListAddress } from './filters/useListAddress'
import type { idHelper, ItemKey } from './idHelper'
import type { ListStyle } from './vocabulary/listStyles'

/** Where the member is in a list: its address, and what follows from that. */
export interface ListPlace {
  address: ReturnType<typeof useListAddress>
  ids: ReturnType<typeof idHelper>
  /** The parameters that name an open entry. */
  itemKeys: readonly string[]
  filters: Readonly<Ref<Filters>>
  /** The filters with which the list opens by itself. */
  usualFilters: () => Filters | undefined
  selected: Readonly<Ref<ItemKey | undefined>>
  listStyle: Readonly<Ref<ListStyle>>
  /** Whether the list is loaded even while the address names an entry. */
  keepsList: () => boolean
}
