/*
 * Converts custom fields from stored records to form fields and back. `loadCustomFields` pairs
 * each field of a data type with the item's stored value and the settings for its input;
 * `formulateCustomFieldsValues` turns the edited fields into records again. A record has several
 * value properties, and the field's type decides which one is read and filled.
 */
import { storedNumber } from '@/lib/decimal'
import { formatDate } from '@/lib/dates/format'
import { toDate, toStamp } from '@/lib/dates/stamps'
import { toFlag, toNumber, type WireNumber } from '@/lib/wire'
import type { FieldMeta, FieldValue, GenericFieldRecord } from '../fieldRecord'
import type { CustomFieldRecord, CustomFieldType, CustomFieldValueRecord, DataTypeRecord } from './records'

/** A form field that stands for a custom field. */
export interface CustomFormField extends GenericFieldRecord {
  linkID: number
  /**
   * Kept beside `type`, which merges "date" and "datetime" into "time" and so cannot lead back to
   * the right property.
   */
  linkType: CustomFieldType
}

/**
 * Hands the limit back as it came, not as the converted number.
 */
const ifSet = (limit?: WireNumber | null) => (storedNumber(limit) ? limit : undefined)

function metaOf({ fieldType, meta }: CustomFieldRecord): FieldMeta {
  switch (fieldType) {
    case 'number':
      // The server keeps a limit that nobody has set as 0.
      return { min: ifSet(meta.min), max: ifSet(meta.max), step: ifSet(meta.steps) }
    case 'date':
      return { hideTime: true }
    case 'datetime':
      return { hideDate: meta.hideDate, hideTime: meta.hideTime }
    case 'select':
      return { options: meta.options }
    case 'radio':
      return { options: meta.options, verticalOrient: meta.verticalOrient }
    default:
      return {}
  }
}

function localMidnight(day?: string | null): number | '' {
  // "2024-03-05" gives 2024, 3 and 5, and the month is lowered because `Date` counts from 0.
  // Parsing the text directly would mean midnight UTC, which is still 4 March west of Greenwich.
  // An empty day gives year 0 and so "".
  const [year, month = 1, date] = (day ?? '').slice(0, 10).split('-').map(Number)
  return year ? toStamp(new Date(year, month - 1, date)) : ''
}

function valueOf(type: CustomFieldType, stored: Partial<CustomFieldValueRecord> = {}): FieldValue {
  switch (type) {
    case 'text':
      return stored.textValue ?? ''
    case 'number':
      return stored.numberValue ?? ''
    case 'date':
      return localMidnight(stored.dateValue)
    case 'datetime':
      // A stamp of 0 counts as unset.
      return toNumber(stored.datetimeValue) || ''
    case 'bool':
      // A switch has no third position: one that was never stored shows, and is saved, as off.
      return toFlag(stored.booleanValue)
    default:
      return stored.stringValue ?? ''
  }
}

/** The form fields for a data type, filled from an item's stored values. */
export function loadCustomFields(
  dataType: Pick<DataTypeRecord, 'customFields'> | null | undefined,
  values?: readonly CustomFieldValueRecord[] | null,
): CustomFormField[] {
  // Keys are made numbers to match the field's `ID`. If a field has two values, the later one
  // wins.
  const stored = new Map(values?.map((value) => [toNumber(value.customFieldID), value]))
  return (dataType?.customFields ?? []).map((field) => {
    const { ID, name, fieldType, required } = field
    return {
      name: `cf_${ID}`,
      type: fieldType === 'date' || fieldType === 'datetime' ? 'time' : fieldType,
      label: name,
      optional: !required,
      meta: metaOf(field),
      linkID: ID,
      linkType: fieldType,
      value: valueOf(fieldType, stored.get(ID)),
    }
  })
}

function storedValueOf({ linkID, linkType, value }: CustomFormField): CustomFieldValueRecord {
  // Null, undefined and switch positions become "", so `String(plain)` never yields "null".
  const plain = typeof value === 'string' || typeof value === 'number' ? value : ''
  const day = linkType === 'date' && toDate(plain)
  // Properties of other types go out as null. A number field holding 5 sends `numberValue: 5` and
  // null for the rest; once cleared, it sends "" there.
  const only = <Value>(types: CustomFieldType[], held: Value) => (types.includes(linkType) ? held : null)
  return {
    customFieldID: linkID,
    numberValue: only(['number'], plain),
    stringValue: only(['string', 'select', 'radio'], String(plain)),
    textValue: only(['text'], String(plain)),
    dateValue: only(['date'], day ? formatDate(day, 'yyyy-MM-dd') : ''),
    datetimeValue: only(['datetime'], plain),
    booleanValue: only(['bool'], value === true),
  }
}

/** What an item's save sends for its custom fields. */
export function formulateCustomFieldsValues(
  fields: readonly CustomFormField[],
): CustomFieldValueRecord[] | null {
  // An item without custom fields sends null, not an empty list.
  return fields.length ? fields.map(storedValueOf) : null
}
