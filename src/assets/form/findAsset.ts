/*
 * Looks for an asset on the server that matches what the form holds, to tell whether a save has
 * arrived. The listing is narrowed to recent assets of the same name, then filtered again here by
 * zub and name, and findAsset compares the remaining details.
 */
import { postToAssets } from '@/common/assets/assetManagementApi'
import { toAsset, type WireAsset } from '@/common/assets/assetRecord'
import { isSameText, type IsArrival } from '@/common/form/sendOnce'
import { getTodayPlusDays } from '@/lib/dates/calendar'
import { formatDate } from '@/lib/dates/format'
import { readEach, type WireList } from '@/lib/wire'
import type { AssetForm } from './assetForm'

export interface SavedAsset {
  asset?: Pick<WireAsset, 'ID'>
}

/** The newest assets of that name. The listing does not say who has made them. */
export async function newestNamed(name: string, zubID: number) {
  // The period begins yesterday, so that an asset made shortly before midnight is still found
  // after it.
  const since = formatDate(getTodayPlusDays(-1), 'DD.MM.YYYY')
  const query = { name: name.trim(), sort: 'createTime', dateFilter: 'createTime', periodStart: since }
  const { assets } = await postToAssets<{ assets?: WireList<WireAsset> }>('assets', query)
  return readEach(assets, toAsset).filter((one) => one.zubID === zubID && isSameText(one.name, name))
}

export async function findAsset(form: AssetForm, isArrival: IsArrival): Promise<SavedAsset | undefined> {
  // The name alone would also match a different asset. A form without a location holds null, which
  // is compared as 0.
  const asset = (await newestNamed(form.name, form.zubID)).find(
    (one) =>
      isArrival({ ID: one.ID }) &&
      one.assetTypeID === form.assetTypeID &&
      one.locationID === (form.locationID ?? 0) &&
      isSameText(one.serialNumber, form.serialNumber),
  )
  return asset && { asset }
}
