import { isRecord } from '../wire'

/** Whether two values from the server say the same. What holds more than plain data is the same only as itself. */
export function isSame(a: unknown, b: unknown): boolean {
  if (Object.is(a, b)) return true
  if (Array.isArray(a) && Array.isArray(b)) {
    return a.length === b.length && a.every((value, index) => isSame(value, b[index]))
  }
  if (a instanceof Date && b instanceof Date) return a.getTime() === b.getTime()
  if (a instanceof Set && b instanceof Set) return isSame([...a], [...b])
  if (a instanceof Map && b instanceof Map) return isSame([...a], [...b])
  if (!isPlain(a) || !isPlain(b)) return false
  const keys = Object.keys(a)
  return keys.length === Object.keys(b).length && keys.every((key) => key in b && isSame(a[key], b[key]))
}

function isPlain(value: unknown): value is Record<string, unknown> {
  return isRecord(value) && Object.getPrototypeOf(value) === Object.prototype
}

/** `fresh`, with the very objects of `held` where nothing in them has changed: what shows them is then not drawn anew. */
export function keepSame<Item>(fresh: Item[], held: readonly Item[], keyOf: (item: Item) => unknown): Item[] {
  const known = new Map(held.map((item) => [keyOf(item), item]))
  return fresh.map((item) => {
    const before = known.get(keyOf(item))
    return before !== undefined && isSame(before, item) ? before : item
  })
}
