import { isRecord } from '@/lib/wire'

/** An item's identity: the values of its key fields, as the address holds them. */
export type ItemKey = Record<string, string>

/** Operations on the key fields of one kind of item, such as `taskID` and `dayID`. Values compare as text. */
export function idHelper(keys: readonly string[]) {
  const valueOf = (record: unknown, key: string) => {
    const value = isRecord(record) ? record[key] : undefined
    return typeof value === 'string' || typeof value === 'number' ? String(value) : undefined
  }
  /** The values joined by commas: the anchor of a list entry. */
  const anchorOf = (record: unknown) => keys.map((key) => valueOf(record, key)).join(',')

  return {
    anchorOf,

    hasId(record: unknown, all = true): boolean {
      const present = keys.filter((key) => isRecord(record) && key in record)
      return present.length > 0 && (!all || present.length === keys.length)
    },

    sameId: (a: unknown, b: unknown): boolean => isRecord(a) && isRecord(b) && anchorOf(a) === anchorOf(b),

    extractId(record: unknown): ItemKey {
      const key: ItemKey = {}
      for (const name of keys) {
        const value = valueOf(record, name)
        if (value !== undefined) key[name] = value
      }
      return key
    },
  }
}
