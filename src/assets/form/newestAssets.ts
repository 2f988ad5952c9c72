import { postToAssets } from '@/common/assets/assetManagementApi'
import { ASSET_TEXTS, toAsset, type AssetRecord, type WireAsset } from '@/common/assets/assetRecord'
import type { NewEntry } from '@/common/form/sendOnce'
import { readEach, type WireList } from '@/lib/wire'
import { placeOf } from '../assetFacts'
import type { AssetForm } from './assetForm'

/** Anybody's, since their listing tells neither who has made them nor when. */
async function readNewest(isSame: (asset: AssetRecord) => boolean) {
  const { assets } = await postToAssets<{ assets?: WireList<WireAsset> }>('assets', {
    sort: 'createTimeDesc',
  })
  return readEach(assets, toAsset).map((asset) => ({
    ID: asset.ID,
    isSame: isSame(asset),
    title: asset.name,
    place: placeOf(asset, 'shortName'),
    saved: asset,
  }))
}

export const newestAssets: NewEntry<AssetRecord, AssetForm> = {
  kind: 'asset',
  looksAhead: true,
  read: (said) =>
    readNewest(
      (asset) =>
        // A colleague's of the same name has another serial number.
        ASSET_TEXTS.every((key) => asset[key].trim() === said[key].trim()) &&
        asset.locationID === (said.locationID ?? 0) &&
        asset.locExtra === said.locExtra,
    ),
}

/** Those of a file come all at once, so the newest stands for them. */
export const newestImport = (names: readonly unknown[]): NewEntry<AssetRecord> => ({
  kind: 'asset',
  looksAhead: true,
  read: async () =>
    (await readNewest(({ name }) => names.includes(name))).filter(({ isSame }) => isSame).slice(0, 1),
})
