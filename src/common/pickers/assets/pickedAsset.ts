import { roomLocations } from '@/core/reference/roomLocations'
import type { TreeInputValue } from '@/core/reference/tree'
import { toList, toNumber, type WireList, type WireNumber } from '@/lib/wire'
import type { PageAnswer } from '@/shell/list/paging/pages'

interface ListedFields {
  name: string
  /** Empty for an asset that is no metering device. */
  counterType?: string | null
  counterUnit?: string | null
  meta?: { locExtra?: string }
}

interface WireListedAsset extends ListedFields {
  ID: WireNumber
  zubID: WireNumber
  assetTypeID?: WireNumber | null
  locationID?: WireNumber | null
  status?: WireList<string> | null
  displayStatus?: WireList<string> | null
}

export interface AssetPage extends PageAnswer {
  assets?: WireList<WireListedAsset>
}

/** An entry of the asset list. The fields that the picker does not read are passed on as they came. */
export interface PickedAsset extends ListedFields {
  ID: number
  zubID: number
  assetTypeID: number
  locationID: number
  /** One that has been replaced may have the name of the one in its place. */
  status: string[]
  displayStatus: string[]
  location?: TreeInputValue
}

export function toPickedAsset(wire: WireListedAsset): PickedAsset {
  return {
    ...wire,
    ID: toNumber(wire.ID),
    zubID: toNumber(wire.zubID),
    assetTypeID: toNumber(wire.assetTypeID),
    locationID: toNumber(wire.locationID),
    status: toList(wire.status),
    displayStatus: toList(wire.displayStatus),
  }
}

/** Reactive: the place is filled in once the location trees are there. */
export function withLocation(asset: PickedAsset): PickedAsset {
  const location = roomLocations.getSearchInputValue(asset.locationID)
  return location ? { ...asset, location } : asset
}
