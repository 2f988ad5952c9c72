export type KeyParams<Field extends string> = Partial<Record<Field, string | number | null | undefined>>

/** Keeps one entry per combination of the key fields' values. Values count as text, so 5 and "5" are one key. */
export function cacheWithParams<Entry, Field extends string = string>(keyFields: readonly Field[]) {
  const entries = new Map<string, Entry>()
  const keyOf = (params: KeyParams<Field>) =>
    JSON.stringify(keyFields.map((field) => params[field]?.toString()))

  return {
    /** A null entry removes the stored one. */
    putInCache(entry: Entry | null, params: KeyParams<Field>): void {
      if (entry === null) entries.delete(keyOf(params))
      else entries.set(keyOf(params), entry)
    },
    getFromCache: (params: KeyParams<Field>): Entry | null => entries.get(keyOf(params)) ?? null,
  }
}
