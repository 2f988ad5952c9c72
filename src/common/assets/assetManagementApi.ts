import { ajax } from '@/core/http/ajax'
import { ensureHolds, ensureNotRefused, RefusedError } from '@/core/http/answers'
import { path } from '@/lib/path'
import {
  toAssetConfiguration,
  type AssetConfiguration,
  type WireAssetConfiguration,
} from './assetConfiguration'
import { toAsset, type AssetRecord, type WireAsset } from './assetRecord'

/** A POST to asset management. A refusal rejects. */
export const postToAssets = <Answer>(endpoint: string, body?: object): Promise<Answer> =>
  ajax<Answer>(`assetManagement/${endpoint}`).post(body).then(ensureNotRefused)

let remembered: AssetConfiguration | undefined

export const assetManagementApi = {
  /** Asks the server until it has answered once, or when forced. */
  async listConfiguration(force = false): Promise<AssetConfiguration> {
    if (remembered && !force) return remembered
    const answer = await ajax<{ assetConfiguration?: WireAssetConfiguration }>(
      'assetManagement/listConfiguration',
    ).get()
    remembered = toAssetConfiguration(ensureHolds(answer, 'assetConfiguration').assetConfiguration)
    return remembered
  },

  /** An empty record stands for an asset that there is none of. */
  async getAssetDetail(assetID: number): Promise<AssetRecord> {
    const answer = await postToAssets<{ assets?: WireAsset | [] | null }>('detail', { assetID })
    const { assets } = ensureHolds(answer, 'assets')
    if (!assets || !('ID' in assets)) throw new RefusedError({ success: false })
    return toAsset(assets)
  },

  saveAsset: (body: object) => postToAssets<{ asset?: WireAsset }>('save', body),
  deleteAsset: (assetID: number) => postToAssets(path`deleteAsset/${assetID}`),
}
