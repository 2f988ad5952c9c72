/** What the server sends as text as readily as a number. Counts and amounts stay as they are. */
const isId = (key: string) => /ID$|^day$|Time$|^deadline$/.test(key)

const isRecord = (value: unknown): value is object => typeof value === 'object' && value !== null

/**
 * The same answer in the other forms that the server may choose: IDs and times as text, flags as "1" and "0", lists of
 * records as maps, empty maps as `[]`, and empty fields not at all. Each list of records ends in one that is null, which must
 * not cost the others.
 */
export function inOtherForms(value: unknown, key = ''): unknown {
  if (Array.isArray(value)) {
    const entries = value.map((entry) => (typeof entry === 'number' ? String(entry) : inOtherForms(entry)))
    return entries.some(isRecord) ? Object.fromEntries([...entries, null].entries()) : entries
  }
  if (isRecord(value)) {
    const fields = Object.entries(value).filter(([, field]) => field !== null && field !== '')
    return fields.length
      ? Object.fromEntries(fields.map(([name, field]) => [name, inOtherForms(field, name)]))
      : []
  }
  // Whether a request succeeded is always said in the same way.
  if (typeof value === 'boolean' && key !== 'success') return value ? '1' : '0'
  return typeof value === 'number' && isId(key) ? String(value) : value
}
