/** Remembers answers for a while. Like questions asked meanwhile share a request; a failure is not kept. */
export function keepFor<Key, Value>(lifetime: number, load: (key: Key) => Promise<Value>) {
  const held = new Map<Key, { value: Promise<Value>; until: number }>()

  return (key: Key): Promise<Value> => {
    const known = held.get(key)
    if (known && known.until > Date.now()) return known.value
    const entry = { value: load(key), until: Infinity }
    held.set(key, entry)
    entry.value.then(
      () => (entry.until = Date.now() + lifetime),
      () => held.delete(key),
    )
    return entry.value
  }
}
