/** What the server sends as text as readily as a number. Counts and amounts stay as they are. */
const isId = (key: string) => /ID$|^day$|Time$|^deadline$/.test(key)

/**
 * The same answer in the other forms that the server may choose: IDs and times as text, flags as "1" and "0", and
 * empty maps as `[]`. Each list of records ends in one that is null, which must not cost the others.
 */
export function inOtherForms(value: unknown, key = ''): unknown {
  if (Array.isArray(value)) {
    const entries = value.map((entry) => inOtherForms(entry, key))
    const holdsRecords = entries.some((entry) => typeof entry === 'object')
    return holdsRecords ? [...entries, null] : entries
  }
  if (typeof value === 'object' && value !== null) {
    const fields = Object.entries(value)
    return fields.length
      ? Object.fromEntries(fields.map(([name, field]) => [name, inOtherForms(field, name)]))
      : []
  }
  // Whether a request succeeded is always said in the same way.
  if (typeof value === 'boolean' && key !== 'success') return value ? '1' : '0'
  return typeof value === 'number' && isId(key) ? String(value) : value
}
