/*
 * Holds the custom field definitions, the data types that group them, and the values saved with
 * items. `dataTypesOf` gives the state: two maps seeded by ID and an empty one for values. A data
 * type refers to its fields by ID alone, so the seeds of both have to agree. `storeCustomValues`
 * fills the third map under the item's pool ID.
 */
import type { WireCustomField } from '@/tasks/fields/dataTypes/records'
import type { Fields } from '../fields'
import { ZUB } from '../hotel/ids'
import { defineState, type Demo } from '../state'

interface Owned {
  ID: number
  zubID: number
  /** "repair", "guest" or "asset". */
  module: string
}

/**
 * `fieldType` is widened to `string`, so that `field` can pass it on as plain text.
 */
export type DemoCustomField = Owned &
  Omit<WireCustomField, 'ID' | 'zubID' | 'fieldType'> & { fieldType: string }
export type DemoDataType = Owned & { name: string; fieldIDs: number[] }

export const DATA_TYPE = { lift: 1, waterDamage: 2, transfer: 3, appliance: 4 } as const

/** The values of a fault of the guest lift, or of the service lift. */
export const faultOfLift = (lift: 'Guest' | 'Service') => [{ customFieldID: 1, stringValue: lift }]

/**
 * Value and label are the same text, so the `stringValue` 'Guest' of `faultOfLift` matches an
 * option of field 1.
 */
const choices = (...texts: string[]) => texts.map((text) => ({ value: text, label: text }))

function field(
  ID: number,
  module: string,
  name: string,
  fieldType: string,
  more: Partial<DemoCustomField> = {},
) {
  // `more` is spread last and overrides the default: field 1 ends up with `isRequired` 'Y'.
  return { ID, zubID: ZUB.city, module, name, fieldType, isRequired: 'N', ...more }
}

const seedFields = (): DemoCustomField[] => [
  field(1, 'repair', 'Which lift', 'radio', {
    isRequired: 'Y',
    meta: { options: choices('Guest', 'Service') },
  }),
  field(2, 'repair', 'Somebody is trapped', 'bool'),
  field(3, 'repair', 'Error code', 'string'),
  field(4, 'repair', 'Affected area in m²', 'number', { meta: { min: 0, max: 50, steps: 1 } }),
  field(5, 'repair', 'Source', 'select', {
    meta: { options: choices('Pipe', 'Roof', 'Appliance', 'Unknown') },
  }),
  field(6, 'repair', 'Noticed at', 'datetime'),
  field(7, 'repair', 'Notes for the insurer', 'text'),
  field(8, 'guest', 'Pick-up time', 'datetime', { meta: { hideDate: true } }),
  field(9, 'guest', 'Passengers', 'number', { meta: { min: 1, max: 8, steps: 1 } }),
  field(10, 'asset', 'Power in kW', 'number', { meta: { min: 0 } }),
  field(11, 'asset', 'Last safety test', 'date'),
]

/**
 * The `fieldIDs` of a type name fields of its own module, as 8 and 9 do for 'guest'.
 */
const seedTypes = (): DemoDataType[] => [
  { ID: DATA_TYPE.lift, zubID: ZUB.city, module: 'repair', name: 'Lift fault', fieldIDs: [1, 2, 3] },
  {
    ID: DATA_TYPE.waterDamage,
    zubID: ZUB.city,
    module: 'repair',
    name: 'Damage report',
    fieldIDs: [4, 5, 6, 7],
  },
  { ID: DATA_TYPE.transfer, zubID: ZUB.city, module: 'guest', name: 'Transfer', fieldIDs: [8, 9] },
  { ID: DATA_TYPE.appliance, zubID: ZUB.city, module: 'asset', name: 'Appliance', fieldIDs: [10, 11] },
]

/**
 * Of two entries with the same ID, the later one would win.
 */
const byID = <Entry extends Owned>(entries: Entry[]) => new Map(entries.map((entry) => [entry.ID, entry]))

export const dataTypesOf = defineState(() => ({
  fields: byID(seedFields()),
  types: byID(seedTypes()),
  lastID: 100,
  /** The stored values by the `customFieldPoolID` of their item. */
  values: new Map<number, object[]>(),
}))

/** Keeps the `customFieldsValues` of a saved repair order or asset. */
export function storeCustomValues(demo: Demo, poolID: number, values: Fields[]): void {
  // The raw value comes first, so that the parsed ID and flag replace what was sent. A flag
  // becomes 1 or 0, and null if it was not sent.
  const stored = values.map((value) => ({
    ...value.raw,
    customFieldID: value.number('customFieldID'),
    booleanValue: value.has('booleanValue') ? Number(value.flag('booleanValue')) : null,
  }))
  // Replaces the pool's whole earlier list, so a value that is left out of a save is gone.
  dataTypesOf(demo).values.set(poolID, stored)
}
