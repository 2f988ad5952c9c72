/** Reads a decimal number that may be written with a comma. NaN when the text is none. */
export function parseDecimal(text: string | number | null | undefined): number {
  const trimmed = String(text ?? '').trim()
  return /^[+-]?(\d+[.,]?\d*|[.,]\d+)$/.test(trimmed) ? Number(trimmed.replace(',', '.')) : NaN
}
