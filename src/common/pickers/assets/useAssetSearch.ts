import { computed, ref, watch } from 'vue'
import { routeParams } from '@/core/navigation/routeParams'
import { user } from '@/core/session/user'
import { readEach } from '@/lib/wire'
import { usePagedList } from '@/shell/list/paging/usePagedList'
import { assetTypes } from '../../assets/assetTypes'
import { toPickedAsset, withLocation, type AssetPage, type PickedAsset } from './pickedAsset'

export interface AssetSearchOptions {
  /** "Y" asks for metering devices only. */
  meteringDevices?: 'Y' | null
  sort?: string
  /** The zub shown at first; else the one in the address, else all. */
  zubID?: number | null
}

export function useAssetSearch({ meteringDevices = null, sort = 'name', zubID: wanted }: AssetSearchOptions) {
  const zubs = user.getSortedZubs().filter(({ products }) => products.includes('assets'))
  const startID = wanted ?? routeParams.id('zubID')
  const zubID = ref(zubs.find(({ ID }) => ID === startID || zubs.length === 1)?.ID ?? 0)
  const typeID = ref<number | null>(null)
  const searchWord = ref('')

  // The server takes no zub here: each zub has its own type tree, so its root stands for the zub.
  const filterTypeID = computed(() => typeID.value ?? assetTypes.get(zubID.value)?.ID ?? null)

  const list = usePagedList<PickedAsset, AssetPage>({
    request: () => ({
      url: 'assetManagement/assets',
      query: {
        sort,
        typeID: filterTypeID.value,
        first: null,
        name: searchWord.value || null,
        meteringDevice: meteringDevices,
      },
    }),
    entries: ({ assets }) => assets && readEach(assets, toPickedAsset),
    keyOf: ({ ID }) => String(ID),
  })

  /** A failure shows in the list's `failed`. */
  const reload = () => list.reload().catch(() => undefined)
  watch([filterTypeID, searchWord], reload, { immediate: true })

  function setZub(ID: number): void {
    zubID.value = ID
    typeID.value = null
  }

  return {
    zubs,
    zubID,
    typeID,
    assets: computed(() => list.items.value.map(withLocation)),
    list,
    setZub,
    reload,
    search: (text: string) => {
      searchWord.value = text.trim()
    },
  }
}
