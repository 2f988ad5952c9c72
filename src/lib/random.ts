/** A whole number from 0 up to, but not including, `limit` (at most 256), from the cryptographic source. */
export function randomBelow(limit: number): number {
  const [byte = 0] = crypto.getRandomValues(new Uint8Array(1))
  // Bytes beyond the last whole multiple of the limit would favour the low numbers.
  return byte < 256 - (256 % limit) ? byte % limit : randomBelow(limit)
}

export function randomText(alphabet: string, length: number): string {
  return Array.from({ length }, () => alphabet.charAt(randomBelow(alphabet.length))).join('')
}
