/*
 * Builds the starting tree of asset types for each zub. Both trees have the same shape and differ
 * in their IDs, which are computed from the zub, and in the data type of appliances.
 */
import { ZUB } from '../hotel/ids'
import { branch, node, type DemoForest } from '../reference/tree'
import { DATA_TYPE } from '../types/dataTypes'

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

/**
 * The zub fills the hundreds, so a type number must stay below 100 for the two trees not to
 * collide. Boiler, 11, becomes 7111 in zub 1 and 7211 in zub 2.
 */
export const assetTypeID = (zubID: number, type: number): number => 7000 + zubID * 100 + type

export interface TypeFields {
  /**
   * Null means that the type adds no fields of its own.
   */
  dataTypeID: number | null
  inheritCustomFields: boolean
}

export function seedAssetTypes(): DemoForest<TypeFields> {
  // The field library is the city hotel's.
  const appliance = (zubID: number) => ({
    dataTypeID: zubID === ZUB.city ? DATA_TYPE.appliance : null,
    inheritCustomFields: true,
  })
  // Labels stand in the order of the numbers in ASSET_TYPE: in group 10, Boiler is 11 and Air
  // conditioner 12. Keep both in step when adding a type.
  const treeOf = (zubID: number) =>
    node<TypeFields>(assetTypeID(zubID, 0), 'Asset types', [
      branch(
        assetTypeID(zubID, 10),
        'Building services',
        ['Boiler', 'Air conditioner', 'Lift', 'Pump'],
        appliance(zubID),
      ),
      branch(assetTypeID(zubID, 20), 'Room equipment', ['Television', 'Minibar', 'Safe']),
      branch(
        assetTypeID(zubID, 30),
        'Kitchen and laundry',
        ['Cooking', 'Cooling', 'Washing'],
        appliance(zubID),
      ),
      branch(assetTypeID(zubID, 40), 'Meters', ['Water meter', 'Electricity meter', 'Gas meter']),
      branch(assetTypeID(zubID, 50), 'Safety', ['Fire extinguisher', 'Defibrillator']),
    ])
  return new Map([ZUB.city, ZUB.resort].map((zubID) => [zubID, treeOf(zubID)]))
}
