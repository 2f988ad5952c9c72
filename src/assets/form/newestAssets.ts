import { postToAssets } from '@/common/assets/assetManagementApi'
import { ASSET_TEXTS, toAsset, type AssetRecord, type WireAsset } from '@/common/assets/assetRecord'
import type { NewEntry } from '@/common/sending/newEntry'
import { readEach, type WireList } from '@/lib/wire'
import type { PageAnswer } from '@/shell/list/paging/pages'
import { readBack } from '@/shell/list/paging/readBack'
import { placeOf } from '../assetFacts'
import type { AssetForm } from './assetForm'

interface AssetsAnswer extends PageAnswer {
  assets?: WireList<WireAsset>
}

/** Anybody's, since their listing tells neither who has made them nor when. */
async function readNewest(newestID?: number) {
  const newest = await readBack(
    (first) => postToAssets<AssetsAnswer>('assets', { sort: 'createTimeDesc', first }),
    ({ assets }) => readEach(assets, toAsset),
    ({ ID }) => ID,
    newestID,
  )
  return newest.map((asset) => ({
    ID: asset.ID,
    title: asset.name,
    place: placeOf(asset, 'shortName'),
    saved: asset,
  }))
}

export const newestAssets: NewEntry<AssetRecord, Partial<AssetForm>> = {
  kind: 'asset',
  read: async (_said, newestID) =>
    (await readNewest(newestID)).map((asset) => ({
      ...asset,
      isSame: (said) =>
        // A colleague's of the same name has another serial number.
        ASSET_TEXTS.every((key) => asset.saved[key].trim() === said[key]?.trim()) &&
        asset.saved.locationID === (said.locationID ?? 0) &&
        asset.saved.locExtra === said.locExtra,
    })),
}

/** Those of a file come all at once, so the newest stands for them. */
export const newestImport = (names: readonly unknown[]): NewEntry<AssetRecord> => ({
  kind: 'asset',
  read: async () =>
    (await readNewest())
      .filter(({ title }) => names.includes(title))
      .slice(0, 1)
      .map((asset) => ({ ...asset, isSame: () => true })),
})
