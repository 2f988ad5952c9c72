import { ZUB } from '../hotel/ids'
import { branch, node, type DemoForest } from '../reference/tree'

/** A type's place in either zub's tree; see `assetTypeID`. */
export const ASSET_TYPE = {
  boiler: 11,
  airConditioner: 12,
  lift: 13,
  pump: 14,
  television: 21,
  minibar: 22,
  safe: 23,
  cooking: 31,
  cooling: 32,
  washing: 33,
  waterMeter: 41,
  powerMeter: 42,
  gasMeter: 43,
  extinguisher: 51,
  defibrillator: 52,
} as const

export const assetTypeID = (zubID: number, type: number): number => 7000 + zubID * 100 + type

export function seedAssetTypes(): DemoForest {
  const treeOf = (zubID: number) =>
    node(assetTypeID(zubID, 0), 'Asset types', [
      branch(assetTypeID(zubID, 10), 'Building services', ['Boiler', 'Air conditioner', 'Lift', 'Pump']),
      branch(assetTypeID(zubID, 20), 'Room equipment', ['Television', 'Minibar', 'Safe']),
      branch(assetTypeID(zubID, 30), 'Kitchen and laundry', ['Cooking', 'Cooling', 'Washing']),
      branch(assetTypeID(zubID, 40), 'Meters', ['Water meter', 'Electricity meter', 'Gas meter']),
      branch(assetTypeID(zubID, 50), 'Safety', ['Fire extinguisher', 'Defibrillator']),
    ])
  return new Map([ZUB.city, ZUB.resort].map((zubID) => [zubID, treeOf(zubID)]))
}
