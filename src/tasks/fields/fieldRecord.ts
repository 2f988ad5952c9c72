import type { Recipient } from '@/common/pickers/recipients/recipientRef'
import type { WireFlag, WireNumber } from '@/lib/wire'

export const FIELD_TYPES = [
  'tree',
  'user_group',
  'bool',
  'text',
  'time',
  'number',
  'post',
  'hidden',
  'string',
  'select',
  'radio',
] as const

export type FieldType = (typeof FIELD_TYPES)[number]

export interface FieldOption {
  label: string
  value: string | number
}

/** A field's settings. They go back to the server with the value, so they stay as they came. */
export interface FieldMeta {
  /** The zub whose members, trees and editor settings count. */
  zubID?: WireNumber | null
  /** The heading of the field's picker. */
  headline?: string

  simpleTextField?: WireFlag

  hideTime?: WireFlag
  hideDate?: WireFlag

  selectUsers?: WireFlag
  selectGroups?: WireFlag
  inactiveUsers?: WireFlag
  restrictUsers?: WireNumber[] | null
  restrictGroups?: WireNumber[] | null
  exclusionCriteria?: string[]
  maxSelect?: WireNumber

  min?: WireNumber | null
  max?: WireNumber | null
  step?: WireNumber | null
  hideSlider?: WireFlag

  key?: string
  freetext?: WireFlag
  showAllText?: string

  /** The kind of item that a "post" field creates, in lower case. */
  type?: string

  options?: FieldOption[] | null
  verticalOrient?: WireFlag
}

export interface TreeChoice {
  treeID: number
  ID: number
}

/** The item that was created for a "post" field. */
export type CreatedItem = { taskID: number; dayID: number; type: string } | { ID: number; type: string }

export type FieldValue = string | number | boolean | TreeChoice[] | Recipient[] | CreatedItem | null

/** A field whose kind the server or an administrator decides. `toGenericField` makes one from the wire. */
export interface GenericFieldRecord {
  name: string
  type: FieldType
  label: string
  /** Unix seconds for "time". Null and "" are empty; false and 0 are values. */
  value: FieldValue
  optional: boolean
  meta: FieldMeta
  /** What was typed beside the choice, in a field that allows free text. */
  freetextValue?: string
  /** Shown at the field until its value changes. */
  error?: string
}

/** A field as tools, type nodes and status actions declare it. */
export interface WireField {
  name: string
  type?: string
  label?: string
  value?: unknown
  defaultValue?: unknown
  optional?: WireFlag
  meta?: object | null
}
