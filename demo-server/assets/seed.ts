import { ZUB } from '../hotel/ids'
import { PLACE, ROOM_NUMBERS, roomID } from '../reference/locations'
import { defineState } from '../state'
import { ASSET_TYPE, assetTypeID, seedAssetTypes } from './types'

export interface DemoAsset {
  ID: number
  zubID: number
  name: string
  assetTypeID: number
  locationID: number
  /** Both are empty unless the asset is a metering device. */
  counterType: string
  counterUnit: string
}

type Row = [
  name: string,
  type: keyof typeof ASSET_TYPE,
  locationID: number,
  counter?: [type: string, unit: string],
]

const city: Row[] = [
  ['Boiler 1', 'boiler', PLACE.boilerRoom],
  ['Boiler 2', 'boiler', PLACE.boilerRoom],
  ['Guest lift', 'lift', PLACE.lifts],
  ['Service lift', 'lift', PLACE.lifts],
  ['Air conditioner, conference room', 'airConditioner', PLACE.conferenceRoom],
  ['Combi steamer', 'cooking', PLACE.kitchen],
  ['Cold store', 'cooling', PLACE.kitchen],
  ['Ice machine', 'cooling', PLACE.bar],
  ['Dishwasher', 'washing', PLACE.kitchen],
  ['Washing machine', 'washing', PLACE.laundry],
  ['Main water meter', 'waterMeter', PLACE.boilerRoom, ['water', 'm³']],
  ['Main electricity meter', 'powerMeter', PLACE.garage, ['electricity', 'kWh']],
  ['Gas meter', 'gasMeter', PLACE.boilerRoom, ['gas', 'm³']],
  ['Fire extinguisher, lobby', 'extinguisher', PLACE.lobby],
  ['Defibrillator', 'defibrillator', PLACE.reception],
  ...(ROOM_NUMBERS[ZUB.city].at(-1) ?? []).flatMap((suite): Row[] => [
    [`Television ${suite}`, 'television', roomID(ZUB.city, suite)],
    [`Minibar ${suite}`, 'minibar', roomID(ZUB.city, suite)],
  ]),
]

const resort: Row[] = [
  ['Indoor pool pump', 'pump', PLACE.indoorPool],
  ['Outdoor pool pump', 'pump', PLACE.outdoorPool],
  ['Sauna heater', 'boiler', PLACE.sauna],
  ['Drinks cooler', 'cooling', PLACE.beachBar],
  ['Pool water meter', 'waterMeter', PLACE.outdoorPool, ['water', 'm³']],
]

/** The city hotel's assets count from 101, the resort's from 201. */
function assetsIn(zubID: number, rows: Row[]): DemoAsset[] {
  return rows.map(([name, type, locationID, [counterType, counterUnit] = ['', '']], index) => ({
    ID: zubID * 100 + index + 1,
    zubID,
    name,
    assetTypeID: assetTypeID(zubID, ASSET_TYPE[type]),
    locationID,
    counterType,
    counterUnit,
  }))
}

export const assetsOf = defineState(() => ({
  types: seedAssetTypes(),
  assets: [...assetsIn(ZUB.city, city), ...assetsIn(ZUB.resort, resort)],
}))
