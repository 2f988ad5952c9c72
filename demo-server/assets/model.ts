/*
 * Holds the shape of assets and readings, with the fixed lists of statuses and meter units behind
 * them. A unit ID is resolved into three flat fields that each asset carries, and a new asset
 * starts with those of no meter until its given values override them.
 */
import type { AssetDate, AssetText } from '@/common/assets/assetRecord'
import { now } from '../clock'

export const STATUSES: Record<string, string> = {
  inUse: 'In use',
  inStock: 'In stock',
  inRepair: 'In repair',
  defective: 'Defective',
  replaced: 'Replaced',
}

/**
 * A key without a label is shown as it is.
 */
export const statusToWire = (status: string[]) => ({
  status,
  displayStatus: status.map((key) => STATUSES[key] ?? key),
})

const counter = (hasConsumption: 0 | 1, ...units: [ID: number, unit: string][]) => ({
  hasConsumption,
  units: units.map(([counterTypeUnitID, unit]) => ({ counterTypeUnitID, unit })),
})

export const COUNTER_TYPES = {
  water: counter(1, [1, 'm³'], [2, 'l']),
  electricity: counter(1, [3, 'kWh']),
  gas: counter(1, [4, 'm³']),
  temperature: counter(0, [5, '°C'], [6, '°F']),
}

/**
 * Unit IDs are unique across the meter types, so one ID settles both: 3 gives electricity and kWh.
 * An unknown ID, such as 0, gives an empty type, by which the list filter recognises an asset
 * without a meter.
 */
export function counterOf(unitID: number) {
  const units = Object.entries(COUNTER_TYPES).flatMap(([counterType, type]) =>
    type.units.map(({ counterTypeUnitID, unit }) => ({ counterType, counterTypeUnitID, counterUnit: unit })),
  )
  return (
    units.find((unit) => unit.counterTypeUnitID === unitID) ?? {
      counterType: '',
      counterTypeUnitID: 0,
      counterUnit: '',
    }
  )
}

export interface DemoMeasurement {
  ID: number
  value: number
  /**
   * In seconds, like the other times here.
   */
  measurementTime: number
  /**
   * Who changed the value last; this time is that of the change, not of the reading.
   */
  lastEditInfo?: { createrID: number; measurementTime: number }
}

export interface DemoAsset
  extends Partial<Record<AssetText | AssetDate, string>>, ReturnType<typeof counterOf> {
  ID: number
  zubID: number
  name: string
  createrID: number
  createTime: number
  assetTypeID: number
  locationID: number
  meta: { locExtra?: string }
  status: string[]
  recipient?: number
  recipientGroup?: number
  purchaseCost?: number | null
  counterValue?: number | null
  counterFactor?: number
  decimalCount?: number
  disableShrinkingValues?: number
  measurementType?: string
  poolID?: number
  customFieldPoolID: number
}

/** Apart from the pools of repair orders, which count from 1. */
const FIRST_FIELD_POOL = 900_000

/**
 * The given values are spread last and win over the defaults, even if one is explicitly undefined.
 * The field pool follows from the ID: asset 101 gets pool 900101.
 */
export function newAsset(
  given: Pick<DemoAsset, 'ID' | 'zubID' | 'name' | 'createrID' | 'assetTypeID'> & Partial<DemoAsset>,
): DemoAsset {
  const customFieldPoolID = FIRST_FIELD_POOL + given.ID
  return {
    createTime: now(),
    locationID: 0,
    meta: {},
    status: ['inUse'],
    customFieldPoolID,
    ...counterOf(0),
    ...given,
  }
}
