/*
 * Drives the list of assets: what it requests, which filters, sorts and kinds of creation its bar
 * offers, and what its menu holds. The filters live in the list, from where the subtitle and the
 * scheduled report read them. Rights are looked up per zub and decide about creation, import,
 * administration and reports. The statuses for the filter come from a configuration that is loaded
 * apart from the list, so the bar has to work before it is there.
 */
import { Building2, CalendarClock, FileUp, FolderTree, ListPlus } from 'lucide'
import { computed, proxyRefs } from 'vue'
import { assetManagementApi } from '@/common/assets/assetManagementApi'
import { toAsset, type AssetRecord, type WireAsset } from '@/common/assets/assetRecord'
import { useLoadOnce } from '@/core/http/useLoad'
import { router } from '@/core/navigation/router'
import { rights } from '@/core/rights/rights'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { zubs } from '@/core/zubs/zubs'
import { t, tKey } from '@/i18n/lang'
import { readEach } from '@/lib/wire'
import type { BarConfig } from '@/shell/list/bar/barConfig'
import type { PageAnswer } from '@/shell/list/paging/pages'
import { useList } from '@/shell/list/useList'
import { useScreen } from '@/shell/screen/useScreen'
import { dataTypes } from '@/tasks/fields/dataTypes/dataTypes'
import { report } from '@/tasks/pdf/report'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import { chooseOne } from '@/ui/dialogs/sheets'
import AssetImportDialog from '../import/AssetImportDialog.vue'
import AssetTypesDialog from '../types/AssetTypesDialog.vue'
import { adjustFilters, assetFilters, assetSorts, assetZubs } from './assetBar'
import { scheduleAssetReport } from './scheduleAssetReport'

const SEARCH_TYPE = 3

/**
 * A right belongs to a zub, not to the member as such. One zub that grants `administrate` is
 * therefore enough for the menu entries of administrators.
 */
const zubsAllowing = (action: string) => assetZubs().filter(({ ID }) => rights.hasAccess(ID, 'asset', action))
const mayAdministrate = () => zubsAllowing('administrate').length > 0

export function useAssetManagementCtrl() {
  const list = useList<AssetRecord, PageAnswer & { assets?: WireAsset[] }>({
    path: '/assets',
    defaults: { sort: 'createTime' },
    adjust: adjustFilters,
    url: 'assetManagement/assets',
    // A search replaces the other parameters instead of joining them: `{ search: 'pump', sort:
    // 'createTime' }` becomes `{ q: 'pump', type: 3 }`.
    query: (params) => (params.search ? { q: params.search, type: SEARCH_TYPE } : params),
    // An answer without `assets` gives undefined, which stays distinct from an empty list.
    entries: ({ assets }) => assets && readEach(assets, toAsset),
    itemOf: (asset) => asset,
    search: { param: 'name' },
    open: ({ ID }) => router.push(`/assets/detail/${ID}`),
    noSingleItem: true,
  })
  const configuration = useLoadOnce(() => assetManagementApi.listConfiguration())
  const allowCreateZubs = computed(() => zubsAllowing('write'))

  // Computed, because the statuses arrive later than the first rendering. Until then, and after a
  // failure, the filters are built with no statuses.
  const bar = computed((): BarConfig => ({
    filters: assetFilters(configuration.data.value?.statuses ?? []),
    sorts: assetSorts(),
    create: {
      kinds: allowCreateZubs.value.length
        ? [{ label: t('New asset', 'asset'), zubs: allowCreateZubs.value }]
        : [],
      createItem: (zubID) => router.push(`/assets/create/${zubID}`),
    },
  }))

  async function importAsset(): Promise<void> {
    const options = allowCreateZubs.value.map(({ ID, name }) => ({ value: ID, label: name, icon: Building2 }))
    const title = t('Import assets', 'asset')
    // With a single zub there is nothing to ask. The menu offers the import only if there is at
    // least one, so the sheet does not come up empty.
    const zubId = options.length === 1 ? options[0]?.value : await chooseOne({ title, options })
    if (!zubId) return
    const dialog: DialogHandle<{ assetsChanged: true }> = dialogs.open(AssetImportDialog, { zubId })
    // The list is read again only if the dialog ends with a result.
    if (await unlessDismissed(dialog)) await list.pullDownAction()
  }

  function manageReports() {
    // Without a current zub the lookup goes on with 0, and if it finds no zub, the menu entry is
    // left out below.
    const zub = zubs.get()[zubGlobals.zub?.ID ?? 0]
    if (!report.isAvailable() || !zub || !rights.hasAccess(zub.ID, 'asset', 'report')) return undefined
    const run = () => scheduleAssetReport(list.filters, zub)
    return { label: t('Schedule report', 'asset'), icon: CalendarClock, run }
  }

  function subTitle(): string | undefined {
    // The search comes first here too, as it does in the query, where it displaces the filter.
    const { search, filter } = list.filters
    return search ? `${t('Search', 'assets')} "${search}"` : filter && tKey(filter, 'header')
  }

  useScreen(() => ({
    title: t('Assets', 'assets'),
    subTitle: subTitle(),
    menu: [
      allowCreateZubs.value.length > 0 && {
        label: t('Import assets', 'asset'),
        icon: FileUp,
        run: importAsset,
      },
      mayAdministrate() && {
        label: t('Manage asset types', 'asset'),
        icon: FolderTree,
        run: () => dialogs.open(AssetTypesDialog, {}),
      },
      mayAdministrate() && {
        label: t('Manage data types', 'asset'),
        icon: ListPlus,
        run: () => dataTypes.open({ module: 'asset' }),
      },
      manageReports(),
    ],
  }))

  return proxyRefs({
    list,
    bar,
    /**
     * The statuses for the filter could not be read. False if the reload of the list failed too: one notice is enough.
     */
    lacksStatuses: computed(() => configuration.failure.value !== undefined && list.failed !== 'reload'),
    reloadStatuses: configuration.reload,
  })
}
