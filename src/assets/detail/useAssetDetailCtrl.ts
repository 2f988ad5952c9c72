/*
 * Drives the detail screen of the asset that `useRouteAsset` loads: its tabs, its suggested next
 * step, its menu and its deletion. Nearly everything is computed from the loaded asset and the
 * member's rights, so it follows a reload by itself. The selected tab is the exception: it is
 * state of its own, set when an asset first arrives. Other parts of the app hear of loads and
 * deletions through `rootBus`.
 */
import { Copy, Pencil, Plus, QrCode, Replace, Trash2, Wrench } from 'lucide'
import { computed, proxyRefs, ref, watch } from 'vue'
import { assetManagementApi } from '@/common/assets/assetManagementApi'
import type { AssetRecord } from '@/common/assets/assetRecord'
import { assetTypes } from '@/common/assets/assetTypes'
import { ifGone } from '@/common/sending/ifGone'
import { useItemAction } from '@/common/item/useItemAction'
import { appHistory } from '@/core/navigation/appHistory'
import { router } from '@/core/navigation/router'
import { rights } from '@/core/rights/rights'
import { t } from '@/i18n/lang'
import { rootBus } from '@/lib/rootBus'
import type { DetailStep } from '@/shell/detail/detailStep'
import { quivoraIntent } from '@/shell/intents/quivoraIntent'
import { mayCreate } from '@/shell/items/mayCreate'
import { useScreen } from '@/shell/screen/useScreen'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import { dialogs } from '@/ui/dialogs/dialogs'
import type { Choice } from '@/ui/fields/choice'
import SmartTagSheet from '../tags/SmartTagSheet.vue'
import { useRouteAsset } from '../useRouteAsset'

type Tab = 'details' | 'work' | 'repair' | 'measurements'

/**
 * The details come first and are offered for every asset; the other tabs depend on what the record
 * says it has.
 */
function tabsOf({ hasPPMWork, hasRepair, counterType }: AssetRecord): Choice<Tab>[] {
  const tabs: Choice<Tab>[] = [{ value: 'details', label: t('Asset details', 'assets') }]
  if (hasPPMWork) tabs.push({ value: 'work', label: t('Tasks', 'assets') })
  if (hasRepair) tabs.push({ value: 'repair', label: t('Repairs', 'assets') })
  if (counterType) tabs.push({ value: 'measurements', label: t('Measurements', 'assets') })
  return tabs
}

function createRepairOrder(asset: AssetRecord): void {
  const { ID: assetID, zubID, locationID } = asset
  const infos = { zubID, type: 'repair', subject: asset, locationID, assetID }
  quivoraIntent.handle(quivoraIntent.create('create_repair', infos))
}

export function useAssetDetailCtrl() {
  const load = useRouteAsset()
  const { data: asset } = load
  const view = ref<Tab>('details')
  // Deleting ends outside this screen: `after` announces the asset as removed, and `leave` goes to
  // the asset list, since there is nothing left to show here.
  const deletion = useItemAction({
    ask: () =>
      askToConfirm({
        headline: t('Delete asset', 'asset'),
        text: t('Really want to delete this asset?', 'asset'),
        confirm: t('Delete', 'asset'),
        danger: true,
      }),
    send: ({ ID }: AssetRecord) => assetManagementApi.deleteAsset(ID),
    findOut: ({ ID }) => ifGone(assetManagementApi.getAssetDetail(ID)),
    after: (gone) => rootBus.emit('itemRemoved', gone),
    leave: () => appHistory.leaveTo('/assets'),
  })

  // Before the asset is loaded the right is asked for zub 0. The asset is read inside the
  // function, so a computed value that calls it is worked out again when the asset changes.
  const may = (area: string, action: string) => rights.hasAccess(asset.value?.zubID ?? 0, area, action)
  const allowEdit = computed(() => may('asset', 'edit'))
  const allowCreateRepair = computed(() => mayCreate('REPAIR', asset.value?.zubID ?? 0))

  // `before` is empty on the first load, and just then is the tab chosen: measurements for an
  // asset with a counter type, otherwise the details. A later reload leaves the tab alone.
  watch(asset, (loaded, before) => {
    if (!loaded) return
    // The member may have gone on to another tab.
    if (!before) view.value = loaded.counterType ? 'measurements' : 'details'
    // Sent on the first load as well as on reloads, so listeners get the record as just fetched.
    rootBus.emit('itemUpdated', loaded)
  })

  // Returns a handler and does not navigate itself; otherwise building the menu would already
  // change the route.
  const go = (route: string) => () => router.push(route)

  /** What the asset is opened for most, the likeliest first. */
  const steps = computed((): DetailStep[] => {
    // Held in a constant so that the handlers below act on the asset they were offered for.
    const shown = asset.value
    if (!shown) return []
    const addMeasurement = {
      label: t('Add Measurement', 'asset'),
      icon: Plus,
      run: go(`/asset/add/measurement/${shown.ID}`),
    }
    const repair = {
      label: t('Create repair order', 'asset'),
      icon: Wrench,
      run: () => createRepairOrder(shown),
    }
    const offered = [
      ...(shown.counterType ? [addMeasurement] : []),
      ...(allowCreateRepair.value ? [repair] : []),
    ]
    // The first step that is offered becomes the next one. With a counter type that is the
    // measurement, and the repair order moves to the menu; without one the repair order leads, if
    // the member may create it.
    return offered.map((step, index) => ({ ...step, isNext: index === 0 }))
  })

  // Takes the steps from the second on, while the returned `steps` hold just the first, so none
  // shows up twice. Entries without the needed right stay in the list as false.
  function menuOf(shown: AssetRecord) {
    const allowCreate = may('asset', 'write')
    return [
      ...steps.value.slice(1),
      allowEdit.value && {
        label: t('Edit asset', 'asset'),
        icon: Pencil,
        run: go(`/assets/edit/${shown.ID}`),
      },
      allowCreate && { label: t('Copy asset', 'asset'), icon: Copy, run: go(`/assets/copy/${shown.ID}/1`) },
      allowCreate && {
        label: t('Replace asset', 'asset'),
        icon: Replace,
        run: go(`/assets/replace/${shown.ID}/1`),
      },
      {
        label: t('Export smart tags', 'asset'),
        icon: QrCode,
        run: () => dialogs.open(SmartTagSheet, { asset: shown }),
      },
      may('asset', 'delete') && {
        label: t('Delete asset', 'asset'),
        icon: Trash2,
        danger: true,
        // Passes the asset that the menu was built for, so the deletion does not depend on what is
        // loaded later.
        run: () => deletion.run(shown),
      },
    ]
  }

  // Given as a function, because title line and menu depend on an asset that is not there at
  // first; until then both stay empty.
  useScreen(() => ({
    title: t('Asset', 'asset'),
    subTitle: asset.value && assetTypes.getSearchInputValue(asset.value.assetTypeID)?.shortName,
    back: true,
    menu: asset.value && menuOf(asset.value),
  }))

  // proxyRefs unwraps the refs for the template and lets it assign to `view`, which writes through
  // to the ref.
  return proxyRefs({
    asset,
    load,
    view,
    tabs: computed(() => (asset.value ? tabsOf(asset.value) : [])),
    allowEdit,
    /** The others are in the menu. */
    steps: computed(() => steps.value.slice(0, 1)),
  })
}
