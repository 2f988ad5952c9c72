import type { TypeNodeRecord } from '@/core/reference/typeNode'
import { toFlag, toNumber } from '@/lib/wire'
import type { GenericFieldRecord } from '../fields/fieldRecord'
import { hasValue, wireValueOf, withStoredValue } from '../fields/fieldValues'
import type { FieldValue } from '../item/tasksApi'

export function isFilledIn(field: GenericFieldRecord): boolean {
  if (field.type === 'hidden') return true
  if (field.type === 'number') return hasValue(field) && !Number.isNaN(Number(field.value))
  return hasValue(field) || (toFlag(field.meta.freetext) && Boolean(field.freetextValue))
}

/** An optional number that was emptied is sent, so that it replaces the stored one. One never touched is not. */
export function resultFields(fields: readonly GenericFieldRecord[]): FieldValue[] {
  return fields
    .filter((field) => isFilledIn(field) || (field.type === 'number' && field.value === ''))
    .map((field) => ({ name: field.name, value: wireValueOf(field), meta: { ...field.meta } }))
}

/** The fields with the defaults of the tree nodes along a path, of which the deepest wins. */
export function withTreeDefaults(
  fields: readonly GenericFieldRecord[],
  path: readonly Pick<TypeNodeRecord, 'additionalFields'>[],
): GenericFieldRecord[] {
  const defaults = new Map(
    path
      .flatMap((node) => Object.entries(node.additionalFields ?? {}))
      .filter(([, value]) => (value ?? '') !== ''),
  )
  return fields.map((field) => {
    const value = defaults.get(field.name)
    if (value === undefined) return field
    return { ...withStoredValue(field, field.type === 'number' ? toNumber(value) : value), error: undefined }
  })
}
