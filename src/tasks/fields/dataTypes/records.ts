/*
 * Describes data types and their custom fields twice, as the server sends them and as the app
 * keeps them, and converts the first into the second. `toDataType` passes its nested fields
 * through `toCustomField`, so a field has the same shape whether it comes by itself or within a
 * data type.
 */
import { toFlag, toList, toNumber, type WireFlag, type WireNumber } from '@/lib/wire'
import type { FieldOption } from '../fieldRecord'

export type DataTypeModule = 'repair' | 'guest' | 'asset'

export type CustomFieldType = 'text' | 'string' | 'number' | 'date' | 'datetime' | 'bool' | 'select' | 'radio'

/**
 * `Option` differs between the two shapes: on the wire an option may be a bare value, in a record
 * it has a label and a value.
 */
export interface CustomFieldMeta<Option = FieldOption> {
  min?: WireNumber | null
  max?: WireNumber | null
  steps?: WireNumber | null
  hideDate?: WireFlag
  hideTime?: WireFlag
  options?: Option[] | null
  verticalOrient?: WireFlag
}

export interface WireCustomField {
  ID: WireNumber
  zubID?: WireNumber
  name: string
  fieldType: CustomFieldType
  isRequired?: string
  /** Where present, it decides in place of `isRequired`. */
  required?: WireFlag
  meta?: CustomFieldMeta<FieldOption | WireNumber> | null
}

export interface CustomFieldRecord {
  ID: number
  /** 0 when the server names none. */
  zubID: number
  name: string
  fieldType: CustomFieldType
  required: boolean
  meta: CustomFieldMeta
}

export interface WireDataType {
  ID: WireNumber
  zubID?: WireNumber
  name: string
  customFields?: WireCustomField[] | null
}

/** A named set of custom fields. */
export interface DataTypeRecord {
  ID: number
  zubID: number
  name: string
  customFields: CustomFieldRecord[]
}

export type { CustomFieldValueRecord } from '@/common/customFields/customFieldValue'

/**
 * A bare option such as "Roof" becomes both label and value. `??` lets a `required` of false win
 * over an `isRequired` of "Y". `meta` ends up as an object even if the server sent null, so
 * readers need not check it.
 */
export function toCustomField(wire: WireCustomField): CustomFieldRecord {
  const stored = wire.meta?.options
  const options =
    stored &&
    toList(stored).map((option) =>
      typeof option === 'object' ? option : { label: String(option), value: String(option) },
    )
  return {
    ID: toNumber(wire.ID),
    zubID: toNumber(wire.zubID),
    name: wire.name,
    fieldType: wire.fieldType,
    required: toFlag(wire.required ?? wire.isRequired === 'Y'),
    meta: { ...wire.meta, options },
  }
}

export function toDataType({ ID, zubID, name, customFields }: WireDataType): DataTypeRecord {
  return {
    ID: toNumber(ID),
    zubID: toNumber(zubID),
    name,
    customFields: toList(customFields).map(toCustomField),
  }
}
