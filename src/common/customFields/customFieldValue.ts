import type { WireFlag, WireNumber } from '@/lib/wire'

/** Only the member for the field's type holds the value. */
export interface CustomFieldValueRecord {
  customFieldID: WireNumber
  numberValue?: WireNumber | null
  stringValue?: string | null
  textValue?: string | null
  /** "YYYY-MM-DD". */
  dateValue?: string | null
  /** Unix seconds. */
  datetimeValue?: WireNumber | null
  booleanValue?: WireFlag
}
