import { recipientResult, parseRecipient, type Recipient } from '@/common/pickers/recipients/recipientRef'
import { isRecord, toFlag, toNumber } from '@/lib/wire'
import { storedRecipients } from '@/shell/recipients/recipientSet'
import { tmToolType } from '../types/tmToolType'
import {
  FIELD_TYPES,
  type FieldMeta,
  type FieldValue,
  type GenericFieldRecord,
  type TreeChoice,
  type WireField,
} from './fieldRecord'

/** Lists are stored as JSON text, and a lone entry at times by itself. Text that does not parse counts as empty. */
function parseStored(stored: unknown): unknown {
  if (typeof stored !== 'string') return stored
  try {
    return JSON.parse(stored)
  } catch {
    return stored
  }
}

function entriesOf(stored: unknown): Record<string, unknown>[] {
  const list = parseStored(stored)
  return (Array.isArray(list) ? list : [list]).filter(isRecord)
}

/** What was typed beside the choice. */
const freetextIn = (entries: Record<string, unknown>[], meta: FieldMeta): string | undefined =>
  toFlag(meta.freetext)
    ? entries.map(({ freetext }) => freetext).find((text) => typeof text === 'string')
    : undefined

function readTree(stored: unknown, meta: FieldMeta): Pick<GenericFieldRecord, 'value' | 'freetextValue'> {
  const entries = entriesOf(stored)
  const node = entries.find(({ ID }) => toNumber(ID))
  return {
    value: node ? [{ treeID: toNumber(node.treeID), ID: toNumber(node.ID) }] : [],
    freetextValue: freetextIn(entries, meta),
  }
}

function readRecipients(
  stored: unknown,
  meta: FieldMeta,
): Pick<GenericFieldRecord, 'value' | 'freetextValue'> {
  const all = entriesOf(stored)
  const entries = all.filter(({ ID }) => toNumber(ID))
  const idsOf = (members: boolean) =>
    entries.filter(({ type }) => (type === 'user') === members).map(({ ID }) => toNumber(ID))
  return {
    value: storedRecipients({ user: idsOf(true), group: idsOf(false) }),
    freetextValue: freetextIn(all, meta),
  }
}

function readPlain(stored: unknown): FieldValue {
  return typeof stored === 'string' || typeof stored === 'number' || typeof stored === 'boolean'
    ? stored
    : null
}

function readNumber(stored: unknown): FieldValue {
  const plain = readPlain(stored)
  return typeof plain === 'string' && plain.trim() && Number.isFinite(Number(plain)) ? Number(plain) : plain
}

function readCreatedItem(stored: unknown): FieldValue {
  const item = parseStored(stored)
  if (!isRecord(item)) return readPlain(stored)
  const type = typeof item.type === 'string' ? item.type : ''
  return 'taskID' in item
    ? { taskID: toNumber(item.taskID), dayID: toNumber(item.dayID), type }
    : { ID: toNumber(item.ID), type }
}

/** The field with a value as the server stores it. A tree's node is kept by its ID, so no tree has to be loaded. */
export function withStoredValue<Field extends GenericFieldRecord>(field: Field, stored: unknown): Field {
  switch (field.type) {
    case 'tree':
      return { ...field, ...readTree(stored, field.meta) }
    case 'user_group':
      return { ...field, ...readRecipients(stored, field.meta) }
    case 'bool':
      return { ...field, value: toFlag(stored) }
    case 'number':
      return { ...field, value: readNumber(stored) }
    case 'time':
      return { ...field, value: toNumber(stored) || null }
    case 'post':
      return { ...field, value: readCreatedItem(stored) }
    default:
      return { ...field, value: readPlain(stored) }
  }
}

const isSet = (value: unknown) =>
  value !== undefined && value !== null && value !== '' && !Number.isNaN(value)

/** A form's own copy of a declared field, with its value or else its default. `zubID` goes into its settings. */
export function toGenericField(wire: WireField, zubID?: number): GenericFieldRecord {
  const field: GenericFieldRecord = {
    name: wire.name,
    type: FIELD_TYPES.find((type) => type === wire.type) ?? 'string',
    label: wire.label ?? wire.name,
    value: null,
    optional: toFlag(wire.optional),
    meta: { ...(isRecord(wire.meta) && wire.meta), ...(zubID && { zubID }) },
  }
  return withStoredValue(field, isSet(wire.value) ? wire.value : wire.defaultValue)
}

/** False and 0 are values. Free text alone is none: a caller that accepts it looks at `freetextValue` too. */
export function hasValue({ value }: GenericFieldRecord): boolean {
  return Array.isArray(value) ? value.length > 0 : isSet(value)
}

export function treeChoicesOf({ value }: GenericFieldRecord): TreeChoice[] {
  return Array.isArray(value) ? value.flatMap((entry) => ('treeID' in entry ? entry : [])) : []
}

export function recipientsOf({ value }: GenericFieldRecord): Recipient[] {
  return Array.isArray(value) ? value.flatMap((entry) => ('treeID' in entry ? [] : entry)) : []
}

/** The value in the form that the server takes. */
export function wireValueOf(field: GenericFieldRecord) {
  const freetext = toFlag(field.meta.freetext) && field.freetextValue
  const typed = freetext ? [{ freetext }] : []
  if (field.type === 'user_group') {
    const chosen = recipientsOf(field).flatMap((record) => parseRecipient(recipientResult(record)) ?? [])
    return [...chosen, ...typed]
  }
  if (field.type !== 'tree') return field.value
  // A stored node need not name its tree, which has been read by the time that the form is sent.
  const nodes = treeChoicesOf(field).map(({ treeID, ID }) => ({
    treeID: treeID || tmToolType.find(field.meta.key ?? '', ID)?.treeID,
    ID,
  }))
  return [...nodes, ...typed]
}

/** The `additionalFields` of a save or a status action. An emptied list is sent, so that it replaces the stored one. */
export function toFieldValues(fields: readonly GenericFieldRecord[]) {
  return fields
    .filter(({ value }) => isSet(value))
    .map((field) => ({ name: field.name, value: wireValueOf(field), meta: field.meta }))
}
