import { toList } from '../wire'
import { compareNaturally } from './compareNaturally'

function textAt(item: unknown, path: string[]): string | null {
  const value = path.reduce<unknown>(
    (parent, step): unknown => (typeof parent === 'object' && parent ? Reflect.get(parent, step) : null),
    item,
  )
  const isComparable = typeof value === 'string' || typeof value === 'number' || typeof value === 'boolean'
  return isComparable ? String(value) : null
}

function compareTexts(a: string | null, b: string | null): number {
  return a === null || b === null ? Number(a !== null) - Number(b !== null) : compareNaturally(a, b)
}

/**
 * A sorted copy of the values. `fields` lists dotted paths separated by "|", each descending after a "-":
 * "-priority|location.0.name". "2" sorts before "10", and a missing value before any other.
 */
export function orderObjectBy<T>(
  items: readonly T[] | Record<string, T> | null | undefined,
  fields = '',
): T[] {
  const keys = fields
    .split('|')
    .filter(Boolean)
    .map((key) => ({ direction: key.startsWith('-') ? -1 : 1, path: key.replace(/^-/, '').split('.') }))

  return toList(items).sort((a, b) => {
    for (const { direction, path } of keys) {
      const order = compareTexts(textAt(a, path), textAt(b, path))
      if (order) return order * direction
    }
    return 0
  })
}

/** The values in the order of their keys, compared as text. */
export function orderObjectByKey<T>(record: Record<string, T>, descending = false): T[] {
  const values = Object.entries(record)
    .sort(([a], [b]) => (a < b ? -1 : 1))
    .map(([, value]) => value)
  return descending ? values.reverse() : values
}
