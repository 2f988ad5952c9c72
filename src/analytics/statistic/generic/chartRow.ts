export interface ChartRow {
  label: string
  value: number
  color?: string
}

/** A total as a slice of the ring: `value` is what it adds to the totals inside it. */
export interface TotalSlice extends Required<ChartRow> {
  total: number
}

/**
 * Each row is a total that includes all that follow it: all, done, done perfectly. The slices run from the innermost one
 * outwards; a row without a colour has none.
 */
export const slicesOf = (rows: readonly ChartRow[]): TotalSlice[] =>
  rows
    .flatMap(({ label, value, color }, index) =>
      value && label && color
        ? { label, color, total: value, value: value - (rows[index + 1]?.value ?? 0) }
        : [],
    )
    .reverse()
