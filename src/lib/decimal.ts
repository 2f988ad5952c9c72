/** Reads a stored number, which may be written with a comma. NaN when the text is none. For typed ones, see `readNumber`. */
export function parseDecimal(text: string | number | null | undefined): number {
  const trimmed = String(text ?? '').trim()
  return /^[+-]?(\d+[.,]?\d*|[.,]\d+)$/.test(trimmed) ? Number(trimmed.replace(',', '.')) : NaN
}

/** The same for a field, in which null is no number. */
export function storedNumber(text: string | number | null | undefined): number | null {
  const number = parseDecimal(text)
  return Number.isNaN(number) ? null : number
}

/** How many decimals a stored number has, such as the step of a field. */
export const decimalsOf = (text: string | number | null | undefined): number =>
  /[.,](\d+)/.exec(String(text ?? ''))?.[1]?.length ?? 0
