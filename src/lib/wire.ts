/** An ID or count as the server sends it: a number, or its digits as text. */
export type WireNumber = number | string

/** A flag as the server sends it. */
export type WireFlag = boolean | number | string | null | undefined

/** The server sends collections as lists or as maps by ID, and an empty map as `[]`. */
export type WireList<Entry> = readonly Entry[] | Record<string, Entry> | null

/** A record that the server may leave out. An empty one arrives as `[]`. */
export type WireRecord<Fields extends object> = Fields | readonly never[] | null

/** Fields of one kind, each of which the server may leave out or send as null. */
export type WireFields<Key extends string, Value> = Partial<Record<Key, Value | null>>

/** The number in a wire value; 0 when there is none. */
export function toNumber(value: unknown): number {
  const number = typeof value === 'string' || typeof value === 'number' ? Number(value) : NaN
  return Number.isFinite(number) ? number : 0
}

export function toFlag(value: unknown): boolean {
  return Boolean(value) && value !== '0' && value !== 'false'
}

/** An ID from outside (the address, a push, a scanned code): only decimal digits pass. */
export function parseId(value: unknown): number | null {
  const isDecimal = (typeof value === 'string' || typeof value === 'number') && /^\d+$/.test(String(value))
  return isDecimal ? Number(value) : null
}

export function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}

/** A text as it is; "" for anything else, so that no record shows as "[object Object]". */
export const toText = (value: unknown): string =>
  typeof value === 'string' || typeof value === 'number' ? String(value) : ''

const isEmptyRecord = (value: object): value is readonly never[] => Array.isArray(value)

/** The record; nothing for an empty one. */
export const filled = <Fields extends object>(record: WireRecord<Fields> | undefined): Fields | undefined =>
  !record || isEmptyRecord(record) ? undefined : record

/** The record with its null fields as missing ones, so that the defaults of those who read them apply. */
export function withoutNulls<Wire extends object>(wire: Wire): Wire {
  const nulls = Object.entries(wire).filter(([, value]) => value === null)
  return { ...wire, ...Object.fromEntries(nulls.map(([name]) => [name, undefined])) }
}

/** The entries of a list, each read by itself: one that cannot be read is left out, and does not cost the others. */
export function readEach<Wire, Entry>(
  collection: WireList<Wire> | undefined,
  read: (wire: Wire) => Entry,
): Entry[] {
  return toList(collection).flatMap((wire) => {
    try {
      return [read(wire)]
    } catch (failure) {
      console.warn('An entry could not be read', failure)
      return []
    }
  })
}

/** Words that arrive as one text, a list or a map. */
export type WireWords = string | WireList<string>

export const toWords = (words: WireWords | undefined): string[] =>
  typeof words === 'string' ? words.split(/\W+/).filter(Boolean) : toList(words)

/** The entries of a list or map, without those that are null. */
export function toList<T>(collection: WireList<T> | undefined): T[] {
  return Object.values<T>(collection ?? {}).filter((entry) => entry != null)
}
