import { postToAssets } from '@/common/assets/assetManagementApi'
import { toAsset, type AssetRecord, type WireAsset } from '@/common/assets/assetRecord'
import type { ReadNewest } from '@/common/form/sendOnce'
import { readEach, type WireList } from '@/lib/wire'
import { placeOf } from '../assetFacts'

/** Anybody's, since their listing tells neither who has made them nor when. */
export const newestAssets: ReadNewest<AssetRecord> = async () => {
  const { assets } = await postToAssets<{ assets?: WireList<WireAsset> }>('assets', {
    sort: 'createTimeDesc',
  })
  return readEach(assets, toAsset).map((asset) => ({
    ID: asset.ID,
    title: asset.name,
    place: placeOf(asset, 'shortName'),
    saved: asset,
  }))
}
