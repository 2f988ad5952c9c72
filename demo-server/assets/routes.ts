import type { AssetPage } from '@/common/pickers/assets/pickedAsset'
import type { Api } from '../api'
import { memberOf, zubIDsOf } from '../hotel/hotel'
import { pageOf } from '../paging'
import { isWithin, toWire } from '../reference/tree'
import { assetsOf } from './seed'

export function assetRoutes(api: Api): void {
  const { demo } = api

  api.get('assetManagement/getTypes', ({ userID }) => ({
    success: true,
    assetTypes: toWire(assetsOf(demo).types, zubIDsOf(memberOf(demo, userID))),
  }))

  api.post('assetManagement/assets', ({ body, userID }): AssetPage => {
    const { assets, types } = assetsOf(demo)
    const zubIDs = zubIDsOf(memberOf(demo, userID))
    const typeID = body.number('typeID', 0)
    const name = body.text('name', '').toLowerCase()
    const found = assets
      .filter(({ zubID }) => zubIDs.includes(zubID) && zubID === body.number('zubID', zubID))
      .filter((asset) => !typeID || isWithin(types, asset.assetTypeID, typeID))
      .filter((asset) => asset.name.toLowerCase().includes(name))
      .filter((asset) => body.text('meteringDevice', '') !== 'Y' || asset.counterType)
    if (body.text('sort', '') === 'name') found.sort((a, b) => a.name.localeCompare(b.name))

    const { entries, ...paging } = pageOf(found, body)
    return { success: true, assets: entries, ...paging }
  })
}
