export type Query = Record<string, string | number | boolean | null | undefined>

/** Keys without a value are left out. `raw` skips the encoding. */
export function objectToQueryString(record: Query, raw = false): string {
  const encode = raw ? String : encodeURIComponent
  return Object.entries(record)
    .flatMap(([key, value]) => (value == null ? [] : `${encode(key)}=${encode(value)}`))
    .join('&')
}
