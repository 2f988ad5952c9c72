import { isRecord, readEach, toFlag, toNumber, type WireFlag, type WireNumber } from '@/lib/wire'

interface WireCounterType {
  units?: { counterTypeUnitID: WireNumber; unit?: string }[]
  hasConsumption?: WireFlag
}

export interface WireAssetConfiguration {
  amStatus?: Record<string, unknown>
  counterTypeUnits?: Record<string, WireCounterType>
}

export interface CounterType {
  key: string
  label: string
  units: { ID: number; label: string }[]
  /** False for a value that goes up and down, such as a temperature. */
  hasConsumption: boolean
}

/** The tables of asset management, which are the same in every zub. */
export interface AssetConfiguration {
  statuses: { key: string; label: string }[]
  counterTypes: CounterType[]
}

/** An entry is its own text, or a record that holds it. */
function labelOf(entry: unknown, fallback: string): string {
  const texts = isRecord(entry) ? [entry.text, entry.name, entry.label, entry.unit] : [entry]
  return (
    texts.find((text) => typeof text === 'string') ?? fallback.charAt(0).toUpperCase() + fallback.slice(1)
  )
}

export function toAssetConfiguration(wire: WireAssetConfiguration = {}): AssetConfiguration {
  return {
    statuses: Object.entries(wire.amStatus ?? {}).map(([key, entry]) => ({
      key,
      label: labelOf(entry, key),
    })),
    counterTypes: readEach(Object.entries(wire.counterTypeUnits ?? {}), ([key, entry]) => ({
      key,
      label: labelOf(entry, key),
      units: readEach(entry.units, (unit) => ({
        ID: toNumber(unit.counterTypeUnitID),
        label: labelOf(unit, key),
      })),
      hasConsumption: toFlag(entry.hasConsumption),
    })),
  }
}
