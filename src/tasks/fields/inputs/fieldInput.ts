/*
 * Shared contract of the field inputs: they get a field and emit only the members that change,
 * leaving the field itself to the parent.
 */
import type { GenericFieldRecord } from '../fieldRecord'

export type FieldChange = Partial<Pick<GenericFieldRecord, 'value' | 'freetextValue'>>

export interface FieldInputProps {
  field: GenericFieldRecord
}

export interface FieldInputEmits {
  change: [changes: FieldChange]
}

/** What every labelled control shows of its field. */
export function captionOf({ label, error, optional }: GenericFieldRecord) {
  return { label, error, required: !optional }
}

/**
 * Gives 0 as "0", but "" for null, booleans and lists.
 */
export function textOf({ value }: GenericFieldRecord): string {
  return typeof value === 'string' || typeof value === 'number' ? String(value) : ''
}
